/*
 * Updates the location text and the walk button on cards that are already on the page. The two
 * exported functions differ in their selectors and in where the text sits, and both pass the work
 * to `refresh`. It pairs cards and people by position, so the cards must be in the same order as
 * the list in `self`.
 */
import type { SelfState } from '../../../shared/types/self.ts';
import type { Send } from '../../../shared/types/commands.ts';
import type { Whereabouts } from '../../../shared/types/social.ts';
import { write } from '../../kit/drawing/write.ts';

/** Where friends and group members are, rewritten in place while their panel stays as it is. */

interface Someone {
  online?: boolean;
  location?: Whereabouts | null;
}

export function updateFriendLocations(root: HTMLElement, self: SelfState, send: Send): void {
  refresh(root.querySelectorAll('.friends-list .friend-card'), self.friends, '[data-friend-walk]', send, (card) =>
    card.querySelector('.friend-location'),
  );
}

export function updateGroupLocations(root: HTMLElement, self: SelfState, send: Send): void {
  refresh(
    root.querySelectorAll('.group-body .group-member'),
    self.group?.members,
    '[data-group-walk]',
    send,
    (card) => {
      // The place is recognised by position: it is the `small` element right after the info block.
      // If something else follows, no text is written.
      const after = card.querySelector('.group-member-info')?.nextElementSibling;
      return after?.tagName === 'SMALL' ? after : null;
    },
  );
}

function refresh(
  cards: NodeListOf<Element>,
  people: unknown,
  walkButton: string,
  send: Send,
  placeOf: (card: Element) => Element | null,
): void {
  if (!Array.isArray(people)) return;
  (people as Someone[]).forEach((person, i) => {
    const card = cards[i];
    if (!card) return;
    const { location } = person;
    const place = placeOf(card);
    const text = location && `${location.label} · (${location.x}, ${location.y})`;
    if (place && text) write(place, text);
    const walk = card.querySelector<HTMLElement>(walkButton);
    if (walk)
      walk.onclick = () => {
        // `isFinite` accepts the coordinate 0, which a plain truth test would refuse.
        if (!person.online || !location || !Number.isFinite(location.x) || !Number.isFinite(location.y)) return;
        const { mapId, x, y, channel } = location;
        void send('travel', { destination: mapId, target: { x, y }, channel });
      };
  });
}

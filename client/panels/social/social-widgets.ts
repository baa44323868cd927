/*
 * Connects the chat, the friend requests and the creator's reward to the running game, handing
 * each the few functions it needs. The chat is mounted on an element that must already be in the
 * page.
 */
import { type Game, isUnderWay } from '../../core/game.ts';
import type { Widgets } from '../../core/widgets.ts';
import { compactScreen } from '../../hud/hud-folds.ts';
import { hasSkillSlots } from '../common/has-skill-slots.ts';
import { mountChat } from './chat/chat.ts';
import { updateCreatorReward } from './creators/content-creator-reward.ts';
import { mountFriendRequestPopup } from './friends/friend-request-popup.ts';

export const chat = (game: Game): Widgets['chat'] =>
  mountChat(document.querySelector<HTMLElement>('#chat')!, {
    send: game.send,
    notify: (text) => game.toast(text),
    onFriends: () => game.openPanel('friends'),
    onFocus: () => stop(game),
    // A phone has no room for it beside the bar of skills.
    beginsFolded: ({ self }) => compactScreen().matches && hasSkillSlots(self),
  });

function stop({ steering, state, standStill }: Game): void {
  // Read before `press` is cleared, so that clearing can't change the answer. A character walking
  // a path is halted too, but one at rest causes no needless call.
  const steers = steering.keys.size > 0 || isUnderWay(steering);
  steering.press = undefined;
  if (steers || state?.self.path?.length) standStill();
}

export function friendRequests({ send }: Game): Widgets['friendRequests'] {
  const popup = mountFriendRequestPopup({ send });
  return { update: ({ self }) => popup.update(self) };
}

export const creatorReward = ({ send }: Game): Widgets['creatorReward'] => ({
  update: ({ self }) => updateCreatorReward(self.creator, send),
});

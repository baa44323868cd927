/*
 * Connects quests to the game: conversations with quest givers, the journal panel, the pinned card
 * and the marks above characters. The panels take their data from the game state and describe it
 * with a signature text. The journal and the card share one object made by questTracker(), which
 * the journal panel reaches through the 'questTracker' widget.
 */
import { npcQuestIndicator } from '../../../shared/story/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import type { Widgets } from '../../core/widgets.ts';
import { jsonOf } from '../../kit/drawing/json.ts';
import type { Painter } from '../../renderer/painters.ts';
import { renderCitizen } from './citizen-ui.ts';
import { renderCourageQuest } from './courage-quest.ts';
import { disposeNpcDialogue } from '../common/talk/medic-dialogue.ts';
import { renderMedicQuest } from './medic-quest.ts';
import { type Voice, voiceOf } from '../../audio/medic-voice.ts';
import { questWorkSignature, SnapshotQuestIndicators } from './quest-indicators.ts';
import { mountQuests } from './quest-ui.ts';
import { disposeDojoConversations, renderDojoStoryNpc } from './story-giver.ts';

/** Panels of quest givers, the quest journal, and the marks above characters. */

type Render = (root: HTMLElement, player: SelfState, send: Game['send'], close: () => void, voice: Voice) => void;

/**
 * Builds the panel for one giver; only the render function and the giver's key differ between
 * them.
 */
const conversation = (render: Render, giver: string): Panel => ({
  talk: { with: [giver] },
  sheet: 'quest-drawer',
  render: (root, game) => render(root, game.state!.self, game.send, () => game.openPanel('world'), voiceOf(game)),
  // Health or position alone leaves this text the same, while a change in quests, bag or
  // interaction alters it.
  signature: ({ self }) => questWorkSignature(self) + jsonOf(self.interaction),
  leave(root) {
    // The dialogue is disposed through the element around the box, not the box itself.
    for (const box of root.querySelectorAll('.medic-vn')) disposeNpcDialogue(box.parentElement!);
    disposeDojoConversations(root);
  },
});

export const QUEST_PANELS: Readonly<Record<string, Panel>> = {
  courage: conversation(renderCourageQuest, 'courage'),
  medic: conversation(renderMedicQuest, 'quest'),
  'dojo-story': conversation(renderDojoStoryNpc, 'dojo-story-npc'),
  citizen: {
    talk: { with: ['citizen'] },
    casual: true,
    // The player may no longer be talking to a citizen, and then nothing is drawn.
    render(root, { state, send, openPanel }) {
      const { interaction } = state!.self;
      if (interaction?.kind === 'citizen') renderCitizen(root, interaction, send, () => openPanel('world'));
    },
    signature: ({ self }) => jsonOf(self.interaction),
  },
  journal: {
    remembered: true,
    sheet: 'quest-drawer',
    render: (root, { bring }) => bring('questTracker')?.show(root),
    // Constant, because the mounted journal redraws itself from update().
    signature: () => 'journal',
  },
};

export function questTracker(game: Game): Widgets['questTracker'] {
  const card = document.querySelector<HTMLElement>('.quest-card')!;
  const { update, open, show } = mountQuests(card, { openJournal: () => game.openPanel('journal') });
  return { update: ({ self }: StateSnapshot) => update(self), open, show };
}

/**
 * One instance serves all characters, so they share the marks of the current snapshot.
 */
const marks = new SnapshotQuestIndicators(npcQuestIndicator);

export const QUEST_MARKS: Painter = { quest: ({ state }, { id }) => marks.get(id, state) };

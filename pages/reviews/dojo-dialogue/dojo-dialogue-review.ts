/*
 * Shows the conversation of one quest in one phase, with two select fields holding the state of
 * the page. The game's own render functions receive a made-up player and a `send` that answers at
 * once by moving the phase field and drawing again. Setup waits for the language, fills the list
 * of episodes and applies the address parameters before the first drawing. Speech runs through a
 * small mixer whose effects volume the toggle switches between 0 and 1.
 */
import { ready } from '../../../client/language/i18n.ts';
import { mountLanguageUI } from '../../../client/language/language-ui.ts';
import { medicVoice, type Voice } from '../../../client/audio/medic-voice.ts';
import {
  disposeDojoConversations,
  renderDojoQuest,
  renderDojoQuestDetails,
} from '../../../client/panels/quests/story-giver.ts';
import { DOJO_QUESTS } from '../../../shared/story/dojo-quests.ts';
import type { Send } from '../../../shared/types/commands.ts';
import { dialogueReviewPlayer, PHASES, type ReviewPhase } from './review-player.ts';

/** All conversations of chapter one as shown in the game, without a server: the buttons lead to the next phase. */

const part = <T extends HTMLElement>(id: string): T => document.getElementById(id) as T;
const [episode, phase] = [part<HTMLSelectElement>('episode'), part<HTMLSelectElement>('phase')];
const content = part('review-content');

/** The part of the mixer that the voice needs. */
const mixer = {
  ready: false,
  settings: { master: 1, sfx: 1 },
  ctx: undefined as AudioContext | undefined,
  buses: undefined as { sfx: GainNode } | undefined,
  // The audio context and its gain node are made on the first call only; later calls just resume
  // them. Browsers may hold back audio until the user has acted, so nothing is created on load.
  async unlock() {
    if (!mixer.ctx) {
      mixer.ctx = new AudioContext();
      mixer.buses = { sfx: mixer.ctx.createGain() };
      mixer.buses.sfx.connect(mixer.ctx.destination);
    }
    await mixer.ctx.resume();
    return (mixer.ready = true);
  },
};
const voice: Voice = (cue) => medicVoice(mixer, typeof cue === 'object' ? undefined : cue);

/**
 * Any command other than `questAccept` leads to the completed phase. Setting a field from code
 * fires no change event, hence the explicit drawing.
 */
const send: Send = async (type) => {
  phase.value = type === 'questAccept' ? 'accepted' : 'completed';
  renderDojoReview();
  return { ok: true };
};

function renderDojoReview(): void {
  const index = Number(episode.value);
  const { giver } = DOJO_QUESTS[index]!;
  const chosen = phase.value as ReviewPhase;
  disposeDojoConversations(content);
  // Conversations depend on earlier ones, so show the previous phase first.
  if (chosen === 'accepted') renderDojoQuestDetails(content, dialogueReviewPlayer(index, 'before'), send, giver);
  renderDojoQuest(content, dialogueReviewPlayer(index, chosen), send, giver, { voice });
}

await ready;
mountLanguageUI();
// The option's value is the index into DOJO_QUESTS, which `renderDojoReview` reads back as a
// number.
for (const [i, { chapter, name }] of DOJO_QUESTS.entries()) episode.add(new Option(`${chapter}. ${name}`, String(i)));
const query = new URLSearchParams(location.search);
const wanted = Math.trunc(Number(query.get('episode'))) || 1;
// Episodes count from 1 in the address and from 0 here. With ten quests, 99 would select index 9
// and -3 index 0; text or 0 has already become 1.
episode.selectedIndex = Math.min(DOJO_QUESTS.length, Math.max(1, wanted)) - 1;
phase.value = PHASES.find((name) => name === query.get('phase')) ?? 'before';
for (const choice of [episode, phase]) choice.addEventListener('change', renderDojoReview);
part('voice-toggle').addEventListener('click', ({ currentTarget }) => {
  const on = !mixer.settings.sfx;
  mixer.settings.sfx = Number(on);
  voice();
  const button = currentTarget as HTMLElement;
  button.textContent = on ? 'เสียงบทสนทนา: เปิด' : 'เสียงบทสนทนา: ปิด';
  button.setAttribute('aria-pressed', String(on));
});
renderDojoReview();
// Set after the first drawing, so a script that waits for `ready` finds the conversation on the
// page.
Object.assign(globalThis, { dialogueReviewPlayer, renderDojoReview, ready: true });

/*
 * Turns a message about the player's crafting into a banner with a sound, which disappears by
 * itself. The outcome is recognised solely by how the message's text begins, and the rest of the
 * text becomes the detail line. `show` returns false for any other message and leaves the banner
 * as it is.
 */
import type { PlayerMessage } from '../../../../shared/types/self.ts';
import type { Widgets } from '../../../core/widgets.ts';

/** Shows the result of the player's own crafting in the middle of the screen. */

type Outcome = 'success' | 'failure';

interface Speaker {
  play(cue: string, options: { gain: number; priority: number; cooldown: number }): unknown;
}

/**
 * These must match the beginnings of the incoming messages exactly; the titles below are spelled
 * differently and can't stand in for them.
 */
const BEGINNINGS: Readonly<Record<Outcome, string>> = { success: 'คราฟสำเร็จ', failure: 'คราฟไม่สำเร็จ' };
const TITLES: Readonly<Record<Outcome, string>> = { success: '✓ คราฟต์สำเร็จ', failure: '✕ คราฟต์ไม่สำเร็จ' };
const CUES: Readonly<Record<Outcome, string>> = { success: 'enhance', failure: 'enhanceFail' };
const SHOWN_MS = 2600;

export const craftOutcome = ({ text }: Partial<PlayerMessage>): Outcome | undefined =>
  (['success', 'failure'] as const).find((outcome) => text?.startsWith(BEGINNINGS[outcome]));

/**
 * Cuts off the beginning and one separating dot: 'คราฟสำเร็จ · ดาบ' leaves 'ดาบ'.
 */
const detailOf = (text: string, outcome: Outcome): string =>
  text.slice(BEGINNINGS[outcome].length).replace(/^\s*·?\s*/, '');

export function mountCraftResult(mixer: Speaker, host: HTMLElement = document.body): Widgets['craftResult'] {
  const banner = document.createElement('div');
  banner.setAttribute('role', 'status');
  banner.className = 'craft-result';
  host.append(banner);
  let timer: ReturnType<typeof setTimeout> | undefined;

  return {
    show(message) {
      const outcome = craftOutcome(message);
      if (!outcome) return false;
      // Without this, the timer of an earlier result would clear the new one too soon.
      clearTimeout(timer);
      const title = document.createElement('strong');
      title.textContent = TITLES[outcome];
      const detail = document.createElement('span');
      detail.textContent = detailOf(message.text, outcome);
      banner.className = `craft-result ${outcome}`;
      banner.replaceChildren(title, ...(detail.textContent ? [detail] : []));
      mixer.play(CUES[outcome], { gain: 0.35, priority: 3, cooldown: 0 });
      timer = setTimeout(() => banner.replaceChildren(), SHOWN_MS);
      return true;
    },
  };
}

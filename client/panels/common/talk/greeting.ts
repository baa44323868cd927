import { getLanguage, translate } from '../../../language/i18n.ts';
import { medicVoice } from './medic-dialogue.ts';
import { type Pace, prefersStillness, speak } from './speech.ts';
import type { Desk } from '../counter.ts';

export interface Greeting {
  words: string;
  pace: Pace;
  /** The portrait to animate: by `talk`, whose returned function ends the animation, or by nodding with each sound. */
  portrait?: HTMLImageElement | null;
  talk?: (portrait: HTMLImageElement) => () => void;
}

const NOD = [{ translate: '0' }, { translate: '0 -3px' }, { translate: '0' }];

/** The last greeting of each element: its conversation and language, and how to finish it at once. */
const spoken = new WeakMap<HTMLElement, { revision: number | undefined; language: string; finish(): void }>();

const isSeen = (element: HTMLElement): boolean => !document.hidden && element.getClientRects().length > 0;

/** Types a keeper's greeting, once per conversation even if the counter is drawn again. */
export function greet(
  line: HTMLElement,
  { customer, game }: Pick<Desk, 'customer' | 'game'>,
  { words, pace, portrait, talk }: Greeting,
): void {
  const revision = customer.interaction?.revision;
  const before = spoken.get(line);
  const again = !!before && before.revision === revision;
  if (again && before.language === getLanguage()) return;
  before?.finish();

  const mixer = game.widgets.audio?.mixer;
  const whole = translate(words);
  const still = portrait?.src;
  let stop = (): void => {};
  const finish = (): void => {
    stop();
    medicVoice(mixer);
    line.textContent = whole;
    if (talk && still) portrait!.src = still;
  };
  spoken.set(line, { revision, language: getLanguage(), finish });
  if (prefersStillness() || again) return finish();

  void Promise.resolve(medicVoice(mixer, 'unlock')).catch(() => {});
  line.textContent = '';
  const rest = portrait && talk?.(portrait);
  const stopTyping = speak({
    words: whole,
    pace,
    heard: () => isSeen(line),
    show: (text) => (line.textContent = text),
    sound(letter) {
      medicVoice(mixer, letter);
      if (!talk) portrait?.animate(NOD, { duration: 140, easing: 'ease-out' });
    },
    end: finish,
  });
  stop = () => {
    stopTyping();
    rest?.();
  };
}

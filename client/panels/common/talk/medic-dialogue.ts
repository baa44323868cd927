import type { SelfState } from '../../../../shared/types/self.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { forget } from '../../../kit/drawing/write.ts';
import { translate } from '../../../language/i18n.ts';
import { isAdrift } from '../../../kit/drawing/drawer-interaction.ts';
import { focusFirst, intoSight, isAtHand } from '../../../kit/drawing/focus.ts';
import { loadDojoConversationArt } from './giver-art.ts';
import { linesForTheUnclesPupil, medicLines, type NextTopic, type Topic } from './medic-lines.ts';
import type { Voice } from '../../../audio/medic-voice.ts';
import { type Pace, prefersStillness, speak } from './speech.ts';
import { animatePortrait } from './talking-portrait.ts';

export { medicLines } from './medic-lines.ts';
export { medicVoice } from '../../../audio/medic-voice.ts';

/** The conversation box of all characters. Without a `name` the doctor speaks. */

export interface ConversationOptions {
  /** Each is shown as one page. */
  lines?: readonly string[];
  name?: string;
  subtitle?: string;
  header?: string;
  location?: string;
  portrait?: string;
  /** Pictures of the talking animation. */
  frames?: readonly string[];
  frameMs?: number;
  className?: string;
  detailLabel?: string;
  /** Label of the main button after the last line. */
  nextLabel?: string;
  /** Starts without waiting for a tap. */
  autoStart?: boolean;
  /** The voice reads whole lines and may go on after the text is complete. */
  spokenVoice?: boolean;
  /** Needed if the container itself may be removed or moved: the whole page is watched then. */
  watchDetach?: boolean;
}

interface Speaker {
  name: string;
  subtitle: string;
  header: string;
  location: string;
  portrait: string;
  className: string;
  detailLabel: string;
  sign: string;
}

const DOCTOR: Speaker = {
  name: 'หมอนิด',
  subtitle: 'แพทย์ประจำศูนย์พักพิง',
  header: 'ศูนย์พักพิงประเวศ',
  location: 'คลินิกผู้รอดชีวิต · ประเวศ',
  portrait: '/assets/medic-nid-v1/source.png',
  className: '',
  detailLabel: 'ดูเป้าหมายและรางวัล',
  sign: '✚',
};

const PACE: Pace = { first: 120, stop: 240, space: 85, letter: 42 };
const NOD = [{ transform: 'none' }, { transform: 'translateY(-3px)', offset: 0.4 }, { transform: 'none' }];

interface Conversation {
  key: string;
  /** The conversation is over, and the caller's own content is shown. */
  details: boolean;
  dispose(): void;
}

const conversations = new WeakMap<Element, Conversation>();

/**
 * Starts a conversation, or leaves it running if it is the same one. Returns false if it is over already; the caller
 * then shows what follows.
 */
export function renderNpcDialogue(
  container: HTMLElement,
  player: SelfState,
  quest: Topic,
  available: NextTopic | undefined,
  showDetails: () => void,
  voice: Voice = () => {},
  options: ConversationOptions = {},
): boolean {
  const lines = options.lines ?? linesForTheUnclesPupil(player, quest, available);
  const key = JSON.stringify([player.id, player.interaction?.revision, quest.id, quest.status, available?.id, lines]);
  const known = conversations.get(container);
  if (known?.key === key) {
    if (known.details) return false;
    if (container.querySelector('.medic-vn')) return true;
  }
  known?.dispose();
  const conversation: Conversation = { key, details: false, dispose: () => {} };
  conversations.set(container, conversation);
  conversation.dispose = converse(container, {
    speaker: speakerOf(options, quest, available),
    lines: lines ?? medicLines(quest, available),
    voice,
    options,
    handOver() {
      if (conversation.details) return;
      conversation.details = true;
      conversation.dispose();
      showDetails();
    },
  });
  return true;
}

/** Ends and forgets the conversation, so that the next call starts from the first line. */
export function disposeNpcDialogue(container: Element): void {
  conversations.get(container)?.dispose();
  conversations.delete(container);
}

/** The same functions for the doctor's own panel, which gives no speaker. */
export { disposeNpcDialogue as disposeMedicDialogue, renderNpcDialogue as renderMedicDialogue };

function speakerOf(options: ConversationOptions, quest: Topic, available?: NextTopic): Speaker {
  const { name } = options;
  if (!name) return DOCTOR;
  const offered = available || quest.status === 'available';
  return {
    name,
    subtitle: options.subtitle ?? '',
    header: options.header ?? DOCTOR.header,
    location: options.location ?? '',
    portrait: options.portrait ?? '',
    className: options.className ?? 'npc-vn',
    detailLabel: options.detailLabel ?? (offered ? 'กดรับเควส · ดูรายละเอียด →' : DOCTOR.detailLabel),
    sign: '',
  };
}

const box = ({ name, subtitle, header, location, portrait, className, detailLabel, sign }: Speaker): Markup => markup`
  <section class="medic-vn ${className}" aria-label="สนทนากับ${name}">
    <header>${header}</header>
    <div class="vn-stage">
      <span aria-hidden="true">${sign}</span>
      <img src="${portrait}" alt="${name}" width="192" height="192" />
      <small>${location}</small>
    </div>
    <div class="vn-text">
      <h3><span>${name}</span> <small>${subtitle}</small></h3>
      <p class="vn-line" aria-hidden="true" data-i18n-skip></p>
      <p class="visually-hidden" aria-live="polite" data-i18n-skip></p>
      <footer><span class="muted"></span><button type="button" class="button vn-next" name="next" data-enter></button></footer>
    </div>
    <button type="button" class="button-quiet vn-details">${detailLabel}</button>
  </section>`;

interface Talk {
  speaker: Speaker;
  lines: readonly string[];
  voice: Voice;
  options: ConversationOptions;
  handOver(): void;
}

/** Draws the box and runs the conversation. The returned function stops text, voice and animation. */
function converse(container: HTMLElement, { speaker, lines, voice, options, handOver }: Talk): () => void {
  const atHand = isAtHand(container);
  forget(container);
  redraw(container, box(speaker));
  intoSight(container);
  const find = <T extends HTMLElement>(selector: string): T => container.querySelector<T>(selector)!;
  const shown = find('.vn-line');
  const whole = find('[aria-live]');
  const page = find('footer > span');
  const next = find<HTMLButtonElement>('.vn-next');
  const details = find<HTMLButtonElement>('.vn-details');
  const portrait = find<HTMLImageElement>('.vn-stage img');

  let begun = false;
  let ended = false;
  let line = 0;
  let complete = false;
  let stopTyping = (): void => {};
  let nod: Animation | undefined;

  const isLast = (): boolean => line === lines.length - 1;
  const words = (): string => translate(lines[line]!);

  function makeRoom(): void {
    const [longest] = lines.map((each) => translate(each)).sort((a, b) => b.length - a.length);
    find('.vn-text').dataset.longest = longest;
  }

  function hush(): void {
    stopTyping();
    nod?.cancel();
    voice();
  }

  function settle(): void {
    complete = true;
    shown.textContent = words();
    next.textContent = isLast() ? (options.nextLabel ?? 'ดูภารกิจ →') : 'พูดต่อ ▾';
  }

  function say(index: number): void {
    hush();
    line = index;
    complete = false;
    shown.textContent = '';
    makeRoom();
    whole.textContent = words();
    page.textContent = `${line + 1} / ${lines.length}`;
    next.textContent = 'แสดงข้อความทั้งหมด ▾';
    if (options.spokenVoice) voice({ line, text: lines[line]! });
    if (prefersStillness()) return settle();
    stopTyping = speak({
      words: words(),
      pace: PACE,
      heard: () => shown.isConnected && !document.hidden,
      show: (text) => (shown.textContent = text),
      sound(letter) {
        voice(letter + 1);
        nod?.cancel();
        nod = portrait.animate(NOD, { duration: 140, easing: 'ease-out' });
      },
      end(spoken) {
        nod?.cancel();
        if (!spoken || !options.spokenVoice) voice();
        if (spoken) settle();
      },
    });
  }

  /**
   * Browsers allow sound only after a tap, so this one enables it. The conversation goes on without sound if that
   * fails.
   */
  async function begin(): Promise<void> {
    begun = true;
    const focused = document.activeElement === next;
    next.disabled = true;
    try {
      await voice('unlock');
    } catch {
      // The text appears without sound.
    }
    if (ended || !shown.isConnected) return;
    next.disabled = false;
    if (focused) next.focus({ preventScroll: true });
    say(0);
  }

  function invite(): void {
    shown.textContent = translate(`แตะเพื่อเริ่มคุยกับ${speaker.name}`);
    page.textContent = `1 / ${lines.length}`;
    next.textContent = 'เริ่มบทสนทนา ▾';
  }

  /** Ends the conversation and disables its buttons, since some callers leave the box on the page. */
  function finish(): void {
    const focused = container.contains(document.activeElement);
    handOver();
    next.disabled = details.disabled = true;
    if (focused && isAdrift(container)) focusFirst(container);
  }

  next.addEventListener('click', () => {
    if (ended) return;
    if (!begun) return void begin();
    if (!complete) {
      hush();
      settle();
    } else if (isLast()) finish();
    else say(line + 1);
  });
  details.addEventListener('click', finish);

  const life = new AbortController();
  const inOtherWords = (): void => {
    if (!begun) return invite();
    hush();
    makeRoom();
    whole.textContent = words();
    settle();
  };
  document.addEventListener('vsp-language-change', inOtherWords, { signal: life.signal });

  const stopPortrait =
    speaker === DOCTOR ? animateDoctor(portrait) : animatePortrait(portrait, options.frames ?? [], options.frameMs);
  const watch = new MutationObserver(() => !shown.isConnected && dispose());
  if (options.watchDetach) watch.observe(document.body, { childList: true, subtree: true });
  else watch.observe(container, { childList: true });

  function dispose(): void {
    if (ended) return;
    ended = true;
    hush();
    life.abort();
    stopPortrait();
    watch.disconnect();
  }

  invite();
  if (atHand) next.focus({ preventScroll: true });
  if (options.autoStart) void begin();
  return dispose;
}

/** Animates the doctor once her pictures are loaded; until then, or if they fail, she doesn't move. */
function animateDoctor(portrait: HTMLImageElement): () => void {
  let stop = (): void => {};
  let stopped = false;
  if (!prefersStillness())
    loadDojoConversationArt('medic').then(
      ({ frames, frameMs }) => {
        if (!stopped) stop = animatePortrait(portrait, frames, frameMs);
      },
      () => {},
    );
  return () => {
    stopped = true;
    stop();
  };
}

/*
 * Turns the different states of a player into one uniform list of effects and shows each as an
 * icon with its time and a bar. `activeEffects` depends only on its arguments and the shared
 * rules: it gathers hunger, fatigue, buffs and the fortune card, and sorts them by kind. With each
 * snapshot the widget syncs the clock, builds the list, redraws the icons and then has `tick`
 * write the texts that change. `tick` finds the icons by position, so they must come from the same
 * list. The selection is kept as a key, not as an object, because the list is rebuilt each time.
 */
import { DAY_MS } from '../../../shared/economy/thai-day.ts';
import { RULES } from '../../../shared/items/play-rules.ts';
import { ENERGY_DRINKS } from '../../../shared/body/energy-drinks.ts';
import { fatigueDebuff, HEAVY_FROM } from '../../../shared/body/fatigue.ts';
import { minutesAndSeconds } from '../../../shared/kit/numbers.ts';
import { own } from '../../../shared/kit/own.ts';
import { FORTUNE_CARDS, type FortuneView } from '../../../shared/town/fortune.ts';
import type { Buff, SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Widget } from '../../core/widgets.ts';
import { itemIconPath } from '../../icons/item-icons.ts';
import { buffText } from '../buff-text.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { ServerClock, wholeSeconds } from '../../core/server-clock.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';

/** All effects on the player, as rows of small icons under the player card. */

type EffectKind = 'buff' | 'warning' | 'debuff';

export interface Effect {
  /**
   * Links the drawn button, the selection and the effect. If it changes between snapshots, an open
   * detail closes.
   */
  key: string;
  kind: EffectKind;
  icon: string;
  name: string;
  detail: string;
  /** How to end the effect, if it doesn't expire. */
  remedy?: string;
  /** Server time. */
  until?: number;
  /**
   * The full length of the bar in milliseconds; it has no influence on when the effect ends.
   */
  duration?: number;
}

interface TimedEffect extends Buff {
  /** Signature attacks of district bosses. */
  kind?: string;
  mapId?: string;
  damage?: number;
  /**
   * Milliseconds between two hits; `remaining` counts the hits still to come.
   */
  interval?: number;
  remaining?: number;
}

/**
 * The order of the keys is also the order in which the kinds are shown.
 */
const KINDS: Record<EffectKind, string> = { buff: 'บัพ', warning: 'คำเตือนโชคชะตา', debuff: 'ดีบัพ' };
/**
 * Five minutes, assumed for buffs that don't state their duration.
 */
const USUAL_DURATION = 300_000;

const picture = (name: string): string => `/assets/effect-icons-v1/${name}.png`;

/**
 * Looked up by the buff's exact name; a meal under another name gets the picture of its stat or
 * the general one.
 */
const MEALS: Record<string, string> = {
  อิ่มพร้อมลุย: 'food-fried-rice',
  ไฟในกระทะ: 'food-basil-egg',
  ไออุ่นครัวป้า: 'food-chicken-soup',
  อุ่นใจจากครัวป้า: 'food-free-meal',
};
const ICON_BY_STAT: Record<string, string> = { regen: 'food-free-meal', hp: 'training' };

const DRINKS = Object.keys(ENERGY_DRINKS);

/**
 * Turns a fraction into whole percent. Rounding is needed as 0.29 * 100 gives 28.999999999999996.
 */
const percentOf = (amount: number): number => Math.round(amount * 100);

/**
 * The source decides first, then the name of the drink or meal, then the stat. The last fallback
 * makes sure that each buff has a picture.
 */
function iconOf({ source, stat, name }: TimedEffect): string {
  if (source === 'masteryPotionBasic') return '/assets/mastery-potion-pixellab-v1/buff.png';
  if (source === 'horsePill') return `/assets/horse-pill-effects-v1/${stat === 'speed' ? 'buff' : 'debuff'}-icon.png`;
  if (source === 'training') return picture('training');
  const drink = source === 'energy' && itemIconPath(DRINKS.find((type) => ENERGY_DRINKS[type]!.name === name));
  if (drink) return drink;
  return picture(own(MEALS, name) ?? own(ICON_BY_STAT, stat) ?? 'food-fried-rice');
}

function signature(buff: TimedEffect): Effect {
  const { kind, until, duration, name = '', damage, interval = 0, remaining } = buff;
  // The texts below write the minus sign themselves, so an amount of -0.3 becomes 0.3 and reads
  // −30%.
  const amount = Math.abs(buff.amount ?? 0);
  const effect = { key: `signature-${kind}-${until}`, kind: 'debuff', name, until, duration } as const;
  if (kind === 'slow') return { ...effect, icon: picture('fatigue-high'), detail: `ความเร็วเดิน −${percentOf(amount)}%` };
  if (kind === 'weaken') return { ...effect, icon: picture('starving'), detail: `โจมตี −${percentOf(amount)}%` };
  // Reached by each kind other than 'slow' and 'weaken', and described as repeated damage: an
  // interval of 2000 reads as every 2 seconds.
  const detail = `เสีย HP ${damage} ทุก ${interval / 1000} วินาที · เหลือ ${remaining} ครั้ง`;
  return { ...effect, icon: picture('fatigue-full'), detail };
}

/**
 * The index in the key keeps two otherwise equal buffs with the same end apart. Only a negative
 * amount makes a debuff; a missing one counts as 0 and so as a buff.
 */
function timed(buff: TimedEffect, index: number): Effect {
  const { stat, amount = 0, source, until, duration = USUAL_DURATION, onlineRemainingMs } = buff;
  const effect = buffText(buff);
  // Set only for buffs that carry their remaining online time; the note tells the player that it
  // runs only while in the game.
  const note = Number.isFinite(onlineRemainingMs) ? ' · นับเวลาเฉพาะตอนอยู่ในเกม' : '';
  return {
    key: `buff-${index}-${source ?? 'other'}-${stat}-${until}`,
    kind: amount < 0 ? 'debuff' : 'buff',
    icon: iconOf(buff),
    name: buff.name ?? effect,
    detail: `${effect}${note}`,
    until,
    duration,
  };
}

function fortune({ activeCard, reading }: Partial<FortuneView>, time: number): Effect[] {
  const card = FORTUNE_CARDS.find(({ id }) => id === activeCard);
  // Written as a negated comparison so that a missing end counts as over, too. At the exact end
  // the card is already gone.
  if (!card || !reading || !(reading.until > time)) return [];
  // A card that is no buff is shown as a warning, not as a debuff, and so stands between the two
  // groups.
  const good = card.type === 'buff';
  return [
    {
      key: `fortune-${card.id}-${reading.until}`,
      kind: good ? 'buff' : 'warning',
      icon: picture(good ? 'training' : 'food-free-meal'),
      name: `${good ? 'บัพโชคชะตา' : 'คำเตือนโชคชะตา'} · ${card.name}`,
      detail: card.effect,
      until: reading.until,
      duration: DAY_MS,
    },
  ];
}

/** All effects of a player: good ones, warnings and harmful ones. */
export function activeEffects(
  player: Pick<SelfState, 'starving' | 'fatigue' | 'buffs' | 'fortune' | 'mapId'>,
  time: number,
  fatigueEffect?: { name: string; effect: string },
): Effect[] {
  const effects: Effect[] = [];
  // The percentage is what the multiplier takes away: 0.75 would read −25%.
  if (player.starving)
    effects.push({
      key: 'starving',
      kind: 'debuff',
      icon: picture('starving'),
      name: 'หิวโซ',
      detail: `โจมตี / HP สูงสุด / ความเร็ว −${100 * (1 - RULES.starvationMultiplier)}%`,
      remedy: 'กินอาหารจนความอิ่มเกิน 0',
    });
  if (fatigueEffect)
    effects.push({
      key: 'fatigue',
      kind: 'debuff',
      icon: picture((player.fatigue ?? 0) >= 100 ? 'fatigue-full' : 'fatigue-high'),
      name: fatigueEffect.name,
      detail: fatigueEffect.effect,
      remedy: `พักจนความเหนื่อยเหลือ ${HEAVY_FROM}% หรือต่ำกว่า`,
    });
  (player.buffs ?? []).forEach((buff: TimedEffect, index) => {
    // A buff without an end counts as expired. The index is the place in the player's full list,
    // so skipping an expired entry does not change the keys of those after it.
    if (!((buff.until ?? 0) > time)) return;
    // Signature attacks are listed only on the map they belong to, and left out elsewhere.
    if (buff.source !== 'expansionBossSpecial') effects.push(timed(buff, index));
    else if (buff.mapId === player.mapId) effects.push(signature(buff));
  });
  effects.push(...fortune(player.fortune ?? {}, time));
  const order = Object.keys(KINDS);
  // The sort is stable, so effects of one kind stay in the order they were gathered. Hunger and
  // two buffs come out as the two buffs, then hunger.
  return effects.sort((a, b) => order.indexOf(a.kind) - order.indexOf(b.kind));
}

/** Only the icon, as texts may change with every snapshot and would redraw an icon that is being pressed. */
const icon = ({ key, kind, icon: src }: Effect): Markup => markup`
  <button type="button" class="effect ${kind}" data-effect="${key}" aria-expanded="false">
    <img src="${src}" alt="" width="32" height="32" /><small></small><span class="bar"><span></span></span>
  </button>`;

export function mountEffectRail(): Widget {
  const rail = document.querySelector<HTMLElement>('#effect-rail')!;
  const icons = rail.querySelector<HTMLElement>('.effect-rail-icons')!;
  const detail = rail.querySelector<HTMLElement>('.effect-rail-detail')!;
  const line = (name: string): HTMLElement => detail.querySelector<HTMLElement>(`.effect-rail-${name}`)!;
  const clock = new ServerClock();
  let effects: Effect[] = [];
  let selected: string | undefined;

  function close(): void {
    selected = undefined;
    showDetail();
  }

  // Also clears the selection when its effect has ended. It has to run again after the icons are
  // redrawn, because their markup always starts with `aria-expanded` set to false.
  function showDetail(): void {
    const effect = effects.find(({ key }) => key === selected);
    if (!effect) selected = undefined;
    detail.hidden = !effect;
    for (const button of icons.querySelectorAll<HTMLElement>('[data-effect]'))
      button.setAttribute('aria-expanded', String(button.dataset.effect === selected));
    if (!effect) return;
    write(line('kind'), KINDS[effect.kind]);
    write(line('name'), effect.name);
    write(line('description'), effect.detail);
    // An effect without an end has no time to show, so the line tells how to end it instead.
    const left = effect.until === undefined ? undefined : timeLeft(effect.until);
    write(line('remaining'), left === undefined ? (effect.remedy ?? '') : `เหลือ ${left}`);
  }

  const timeLeft = (until: number): string => minutesAndSeconds(wholeSeconds(until - clock.now));

  function tick(): void {
    effects.forEach(({ kind, name, detail: what, until, duration = 0 }, i) => {
      // Relies on one button per effect in the same order, as `redraw` has just been given the
      // same list.
      const button = icons.children[i]!;
      writeAttribute(button, 'title', name);
      writeAttribute(button, 'aria-label', `${KINDS[kind]} ${name}: ${what}`);
      write(button.querySelector('small')!, until === undefined ? '' : timeLeft(until));
      // With 30,000 of 120,000 ms left the bar is at 25%. If 400,000 are left of an assumed
      // 300,000, it stays full until the rest fits. A missing duration divides by 0, which also
      // gives a full bar while time is left.
      const share = until === undefined ? 1 : Math.max(0, Math.min(1, (until - clock.now) / duration));
      button.querySelector<HTMLElement>('.bar > span')!.style.width = `${share * 100}%`;
    });
  }

  press(icons, '[data-effect]', ({ dataset }) => {
    // Pressing the selected icon again closes its detail.
    selected = selected === dataset.effect ? undefined : dataset.effect;
    showDetail();
  });
  press(detail, 'button', close);
  rail.addEventListener('keydown', (event) => {
    // Escape is taken only while a detail is open; otherwise it passes on to handlers further out.
    if (event.key !== 'Escape' || !selected) return;
    event.stopPropagation();
    close();
  });
  document.addEventListener('pointerdown', ({ target }) => {
    if (selected && !rail.contains(target as Node)) close();
  });

  return {
    update({ self, time }: StateSnapshot) {
      // Synced first, as the times and bars below are measured with this clock.
      clock.sync(time);
      effects = activeEffects(self, time, fatigueDebuff(self.fatigue ?? 0));
      if (rail.hidden !== !effects.length) rail.hidden = !effects.length;
      redraw(icons, markup`${effects.map(icon)}`);
      // Fills in the texts, which the icons' markup leaves empty. Nothing else calls it, so the
      // times advance with the snapshots.
      tick();
      if (selected) showDetail();
    },
  };
}

/*
 * Turns a buff's stat and signed amount into a Thai phrase, with special wording for regeneration
 * and fatigue.
 */
import { own } from '../../shared/kit/own.ts';
import type { Buff } from '../../shared/types/self.ts';
import { figure, percent } from './numbers.ts';

const LABELS: Readonly<Record<string, string>> = {
  attack: 'โจมตี',
  hp: 'HP สูงสุด',
  speed: 'ความเร็วเดิน',
  masteryXp: 'EXP ความชำนาญ',
};

/** What a buff does, in one line. */
export function buffText({ stat, amount = 0 }: Buff): string {
  const sign = amount < 0 ? '−' : '+';
  const size = Math.abs(amount);
  // The amount is scaled to a minute: 0.05 is shown as 3.
  if (stat === 'regen') return `ฟื้น HP ${sign}${figure(size * 60, 2)} HP/นาที`;
  // The word carries the direction here, so no sign is printed.
  if (stat === 'fatigue') return `เหนื่อยจากเดิน${amount < 0 ? 'เร็วขึ้น' : 'ช้าลง'} ${percent(size)}`;
  return `${own(LABELS, stat) ?? 'ผลบัฟ'} ${sign}${percent(size)}`;
}

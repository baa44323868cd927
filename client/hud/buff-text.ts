import { own } from '../../shared/kit/own.ts';
import type { Buff } from '../../shared/types/self.ts';
import { figure, percent } from '../language/numbers.ts';

const LABELS: Readonly<Record<string, string>> = {
  attack: 'โจมตี',
  hp: 'HP สูงสุด',
  speed: 'ความเร็วเดิน',
  masteryXp: 'EXP ความชำนาญ',
};

/** The effect of a buff in one line. */
export function buffText({ stat, amount = 0 }: Buff): string {
  const worse = amount < 0;
  const size = Math.abs(amount);
  const share = percent(size);
  if (stat === 'regen') {
    const health = figure(size * 60, 2);
    return worse ? `ฟื้น HP −${health} HP/นาที` : `ฟื้น HP +${health} HP/นาที`;
  }
  if (stat === 'fatigue') return worse ? `เหนื่อยจากเดินเร็วขึ้น ${share}` : `เหนื่อยจากเดินช้าลง ${share}`;
  return `${own(LABELS, stat) ?? 'ผลบัฟ'} ${worse ? '−' : '+'}${share}`;
}

/*
 * Refreshes the texts and buttons of a counter in place from a state snapshot. It looks elements
 * up by selector and passes over those that the current counter doesn't have, so one function
 * serves counters of different kinds. Button contents that a countdown replaces are kept aside and
 * put back when it ends.
 */
import { FREE_MEAL, MEAL_MS } from '../../../shared/body/food-menu.ts';
import { fatiguePercentLabel } from '../../../shared/body/fatigue.ts';
import { minutesAndSeconds } from '../../../shared/kit/numbers.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { write } from '../../kit/drawing/write.ts';
import { hpLine, hungerLabel } from '../../core/vitals.ts';

/** The buttons' texts for when a meal is available, kept while a countdown replaces them. */
const labels = new WeakMap<Element, Node[]>();

/** Updates what changes every second at a counter (rest, meals, condition) without drawing the panel again. */
export function updateServiceStatus(root: HTMLElement, { self, time }: StateSnapshot): void {
  const say = (selector: string, text: string): void => {
    const line = root.querySelector(selector);
    if (line) write(line, text);
  };
  // Rounds up, so a countdown shows 0 only once the moment has come: 2,300 ms left gives 3. A
  // missing or past time gives 0.
  const secondsUntil = (at = 0): number => Math.max(0, Math.ceil((at - time) / 1000));
  const { resting, restaurantMeal } = self;
  say(
    '#rest-status',
    !resting
      ? `HP ${hpLine(self)} · เหนื่อย ${fatiguePercentLabel(self.fatigue ?? 0)}`
      : resting.phase === 'walking'
        ? 'กำลังเดินไปที่เตียง'
        : `กำลังพัก… ${secondsUntil(resting.until)} วินาที`,
  );
  say('#meal-status', `ความอิ่ม ${hungerLabel(self.hunger)} · HP ${hpLine(self)}`);

  const nextMeal = secondsUntil(self.mealReadyAt);
  for (const button of root.querySelectorAll<HTMLButtonElement>('[data-service-action="meal"]')) {
    button.disabled = nextMeal > 0 || !!restaurantMeal;
    if (nextMeal) {
      // Saved only at the first tick of a countdown. Saving again would store the countdown text
      // as the label.
      if (!labels.has(button)) labels.set(button, [...button.childNodes]);
      write(button, `กำลังเตรียมจานถัดไป · ${nextMeal}s`);
    } else if (labels.has(button)) {
      button.replaceChildren(...labels.get(button)!);
      labels.delete(button);
    }
  }
  const free = root.querySelector<HTMLButtonElement>('[data-service-action="freeMeal"]');
  // The status line below is written only when the button for the free meal exists.
  if (!free) return;
  const wait = secondsUntil(self.freeMealReadyAt);
  free.disabled = wait > 0 || !!restaurantMeal;
  write(free, wait ? `รับได้อีกใน ${minutesAndSeconds(wait)}` : `เดินไปกินจานฟรี · ${MEAL_MS / 1000} วินาที`);
  say('#free-meal-status', wait ? `รับครั้งถัดไปเมื่อครบ ${FREE_MEAL.cooldown / 3_600_000} ชั่วโมง` : 'รับจานฟรีได้แล้ว');
}

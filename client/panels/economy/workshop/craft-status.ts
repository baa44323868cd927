import type { SelfState } from '../../../../shared/types/self.ts';
import { write } from '../../../kit/drawing/write.ts';
import { hold } from '../../../kit/pressing/press.ts';
import { autoCraftRecipe } from './auto-craft-service.ts';

/**
 * Updates buttons that need the counter's worker: they are disabled while he is busy. `data-work` is their label while
 * he is free, and `data-eligible` marks those whose other conditions are met.
 */
export function updateCraftStatus(el: Element | null | undefined, { craftReadyAt = 0 }: SelfState, now: number): void {
  if (!el) return;
  const wait = Math.max(0, Math.ceil((craftReadyAt - now) / 1000));
  const locked = (button: HTMLElement): boolean =>
    wait > 0 || button.dataset.eligible === undefined || button.getAttribute('aria-busy') === 'true';

  for (const button of el.querySelectorAll<HTMLButtonElement>('[data-work]')) {
    hold(button, locked(button));
    const busy = button.dataset.enhance === undefined ? `กำลังคราฟ · ${wait} วิ` : 'ช่างกำลังทำงาน…';
    write(button, wait ? busy : button.dataset.work!);
  }
  for (const button of el.querySelectorAll<HTMLButtonElement>('[data-auto-craft]')) {
    const running = button.dataset.autoCraft === autoCraftRecipe;
    hold(button, !running && locked(button));
    write(button, running ? 'หยุดคราฟต่อเนื่อง' : 'คราฟต่อเนื่อง');
  }
}

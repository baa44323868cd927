/*
 * Syncs a server clock with each update and derives the hour, the rest of the phase and both sight
 * ranges from it. The returned tick repeats this from the running clock, so the display can move
 * on between updates. Texts are written on each tick, but the pictures change only with the stage.
 */
import { minutesAndSeconds } from '../../../shared/kit/numbers.ts';
import { worldCycle } from '../../../shared/world/day-night.ts';
import type { Widgets } from '../../core/widgets.ts';
import { atmosphereAssets, mapAtmosphere } from '../../renderer/atmosphere.ts';
import { ServerClock, wholeSeconds } from '../../core/server-clock.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';

/** The clock of the game world: time until day or night ends, and how far one can see. */
export function mountWorldClock(): Widgets['worldClock'] {
  const root = document.querySelector<HTMLElement>('#world-clock')!;
  const part = <T extends Element>(name: string): T => root.querySelector<T>(`[data-world-${name}]`)!;
  const clock = new ServerClock();
  let shown = '';

  function tick(): void {
    // A tick may come before the first update, when there is no server time to derive anything
    // from.
    if (!clock.started) return;
    const { clock: hour, phase, remainingMs, playerSight, zombieSight } = worldCycle(clock.now);
    const { stage, label } = mapAtmosphere(clock.now);
    write(part('time'), `${hour} · ${label}`);
    write(part('remaining'), `อีก ${minutesAndSeconds(wholeSeconds(remainingMs))} เปลี่ยนช่วง`);
    const sight = `คุณเห็น ${playerSight} ช่อง · ซอมบี้เห็น ${zombieSight} ช่อง`;
    writeAttribute(root, 'title', `เวลาร่วมทั้งเซิร์ฟเวอร์ · ${sight}`);
    // Stands before the early return, so a new phase counts even while the stage stays the same.
    root.dataset.phase = phase;
    if (stage === shown) return;
    shown = stage;
    root.dataset.stage = stage;
    const { background, icon } = atmosphereAssets(stage);
    for (const [name, path] of [
      ['backdrop', background],
      ['icon', icon],
    ] as const) {
      const image = part<HTMLImageElement>(name);
      image.src = path;
      image.hidden = false;
    }
  }

  return {
    update({ time }) {
      clock.sync(time);
      tick();
    },
    tick,
  };
}

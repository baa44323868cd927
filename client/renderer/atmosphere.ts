/*
 * Turns a game time into a stage of the day with its Thai label, and a stage into the paths of its
 * pictures. The two functions are joined only by the stage name, which is also the file name.
 */
import { own } from '../../shared/kit/own.ts';
import { worldCycle } from '../../shared/world/day-night.ts';

export type AtmosphereStage = 'morning' | 'day' | 'dusk' | 'night' | 'dawn';

const LABELS: Readonly<Record<AtmosphereStage, string>> = {
  morning: 'ช่วงเช้า',
  day: 'กลางวัน',
  dusk: 'ใกล้มืด',
  night: 'กลางคืน',
  dawn: 'ใกล้เช้า',
};

/** The minute of the game's hour at which each stage ends. Dusk begins before night. */
const ENDS: readonly [minute: number, stage: AtmosphereStage][] = [
  [6, 'morning'],
  [34, 'day'],
  [42, 'dusk'],
  [57, 'night'],
  [60, 'dawn'],
];

export function mapAtmosphere(time: number): { stage: AtmosphereStage; label: string } {
  const minute = worldCycle(time).elapsed / 60_000;
  // The ends are exclusive, so minute 6 is already day. A minute of 60 or more would find no
  // stage.
  const [, stage] = ENDS.find(([end]) => minute < end)!;
  return { stage, label: LABELS[stage] };
}

export function atmosphereAssets(stage: string): { background: string; icon: string } {
  const name = own(LABELS, stage) ? stage : 'day';
  return {
    background: `/assets/world-atmosphere-v1/${name}.png`,
    icon: `/assets/world-atmosphere-v1/icon-${name}.png`,
  };
}

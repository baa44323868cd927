import { expect, test } from 'vitest';
import {
  effectiveRenderQuality,
  isMobileRenderDevice,
  normalizeRenderSettings,
  renderPixelRatio,
} from './render-settings.ts';
import type { Quality } from './render-settings.ts';

const DESKTOP = { userAgent: 'X11; Linux', platform: 'Linux x86_64' };
const TABLET = { userAgent: 'Macintosh', platform: 'MacIntel', maxTouchPoints: 5 };

test.each<[Quality, number, number, number, number]>([
  ['fullhd', 1, 1920, 1080, 1],
  ['fullhd', 2, 1920, 1080, 1],
  ['ultra', 2, 1280, 720, 2],
  ['ultra', 1, 1280, 720, 1.5],
  ['high', 1, 3440, 1440, 1920 / 3440],
  ['high', 1, 2560, 1080, 0.75],
  ['high', 3, 390, 844, 1.25],
  ['low', 1, 1920, 1080, 480 / 1080],
])('%s on a display of ratio %f with %i × %i', (quality, native, width, height, ratio) => {
  expect(renderPixelRatio({ quality }, native, width, height, DESKTOP)).toBeCloseTo(ratio, 6);
});

test('settings from outside are checked, phones draw less than they are told', () => {
  expect(normalizeRenderSettings({ fps: 45, quality: 'toString' })).toEqual({ fps: 60, quality: 'fullhd' });
  expect(normalizeRenderSettings({ fps: 30 })).toEqual({ fps: 30, quality: 'fullhd' });
  expect([isMobileRenderDevice(TABLET), isMobileRenderDevice(DESKTOP)]).toEqual([true, false]);
  expect(effectiveRenderQuality({ quality: 'ultra' }, TABLET)).toBe('fullhd');
});

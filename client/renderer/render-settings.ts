/** Graphics settings: frame rate and resolution, and their defaults for this device. */

export const QUALITIES = ['low', 'medium', 'high', 'fullhd', 'ultra'] as const;
export type Quality = (typeof QUALITIES)[number];

export interface RenderSettings {
  fps: 30 | 60;
  quality: Quality;
}

/** The browser's information about the device. */
export interface Device {
  userAgent?: string;
  userAgentData?: { mobile?: boolean };
  platform?: string;
  maxTouchPoints?: number;
  deviceMemory?: number;
}

export const thisDevice = (): Device => (typeof navigator === 'undefined' ? {} : navigator);

export const DEFAULT_RENDER_SETTINGS = Object.freeze<RenderSettings>({ fps: 60, quality: 'fullhd' });
const MOBILE_RENDER_SETTINGS = Object.freeze<RenderSettings>({ fps: 30, quality: 'high' });

/** Maximum device pixels per CSS pixel. */
export const RENDER_QUALITY_DPR: Readonly<Record<Quality, number>> = {
  ultra: 2,
  fullhd: 1.5,
  high: 1.25,
  medium: 1,
  low: 0.75,
};

type Limit = readonly [long: number, short: number];

/** Maximum size of the canvas, long edge by short edge. */
export const RENDER_QUALITY_LIMITS: Readonly<Record<Quality, Limit>> = {
  ultra: [2560, 1440],
  fullhd: [1920, 1080],
  high: [1600, 900],
  medium: [1280, 720],
  low: [854, 480],
};
export const ULTRAWIDE_HIGH_LIMIT: Limit = [1920, 810];
export const ULTRAWIDE_ULTRA_LIMIT: Limit = [2560, 1440];
const ULTRAWIDE = 2.1;

const DESKTOP_CHOICES = Object.freeze<readonly Quality[]>([...QUALITIES]);
const MOBILE_CHOICES: readonly Quality[] = Object.freeze(QUALITIES.filter((quality) => quality !== 'ultra'));

const isQuality = (value: unknown): value is Quality => QUALITIES.includes(value as Quality);

export function isMobileRenderDevice(device: Device = thisDevice()): boolean {
  const { userAgent = '', userAgentData, platform, maxTouchPoints = 0 } = device;
  if (userAgentData?.mobile || /android|iphone|ipad|ipod/i.test(userAgent)) return true;
  // Some tablets claim to be Macs, but no Mac has a touch screen.
  return /mac/i.test(platform || userAgent) && maxTouchPoints > 1;
}

export const defaultRenderSettings = (device?: Device): RenderSettings => ({
  ...(isMobileRenderDevice(device) ? MOBILE_RENDER_SETTINGS : DEFAULT_RENDER_SETTINGS),
});

export const renderQualityChoices = (device?: Device): readonly Quality[] =>
  isMobileRenderDevice(device) ? MOBILE_CHOICES : DESKTOP_CHOICES;

/** Makes complete settings from stored ones; missing or unknown values get the device's defaults. */
export function normalizeRenderSettings(value?: unknown): RenderSettings {
  const { fps, quality } = (value ?? {}) as Partial<Record<keyof RenderSettings, unknown>>;
  const usual = defaultRenderSettings();
  return { fps: fps === 30 || fps === 60 ? fps : usual.fps, quality: isQuality(quality) ? quality : usual.quality };
}

export function effectiveRenderQuality(settings: Partial<RenderSettings>, device?: Device): Quality {
  const quality = isQuality(settings.quality) ? settings.quality : defaultRenderSettings(device).quality;
  return quality === 'ultra' && isMobileRenderDevice(device) ? 'fullhd' : quality;
}

/** Whether to draw fewer decorations. "low" is never a default, so it was the player's choice. */
export const reducedDecorations = (settings: Partial<RenderSettings>, prefersReducedMotion: boolean): boolean =>
  prefersReducedMotion || settings.quality === 'low';

/** Device pixels per CSS pixel for a view of that size. */
export function renderPixelRatio(
  settings: Partial<RenderSettings>,
  nativeRatio: number | undefined,
  width: number,
  height: number,
  device?: Device,
): number {
  const native = Math.max(1, Number(nativeRatio) || 1);
  const quality = effectiveRenderQuality(settings, device);
  // Only "ultra" exceeds the resolution of ordinary displays.
  const target = quality === 'ultra' ? Math.max(native, 1.5) : native;
  const [long, short] = limitFor(quality, width / Math.max(1, height) >= ULTRAWIDE);
  const [allowedWidth, allowedHeight] = width >= height ? [long, short] : [short, long];
  return Math.min(
    target,
    RENDER_QUALITY_DPR[quality],
    allowedWidth / Math.max(1, width),
    allowedHeight / Math.max(1, height),
  );
}

function limitFor(quality: Quality, ultrawide: boolean): Limit {
  if (ultrawide && quality === 'ultra') return ULTRAWIDE_ULTRA_LIMIT;
  if (ultrawide && quality === 'high') return ULTRAWIDE_HIGH_LIMIT;
  return RENDER_QUALITY_LIMITS[quality];
}

/*
 * Chooses the device kind to show beside a character's name and paints it as a small canvas icon.
 * The two steps are offered together as one painter: the first yields a platform or nothing, the
 * second takes a kind and a position. Each icon is drawn in its own coordinates from 0, 0, and the
 * canvas is shifted to the position beforehand.
 */
import {
  clientPlatformFromUserAgent,
  type ClientPlatform,
  normalizeClientPlatform,
} from '../../../../shared/people/client-platform.ts';
import type { Painter } from '../../../renderer/painters.ts';
import type { CharacterView } from '../../../renderer/surface.ts';

/** The icon beside a name that shows on which kind of device somebody plays. */

export { clientPlatformLabel } from '../../../../shared/people/client-platform.ts';

const HEIGHT = 22;

type Entity = Pick<CharacterView, 'kind' | 'clientPlatform'>;

/** The platform to show. For the own player the page knows it even if the server hasn't sent it. */
export function nameplatePlatform(
  { kind, clientPlatform }: Entity,
  { npc = false, self = false }: { npc?: boolean; self?: boolean } = {},
  agent: string = navigator.userAgent,
): ClientPlatform | undefined {
  // Whoever is an npc or has a kind gets no icon, even if a platform was sent.
  if (npc || kind) return undefined;
  // A valid sent value comes first. The user agent describes this device only, so another player
  // without a valid value gets no icon.
  return normalizeClientPlatform(clientPlatform) ?? (self ? clientPlatformFromUserAgent(agent) : undefined);
}

type Canvas = CanvasRenderingContext2D;
type Box = readonly [x: number, y: number, width: number, height: number, radius?: number];

/**
 * Fills the boxes in order, later ones over earlier ones. A pair of colours runs from top to
 * bottom of the whole icon, not of each box: one from y 5 to 16 shows only the shades between 5/22
 * and 16/22. Boxes thus share one light.
 */
function fill(c: Canvas, colour: string | readonly [string, string], ...boxes: Box[]): void {
  if (typeof colour === 'string') c.fillStyle = colour;
  else {
    const shade = c.createLinearGradient(0, 0, 0, HEIGHT);
    shade.addColorStop(0, colour[0]);
    shade.addColorStop(1, colour[1]);
    c.fillStyle = shade;
  }
  for (const [x, y, width, height, radius = 0] of boxes) {
    // Without a new path, each fill would paint the earlier boxes again.
    c.beginPath();
    c.roundRect(x, y, width, height, radius);
    c.fill();
  }
}

const METAL = ['#dfe3e6', '#7f8a94'] as const;
const BLUE = ['#85b9d2', '#284f75'] as const;
const GREEN = ['#81b99c', '#285c4c'] as const;

function drawBrowser(c: Canvas): void {
  fill(c, METAL, [3.5, 4.5, 15, 12.5, 1.6]);
  fill(c, ['#f4efe3', '#cfd5d8'], [4.5, 5.5, 13, 10.5, 0.8]);
  fill(c, '#3b5068', [4.5, 5.5, 13, 2.5]);
  fill(c, '#f0806c', [5.5, 6.2, 1, 1]);
  fill(c, '#f2b04c', [7.2, 6.2, 1, 1]);
  fill(c, '#6fcf9f', [8.9, 6.2, 1, 1]);
  fill(c, '#c9d6e2', [11.3, 6.3, 4.7, 0.7]);
  c.strokeStyle = '#284f75';
  c.lineWidth = 0.7;
  c.beginPath();
  c.arc(11.2, 12.2, 3.1, 0, 2 * Math.PI);
  // Jumps to where the ellipse begins, 11.2 + 1.2 = 12.4. Otherwise a line would join it to the
  // circle's end at 14.3.
  c.moveTo(12.4, 12.2);
  c.ellipse(11.2, 12.2, 1.2, 3.1, 0, 0, 2 * Math.PI);
  c.moveTo(8.2, 12.2);
  c.lineTo(14.2, 12.2);
  c.stroke();
  fill(c, '#8d93a3', [5.5, 9, 1.8, 0.6]);
}

function drawMonitor(c: Canvas): void {
  fill(c, METAL, [3.5, 3.5, 15, 11.5, 1.5]);
  fill(c, '#101828', [4.7, 4.7, 12.6, 8.1, 0.5]);
  fill(c, BLUE, [5.4, 5.4, 11.2, 6.7, 0.3]);
  fill(
    c,
    '#e3eef5',
    [6.1, 6, 8.8, 0.6],
    [9, 8, 1.8, 1.6],
    [11.3, 8, 1.8, 1.6],
    [9, 10, 1.8, 1.3],
    [11.3, 10, 1.8, 1.3],
  );
  fill(c, '#6fcf9f', [15.7, 13.4, 1, 1]);
  fill(c, '#e6fff2', [15.7, 13.4, 0.6, 0.6]);
  fill(c, METAL, [9.5, 15, 3, 2], [6.5, 17, 9, 1.6, 0.7]);
  fill(c, '#f4f6f7', [7.5, 17, 7, 0.5]);
}

/**
 * Returns a drawing function for the given screen colours, so the phones differ only in these;
 * android and mobile look the same.
 */
const drawPhone =
  (screen: readonly [string, string]) =>
  (c: Canvas): void => {
    fill(c, METAL, [6.5, 2.5, 9, 16.5, 1.8]);
    fill(c, '#0a0e17', [7.5, 3.5, 7, 14.5, 1.1]);
    fill(c, screen, [8, 5, 6, 11, 0.5]);
    fill(c, '#5a6472', [9.4, 3.8, 3.2, 1]);
    fill(c, '#f3ead9', [9, 7, 1.3, 1.3], [11.5, 7, 1.3, 1.3], [9, 9.5, 1.3, 1.3], [11.5, 9.5, 1.3, 1.3]);
    fill(c, '#8d93a3', [9.5, 16.7, 3, 0.6]);
    fill(c, '#f4f6f7', [6.5, 5, 0.6, 7]);
  };

const DEVICES: Readonly<Record<ClientPlatform, (c: Canvas) => void>> = {
  browser: drawBrowser,
  pc: drawMonitor,
  ios: drawPhone(BLUE),
  android: drawPhone(GREEN),
  mobile: drawPhone(GREEN),
};

/** Draws the icon, 22 pixels wide, aligned to whole pixels. */
export function drawClientPlatformBadge(c: Canvas, kind: string, x: number, y: number): void {
  // An unknown kind ends here, before the canvas is touched.
  const platform = normalizeClientPlatform(kind);
  if (!platform) return;
  // Saving and restoring undoes the shift and also the fill and line styles that the drawings set.
  c.save();
  c.translate(Math.round(x), Math.round(y));
  DEVICES[platform](c);
  c.restore();
}

export const PLATFORM_BADGES: Painter = { platform: nameplatePlatform, platformBadge: drawClientPlatformBadge };

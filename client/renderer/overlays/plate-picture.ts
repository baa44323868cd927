/*
 * Paints a described plate onto its own canvas and returns it with its measurements. `letter`
 * chooses the font and breaks the name into lines, then `paintPlate` adds up the widths of
 * padding, icon, badge, name and suffix before the canvas is made. The drawing functions walk
 * along the same offsets, so a width reserved here and the shape drawn into it must be changed
 * together. Measuring goes through one shared scratch context and therefore needs a document.
 */
import type { Banner } from '../../../shared/types/appearance.ts';
import { uiFont } from '../../kit/readable-type.ts';
import { translate as t } from '../../language/i18n.ts';
import { makeDrawing } from '../images/canvas.ts';
import { paintForScreen } from '../images/screen-picture.ts';
import { immutableRenderImage } from '../images/render-image.ts';
import { rowsOf } from '../painters.ts';
import { nameplateTitle, playerNameLines } from './nameplate-layout.ts';
import type { NameplatePlate } from './nameplate-layout.ts';
import type { Plate } from './plate-look.ts';

/**
 * Each further line of the name adds this to the height and to the baselines: a plate of 28
 * becomes 44 with two lines.
 */
const LINE = 16;

interface PlateColours {
  fill: string;
  stroke: string;
  /**
   * Either one colour or the stops of a vertical gradient.
   */
  title: string | readonly [stop: number, colour: string][];
}

/** Colours by priority: each property comes from the first matching row that has it. */
const COLOURS: readonly [fits: (plate: Plate) => boolean, colours: Partial<PlateColours>][] = [
  [({ event, npc }) => event && npc, { fill: '#302817ee', stroke: '#e0bd72', title: '#ffdf94' }],
  [
    ({ supporter }) => supporter,
    {
      fill: '#0e2733ef',
      stroke: '#70d8f3',
      title: [
        [0, '#f4ffff'],
        [0.48, '#a8f1ff'],
        [1, '#47a7dc'],
      ],
    },
  ],
  [
    ({ premium }) => premium,
    {
      stroke: '#b99357',
      title: [
        [0, '#fff0b8'],
        [0.5, '#f3d47d'],
        [1, '#c99b49'],
      ],
    },
  ],
  [({ selected }) => selected, { stroke: '#d8c18c' }],
  [({ npc }) => npc, { title: '#eddaaa' }],
  [({ self }) => self, { fill: '#15271ee8', stroke: '#8aab83', title: '#f0f3df' }],
  [() => true, { fill: '#101b17d9', stroke: '#6a796b90', title: '#dae5d4' }],
];

/**
 * `Object.assign` lets the last value win, so the matching rows are reversed to put the first one
 * last. A premium player's own plate takes stroke and title from the premium row but its fill from
 * the `self` row. The final row always matches, so no property stays empty.
 */
function coloursOf(plate: Plate): PlateColours {
  const fitting = COLOURS.filter(([fits]) => fits(plate)).map(([, colours]) => colours);
  return Object.assign({}, ...fitting.reverse()) as PlateColours;
}

/**
 * Each width includes the gap to the text: a group image is at most 40 wide plus 4, the creator
 * icon 18 plus 5.
 */
const ICON = { creator: 23, image: 44, emblem: 24 };
const DEVELOPER_WIDTH = 43;
const PLATFORM_WIDTH = 28;

/**
 * Must test in the same order as `drawIcon`. The room for a group image depends on its URL, not on
 * the loaded picture, so the plate keeps its size when the picture arrives.
 */
function iconWidth({ banner, groupImageUrl }: Plate): number {
  if (banner?.pattern === 'contentCreator') return ICON.creator;
  if (groupImageUrl) return ICON.image;
  return banner?.emblem ? ICON.emblem : 0;
}

/**
 * Without a document the module can still be loaded, but nothing can be measured.
 */
const scratch = typeof document === 'undefined' ? undefined : makeDrawing(1, 1).ctx;

function measureWith(font: string): (text: string) => number {
  return (text) => {
    // Set for each measurement, because measurers of different fonts share this context.
    scratch!.font = font;
    return scratch!.measureText(text).width;
  };
}

interface Lettering {
  lines: string[];
  /**
   * The font that `width` was measured with; the lines must be written in the same one.
   */
  font: string;
  width: number;
  suffixWidth: number;
}

function letter(plate: Plate): Lettering {
  const { event, npc, name, title, groupName, suffix, viewportWidth, developer, platform } = plate;
  const size = event ? 15 : 13;
  const font = uiFont(size, 600);
  const measure = measureWith(font);
  // The 10 is the gap that `writeTexts` leaves between name and suffix.
  const suffixWidth = suffix ? Math.ceil(measureWith(uiFont(11))(suffix)) + 10 : 0;
  // An NPC's title stays on one line and is shortened to fit. Only the other names shrink and
  // wrap.
  if (npc) {
    const lines = [nameplateTitle({ label: t(title), groupName }, measure, event ? 210 : 148)];
    return { lines, font, suffixWidth, width: Math.ceil(measure(lines[0]!)) };
  }
  const width = measure(name);
  // A name up to 148 wide keeps its size. At size 13, a width of 155 gives about 12.4, while 200
  // would give 9.6 and is held at 12.
  const smaller = uiFont(width > 148 ? Math.max(12, (size * 148) / width) : size, 600);
  // With a viewport of 390, a group image, the developer badge and a suffix of 40, the name gets
  // 320 - 20 - 44 - 43 - 40 = 173, or 145 beside a platform badge.
  const room =
    Math.min(320, viewportWidth - 16) -
    20 -
    iconWidth(plate) -
    (developer ? DEVELOPER_WIDTH : 0) -
    suffixWidth -
    (platform ? PLATFORM_WIDTH : 0);
  const fitted = measureWith(smaller);
  // At least 48 remains for the name even if the extras use up the room; the plate then exceeds
  // the limit.
  const lines = playerNameLines(name, fitted, Math.max(48, room));
  return { lines, font: smaller, suffixWidth, width: Math.ceil(Math.max(...lines.map(fitted))) };
}

export function paintPlate(plate: Plate, groupImage: HTMLImageElement | undefined): NameplatePlate {
  const lettering = letter(plate);
  const extra = (lettering.lines.length - 1) * LINE;
  const badge = plate.developer ? DEVELOPER_WIDTH : 0;
  // 20 is the padding of 10 on both sides. The second line isn't counted; it has to fit into what
  // the first one needs.
  const frameWidth = 20 + iconWidth(plate) + badge + lettering.width + lettering.suffixWidth;
  const width = frameWidth + (plate.platform ? PLATFORM_WIDTH : 0);
  const height = (plate.detail ? 48 : 28) + extra;
  const { theme, groupImageUrl, dpr } = plate;
  const canvas = paintForScreen(width, height, dpr, (ctx) => {
    ctx.textBaseline = 'alphabetic';
    const colours = coloursOf(plate);
    // A themed plate gets no frame here; the theme is handed on in the result.
    if (!theme) drawFrame(ctx, frameWidth, height, colours, plate.supporter ? 2 : 1);
    drawIcon(ctx, plate, groupImage);
    let x = 10 + iconWidth(plate);
    if (plate.developer) {
      drawDeveloperBadge(ctx, x);
      x += DEVELOPER_WIDTH;
    }
    writeTexts(ctx, plate, lettering, colours.title, x, frameWidth, extra);
    if (plate.platform)
      for (const draw of rowsOf('platformBadge')) draw(ctx, plate.platform, frameWidth + 6, 3 + extra / 2);
  });
  // `frameWidth` is returned beside `width` because the platform badge lies to the right of the
  // frame.
  return { canvas: immutableRenderImage(canvas), width, height, frameWidth, theme, groupImageUrl };
}

function drawFrame(
  ctx: CanvasRenderingContext2D,
  width: number,
  height: number,
  { fill, stroke }: PlateColours,
  line: number,
): void {
  ctx.beginPath();
  // A stroke is centred on its path. Moving the path in by half the line keeps the outer half from
  // being cut off at the canvas edge.
  ctx.roundRect(line / 2, line / 2, width - line, height - line, 6);
  ctx.fillStyle = fill;
  ctx.fill();
  ctx.strokeStyle = stroke;
  ctx.lineWidth = line;
  ctx.stroke();
}

function writeTexts(
  ctx: CanvasRenderingContext2D,
  { suffix, detail, event }: Plate,
  { lines, font, width }: Lettering,
  title: PlateColours['title'],
  x: number,
  frameWidth: number,
  extra: number,
): void {
  ctx.font = font;
  lines.forEach((line, i) => {
    const baseline = 19 + i * LINE;
    // The gradient is made anew for each line, from 12 above its baseline to 3 below, so every
    // line shows the full run of colours.
    ctx.fillStyle = typeof title === 'string' ? title : gradient(ctx, baseline - 12, baseline + 3, title);
    ctx.fillText(line, x, baseline);
  });
  ctx.font = uiFont(11);
  ctx.fillStyle = '#aebbab';
  // Half of the extra height centres the suffix beside a name of several lines: its baseline is 19
  // for one line and 27 for two.
  if (suffix) ctx.fillText(suffix, x + width + 10, 19 + extra / 2);
  if (!detail) return;
  ctx.fillStyle = event ? '#e5cca0' : '#b9d7c4';
  // Set only now, since the name and suffix above are placed by their left edge.
  ctx.textAlign = 'center';
  // The last argument squeezes a long text into the frame instead of letting it run out.
  ctx.fillText(detail, frameWidth / 2, 39 + extra, frameWidth - 16);
}

function gradient(
  ctx: CanvasRenderingContext2D,
  top: number,
  bottom: number,
  stops: readonly [number, string][],
): CanvasGradient {
  const colours = ctx.createLinearGradient(0, top, 0, bottom);
  for (const [stop, colour] of stops) colours.addColorStop(stop, colour);
  return colours;
}

function drawIcon(ctx: CanvasRenderingContext2D, plate: Plate, groupImage: HTMLImageElement | undefined): void {
  const { banner, groupImageUrl } = plate;
  if (banner?.pattern === 'contentCreator') drawCreatorIcon(ctx);
  else if (groupImageUrl) {
    // Until the picture is there, its reserved room stays empty.
    if (!groupImage) return;
    const { naturalWidth, naturalHeight } = groupImage;
    // Fits the picture into 40 by 20 and keeps its proportions: 64 by 64 is scaled by 0.3125 to 20
    // by 20 and drawn at x 20, y 4.
    const scale = Math.min(40 / naturalWidth, 20 / naturalHeight);
    const [width, height] = [naturalWidth * scale, naturalHeight * scale];
    ctx.imageSmoothingEnabled = true;
    ctx.imageSmoothingQuality = 'high';
    ctx.drawImage(groupImage, 10 + (40 - width) / 2, (28 - height) / 2, width, height);
  } else if (banner?.emblem) drawEmblem(ctx, banner, banner.emblem);
}

function drawCreatorIcon(ctx: CanvasRenderingContext2D): void {
  ctx.beginPath();
  ctx.roundRect(10, 6, 18, 16, 3);
  ctx.fillStyle = gradient(ctx, 6, 22, [
    [0, '#23414a'],
    [1, '#0d1f26'],
  ]);
  ctx.fill();
  ctx.strokeStyle = '#d4b56c';
  ctx.lineWidth = 1;
  ctx.stroke();
  ctx.fillStyle = '#f5efd9';
  ctx.beginPath();
  ctx.moveTo(16.5, 10);
  ctx.lineTo(22.5, 14);
  ctx.lineTo(16.5, 18);
  // Filling closes the open path, so two lines are enough for the triangle.
  ctx.fill();
}

function drawEmblem(ctx: CanvasRenderingContext2D, { color = '#827248', pattern }: Banner, emblem: string): void {
  const [left, top, width, height] = [5, 4, 22, 20];
  ctx.save();
  ctx.beginPath();
  ctx.roundRect(left, top, width, height, 4);
  ctx.globalAlpha = 0.4;
  ctx.fillStyle = color;
  ctx.fill();
  ctx.globalAlpha = 0.8;
  ctx.strokeStyle = color;
  ctx.lineWidth = 1;
  // Starts a new path so that the stroke doesn't outline the box. Without a known pattern the path
  // stays empty and nothing is stroked.
  ctx.beginPath();
  const [middle, bottom] = [left + width / 2, top + height];
  if (pattern === 'chevron') {
    ctx.moveTo(left + 3, bottom - 6);
    ctx.lineTo(middle, bottom - 2);
    ctx.lineTo(left + width - 3, bottom - 6);
  } else if (pattern === 'rays') {
    for (const end of [left + 3, middle, left + width - 3]) {
      ctx.moveTo(middle, bottom - 1);
      ctx.lineTo(end, top + 3);
    }
  }
  ctx.stroke();
  ctx.restore();
  // The letter needs full opacity and its own alignment; restoring afterwards brings back the
  // alphabetic baseline that `writeTexts` counts on.
  ctx.save();
  ctx.font = uiFont(14, 600);
  ctx.fillStyle = '#f3ead2';
  ctx.textAlign = 'center';
  ctx.textBaseline = 'middle';
  ctx.fillText(emblem, middle, top + height / 2 + 1, 18);
  ctx.restore();
}

function drawDeveloperBadge(ctx: CanvasRenderingContext2D, x: number): void {
  ctx.beginPath();
  // 37 wide, which leaves 6 of `DEVELOPER_WIDTH` as the gap before the name.
  ctx.roundRect(x, 6, 37, 16, 4);
  ctx.fillStyle = '#1d3a52';
  ctx.fill();
  ctx.strokeStyle = '#6fb7e8';
  ctx.lineWidth = 1;
  ctx.stroke();
  ctx.font = uiFont(10, 700);
  ctx.fillStyle = '#d6efff';
  ctx.fillText('✦ Dev', x + 4, 18);
}

/*
 * Draws short-lived chat bubbles around the name plates on a canvas. For each drawing the chat is
 * reduced to one message per sender, then each plate's text is shortened, given a free place and
 * painted. Every placed bubble joins the occupied boxes, so later ones avoid it. Shortened texts
 * are cached per canvas context, and their widths hold only for the font set before measuring.
 */
import type { ChatMessage, StateSnapshot } from '../../../shared/types/snapshot.ts';
import { uiFont } from '../../kit/readable-type.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { graphemes } from './graphemes.ts';

export interface ScreenBox {
  x: number;
  y: number;
  width: number;
  height: number;
}

type Chat = NonNullable<StateSnapshot['chat']>;

const SHOWN_MS = 5000;
const FADE_MS = 500;
const HEIGHT = 28;
const TEXT_WIDTH = 160;
const CACHED_TEXTS = 64;
const NARROW = 760;

/** The latest message of each player in the last five seconds. */
export function recentBubbles(chat: Chat, now: number): Map<string, ChatMessage> {
  const latest = new Map<string, ChatMessage>();
  for (const list of [chat['server'], chat['map']])
    for (const message of list ?? []) {
      const { at, sender } = message;
      // A message dated after now is left out, and one exactly five seconds old is already gone.
      if (at > now || now >= at + SHOWN_MS) continue;
      // At equal times the first message found stays, so the server list wins over the map list.
      if (at > (latest.get(sender.id)?.at ?? -Infinity)) latest.set(sender.id, message);
    }
  return latest;
}

const touch = (a: ScreenBox, b: ScreenBox, gap: number): boolean =>
  a.x < b.x + b.width + gap && b.x < a.x + a.width + gap && a.y < b.y + b.height + gap && b.y < a.y + a.height + gap;

/** Places a bubble above the name plate, or higher or below it if something else is there. */
export function placeBubble(
  plate: ScreenBox,
  boxWidth: number,
  width: number,
  height: number,
  occupied: readonly ScreenBox[],
): ScreenBox | undefined {
  const x = Math.min(width - 4 - boxWidth, Math.max(4, plate.x + plate.width / 2 - boxWidth / 2));
  // With a plate at y 200 and 20 high, the tries are 165, 131, 97 and then 227 below. The first
  // leaves 7 pixels to the plate, more than the gap of 4 demanded from occupied boxes.
  for (const y of [plate.y - 35, plate.y - 69, plate.y - 103, plate.y + plate.height + 7]) {
    const box = { x, y, width: boxWidth, height: HEIGHT };
    const inside = x >= 4 && x + boxWidth <= width - 4 && y >= 4 && y + HEIGHT <= height - 4;
    if (inside && !occupied.some((other) => touch(box, other, 4))) return box;
  }
  return undefined;
}

interface CutText {
  text: string;
  width: number;
}

let cutTexts = new WeakMap<CanvasRenderingContext2D, Map<string, CutText>>();
// Newly loaded fonts change the widths of letters, so all measured texts are dropped.
if (typeof document !== 'undefined') document.fonts?.addEventListener('loadingdone', () => (cutTexts = new WeakMap()));

function cutText(ctx: CanvasRenderingContext2D, text: string): CutText {
  let cache = cutTexts.get(ctx);
  if (!cache) cutTexts.set(ctx, (cache = new Map()));
  const known = cache.get(text);
  if (known) return known;
  const pieces = graphemes(text);
  let shown = '';
  let taken = 0;
  // Measured with the ellipsis, so that it still fits if the text is cut here.
  while (taken < pieces.length && ctx.measureText(`${shown}${pieces[taken]}…`).width <= TEXT_WIDTH)
    shown += pieces[taken++];
  if (taken < pieces.length) shown += '…';
  // The 18 pixels are the margins of 9 on both sides; drawBubble starts the text at 9.
  const cut = { text: shown, width: Math.ceil(ctx.measureText(shown).width) + 18 };
  cache.set(text, cut);
  trimOldest(cache, CACHED_TEXTS);
  return cut;
}

/** Draws recent messages above the players' name plates. */
export function drawChatBubbles(
  ctx: CanvasRenderingContext2D,
  chat: Chat | undefined,
  plates: readonly (ScreenBox & { id: string })[],
  width: number,
  height: number,
  now: number,
  selfId: string | undefined,
): void {
  if (!plates.length || !(chat?.['server']?.length || chat?.['map']?.length)) return;
  const messages = recentBubbles(chat, now);
  if (!messages.size) return;
  const occupied: ScreenBox[] = [...plates];
  const most = width <= NARROW ? 2 : 3;
  const own = plates.find(({ id }) => id === selfId);
  ctx.save();
  ctx.font = uiFont(12);
  ctx.textAlign = 'left';
  ctx.textBaseline = 'middle';
  // The player's own bubble is placed first, before others take the room or use up the limit.
  for (const plate of own ? [own, ...plates.filter((other) => other !== own)] : plates) {
    const message = messages.get(plate.id);
    // The occupied list starts with all plates, so the difference is the number of bubbles placed
    // so far.
    if (!message || occupied.length - plates.length >= most) continue;
    const cut = cutText(ctx, message.text);
    const box = placeBubble(plate, cut.width, width, height, occupied);
    if (!box) continue;
    occupied.push(box);
    // Full opacity until 4500 ms, then fading: at an age of 4750 ms it is 250 / 500 = 0.5.
    drawBubble(ctx, box, cut.text, Math.min(1, (SHOWN_MS - (now - message.at)) / FADE_MS));
  }
  ctx.restore();
}

function drawBubble(ctx: CanvasRenderingContext2D, box: ScreenBox, text: string, opacity: number): void {
  ctx.globalAlpha = opacity;
  ctx.fillStyle = '#f0eadbef';
  ctx.strokeStyle = '#655f50';
  ctx.lineWidth = 1;
  ctx.beginPath();
  ctx.roundRect(box.x, box.y, box.width, box.height, 7);
  ctx.fill();
  ctx.stroke();
  ctx.fillStyle = '#242c25';
  ctx.fillText(text, box.x + 9, box.y + 14);
}

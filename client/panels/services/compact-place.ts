/** What a small window must not cover. */
const HUD =
  '#player-card, #effect-rail, .topbar, .right-column, .touch-stick, .touch-tools, .bottom-hud, .mobile-tabs, #chat, #target-card, .boss-board';
const EDGE = 8;
const GAP = 4;

type Corner = readonly [x: number, y: number];

/** Beside the player's card, or else the first free place on the screen, row by row. */
function* corners(card: DOMRect, width: number): Generator<Corner> {
  yield [card.left, card.bottom + EDGE];
  yield [card.right + EDGE, card.top];
  for (let y = EDGE; y < innerHeight; y += 48) for (let x = 12; x < innerWidth; x += width + EDGE) yield [x, y];
}

/** Puts a small window where it covers nothing of the HUD; without such a place it stays where it is. */
export function placeBesideHud(window: HTMLElement): void {
  const { offsetWidth: width, offsetHeight: height } = window;
  const boxes = [...document.querySelectorAll(HUD)]
    .map((part) => part.getBoundingClientRect())
    .filter((box) => box.width);
  const isFree = ([x, y]: Corner): boolean =>
    x >= EDGE &&
    y >= EDGE &&
    x + width <= innerWidth - EDGE &&
    y + height <= innerHeight - EDGE &&
    boxes.every(
      ({ left, right, top, bottom }) =>
        x + width + GAP <= left || x >= right + GAP || y + height + GAP <= top || y >= bottom + GAP,
    );
  for (const corner of corners(document.querySelector('#player-card')!.getBoundingClientRect(), width)) {
    if (!isFree(corner)) continue;
    window.style.translate = `${corner[0]}px ${corner[1]}px`;
    return;
  }
}

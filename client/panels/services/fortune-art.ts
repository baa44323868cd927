import { own } from '../../../shared/kit/own.ts';
import { FORTUNE_CARDS } from '../../../shared/town/fortune-deck.ts';
import { type Markup, markup, NOTHING } from '../../kit/drawing/markup.ts';

type Rect = readonly [left: number, top: number, width: number, height: number];

interface Sheet {
  size: readonly [width: number, height: number];
  cards: Readonly<Record<string, Rect>>;
}

/** Pictures of the fortune cards, which are on four sheets; cards with a bonus are on the first two. */
// prettier-ignore
export const FORTUNE_SHEETS: Readonly<Record<string, Sheet>> = {
  'buff-01.png': { size: [1536, 1024], cards: {
    fool: [138, 8, 362, 492], magician: [540, 8, 388, 492], empress: [966, 8, 408, 492],
    emperor: [76, 517, 391, 483], chariot: [500, 517, 380, 483], strength: [910, 517, 370, 483],
  } },
  'buff-02.png': { size: [1024, 1536], cards: {
    wheel: [8, 8, 338, 727], temperance: [362, 8, 300, 727], star: [678, 8, 338, 727],
    sun: [8, 753, 338, 740], world: [362, 753, 300, 740], back: [686, 757, 318, 734],
  } },
  'debuff-01.png': { size: [1024, 1536], cards: {
    'high-priestess': [8, 7, 344, 753], hierophant: [365, 7, 327, 753], lovers: [703, 7, 313, 753],
    hermit: [8, 775, 331, 741], justice: [351, 775, 327, 741], 'hanged-man': [690, 775, 326, 741],
  } },
  'debuff-02.png': { size: [1024, 1536], cards: {
    death: [8, 7, 328, 701], devil: [349, 7, 325, 701], tower: [687, 7, 329, 701],
    moon: [8, 726, 326, 780], judgement: [347, 726, 329, 780],
  } },
};

/** The empty name plate at the lower edge of each card, where the page writes the translated name. */
const PLAQUE = { bottom: 18, height: 51 };

/** A card's picture, `width` pixels wide; nothing if the card has none. */
export function fortuneCardArt(id: string, width = 200): Markup {
  const found = Object.entries(FORTUNE_SHEETS).find(([, { cards }]) => own(cards, id));
  if (!found) return NOTHING;
  const [name, { size, cards }] = found;
  const [left, top, cardWidth, height] = cards[id]!;
  const scale = width / cardWidth;
  const card = FORTUNE_CARDS.find((one) => one.id === id);
  const style = [
    `width: ${width}px`,
    `height: ${height * scale}px`,
    `background-image: url(/assets/fortune-v1/${name})`,
    `background-size: ${size[0] * scale}px ${size[1] * scale}px`,
    `background-position: ${-left * scale}px ${-top * scale}px`,
    `padding-bottom: ${PLAQUE.bottom * scale}px`,
  ];
  return markup`<div role="img" aria-label="ภาพไพ่ ${id}" class="fortune-art" style="${style.join('; ')}"><b style="height: ${PLAQUE.height * scale}px">${card?.name}</b></div>`;
}

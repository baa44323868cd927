import { family } from '../../kit/output.ts';
import { blit, raster } from '../../kit/raster.ts';
import { tarotCard } from '../../places/tarot.ts';

type Rect = readonly [left: number, top: number, width: number, height: number];

/** The sizes of the sheets, and where each card is: the fortune teller's panel cuts them out there. */
const SHEETS: Record<string, readonly [width: number, height: number, cards: Record<string, Rect>]> = {
  'buff-01': [
    1536,
    1024,
    {
      fool: [138, 8, 362, 492],
      magician: [540, 8, 388, 492],
      empress: [966, 8, 408, 492],
      emperor: [76, 517, 391, 483],
      chariot: [500, 517, 380, 483],
      strength: [910, 517, 370, 483],
    },
  ],
  'buff-02': [
    1024,
    1536,
    {
      wheel: [8, 8, 338, 727],
      temperance: [362, 8, 300, 727],
      star: [678, 8, 338, 727],
      sun: [8, 753, 338, 740],
      world: [362, 753, 300, 740],
      back: [686, 757, 318, 734],
    },
  ],
  'debuff-01': [
    1024,
    1536,
    {
      'high-priestess': [8, 7, 344, 753],
      hierophant: [365, 7, 327, 753],
      lovers: [703, 7, 313, 753],
      hermit: [8, 775, 331, 741],
      justice: [351, 775, 327, 741],
      'hanged-man': [690, 775, 326, 741],
    },
  ],
  'debuff-02': [
    1024,
    1536,
    {
      death: [8, 7, 328, 701],
      devil: [349, 7, 325, 701],
      tower: [687, 7, 329, 701],
      moon: [8, 726, 326, 780],
      judgement: [347, 726, 329, 780],
    },
  ],
};

export default family<void>({
  parts: Object.keys(SHEETS),
  draw(name, out) {
    const [width, height, cards] = SHEETS[name]!;
    const sheet = raster(width, height);
    for (const [id, [left, top, w, h]] of Object.entries(cards)) blit(sheet, tarotCard(id, w, h), left, top);
    out.picture(`fortune-v1/${name}.png`, sheet);
  },
});

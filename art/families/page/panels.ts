import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { family, type Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { blit, bounds, crop, enlarge, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { Stage } from '../../kit/solid.ts';
import { NAMED, TOWNSPEOPLE } from '../../people/cast/cast-town.ts';
import { dressed, type Dress } from '../../people/worn/dress.ts';
import { FRAME, VIEW, figure } from '../../people/figure.ts';
import { chat } from '../../people/pose.ts';
import { facing } from '../../people/skeleton.ts';
import { portrait, talking } from '../../people/cast/townsfolk.ts';
import { vest } from '../../people/worn/wardrobe.ts';
import { drawCycle } from '../../people/doings/wheels.ts';
import { HOUSES } from '../../places/houses.ts';

/** Pictures of people and things in panels. */

const SURVIVOR: Dress = {
  build: 'woman',
  skin: 'tan',
  hair: ['ponytail', 'black'],
  top: 'amber',
  bottom: 'slate',
  worn: [vest(of.orange, 0.24)],
  back: ['radio', 'olive'],
};

const box = (picture: Raster): number[] => {
  const { left, top, right, bottom } = bounds(picture);
  return [left, top, right, bottom];
};

/** Only the mechanic's head and shoulders, as his picture is small. */
function bust(moment: number): Raster {
  const whole = figure(dressed(NAMED['garage-boy-v1']!), chat(moment), 'south-east', 1).develop();
  return enlarge(
    crop(whole, { left: FRAME.footX - 19, top: FRAME.footY - 98, right: FRAME.footX + 21, bottom: FRAME.footY - 42 }),
    2,
  );
}

const PARTS: Record<string, (out: Output) => void> = {
  merchant(out) {
    const look = dressed(TOWNSPEOPLE['npc-31']!);
    const still = portrait(look);
    out.picture('lui-merchant-v1/source.png', still);
    const frames = Array.from({ length: 16 }, (_, i) => portrait(look, chat(i / 16)));
    out.json('lui-merchant-v1/catalog.json', {
      reviewed: true,
      provider: ART_PROVIDER,
      source: SOURCE,
      frames: frames.map((frame, i) => out.picture(`lui-merchant-v1/talk/${i}.png`, frame).path),
      frameMs: 120,
      bounds: frames.map(box),
      sourceBounds: box(still),
    });
  },
  speakers(out) {
    const speaker = (dress: Dress, still: string, motion: string): void => {
      out.picture(still, portrait(dressed(dress)));
      talking(out, motion, dressed(dress), 40);
    };
    speaker(TOWNSPEOPLE['npc-39']!, 'training-coach-dialogue-v2/source.png', 'training-coach-dialogue-v2/motion');
    speaker(NAMED['courage-uncle-v1']!, 'courage-yard-v1/uncle.png', 'courage-yard-v1/uncle-motion');
  },
  garage(out) {
    const sheet = raster(5120, 112);
    for (let i = 0; i < 64; i++) blit(sheet, bust(i / 32), i * 80, 0);
    out.picture('garage-refresh-v2/portrait-sheet.png', sheet);
    const stage = new Stage(122, 100, VIEW, 60, 84);
    drawCycle(stage, { kind: 'scooter', body: of.jade, trim: of.silver }, facing('south-east'), [0, 0, 0], 1.4);
    out.picture(
      'garage-ui-v1/scooter-diamond-offer.png',
      crop(enlarge(stage.develop(), 2), { left: 0, top: 0, right: 243, bottom: 200 }),
    );
  },
  radio(out) {
    const still = raster(49, 100);
    blit(still, figure(dressed(SURVIVOR), chat(0.25), 'east').develop(), 22 - FRAME.footX, 97 - FRAME.footY);
    out.picture('hero-v2/rotations/east.png', still);
    out.picture('shelter-v2.png', HOUSES['shelter']!().finish().picture);
    out.picture('headquarters-refresh-v1/sergeant.png', portrait(dressed(TOWNSPEOPLE['npc-27']!)));
  },
};

export default family<void>({ parts: Object.keys(PARTS), draw: (part, out) => PARTS[part]!(out) });

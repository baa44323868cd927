import { ART_PROVIDER, type SkinRecord } from '../../../client/renderer/art-formats.ts';
import { PET_CATALOG, PREMIUM_PET_ID } from '../../tables.ts';
import { family, type Output } from '../../kit/output.ts';
import { blit, crop, enlarge, raster, bounds, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { beast, type Motion } from '../../beasts/beast.ts';
import { PETS } from '../../beasts/pets.ts';
import { dressed } from '../../people/worn/dress.ts';
import { FRAME, figure } from '../../people/figure.ts';
import type { Look } from '../../people/look.ts';
import { pickup } from '../../people/doings/pickup.ts';
import { type Direction } from '../../people/skeleton.ts';
import { eight, everyWay } from '../../people/cast/infected.ts';
import { GAITS } from '../../people/pose.ts';
import { Reel, type Shot } from '../../people/doings/reel.ts';
import { glow } from '../../kit/color.ts';
import { dinnerJacket } from '../../people/worn/wardrobe.ts';
import { of } from '../../kit/palette.ts';

/** Pets are drawn a little larger than life, so that they are seen beside their owners. */
const SIZE = 1.3;

/** The old gentleman is drawn at half size, with a larger head and jacket so that they are still visible. */
const SUIT: Look = {
  ...dressed(
    {
      skin: 'sickly',
      hair: ['part', 'grey'],
      top: 'umber',
      sleeves: 0.86,
      bottom: 'umber',
      shoes: 'coal',
      worn: [dinnerJacket(of.coal, of.paper, of.coral)],
    },
    glow(0xf3f0a8),
  ),
  build: { height: 1, shoulders: 1.3, belly: 1.2, hips: 1.2, limbs: 1.3, head: 1.36 },
};

/** Draws a pet, and returns the scale as well. Most are animals; one is an old man, and one a pickup truck. */
function picture(type: string, motion: Motion, way: Direction, nearer = 1): { shown: Raster; size: number } {
  const art = PET_CATALOG[type]!.artId ?? type;
  const animal = PETS[art];
  const size = (animal || art === 'companionPickup' ? SIZE : 0.5) * nearer;
  if (animal) return { shown: beast(animal, motion, way, size).develop(), size };
  if (art === 'companionPickup') return { shown: pickup(motion, way, size).develop(), size };
  const gait = GAITS.shamble;
  const pose = motion.step === undefined ? gait.rest : gait.step(motion.step);
  return { shown: figure(SUIT, pose, way, size).develop(), size };
}

type View = readonly [Motion, Direction];

/** Most animals are easiest to recognise from the side, with the face turned to the viewer. */
const SIDE: View = [{ glance: 1 }, 'west'];
/** Flat and sitting animals are drawn diagonally. */
const QUARTER: View = [{ glance: 0.35 }, 'south-west'];
const SITTINGS: Record<string, View> = {
  monitor: [{ glance: 0.2 }, 'south-west'],
  /** From the side of the raised paw. */
  luckyCat: [{ glance: -0.35 }, 'south-east'],
  whiteMedic: QUARTER,
  rat: [{ glance: 0.1 }, 'south-west'],
  oniu: QUARTER,
  [PREMIUM_PET_ID]: [{}, 'south'],
};

/** A portrait for cards, which small animals fill as much as large ones. */
function card(type: string): Raster {
  const [motion, way] = SITTINGS[type] ?? SIDE;
  const far = bounds(picture(type, motion, way).shown);
  /** The old gentleman is shown to the waist. */
  const high = type === PREMIUM_PET_ID ? 92 : 58;
  const nearer = Math.min(high / (far.bottom - far.top), 62 / (far.right - far.left));
  const { shown } = picture(type, motion, way, nearer);
  const whole = crop(shown, bounds(shown));
  const cut = type === PREMIUM_PET_ID ? crop(whole, { left: 0, top: 0, right: whole.width, bottom: 60 }) : whole;
  const square = raster(64, 64);
  blit(square, cut, Math.round((64 - cut.width) / 2), 61 - cut.height);
  return enlarge(square, 2);
}

export default family<SkinRecord>({
  parts: Object.keys(PET_CATALOG),
  draw(type, out: Output) {
    const reel = new Reel();
    const shoot = (motion: Motion, way: Direction): Shot => {
      const { shown, size } = picture(type, motion, way);
      return reel.add(shown, FRAME.footX * size, FRAME.footY * size);
    };
    const skin = {
      provider: ART_PROVIDER,
      sourceReviewed: true,
      idle: everyWay((way) => shoot({}, way)),
      walk: everyWay((way) => eight((i) => shoot({ step: i / 8 }, way))),
      idleAnimation: everyWay((way) => eight((i) => Object.assign(shoot({ breath: i / 8 }, way), { reviewed: true }))),
      idleFrameCount: 8,
    };
    out.picture(`pets-v1/${PET_CATALOG[type]!.artId ?? type}/front.png`, card(type));
    reel.file(out, `pets-v1/${type}.png`);
    const [, top, , bottom] = skin.idle.south.bounds;
    return { ...skin, height: bottom - top, worldHeight: bottom - top };
  },
  bind(skins, out) {
    out.json('pets-v1/catalog.json', { productionApproved: true, provider: ART_PROVIDER, source: SOURCE, skins });
  },
});

/*
 * Draws the body atlases of both genders, and one hair picture per gender, view and style. The
 * part `body` writes its atlases and returns nothing, while a gender part returns where each
 * hairstyle was stored, where its neck lies and how large it is. `bind` then joins the results of
 * the two genders into one hair catalogue.
 */
import type { RigHairCatalog } from '../../../client/rig-rework-v1/body/hair-head.ts';
import { RIG_HAIR_STYLES } from '../../../shared/town/rig-appearance.ts';
import { family } from '../../kit/output.ts';
import type { Raster } from '../../kit/raster.ts';
import type { HairStyle } from '../../people/look.ts';
import {
  arm,
  calf,
  foot,
  forearm,
  GENDERS,
  type Gender,
  hand,
  head,
  rear,
  thigh,
  trunk,
  upperArm,
} from '../../people/rig/rig-body.ts';
import { atlas, type RigView, VIEWS } from '../../people/rig/rig-cells.ts';
import { hairHead } from '../../people/rig/rig-hair.ts';

const BODY = 'rig-body-generated-v2';

/**
 * The order of this list is the order of the cells in the atlas, so a change here moves the limbs
 * for its readers. Head, trunk and foot depend on the view; the calf is the same for both genders.
 */
const partsOf = (gender: Gender, view: RigView): Raster[] => [
  head(gender, view),
  trunk(gender, view),
  upperArm(gender),
  forearm(gender),
  hand(gender),
  thigh(gender),
  calf(),
  foot(view),
];

type Heads = RigHairCatalog['heads'][Gender];

/** Bodies and hair of the live character rig. */
export default family({
  parts: ['body', ...GENDERS],
  draw(part, out): Heads | undefined {
    if (part === 'body') {
      const both = (cells: (gender: Gender) => Raster[]) => atlas(GENDERS.map(cells));
      for (const view of VIEWS) {
        // The east view is stored as `source-atlas.png`; the others keep their own names, such as
        // `south.png`.
        const name = view === 'east' ? 'source-atlas' : view;
        out.picture(
          `${BODY}/${name}.png`,
          both((gender) => partsOf(gender, view)),
        );
      }
      out.picture(
        `${BODY}/torso-clean.png`,
        both((gender) => VIEWS.map((view) => trunk(gender, view))),
      );
      out.picture(
        `${BODY}/rear-connected-v6.png`,
        both((gender) => [rear(gender, 'north-east'), rear(gender, 'north-west')]),
      );
      out.picture(
        `${BODY}/rest-arms-edge-v5.png`,
        both((gender) => [arm(gender, 'left'), arm(gender, 'right'), arm(gender, 'left'), arm(gender, 'right')]),
      );
      return undefined;
    }
    const gender = part as Gender;
    return Object.fromEntries(
      VIEWS.map((view) => [
        view,
        Object.fromEntries(
          RIG_HAIR_STYLES[gender].map(([style]) => {
            const { picture, neck } = hairHead(gender, style as HairStyle, view);
            const { path } = out.picture(`rig-hair-v1/${gender}/${view}/${style}.png`, picture);
            return [style, { path, neck, size: [picture.width, picture.height] as const }];
          }),
        ),
      ]),
    );
  },
  // The result of `body` is undefined and is ignored here, but both genders must have been drawn.
  bind({ male, female }, out) {
    out.json('rig-hair-v1/catalog.json', { heads: { male: male!, female: female! } } satisfies RigHairCatalog);
  },
});

import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { Bench } from '../../icons/bench.ts';
import { badge, draw, shrink, type Sign } from '../../icons/draw.ts';
import { EFFECTS, MENU, SYSTEMS, TECHNIQUES, TRADES } from '../../icons/emblems.ts';
import { plaque } from '../../icons/plaque.ts';
import { ramp } from '../../kit/color.ts';
import { family, type Output } from '../../kit/output.ts';
import { light, of, type Tone } from '../../kit/palette.ts';
import { enlarge, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';

/** Traces of pets, which players collect, in the colours of the animal's coat. */
const TRACES: Record<string, Sign> = {
  bangkaew: ['paw', 'paper', 'umber'],
  medicDog: ['paw', 'bone', 'coral'],
  monitor: ['scales', 'moss', 'olive'],
  luckyCat: ['paw', 'amber', 'paper'],
  raven: ['feather', 'coal', 'slate'],
  rat: ['paw', 'iron', 'rose'],
  armoredDog: ['paw', 'umber', 'steel'],
  whiteMedic: ['paw', 'paper', 'jade'],
};

const CELLS: Record<string, Tone> = {
  scooterBatteryCommon: 'steel',
  scooterBatteryRare: 'sky',
  scooterBatteryEpic: 'violet',
  scooterBatteryDivine: 'amber',
};

/** The charging post; `charge` is how many of its lamps are lit, and `bolt` whether current flows. */
function charger(cell?: Tone, charge = 0, bolt = false): Raster {
  const on = new Bench();
  on.box([0, 0, -24], 17, 11, 2.4, of.slate, 0.3)
    .box([0, 0, 1], 14, 8, 22, of.jade, 0.3)
    .box([0, 0, 24], 15, 9, 2, of.teal, 0.3);
  on.box([2.6, 8.4, 14], 8.4, 1, 5, of.coal, 0.3);
  for (let i = 0; i < 4; i++) on.dot([-1.4 + i * 3.2, 12, 14 - i * 0.35], i < charge ? light.jade : of.slate, 2, 5);
  on.box([2.6, 8.4, -5], 9.4, 1, 11, of.coal, 0.3);
  if (cell) {
    const tone = of[cell];
    on.box([3.4, 11, -6], 6.4, 2.4, 8, tone, 0.3)
      .box([4, 13.6, -6], 4, 0.6, 4, of.paper, 0.3)
      .tube([0, 11, 2.4], [0, 11, 3.4], 1.2, of.coral)
      .tube([6, 10, 2.4], [6, 10, 3.4], 1.2, of.coal);
    if (bolt)
      on.tube([6, 16, -2], [3, 16, -6], 0.9, light.warm)
        .tube([3, 16, -6], [6.4, 16, -6.6], 0.9, light.warm)
        .tube([6.4, 16, -6.6], [3.4, 16, -11], 0.9, light.warm);
  }
  const cable = of.orange;
  on.tube([15, 0, 8], [21, 2, -4], 1.4, cable)
    .tube([21, 2, -4], [18, 4, -18], 1.4, cable)
    .tube([18, 4, -18], [13, 5, -20], 1.4, cable)
    .box([15, 1, 10], 2.4, 2, 3, of.coal, 0.3);
  return on.picture(64, 3);
}

const lantern = (): Raster => badge('navy', ['lantern', 'amber', 'coral']);

const PARTS: Record<string, (out: Output) => void> = {
  menu(out) {
    const icons = Object.fromEntries(
      Object.entries(MENU).map(([key, sign]) => [
        key,
        { path: out.picture(`minimal-menu-pixellab-v2/${key}.png`, draw(sign)).path },
      ]),
    );
    out.json('minimal-menu-pixellab-v2/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      icons,
    });
    for (const key of ['group', 'journal']) out.picture(`minimal-menu-pixellab-v1/${key}.png`, draw(MENU[key]!));
    for (const [name, sign] of Object.entries(EFFECTS)) out.picture(`effect-icons-v1/${name}.png`, draw(sign));
    out.picture('duke-shop-v1/characterRename.png', draw(['tag', 'lemon', 'coral']));
    out.picture('brand/icon.png', lantern());
  },
  careers(out) {
    for (const [role, [tone, sign, skills]] of Object.entries(TRADES)) {
      out.picture(`survivor-skills-v2/${role}.png`, badge(tone, sign));
      for (const [skill, mark] of Object.entries(skills))
        out.picture(`survivor-skills-v2/${role}${skill}.png`, badge(tone, mark));
    }
    for (const [id, sign] of Object.entries(SYSTEMS)) out.picture(`survivor-skills-v2/${id}.png`, badge('slate', sign));
    for (const [id, sign] of Object.entries(TECHNIQUES))
      out.picture(`weapon-techniques-v1/${id}.png`, badge('navy', sign));
  },
  plates(out) {
    const [gold, ice] = [ramp(0xc99a45), ramp(0x6fb9dc)];
    out.picture('creator-nameplate-v2/plaque.png', plaque(gold, 0x0d2230, of.coral));
    out.picture('diamond-nameplate-v1/plaque.png', plaque(ice, 0x0c1d38, of.sky));
    for (let i = 0; i < 8; i++)
      out.picture(`diamond-nameplate-v1/motion/${i}.png`, plaque(ice, 0x0c1d38, of.sky, i / 7));
  },
  garage(out) {
    out.picture('ev-charging-v2/empty.png', charger());
    for (const [id, tone] of Object.entries(CELLS)) {
      out.picture(`ev-charging-v2/${id}.png`, charger(tone, 4));
      for (let i = 0; i < 8; i++)
        out.picture(`ev-charging-v2/${id}-motion-stable/${i}.png`, charger(tone, i % 5, i % 4 > 1));
    }
    for (const [id, sign] of Object.entries(TRACES))
      out.picture(`pet-traces-v1/${id}.png`, enlarge(shrink(draw(sign), 24), 2));
  },
};

export default family<void>({ parts: Object.keys(PARTS), draw: (part, out) => PARTS[part]!(out) });

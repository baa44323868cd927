/*
 * Draws the unarmed base bodies of players standing, walking and punching in each direction. Every
 * frame is filed as a picture and also remembered in `drawn`, from which `draw` packs the sheets.
 * `bind` then lists the skins by gender and joins the sheets of the bodies in one catalog.
 */
import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { family } from '../../kit/output.ts';
import { SOURCE } from '../../kit/record.ts';
import { packSheets, type SheetFrame } from '../../kit/sprite-sheets.ts';
import { eight, everyWay } from '../../people/cast/infected.ts';
import { hairPatches } from '../../people/heads/hair-patches.ts';
import { BODIES, PIVOT, playerFrame } from '../../people/player.ts';
import { STAND, punch, walk, type Pose } from '../../people/pose.ts';
import { DIRECTIONS, type Direction } from '../../people/skeleton.ts';

/**
 * The hair patches use these steps too: `STAND` and eight steps make rows of nine pictures, one
 * row for each direction.
 */
const STEPS = Array.from({ length: 8 }, (_, i) => walk(i / 8));

export default family({
  parts: Object.keys(BODIES),
  draw(id, out) {
    const { look } = BODIES[id]!;
    // Filled by `shot` as a side effect, in the order of the calls.
    const drawn: SheetFrame[] = [];
    const shot = (clip: string, pose: (i: number) => Pose) => (direction: Direction, i: number) => {
      const picture = playerFrame(look, pose(i), direction);
      const frame = out.picture(`player-bases-v1/${id}/${clip}/${direction}/${i}.png`, picture);
      drawn.push({ frame, picture });
      return { ...frame, pivot: PIVOT };
    };
    const idle = shot('idle', () => STAND);
    const step = shot('walk', (i) => STEPS[i]!);
    const blow = shot('attack', punch);
    // The order of the fields matters: `idle` is drawn first, so the standing frames are the first
    // `DIRECTIONS.length` entries of `drawn`, where the slices below expect them.
    const skin = {
      height: 175,
      idle: everyWay((way) => idle(way, 0)),
      walk: everyWay((way) => eight((i) => step(way, i))),
      attack: everyWay((way) => eight((i) => blow(way, i))),
      duration: everyWay(() => 760),
      hair: hairPatches(
        look,
        (other) => DIRECTIONS.flatMap((way) => [STAND, ...STEPS].map((pose) => playerFrame(other, pose, way))),
        1 + STEPS.length,
        `player-bases-v1/${id}/hair`,
        out,
      ),
    };
    /** Standing frames have a sheet of their own, as they are needed long before the others. */
    const [standing, moving] = [drawn.slice(0, DIRECTIONS.length), drawn.slice(DIRECTIONS.length)];
    const sheets = [
      ...packSheets(`player-bases-v1/${id}/standing`, standing, out),
      ...packSheets(`player-bases-v1/${id}/sheet`, moving, out),
    ];
    return { skin, sheets };
  },
  bind(parts, out) {
    out.json('player-bases-v1/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      scope: 'base-idle-walk-unarmed-attack',
      skins: Object.fromEntries(Object.entries(BODIES).map(([id, { gender }]) => [gender, parts[id]!.skin])),
      sheets: Object.values(parts).flatMap(({ sheets }) => sheets),
    });
  },
});

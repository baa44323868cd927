/*
 * Makes the parts that street views are put together from: buildings and props found by name,
 * standing people, small things on a site of their own, and ground textures. Buildings and small
 * things go through piece, people through standee, and both take x and y as a place in the view.
 * The ground exports are functions, so their rasters are drawn when a scene calls them.
 */
import { NAMED, TOWNSPEOPLE } from '../people/cast/cast-town.ts';
import { dressed } from '../people/worn/dress.ts';
import { FRAME, figure } from '../people/figure.ts';
import { STAND, chat } from '../people/pose.ts';
import type { Direction } from '../people/skeleton.ts';
import type { Raster } from '../kit/raster.ts';
import { lamp } from './fittings.ts';
import { cracks, earth, grass, paving } from './ground.ts';
import { TERRAIN } from './ground.ts';
import { FALLEN_HOUSES } from './fallen.ts';
import { HOUSES } from './houses.ts';
import { HUB } from './hub.ts';
import { PROPS } from './props.ts';
import { QUARTERS } from './quarters.ts';
import { siteOf } from './quarters/quarter.ts';
import { Site } from './site.ts';
import { STORY_HOUSES } from './story-houses.ts';
import { piece, standee, type Piece } from './vista.ts';

/** Houses, people and ground for views of the city. */

const built = (name: string): Site =>
  QUARTERS[name]
    ? siteOf(QUARTERS[name])
    : (STORY_HOUSES[name]?.build(0) ?? (HOUSES[name] ?? FALLEN_HOUSES[name] ?? HUB[name] ?? PROPS[name])!());

/**
 * A name is sought in the quarters, then the story houses, then the houses, fallen houses, hub and
 * props. The first match wins, and a name found nowhere throws.
 */
export const at = (name: string, x: number, y: number): Piece => piece(built(name), x, y);

/**
 * The phase has an effect only when talk is true, since STAND is used otherwise.
 */
export const person = (id: string, x: number, y: number, way: Direction = 'south', talk = false, phase = 0.25): Piece =>
  standee(
    figure(dressed((TOWNSPEOPLE[id] ?? NAMED[id])!), talk ? chat(phase) : STAND, way).develop(),
    FRAME.footX,
    FRAME.footY,
    x,
    y,
  );

/**
 * The site is 36 by 36, so a thing drawn at 18, 18 stands in its middle, as streetLamp does.
 */
export const small = (draw: (site: Site) => void, x: number, y: number): Piece => {
  const site = new Site(36, 36, 90, 20);
  draw(site);
  return piece(site, x, y);
};

export const streetLamp = (x: number, y: number): Piece => small((site) => lamp(site, 18, 18, 96), x, y);

export const ROAD = (): Raster => cracks(earth(128, 'asphaltvista', [0x39404f, 0x434b5c, 0x4f586a]), 'av', 7, 0x2a303d);
export const WALK = (): Raster => paving(128, 'walkvista', [0x6d6a70, 0x7c787c, 0x8c878a], 0x55525a, 16, 16, true, 0.2);
export const LAWN = (): Raster => grass(128, 'lawnvista', [0x3c5a44, 0x48694c, 0x5a7d58], [0xe8c86a, 0xd98a96]);
export const RIVER = TERRAIN['water-river']!;

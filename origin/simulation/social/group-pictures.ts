import { GROUP_PICTURE } from '../../../shared/people/group-appearance.ts';
import { createHash } from 'node:crypto';
import { own } from '../../../shared/kit/own.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import { refuse, type Game } from '../game.ts';
import type { Group } from './groups.ts';

/** Pictures that groups show beside their members' names. Each address contains a digest of its picture. */

export interface Hung {
  digest: string;
  png: string;
}

const { width: WIDTH, height: HEIGHT } = GROUP_PICTURE;
const PNG = /^data:image\/png;base64,([A-Za-z0-9+/]+={0,2})$/;
const SIGNATURE = '89504e470d0a1a0a';
/** Size of an uncompressed picture, with room for its header. */
const MOST_BYTES = WIDTH * HEIGHT * 4 + 4096;

const picturesOf = ({ city }: Game): Record<string, Hung> => (city.groupPictures ??= {});

/** Decodes an uploaded picture; undefined if its format or size isn't allowed. */
function pictureIn(address: unknown): Buffer | undefined {
  const [, base64 = ''] = typeof address === 'string' ? (PNG.exec(address) ?? []) : [];
  const png = Buffer.from(base64, 'base64');
  if (png.length < 33 || png.length > MOST_BYTES || png.toString('hex', 0, 8) !== SIGNATURE) return undefined;
  const [width, height] = [png.readUInt32BE(16), png.readUInt32BE(20)];
  return width && height && width <= WIDTH && height <= HEIGHT && height <= width ? png : undefined;
}

/** `charge` takes the price or returns why it can't; it is called last, so that a refused picture costs nothing. */
export function hangPicture(
  game: Game,
  group: Group,
  address: unknown,
  charge: () => CommandResult | undefined | void,
): CommandResult | undefined {
  const png = pictureIn(address);
  if (!png) return refuse(`รูปกลุ่มต้องเป็นภาพแนวนอนไม่เกิน ${WIDTH} × ${HEIGHT} px`);
  const digest = createHash('sha256').update(png).digest('hex');
  const image = `/api/group-image/${group.id}/${digest}.png`;
  if (group.banner.image === image) return undefined;
  const refused = charge();
  if (refused) return refused;
  picturesOf(game)[group.id] = { digest, png: png.toString('base64') };
  group.banner = { ...group.banner, image };
  return undefined;
}

export function dropPicture(game: Game, group: Group): void {
  delete picturesOf(game)[group.id];
  const { image: _, ...banner } = group.banner;
  group.banner = banner;
}

export function pictureOf(game: Game, groupId: string, digest: string): Buffer | undefined {
  const hung = own(picturesOf(game), groupId);
  return hung?.digest === digest ? Buffer.from(hung.png, 'base64') : undefined;
}

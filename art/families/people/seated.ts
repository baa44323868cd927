/*
 * Draws players sitting on the ground: the bodies with their region masks, each wearable thing as
 * a separate layer, and the samurai set as one finished picture. The work for a skin is split into
 * parts, and `bind` joins them again into two catalogues. Lists of frames follow the order of
 * `MOMENTS`, and position in that list is the link between a body, the layers worn on it and its
 * action. Changing the order in one place alone would put clothes on the wrong pose.
 */
import { REGIONS } from '../../../client/characters/body-regions.ts';
import { SEATED_FRAMES } from '../../../client/characters/seated/rest-pose.ts';
import type { SeatedFrame, SeatedPart } from '../../../client/characters/seated/seated-catalog.ts';
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../../client/renderer/art-formats.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { GARMENTS, SAKURA_ITEMS } from '../../tables.ts';
import { family, type Output } from '../../kit/output.ts';
import { blit, bounds, enlarge, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { packSheets, type SheetFrame } from '../../kit/sprite-sheets.ts';
import { BODIES, PIVOT, playerFrame } from '../../people/player.ts';
import type { Wear } from '../../people/rig/rig-pieces.ts';
import { SLOTS, WARDROBE } from '../../people/rig/rig-wardrobe.ts';
import { SEATED_CARGO, SEATED_CLIPS, regionMask } from '../../people/doings/seated.ts';
import { CARGO_PANTS } from '../../../client/characters/wearables/released-slots.ts';
import { gearLayer, mannequin } from '../../people/worn/worn-gear.ts';

/** Players resting on the ground: bodies, and everything that can be worn, fitted to each frame. */

type Action = keyof typeof SEATED_FRAMES;

const FACING = 'south-east';
const BODY_HEIGHT = 175;
const ACTIONS = Object.keys(SEATED_FRAMES) as Action[];
/**
 * One flat list, action by action, with names such as an action followed by `-0` and `-1`.
 * `byAction` later groups the frames by these names.
 */
const MOMENTS = ACTIONS.flatMap((action) => SEATED_CLIPS[action].map((pose, i) => ({ name: `${action}-${i}`, pose })));

/** Body armour is hardly wider than the body, as the game cuts it to the body's outline. */
const CLOSE = 0.3;
/**
 * Returns a copy, so the shared wardrobe entry keeps its own bulk and hem for other uses.
 */
const closeFitting = (wear: Wear): Wear => ({ ...wear, bulk: CLOSE, hem: undefined });

/**
 * The cargo trousers get a seated cut here, which replaces an entry of the same id in the
 * wardrobe.
 */
const GEAR: Readonly<Record<string, Wear>> = { ...WARDROBE, [CARGO_PANTS]: SEATED_CARGO };
const WORN = Object.keys(GEAR).filter((id) => !id.startsWith('fashion:'));
/**
 * An id without an entry in `GARMENTS` counts as trousers.
 */
const slotOf = (id: string): EquipmentKind => GARMENTS[id] ?? 'pants';
/**
 * Sorted by slot because `drawSamurai` paints in this order, with later slots covering earlier
 * ones. `filter` has made a new list, so sorting leaves `WORN` as it was.
 */
const WHOLE_SET = WORN.filter((id) => SAKURA_ITEMS[id]).sort(
  (a, b) => SLOTS.indexOf(slotOf(a)) - SLOTS.indexOf(slotOf(b)),
);
/**
 * Worn things are dealt out in turn over this many parts per skin: the ids at 0, 3 and 6 go to
 * share 0, those at 1, 4 and 7 to share 1.
 */
const SHARES = 3;

interface Drawn {
  sheets: SpriteSheetPage[];
  bodies?: Omit<SeatedFrame, 'parts'>[];
  parts?: Record<string, Omit<SeatedPart, 'frameSha256'>[]>;
  samurai?: FrameRecord[];
}

/** Writes the frames of one thing as files and on a sprite sheet. */
class Clip {
  private readonly frames: SheetFrame[] = [];
  private readonly folder: string;
  private readonly out: Output;

  constructor(folder: string, out: Output) {
    this.folder = folder;
    this.out = out;
  }

  /**
   * Stores the picture and remembers it for the sheet, which gives the callers the path and hash
   * they need for the catalogue.
   */
  file(name: string, picture: Raster): SheetFrame['frame'] {
    const frame = this.out.picture(`${this.folder}/${name}.png`, picture);
    this.frames.push({ frame, picture });
    return frame;
  }

  /**
   * Call this after the last `file`, as it packs just the frames remembered so far.
   */
  sheets = (): SpriteSheetPage[] => packSheets(`${this.folder}/sheet`, this.frames, this.out);
}

/**
 * The pivot is the same for each frame, and it is copied so that no two entries share one array.
 * The bounds are those of the visible pixels.
 */
const placed = (picture: Raster): Pick<SeatedFrame, 'pivot' | 'bounds'> => {
  const { left, top, right, bottom } = bounds(picture);
  return { pivot: [...PIVOT], bounds: [left, top, right, bottom] };
};

function drawBodies(skin: string, out: Output): Drawn {
  const { look } = BODIES[skin]!;
  const clip = new Clip(`sitting-realtime-v2/${skin}/body`, out);
  const bodies = MOMENTS.map(({ name, pose }) => {
    const picture = playerFrame(look, pose, FACING);
    // Masks are drawn from the same look, pose and facing as the picture, so they cover it
    // exactly. Their paths and hashes go into two tables keyed by region.
    const masks = REGIONS.map(
      (region) => [region, clip.file(`${name}-${region}`, regionMask(look, region, pose, FACING))] as const,
    );
    return {
      ...clip.file(name, picture),
      ...placed(picture),
      reviewed: true,
      appearanceMasks: Object.fromEntries(masks.map(([region, { path }]) => [region, path])),
      maskHashes: Object.fromEntries(masks.map(([region, { sha256 }]) => [region, sha256])),
    };
  });
  return { bodies, sheets: clip.sheets() };
}

function drawWorn(skin: string, ids: readonly string[], out: Output): Drawn {
  // The posed figures are made once and used for each id, since the pose doesn't depend on what is
  // worn.
  const figures = MOMENTS.map(({ name, pose }) => ({ name, figure: mannequin(skin, pose, FACING) }));
  const sheets: SpriteSheetPage[] = [];
  const parts = ids.map((id) => {
    const slot = slotOf(id);
    const wear = slot === 'armor' ? closeFitting(GEAR[id]!) : GEAR[id]!;
    const clip = new Clip(`sitting-realtime-v2/${skin}/${id}`, out);
    const frames = figures.map(({ name, figure }) => {
      const { path } = clip.file(name, enlarge(gearLayer(wear, figure), 2));
      // Armour with arms gets a second picture that shows the sleeves alone. For anything else
      // this value is falsy, and spreading it below adds no `motionPath`.
      const sleeves = slot === 'armor' && wear.arm && { arm: wear.arm, bulk: CLOSE };
      return {
        path,
        slot,
        z: SLOTS.indexOf(slot),
        reviewed: true,
        materialFit: true,
        ...(sleeves && { motionPath: clip.file(`${name}-sleeves`, enlarge(gearLayer(sleeves, figure), 2)).path }),
      };
    });
    sheets.push(...clip.sheets());
    return [id, frames] as const;
  });
  return { parts: Object.fromEntries(parts), sheets };
}

/** The whole set in one picture, in the order of its layers. */
function drawSamurai(skin: string, out: Output): Drawn {
  const samurai = MOMENTS.map(({ name, pose }) => {
    const picture = playerFrame(BODIES[skin]!.look, pose, FACING);
    const figure = mannequin(skin, pose, FACING);
    // The layers are painted onto the body itself, each doubled in size to match the picture.
    for (const id of WHOLE_SET) blit(picture, enlarge(gearLayer(WARDROBE[id]!, figure), 2), 0, 0);
    return filed(out, `sakura-sitting-v1/${skin}/${name}.png`, picture, placed(picture));
  });
  // These pictures are stored one by one, so there are no sheets to report.
  return { samurai, sheets: [] };
}

/** Groups the frames by action. */
const byAction = <T>(frames: readonly T[]): Record<Action, T[]> =>
  Object.fromEntries(
    ACTIONS.map((action) => [action, frames.filter((_, i) => MOMENTS[i]!.name.startsWith(action))]),
  ) as Record<Action, T[]>;

/**
 * Each skin has a part for the bodies, one for the samurai set and one per share of the worn
 * things. A space divides the skin from the rest, so a skin's name mustn't contain one.
 */
export default family<Drawn>({
  parts: Object.keys(BODIES).flatMap((skin) => [
    `${skin} bodies`,
    `${skin} samurai`,
    ...Array.from({ length: SHARES }, (_, i) => `${skin} ${i}`),
  ]),
  draw(part, out) {
    const [skin, what] = part.split(' ') as [string, string];
    if (what === 'bodies') return drawBodies(skin, out);
    if (what === 'samurai') return drawSamurai(skin, out);
    // Here `what` is the number of a share, and the remainder of an id's position decides whether
    // it belongs to it.
    return drawWorn(
      skin,
      WORN.filter((_, i) => i % SHARES === Number(what)),
      out,
    );
  },
  bind(drawn, out) {
    // The space after the skin keeps a skin whose name merely begins the same way from being
    // included.
    const ofSkin = (skin: string): Drawn[] =>
      Object.entries(drawn).flatMap(([part, made]) => (part.startsWith(`${skin} `) ? [made] : []));
    // The catalogues are keyed by gender, so they hold one skin for each; a second of the same
    // gender would replace the first.
    const skins = Object.entries(BODIES).map(([skin, { gender }]) => ({ gender, made: ofSkin(skin) }));
    // Joins body i with frame i of each worn thing, wherever that thing was drawn. The body's hash
    // is added at this point because the parts with worn things don't know it, and it records
    // which body the layer was fitted to.
    const dressed = ({ made }: (typeof skins)[number]): SeatedFrame[] =>
      made
        .flatMap(({ bodies }) => bodies ?? [])
        .map((body, i) => ({
          ...(body as SeatedFrame),
          parts: Object.fromEntries(
            made
              .flatMap(({ parts }) => Object.entries(parts ?? {}))
              .map(([id, frames]) => [id, { ...frames[i]!, frameSha256: body.sha256 }]),
          ) as SeatedFrame['parts'],
        }));
    out.json('sitting-realtime-v2/catalog.json', {
      version: 2,
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      direction: FACING,
      skins: Object.fromEntries(
        skins.map((skin) => [skin.gender, { ...byAction(dressed(skin)), bodyHeight: BODY_HEIGHT }]),
      ),
      sheets: Object.values(drawn).flatMap(({ sheets }) => sheets),
    });
    out.json('sakura-sitting-v1/catalog.json', {
      version: 1,
      source: SOURCE,
      direction: FACING,
      scope: 'sakura-full-set-sitting',
      visualReview: true,
      items: Object.fromEntries(WHOLE_SET.map((id) => [id, slotOf(id)])),
      skins: Object.fromEntries(
        skins.map(({ gender, made }) => [
          gender,
          { ...byAction(made.flatMap(({ samurai }) => samurai ?? [])), bodyHeight: BODY_HEIGHT },
        ]),
      ),
    });
  },
});

import {
  type WornClip,
  type WornSheet,
  WORN_DIRECTIONS,
  CLIPS,
  cellAddress,
  cutAddress,
  wornCell,
} from '../../../client/characters/worn-cells.ts';
import type {
  BaseChunk,
  PartChunk,
  RuntimeManifest,
  StandingParts,
} from '../../../client/characters/wearables/avatar-runtime.ts';
import type {
  Dot,
  LoosePart,
  WearableFrame,
  WearableLayer,
  WearablePart,
} from '../../../client/characters/wearables/catalog.ts';
import { PANTS_ART_IDS } from '../../../client/characters/wearables/pants-visuals.ts';
import { CARGO_PANTS, RELEASED_SLOTS } from '../../../client/characters/wearables/released-slots.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { Atlas } from '../../kit/atlas.ts';
import type { Filed, Output } from '../../kit/output.ts';
import type { Raster } from '../../kit/raster.ts';
import { attachment } from './attachments.ts';
import { PIVOT } from '../player.ts';
import { SLOTS } from '../rig/rig-wardrobe.ts';
import { DYED, baseColorOf, clothMask } from './worn-cuts.ts';

/** Writes the catalogue of worn items, frame by frame. Each layer is a cell of the item's own sheet. */

const ROOT = 'avatar-runtime-v1';
const UNARMED = 'unarmed';
const PISTOL = 'restoredPistol';

/** The clips in which players stand, walk and fight, with everything that they wear. */
export const AFOOT = ['stand', 'walk', 'attack', 'swing', 'reload'] as const satisfies WornClip[];
type Clip = (typeof AFOOT)[number];

/** Fists, knives and pistols are thrust forward. All other weapons come from above. */
const PUSHED = [UNARMED, 'kitchenKnife', 'surgicalKnife', PISTOL];
const WEAPONS = Object.keys(RELEASED_SLOTS).filter((id) => RELEASED_SLOTS[id] === 'weapon');
const WORN = [
  CARGO_PANTS,
  ...Object.keys(RELEASED_SLOTS).filter((id) => RELEASED_SLOTS[id] !== 'weapon' && !PANTS_ART_IDS.has(id)),
];

const DURATION = { idle: 1600, walk: 760, attack: 640, reload: 1000 };
type Action = keyof typeof DURATION;

const clipsOf = (pose: string): [Action, Clip][] => [
  ['idle', 'stand'],
  ['walk', 'walk'],
  ['attack', PUSHED.includes(pose) ? 'attack' : 'swing'],
  ...(pose === PISTOL ? ([['reload', 'reload']] as [Action, Clip][]) : []),
];

/** Pictures that an item has besides its own sheet, or instead of it. */
export interface Cuts {
  picture?: WornSheet;
  /** Masks of the cloth that can be dyed, and of skin that may show above a shoe. */
  dye?: WornSheet;
  gap?: WornSheet;
}

/** One body's share of the catalogue. */
export interface DressedBody {
  skin: string;
  /** By clip, direction and frame. */
  bodies: Record<string, Filed>;
  /** Where the right hand is, by cell. */
  hands: Dot[];
  sheets: Record<string, WornSheet>;
  cuts: Record<string, Cuts>;
  fingers: WornSheet;
  heads: WornSheet;
}

interface Moment {
  id: string;
  body: string;
  cell: number;
}

const momentsOf = (skin: string, clip: Clip, facing: number): Moment[] =>
  Array.from({ length: CLIPS[clip].length }, (_, i) => {
    const body = `${clip}/${WORN_DIRECTIONS[facing]}/${i}`;
    return { id: `${skin}/${body}`, body, cell: wornCell(clip, facing, i) };
  });

const everyMoment = (skin: string, clips: readonly Clip[]): Moment[] =>
  clips.flatMap((clip) => WORN_DIRECTIONS.flatMap((_, facing) => momentsOf(skin, clip, facing)));

function baseChunk({ skin, bodies, hands }: DressedBody, pose: string): BaseChunk {
  const used: Filed[] = [];
  const frame = ({ id, body, cell }: Moment): WearableFrame => {
    used.push(bodies[body]!);
    return { id, body: bodies[body]!.path, pivot: [...PIVOT], sockets: { rightHand: hands[cell]! }, parts: {} };
  };
  const clips = clipsOf(pose).flatMap(([action, clip]) =>
    WORN_DIRECTIONS.map((direction, facing) => {
      const frames = momentsOf(skin, clip, facing).map(frame);
      return [`${pose}/${action}/${direction}`, { frames, duration: DURATION[action], reviewed: true }] as const;
    }),
  );
  const fileHashes = Object.fromEntries(used.map(({ path, sha256 }) => [path, sha256]));
  return { clips: Object.fromEntries(clips), fileHashes };
}

function layersOf(body: DressedBody, id: string, slot: EquipmentKind, cell: number): WearableLayer[] {
  const { sheets, cuts, fingers, heads } = body;
  const { picture = sheets[id]!, dye, gap } = cuts[id] ?? {};
  const z = SLOTS.indexOf(slot);
  const path = cellAddress(picture, cell);
  if (slot === 'weapon')
    return [
      { path, z, role: 'weapon' },
      { path: cellAddress(fingers, cell), z: z + 1, role: 'fingers' },
    ];
  return [
    // Masks are fitted to the head that the cap's first layer shows.
    ...(id === 'cap' ? [{ path: cellAddress(heads, cell), z: -1 }] : []),
    {
      path,
      z,
      ...(dye && { dyeable: true, dyeMask: cellAddress(dye, cell) }),
      ...(gap && { mask: cellAddress(gap, cell) }),
      ...(slot === 'pants' && { mode: 'replace', mask: path }),
    },
  ];
}

/** Items that hang on people, by themselves: by item, and by the frame in which their wearer stands. */
interface Loose {
  sheet: Filed;
  parts: Record<string, Record<string, LoosePart>>;
}

function fileLoose(out: Output): Loose {
  const atlas = new Atlas(256);
  const path = `${ROOT}/loose.png`;
  const cut = (picture: Raster): string => cutAddress(`/assets/${path}`, [...atlas.add(picture), 0, 0]);
  const layer = (id: string, picture: Raster | undefined): WearableLayer | undefined => {
    const tone = DYED[id];
    return picture && { path: cut(picture), z: 0, ...(tone && { dyeMask: cut(clothMask(picture, tone)) }) };
  };
  const parts: Loose['parts'] = {};
  for (const id of WORN)
    for (const direction of WORN_DIRECTIONS) {
      const drawn = attachment(id, direction);
      if (drawn) (parts[id] ??= {})[`stand/${direction}/0`] = { on: layer(id, drawn.on), past: layer(id, drawn.past) };
    }
  return { sheet: out.picture(path, atlas.draw()), parts };
}

function partChunk(body: DressedBody, id: string, clips: readonly Clip[], loose?: Loose): PartChunk {
  const { skin, sheets, cuts, fingers, heads, hands } = body;
  const slot = id === CARGO_PANTS ? 'pants' : RELEASED_SLOTS[id]!;
  const { picture, dye, gap } = cuts[id] ?? {};
  const baseColor = baseColorOf(id);
  const alone = loose?.parts[id];
  const frames = everyMoment(skin, clips).map(({ id: frameId, body: moment, cell }): [string, WearablePart] => [
    frameId,
    {
      slot,
      frameId,
      layers: layersOf(body, id, slot, cell),
      reviewed: true,
      baseColor,
      ...(slot === 'weapon' && { grip: hands[cell]! }),
      ...(alone?.[moment] && { loose: alone[moment] }),
    },
  ]);
  const used = [
    picture ?? sheets[id],
    dye,
    gap,
    slot === 'weapon' && fingers,
    id === 'cap' && heads,
    alone && loose?.sheet,
  ];
  const fileHashes = Object.fromEntries(used.flatMap((sheet) => (sheet ? [[sheet.path, sheet.sha256]] : [])));
  return { id, frames: Object.fromEntries(frames), fileHashes };
}

/** All items on a standing person in one file, which is all that the rig needs. */
const standingParts = (body: DressedBody, loose: Loose): StandingParts =>
  Object.fromEntries(
    WORN.map((id) => {
      const { frames } = partChunk(body, id, ['stand'], loose);
      return [id, Object.fromEntries(Object.values(frames).map((part, facing) => [WORN_DIRECTIONS[facing]!, part]))];
    }),
  );

/** One file for each item serves all poses. The pose is part of its address, as the page loads chunks by pose. */
export function writeRuntime(dressed: readonly DressedBody[], out: Output): void {
  const loose = fileLoose(out);
  const skins = dressed.map((body): [string, RuntimeManifest['skins'][string]] => {
    const { skin } = body;
    const worn = WORN.map(
      (id) => [id, out.json(`${ROOT}/${skin}/${id}.json`, partChunk(body, id, AFOOT, loose)).path] as const,
    );
    const poses = [UNARMED, ...WEAPONS].map((pose) => {
      const base = out.json(`${ROOT}/${skin}/pose-${pose}.json`, baseChunk(body, pose));
      const parts = Object.fromEntries(worn.map(([id, path]) => [id, { path: `${path}?pose=${pose}` }]));
      if (pose !== UNARMED) {
        const clips = clipsOf(pose).map(([, clip]) => clip);
        parts[pose] = { path: out.json(`${ROOT}/${skin}/${pose}.json`, partChunk(body, pose, clips)).path };
      }
      return [pose, { base: { path: base.path }, parts }] as const;
    });
    const standing = out.json(`${ROOT}/${skin}/standing.json`, standingParts(body, loose)).path;
    return [skin, { canvas: [192, 192], bodyHeight: 175, poses: Object.fromEntries(poses), standing }];
  });
  out.json(`${ROOT}/catalog.json`, {
    productionApproved: true,
    scope: 'first-three-runtime',
    version: 1,
    skins: Object.fromEntries(skins),
  } satisfies RuntimeManifest);
}

/*
 * Draws people with special roles, whose parts are named `group/id`. The group selects the folder
 * and the form of the record: port defenders go through `portPerson`, while the others start from
 * the common sheet of `personSkin` and gain a baton attack, talking pictures or a story attack
 * where their group needs them. `bind` splits the results by the same prefix and writes one
 * catalog for each group.
 */
import { ART_PROVIDER, type FrameRecord, type SkinRecord } from '../../../client/renderer/art-formats.ts';
import { CANAL_NPCS } from '../../../shared/districts/canal77.ts';
import { FACTORY_STORY_NPCS } from '../../../shared/story/factory-story-npcs.ts';
import { CAMP_GUARDS } from '../../../shared/town/khlongtoei-camp.ts';
import { family, type Output } from '../../kit/output.ts';
import { bounds, crop } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { NAMED, TOWNSPEOPLE } from '../../people/cast/cast-town.ts';
import { dressed, type Dress } from '../../people/worn/dress.ts';
import { eight, everyWay, shooter } from '../../people/cast/infected.ts';
import { chat, swing } from '../../people/pose.ts';
import { Reel } from '../../people/doings/reel.ts';
import { personSkin, portrait, talking } from '../../people/cast/townsfolk.ts';

/** People outside the town: guards who strike back, people of the canal, and the quest givers of both stories. */

const GUARDS = CAMP_GUARDS.map(({ skinId }) => skinId!);
const CANAL = CANAL_NPCS.map(({ skinId }) => skinId);
/**
 * Chosen by prefix, so a new `dojo-` entry in `NAMED` is drawn and catalogued without a change
 * here.
 */
const DOJO = Object.keys(NAMED).filter((id) => id.startsWith('dojo-'));
const PORT = ['npc-port-guard', 'npc-port-prou'];

/**
 * An entry in `NAMED` takes precedence over one in `TOWNSPEOPLE` with the same id.
 */
const dressOf = (id: string): Dress => NAMED[id] ?? TOWNSPEOPLE[id]!;
/**
 * Counted from 0: the blow lands in the fifth of eight frames.
 */
const IMPACT = 4;

/** Draws a blow in every direction onto a separate sheet. */
function strikes(out: Output, path: string, id: string): Record<string, FrameRecord[]> {
  const reel = new Reel();
  const shoot = shooter(reel, dressed(dressOf(id)), 1);
  const made = everyWay((way) => eight((i) => shoot(swing(i), way)));
  reel.file(out, path);
  return made;
}

/** Records of the port's defenders have foot point and height instead of a pivot. */
function portPerson(out: Output, id: string): object {
  const folder = `port-npc-native-v1/${id}`;
  const look = dressed(dressOf(id));
  // Describes an uncropped picture of 192 × 192 with the feet at (96, 184). `turned` starts from
  // it and overwrites size and foot point.
  const whole = (file: { path: string; sha256: string }): FrameRecord => ({
    ...file,
    width: 192,
    height: 192,
    footX: 96,
    footY: 184,
    bodyHeight: 175,
  });
  /** Cropped, as the empty space around a figure takes three times the memory of the figure itself. */
  const turned = (name: string, pose: Parameters<typeof portrait>[1]) => (way: Parameters<typeof portrait>[2]) => {
    const shown = portrait(look, pose, way);
    // Cropping moves the origin, so the foot point must move with it. With a box starting at left
    // 60 and top 10, the feet go from (96, 184) to (36, 174); without this the figure would jump
    // from frame to frame.
    const box = bounds(shown);
    const figure = crop(shown, box);
    return {
      ...whole(out.picture(`${folder}/${name}/${way}.png`, figure)),
      width: figure.width,
      height: figure.height,
      footX: 96 - box.left,
      footY: 184 - box.top,
    };
  };
  return {
    source: whole(out.picture(`${folder}/source.png`, portrait(look))),
    talk: talking(out, `${folder}/talk`, look, 8).map(whole),
    idle: everyWay(turned('idle', undefined)),
    attack: everyWay((way) => eight((i) => turned(`attack-${i}`, swing(i))(way))),
    impact: everyWay(() => IMPACT),
  };
}

const parts = [
  ...GUARDS.map((id) => `camp/${id}`),
  ...CANAL.map((id) => `canal/${id}`),
  ...DOJO.map((id) => `dojo/${id}`),
  ...FACTORY_STORY_NPCS.map(({ skinId }) => `factory/${skinId}`),
  ...PORT.map((id) => `port/${id}`),
];

export default family<SkinRecord | object>({
  parts,
  draw(part, out) {
    // The id must not contain a slash, as what follows a second one would be dropped here.
    const [group, id] = part.split('/') as [string, string];
    if (group === 'port') return portPerson(out, id);
    const folder = {
      camp: 'camp-guards-v1',
      canal: 'canal77-cast-v2',
      dojo: 'dojo-story-npcs-v4',
      factory: 'factory-story-npcs-pixellab-v2',
    }[group]!;
    const skin = personSkin(out, `${folder}/${id}.png`, id, dressOf(id), { gesture: { south: [8, chat] } });
    // Portraits here are uncropped, so the bounds cover the whole file and the pivot is the foot
    // point in it.
    const still = {
      ...out.picture(`${folder}/${id}/source.png`, portrait(dressed(dressOf(id)))),
      bounds: [0, 0, 192, 192],
      pivot: [96, 184],
    };
    // The blow has a sheet of its own beside the skin's sheet, and guards keep the walk and idle
    // frames of `personSkin`.
    if (group === 'camp')
      return {
        ...skin,
        batonAttack: strikes(out, `${folder}/${id}-baton.png`, id),
        batonImpactFrame: everyWay(() => IMPACT),
      };
    if (group === 'canal') return skin;
    /** Conversations show whole files instead of parts of a sheet. */
    const south = talking(out, `${folder}/${id}/talk`, dressed(dressOf(id)), 8).map((file) => ({
      ...file,
      bounds: [0, 0, 192, 192],
      pivot: [96, 184],
    }));
    /** All frames of a skin must have the same scale. */
    const idle = everyWay((way) => ({
      ...still,
      ...out.picture(`${folder}/${id}/idle/${way}.png`, portrait(dressed(dressOf(id)), undefined, way)),
    }));
    // Values after `...skin` replace those from the sheet: idle and gesture now point to whole
    // files, and `walk` is emptied so that no frame of the sheet's scale is left in it.
    const spoken = { ...skin, source: still, height: 175, idle, walk: {}, gesture: { south }, storyFrameMs: 180 };
    if (group === 'dojo') return spoken;
    const outdoor = FACTORY_STORY_NPCS.find(({ skinId }) => skinId === id)!.outdoor;
    // Only quest givers marked as outdoor get attack pictures. For the others this is `undefined`,
    // and the spread below leaves the three attack fields out altogether.
    const storyAttack = outdoor
      ? eight((i) => ({
          ...out.picture(`${folder}/${id}/attack/${i}.png`, portrait(dressed(dressOf(id)), swing(i), 'south-east')),
          bounds: [0, 0, 192, 192],
          pivot: [96, 184],
        }))
      : undefined;
    return {
      ...spoken,
      gestureFrameCount: south.length,
      ...(storyAttack ? { storyAttack, storyAttackFrameCount: storyAttack.length, storyImpactFrame: IMPACT } : {}),
    };
  },
  bind(made, out) {
    // The slash belongs to the test, so a group whose name merely begins alike is not caught.
    // `camp/x` is stored as `x`, as the name and the slash are cut off.
    const group = (name: string): Record<string, object> =>
      Object.fromEntries(
        Object.entries(made)
          .filter(([part]) => part.startsWith(`${name}/`))
          .map(([part, skin]) => [part.slice(name.length + 1), skin]),
      );
    const flags = { reviewed: true, provider: ART_PROVIDER, source: SOURCE };
    out.json('camp-guards-v1/catalog.json', { ...flags, skins: group('camp') });
    out.json('canal77-cast-v2/catalog.json', { ...flags, skins: group('canal') });
    out.json('port-npc-native-v1/catalog.json', { ...flags, npcs: group('port') });
    out.json('factory-story-npcs-pixellab-v2/catalog.json', { ...flags, skins: group('factory') });
    /** The story's loader demands these values of `provider`. */
    const dojo = group('dojo');
    // Spreading makes a new record, so the one in `made` keeps its own `provider`.
    dojo['dojo-survivor-v1'] = { ...dojo['dojo-survivor-v1'], provider: 'OpenAI ImageGen' };
    out.json('dojo-story-npcs-v4/catalog.json', { ...flags, provider: 'Mixed', skins: dojo });
  },
});

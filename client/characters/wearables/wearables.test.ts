/*
 * Checks the way from worn gear to the frames that show it, on small catalogues built in memory.
 * The builders make frames and pieces with matching ids, and a test then spoils or adds one thing
 * and looks at what is reported. The loading test replaces `fetch` with replies from a shared
 * table that is filled again before each test, so it can remove a reply and put it back.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { Appearance } from '../../../shared/types/appearance.ts';
import { answering, person } from '../art.fixture.ts';
import { AvatarRuntime, type RuntimeManifest } from './avatar-runtime.ts';
import type { WearableFrame, WearablePart, WearablesCatalog, Wearer } from './catalog.ts';
import { auditLoadout, resolveRigFrame, RIG_DIRECTIONS, rigPlayback, selectionsFor } from './first-three-equipment.ts';
import { type KhomHoldCatalog, mergeKhomHold } from './khom-hold.ts';
import { outfitOf } from './outfit.ts';
import { firstThreeVisualEntity } from './visual-entity.ts';

/**
 * For a head piece these defaults pass the frame check, so a test changes just the field it is
 * about. `frameId` must equal the id of the frame that holds the piece.
 */
const part = (slot: string, frameId: string, more: Partial<WearablePart> = {}): WearablePart => ({
  slot,
  frameId,
  layers: [{ path: slot, z: 1 }],
  reviewed: true,
  baseColor: '#111111',
  ...more,
});

const frame = (id: string, parts: WearableFrame['parts'] = {}): WearableFrame => ({
  id,
  body: `${id}.png`,
  pivot: [96, 184],
  sockets: { rightHand: [50, 60] },
  parts,
});

/** A catalogue of one body with all clips of a pose. */
function catalogOf(pose: string, dress: (id: string) => WearableFrame['parts'], walk = 8): WearablesCatalog {
  // Makes one clip for each direction and action, such as `unarmed/walk/south` with the frames
  // `unarmed/walk/south/0` to `/7`. `dress` gets the full frame id, because the pieces it returns
  // have to carry it.
  const clips = RIG_DIRECTIONS.flatMap((direction) =>
    Object.entries({ idle: 1, walk, attack: 8 }).map(([action, length]) => {
      const key = `${pose}/${action}/${direction}`;
      const frames = Array.from({ length }, (_, i) => frame(`${key}/${i}`, dress(`${key}/${i}`)));
      return [key, { frames, duration: 800, reviewed: true }] as const;
    }),
  );
  const skin = { canvas: [192, 192] as [number, number], bodyHeight: 175, clips: Object.fromEntries(clips) };
  return { version: 1, productionApproved: true, scope: '', skins: { 'male-02': skin }, fileHashes: {} };
}

test('everybody is seen in what was drawn for its slot, under the name of its art', () => {
  // Goes through both steps, the renaming and the selection, so an expectation shows the final art
  // id and colour.
  const seen = (equipmentVisuals: object, more: object = {}) => {
    const visual = firstThreeVisualEntity(person({ equipmentVisuals, ...more }));
    return visual && selectionsFor(visual);
  };
  // A jacket has art, but for the armor slot, so on the head it is dropped. With no piece left
  // there is no visual at all.
  expect(seen({ weapon: { type: 'sakuraKatana' }, head: { type: 'jacket' } })).toBeUndefined();
  // For a cosmetic item the sprite of the fashion wins over `artId`: the result is `jacket`, not
  // `avatar-bomber`.
  expect(seen({ armor: { type: 'bomber', artId: 'avatar-bomber', cosmetic: true, color: '#222222' } })).toEqual({
    armor: { id: 'jacket', color: '#222222' },
  });
  const cargo = { appearance: { gender: 'female', pants: '#333333', parts: { pants: 'appearance-pants-cargo' } } };
  expect(seen({}, cargo)).toEqual({ pants: { id: 'appearance-pants-cargo', color: '#333333' } });
  // The worn trousers take the place of those in the look and do not inherit their colour #333333.
  expect(seen({ pants: { type: 'hunterTrousers' } }, cargo)).toEqual({
    pants: { id: 'appearance-pants-cargo', variant: 'hunterTrousers' },
  });
  // The same item fits as trousers and is dropped from the feet. Its colour is lost because the
  // material brings the cloth.
  expect(seen({ pants: { type: 'sakuraPants', color: '#444444' }, feet: { type: 'sakuraPants' } })).toEqual({
    pants: { id: 'appearance-pants-cargo', materialId: 'sakuraPants' },
  });

  const reloads = (type: string) =>
    firstThreeVisualEntity(person({ equipmentVisuals: { weapon: { type } }, action: { type: 'reload', at: 0 } }))
      ?.action;
  expect([reloads('crowbar'), reloads('restoredPistol')?.type]).toEqual([undefined, 'reload']);
});

test('a frame is refused for every piece that does not belong to it', () => {
  const fingers = { path: 'fingers', z: 2, role: 'fingers' };
  // The grip lies one pixel from the hand socket at [50, 60], which is still accepted; 61.5 in the
  // table is one and a half away and is refused. The fingers at z 2 must lie above the bat, so a
  // bat that is also at z 2 fails.
  const bat = (more: Partial<WearablePart>): WearablePart =>
    part('weapon', 'f', { grip: [50, 61], layers: [{ path: 'bat', z: 1 }, fingers], ...more });
  const faults = (worn: WearablePart, color?: string): string[] => {
    const catalog = catalogOf('unarmed', () => ({}));
    // The piece is only in the unarmed idle frame to the south, which is the one resolved for a
    // wearer without action or direction.
    catalog.skins['male-02']!.clips['unarmed/idle/south']!.frames = [frame('f', { thing: worn })];
    return resolveRigFrame(catalog, { skin: 'male-02', parts: { [worn.slot]: { id: 'thing', color } } }).missing;
  };
  // Piece, expected complaints and an optional colour. A dyeable layer without a mask passes in
  // #111111, its base colour, but cannot be shown in #222222.
  const table: [WearablePart, string[], string?][] = [
    [part('head', 'f'), []],
    [part('head', 'another'), ['head:thing']],
    [part('head', 'f', { layers: [] }), ['empty:thing']],
    [part('head', 'f', { reviewed: false }), ['review:thing']],
    [part('head', 'f', { layers: [{ path: 'a', z: 1, mode: 'replace' }] }), ['layer:thing']],
    [part('head', 'f', { layers: [{ path: 'a', z: 1, dyeable: true }] }), [], '#111111'],
    [part('head', 'f', { layers: [{ path: 'a', z: 1, dyeable: true }] }), ['dye:thing'], '#222222'],
    [bat({}), []],
    [bat({ grip: [50, 61.5] }), ['grip:thing']],
    [bat({ layers: [{ path: 'bat', z: 2 }, fingers] }), ['fingers:thing']],
  ];
  for (const [worn, missing, color] of table) expect(faults(worn, color)).toEqual(missing);
});

test('a look is shown when all its frames are whole, at the pace of its clips', () => {
  const cap: Wearer = { avatar: { skin: 'male-02' }, equipmentVisuals: { head: { artId: 'cap' } } };
  const dress = (id: string): WearableFrame['parts'] => ({ cap: part('head', id) });
  const whole = catalogOf('unarmed', dress);
  expect(auditLoadout(whole, cap).missing).toEqual([]);
  // Six walking frames instead of eight are reported as a fault of timing, although each frame has
  // its cap.
  expect(auditLoadout(catalogOf('unarmed', dress, 6), cap).missing).toContain('timing:walk/west');
  // Empties the last of eight attack frames. One bare frame is enough to fail the look, and it is
  // the only one named.
  whole.skins['male-02']!.clips['unarmed/attack/north']!.frames[7]!.parts = {};
  expect(auditLoadout(whole, cap).missing).toEqual(['attack/north/7: head:cap']);

  const clip = whole.skins['male-02']!.clips['unarmed/walk/south']!;
  const attack: Wearer = { action: { type: 'attack', at: 0, until: 800 } };
  // Eight frames in 800 ms give 100 ms each: 350 falls in frame 3, and 800 wraps round to frame 0.
  expect([350, 800].map((time) => rigPlayback({}, clip, time, 0))).toEqual([3, 0]);
  // An attack counts from its own start, so 400 gives frame 4 and 799 frame 7. At 800 it is over,
  // and the ordinary time of 100 gives frame 1.
  expect([0, 400, 799, 800].map((now) => rigPlayback(attack, clip, 100, now))).toEqual([0, 4, 7, 1]);
});

test('two who look alike share an outfit, whatever else they are', () => {
  // Each call makes a new gear record, so equal signatures come from equal content and not from
  // the cached outfit.
  const worn = (appearance: Appearance) =>
    outfitOf({ appearance, avatar: { skin: 'male-02' }, equipmentVisuals: { head: { artId: 'cap' } } }).signature;
  expect(worn({ gender: 'male' })).toBe(worn({ gender: 'male', rigHairId: 'crop' }));
  expect(worn({ gender: 'male' })).not.toBe(worn({ gender: 'male', pants: '#123456' }));
});

test('the club is added to the frames it was drawn on, and mirrored for strikes to the left', () => {
  const catalog = catalogOf('crowbar', (id) => ({ crowbar: part('weapon', id), cap: part('head', id) }));
  const { clips } = catalog.skins['male-02']!;
  // The club's frames repeat the ids and bodies of the crowbar's, which is how they are matched to
  // them.
  const held = Object.entries(clips).map(([key, { frames }]) => [
    key.replace('crowbar/', 'khomFaek/'),
    frames.map(({ id, body }) => ({ id, body, sockets: {}, parts: { khomFaek: part('weapon', id) } })),
  ]);
  const hold = (skin: KhomHoldCatalog['skins'][string]['clips']): KhomHoldCatalog => ({
    reviewed: true,
    fileHashes: { a: 'b' },
    skins: { 'male-02': { clips: skin } },
  });

  // One empty clip makes the whole hold unusable: no club clip is added, not even for the
  // directions that are complete.
  mergeKhomHold(catalog, hold({ ...Object.fromEntries(held), 'khomFaek/idle/east': [] }));
  expect(Object.keys(clips).some((key) => key.startsWith('khomFaek'))).toBe(false);
  mergeKhomHold(catalog, hold(Object.fromEntries(held)));
  const [left] = clips['khomFaek/attack/west']!.frames;
  // The strike to the west is the one to the east, mirrored. The pivot stays at 96 because that is
  // the middle of a canvas 192 wide.
  expect(left).toMatchObject({ id: 'crowbar/attack/east/0/khom-mirror-west', mirrorX: true, pivot: [96, 184] });
  expect(Object.keys(left!.parts)).toEqual(['cap', 'khomFaek']);
  // The cap is kept from the crowbar frame, but has to take the new frame id, or it would no
  // longer belong to the frame.
  expect(left!.parts.cap!.frameId).toBe(left!.id);
});

let served: Record<string, unknown>;
beforeEach(() => {
  served = {
    base: { clips: { 'unarmed/idle/south': { frames: [frame('f')] }, 'crowbar/idle/south': { frames: [frame('f')] } } },
    'cap?unarmed': { id: 'cap', frames: { f: part('head', 'f') }, fileHashes: { cap: 'digest' } },
    mask: { id: 'weldingMask', frames: { f: part('head', 'f') } },
  };
  // `served` is read at each request, so a reply removed during a test is missing from the next
  // request on.
  vi.stubGlobal(
    'fetch',
    vi.fn(async (path: string) => answering(served)(path)),
  );
  // Vitest runs the returned function after each test, which puts the real `fetch` back.
  return () => vi.unstubAllGlobals();
});

test('a look fetches its chunks once, with the cap that masks are fitted to, and tries again after a failure', async () => {
  const parts = { cap: { path: 'cap?unarmed' }, weldingMask: { path: 'mask' } };
  const skins = {
    'male-02': { canvas: [192, 192], bodyHeight: 175, poses: { unarmed: { base: { path: 'base' }, parts } } },
  };
  const catalog = catalogOf('none', () => ({}));
  const onChange = vi.fn();
  const manifest = { productionApproved: true, scope: '', version: 1, skins } as unknown as RuntimeManifest;
  const runtime = new AvatarRuntime(manifest, catalog, onChange);
  const wearing = (artId: string): Wearer => ({ avatar: { skin: 'male-02' }, equipmentVisuals: { head: { artId } } });

  // No chunk is listed for the crown, so the answer is false without a request.
  expect(await runtime.prepare(wearing('crown'))).toBe(false);
  expect(fetch).not.toHaveBeenCalled();
  const { mask } = served;
  delete served.mask;
  await expect(runtime.prepare(wearing('weldingMask'))).rejects.toThrow('โหลดข้อมูลชุดตัวละครไม่สำเร็จ');
  served.mask = mask;
  await Promise.all([runtime.prepare(wearing('weldingMask')), runtime.prepare(wearing('weldingMask'))]);
  // The first try asks for three chunks and fails on the mask. The two later calls run together
  // and add a single request, for the mask alone; base and cap are kept from the first try.
  expect(vi.mocked(fetch).mock.calls.map(([path]) => path)).toEqual(['base', 'mask', 'cap?unarmed', 'mask']);
  // The cap is ready without having been asked for, since it came along with the mask. Three
  // changes match the three chunks that arrived.
  expect([runtime.ready(wearing('weldingMask')), runtime.ready(wearing('cap')), onChange.mock.calls.length]).toEqual([
    true,
    true,
    3,
  ]);
  const { clips } = catalog.skins['male-02']!;
  expect(Object.keys(clips['unarmed/idle/south']!.frames[0]!.parts)).toEqual(['cap', 'weldingMask']);
  // Both clips have a frame with the id `f`, yet pieces loaded for the unarmed pose must not land
  // in the crowbar's.
  expect(clips['crowbar/idle/south']!.frames[0]!.parts).toEqual({});
  expect(catalog.fileHashes).toEqual({ cap: 'digest' });
});

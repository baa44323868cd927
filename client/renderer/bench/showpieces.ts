import { ROLE_SKILLS } from '../../../shared/careers/survivor-builds.ts';
import { resolveEquipmentVisuals } from '../../../shared/combat/equipment-visuals.ts';
import { WEAPON_SKILLS } from '../../../shared/combat/weapon-skills.ts';
import { BOSSES } from '../../../shared/enemies/bosses.ts';
import { EXPANSION_BOSS_SPECIALS, makeBossSpecial } from '../../../shared/enemies/expansion-boss-specials.ts';
import { AURAS } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { ActorAction } from '../../../shared/types/actors.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { levelBrush } from '../brush.ts';
import { rowsOf } from '../painters.ts';
import { Renderer } from '../renderer.ts';
import type { CharacterView } from '../surface.ts';

/** Measures all auras, glows and effects, each alone on the canvas. */

const MAP = 'shelter';
const PLACE = { x: 20, y: 18 };
const NOON = 10 * 60_000;
/** The ages at which effects are measured, in milliseconds. */
const AGES = [40, 300, 700, 1300];
const DRAWN = 4;
const ROUNDS = 5;
/** The first pass is distorted by compiling the code. */
const PASSES = 2;

interface Showpiece {
  name: string;
  wearer?: Partial<CharacterView>;
  enemy?: Partial<CharacterView>;
  event?: Partial<WorldEvent>;
}

const worn = (type: string, enhancement: number): Partial<CharacterView> => ({
  equipmentVisuals: resolveEquipmentVisuals({ inventory: [{ id: 'w', type }], equipment: { weapon: 'w' } }, ITEMS),
  wornEquipment: { weapon: { type, enhancement } },
});

const blow = (at: number): ActorAction => ({ type: 'attack', at, strikeAt: at + 250, until: at + 1250, facing: 0.6 });

/** Taken from the game's tables, so that new effects are measured too. */
const SHOWPIECES: readonly Showpiece[] = [
  { name: 'nothing' },
  ...Object.keys(AURAS).map((aura) => ({ name: `aura ${aura}`, wearer: { aura } })),
  { name: 'aura of supporters', wearer: { supporterAura: true } },
  { name: 'aura of creators', wearer: { creatorAura: true } },
  ...['buff', 'debuff'].map((horsePillEffect) => ({
    name: `horse pill ${horsePillEffect}`,
    wearer: { horsePillEffect },
  })),
  { name: 'protection after a journey', wearer: { warpProtected: true } },
  ...['Content Creator', 'Diamond Supporter'].map((creatorTitle) => ({ name: creatorTitle, wearer: { creatorTitle } })),
  ...['crowbar', 'nailedBat', 'sakuraKatana'].map((type) => ({ name: `glowing ${type}`, wearer: worn(type, 20) })),
  ...Object.keys(ROLE_SKILLS).map((skillId) => ({
    name: `skill ${skillId}`,
    event: { type: 'survivorAbility', skillId },
  })),
  ...Object.keys(WEAPON_SKILLS).map((skillId) => ({
    name: `technique ${skillId}`,
    event: { type: 'weaponTechnique', skillId, attackId: skillId, fromX: PLACE.x - 1, fromY: PLACE.y },
  })),
  ...Object.values(BOSSES).map(({ id, kind, skinId }) => ({ name: id, enemy: { bossId: id, kind, skinId, hp: 9 } })),
];

function snapshot({ wearer, enemy, event }: Showpiece, time: number, age: number): StateSnapshot {
  const at = time - age;
  const somebody = { ...PLACE, mapId: MAP, channel: 1, level: 1, hp: 100, maxHp: 100, facing: 0.6 };
  const self = { ...somebody, id: 'me', name: 'Me', inventory: [], equipment: {}, movement: {}, ...wearer };
  const special = enemy && EXPANSION_BOSS_SPECIALS[enemy.bossId!];
  const action = special
    ? { ...blow(at), special: makeBossSpecial(special, PLACE, { x: PLACE.x + 2, y: PLACE.y + 1 }) }
    : blow(at);
  const events = event ? [{ ...somebody, id: `${time}`, at, actor: 'me', target: 'me', ...event }] : [];
  const enemies = enemy ? [{ ...somebody, id: 'boss', action, ...enemy }] : [];
  return { time, self, players: [], enemies, citizens: [], pets: [], drops: [], events } as unknown as StateSnapshot;
}

export interface ShowpieceCost {
  name: string;
  ms: number;
}

/** The time that each adds to a frame with only its wearer; slowest first. */
export async function measureShowpieces(): Promise<ShowpieceCost[]> {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'display:block;width:1920px;height:1080px';
  document.body.append(canvas);
  const renderer = new Renderer(canvas, document.createElement('canvas'));
  await renderer.load();
  renderer.stopFrames?.();
  let time = NOON;
  renderer.setState(snapshot(SHOWPIECES[0]!, time, 0));
  while (!renderer.sceneReady) await pause(50);

  const dearestMoment = async (piece: Showpiece): Promise<number> => {
    let ms = 0;
    for (const age of AGES) {
      const state = snapshot(piece, (time += 5000), age);
      renderer.applyState(state);
      await renderer.avatar?.prepare(state.self as unknown as CharacterView);
      // The first drawing also loads pictures, which arrive a little later.
      drawAlone(renderer);
      await pause(30);
      ms = Math.max(ms, leastTimeOf(renderer));
    }
    return ms;
  };
  const costs = SHOWPIECES.map(({ name }): ShowpieceCost => ({ name, ms: Infinity }));
  for (let pass = 0; pass < PASSES; pass++)
    for (const [i, piece] of SHOWPIECES.entries()) costs[i]!.ms = Math.min(costs[i]!.ms, await dearestMoment(piece));
  const bare = costs[0]!.ms;
  return costs.map(({ name, ms }) => ({ name, ms: ms - bare })).toSorted((a, b) => b.ms - a.ms);
}

/** The shortest time of a frame. Reading a pixel waits until the canvas has really been drawn. */
function leastTimeOf(renderer: Renderer): number {
  let least = Infinity;
  for (let i = 0; i < ROUNDS; i++) {
    const began = performance.now();
    for (let n = 0; n < DRAWN; n++) drawAlone(renderer);
    renderer.ctx.getImageData(0, 0, 1, 1);
    least = Math.min(least, (performance.now() - began) / DRAWN);
  }
  return least;
}

const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Draws the wearer or the boss with their effects on an empty view. */
function drawAlone(stage: Renderer): void {
  const { ctx, width, height, state, avatar } = stage;
  const now = performance.now();
  levelBrush(stage);
  ctx.fillStyle = '#101c18';
  ctx.fillRect(0, 0, width, height);
  stage.characterLabels.length = stage.hitAreas.length = 0;
  stage.frameTime = now;
  for (const enemy of state!.enemies!) stage.drawCharacter(enemy as CharacterView, 0, now);
  if (!state!.enemies!.length) stage.drawCharacter(state!.self as unknown as CharacterView, 0, now);
  avatar?.paintEffects?.(ctx, stage, state!.time);
  for (const draw of rowsOf('effects')) draw(stage, state!.time, state!.time);
  stage.nameplates.draw(stage, stage.nameplates.place(stage.characterLabels, width, height));
}

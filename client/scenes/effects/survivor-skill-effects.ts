/*
 * Turns skill events of snapshots into visuals that last for a limited time. The follow hook hands
 * each snapshot to SurvivorSkillEffects.update, which keeps a queue of uses on the stage; the
 * drawing functions read that queue through active and don't change it. Once the sprite art has
 * loaded, flashes, glows and devices are painted with it. Until then flashes and devices are drawn
 * as glyphs, and the glow is left out.
 */
import { ROLE_SKILLS } from '../../../shared/careers/survivor-builds.ts';
import type { SurvivorRoleId } from '../../../shared/types/careers.ts';
import { own } from '../../../shared/kit/own.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { sameMap } from '../../../shared/world/world.ts';
import { CHARACTER_HEIGHT, characterHeight } from '../../renderer/character-size.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { CharacterView, Point, Stage } from '../../renderer/surface.ts';
import { traceDevice, traceSkill } from './skill-glyphs.ts';
import { SkillSpriteArt } from './skill-sprite-effects.ts';

/** Visual effects of career skills: flashes, a glow on protected people, and devices. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    survivorSkillEffects?: SurvivorSkillEffects;
  }
}

export const SKILL_EFFECT_LIMIT = 64;
export const SKILL_EFFECT_LIFETIME = 1050;
const AURA_LIFETIME = [1600, 6000] as const;
/**
 * Longer than the longest lifetime, 6000, so a key doesn't grow too old while its event could
 * still be added again.
 */
const REMEMBERED_MS = 10_000;
const REMEMBERED = 256;
const MARGIN = 60;

const COLOURS: Readonly<Record<SurvivorRoleId, string>> = {
  hunter: '#f2c781',
  medic: '#8ae4b5',
  engineer: '#e8cb8c',
  runner: '#9fd6f1',
  scavenger: '#c8db9a',
};
const NO_ROLE = '#9edabb';

/**
 * Turns lists of kinds by family into a lookup from kind to family. If a kind were listed twice in
 * one table, the last family would win.
 */
const table = (families: Readonly<Record<string, string>>): Readonly<Record<string, string>> =>
  Object.fromEntries(
    Object.entries(families).flatMap(([family, kinds]) => kinds.split(' ').map((kind) => [kind, family])),
  );

/** Animations by effect of a skill; others use that of their role. */
const SPRITES = table({
  medic: 'heal cleanse triage fieldkit recoveryzone supplyzone distribution',
  engineer: 'brace stabilize fieldrepair barricade trap decoy pulse',
  runner: 'dash evac disengage route team feint',
  scavenger: 'smoke',
});
const AURAS = table({
  recoveryaura: 'heal cleanse triage fieldkit',
  guardaura: 'brace stabilize fieldrepair precision evac disengage survey feint',
});
const WIDE = new Set(['cleave', 'pulse', 'smoke']);

export interface ShownSkill {
  id: string;
  kind: string;
  role: SurvivorRoleId;
  at: number;
  lifetime: number;
  position: Point;
  actor?: string;
  target?: string;
  /** Start of a dash. */
  from?: Point;
}

function lifetimeOf({ effect, durationMs }: (typeof ROLE_SKILLS)[string]): number {
  const [least, most] = AURA_LIFETIME;
  // The glow lasts as long as the skill within limits: a duration of 900 becomes 1600, 3000 stays,
  // and 9000 becomes 6000.
  return own(AURAS, effect) ? Math.min(most, Math.max(least, durationMs)) : SKILL_EFFECT_LIFETIME;
}

/**
 * Puts self in unchecked, so callers must make sure first that the snapshot has one.
 */
const peopleIn = ({ self, players = [], enemies = [] }: StateSnapshot): CharacterView[] =>
  [self, ...players, ...enemies] as CharacterView[];

const isPoint = (point: Partial<Point> | undefined): point is Point =>
  Number.isFinite(point?.x) && Number.isFinite(point?.y);

/** Uses of skills that are being shown. Events are repeated in several snapshots but count once. */
export class SurvivorSkillEffects {
  private queue: ShownSkill[] = [];
  /**
   * Times of events by key. The order of insertion matters, as the oldest keys are dropped first
   * when there are too many.
   */
  private seen = new Map<string, number>();
  /**
   * Positions of people in the previous snapshot, used as the start of a dash.
   */
  private places = new Map<string, Point>();
  private context = '';

  /**
   * The order matters: old entries go first, then events are added, and only then are the places
   * replaced, because add still needs those of the previous snapshot.
   */
  update(state: StateSnapshot): void {
    const now = Number(state.time) || 0;
    const { self } = state;
    // A missing channel counts as 1, so going from no channel to channel 1 doesn't clear the
    // effects.
    const context = self ? [self.id, self.mapId, self.channel ?? 1].join(':') : '';
    if (context !== this.context) {
      this.context = context;
      this.queue = [];
      this.seen.clear();
      this.places.clear();
    }
    this.queue = this.active(now);
    for (const [key, at] of this.seen) if (now - at > REMEMBERED_MS) this.seen.delete(key);
    if (!self) return;
    for (const event of state.events ?? []) this.add(event, state, now);
    // Keeps the entries added last, so a burst of events pushes out the earliest ones.
    this.queue = this.queue.slice(-SKILL_EFFECT_LIMIT);
    this.places = new Map(
      peopleIn(state)
        .filter((person) => sameMap(person, self))
        .map(({ id, x, y }) => [id, { x, y }]),
    );
    // With 300 keys this removes the first 44 and keeps the latest 256.
    for (const key of [...this.seen.keys()].slice(0, -REMEMBERED)) this.seen.delete(key);
  }

  private add(event: WorldEvent, state: StateSnapshot, now: number): void {
    const { type, at, actor, target } = event;
    const id = event.skillId ?? event.skill;
    const skill = own(ROLE_SKILLS, id);
    if (!skill || (type !== 'survivorAbility' && type !== 'hit') || !sameMap(state.self, event)) return;
    const lifetime = lifetimeOf(skill);
    // An event from the future is skipped without being remembered, so a repeat in a later
    // snapshot can still be shown when its time has come.
    if (!Number.isFinite(at) || at > now || now >= at + lifetime) return;
    // Events without an id are told apart by their content, so a repeat gets the same key.
    const key = event.id || [type, actor, target ?? '', id, at].join(':');
    const people = peopleIn(state);
    const find = (who?: string): Point | undefined => (who ? people.find((person) => person.id === who) : undefined);
    // A hit is shown where it happened. Other skills appear at the target's current place, or at
    // that of the event if the target isn't in the snapshot.
    const place = type === 'hit' ? event : (find(target) ?? event);
    // Returns before the key is stored, so an event without a usable place gets another chance
    // when it is repeated.
    if (this.seen.has(key) || !isPoint(place)) return;
    this.seen.set(key, at);
    const { effect: kind, role } = skill;
    // The previous place comes first because the current snapshot may already have the actor at
    // the end of the dash.
    const from = kind === 'dash' && actor ? (this.places.get(actor) ?? find(actor)) : undefined;
    this.queue.push({
      id: skill.id,
      kind,
      role,
      at,
      lifetime,
      position: { x: place.x, y: place.y },
      actor,
      target,
      ...(from && { from: { x: from.x, y: from.y } }),
    });
  }

  active(now: number): ShownSkill[] {
    // Checks the time itself, so drawing between two snapshots doesn't show effects that have just
    // ended. The start counts, the end doesn't.
    return this.queue.filter(({ at, lifetime }) => at <= now && now < at + lifetime);
  }
}

/**
 * For a use at 1000 with a lifetime of 1600, the progress at 1400 is 0.25.
 */
const progressOf = ({ at, lifetime }: ShownSkill, now: number): number =>
  Math.min(1, Math.max(0, (now - at) / lifetime));

/** Visibility of an effect: full if the player is involved, otherwise that of the people involved. */
function levelOf({ state, directionalVisibility }: Stage, { target, actor, position }: ShownSkill): number {
  const me = state!.self.id;
  // When the player acts on someone else, the visibility of that target decides.
  if (target === me || (actor === me && !target)) return 1;
  // Without directional visibility everything counts as fully visible.
  const seen = directionalVisibility?.alpha(`entity:${target ?? actor}`, position) ?? 1;
  if (seen >= 0.8) return 1;
  if (seen >= 0.5) return 0.65;
  return seen >= 0.2 ? 0.3 : 0;
}

interface Visible {
  skill: ShownSkill;
  level: number;
  /** On screen. */
  at: Point;
}

function visibleSkills(stage: Stage, now: number): Visible[] {
  const { width, height } = stage;
  return (stage.survivorSkillEffects?.active(now) ?? []).flatMap((skill) => {
    const at = stage.project(skill.position.x, skill.position.y);
    const outside = at.x < -MARGIN || at.y < -MARGIN || at.x > width + MARGIN || at.y > height + MARGIN;
    // Level 0 removes a skill from the list, whether it is off screen or hardly visible.
    const level = outside ? 0 : levelOf(stage, skill);
    return level ? { skill, level, at } : [];
  });
}

export function drawSurvivorSkillEffects(stage: Stage, now: number): void {
  if (!stage.state?.self) return;
  const visible = visibleSkills(stage, now);
  const { skillSpriteArt: art } = stage;
  if (art) for (const row of visible) paintClip(stage, art, row, now);
  else if (visible.length) drawGlyphs(stage, visible, now);
}

function paintClip(stage: Stage, art: SkillSpriteArt, { skill, level, at }: Visible, now: number): void {
  const { ctx, zoom, reduced } = stage;
  const { kind, role, target, actor, from } = skill;
  // The target stands for the effect, or the actor if there is no target, as in levelOf and the
  // glow.
  const person = peopleIn(stage.state!).find(({ id }) => id === (target ?? actor));
  // The glow follows the protected person.
  if (art.hasAuras && own(AURAS, kind) && person) return;
  const start = from && stage.project(from.x, from.y);
  // The picture is raised by half the person's height, or by half the usual height if the person
  // is unknown. Only a dash is turned, along its direction on screen.
  art.paint(ctx, {
    family: own(SPRITES, kind) ?? role,
    x: at.x,
    y: at.y - ((person ? characterHeight(person) : CHARACTER_HEIGHT) / 2) * zoom,
    zoom,
    progress: progressOf(skill, now),
    reduced,
    alpha: level,
    angle: start ? Math.atan2(at.y - start.y, at.x - start.x) : 0,
    size: WIDE.has(kind) ? 110 : 86,
  });
}

/** Draws all signs of a role with equal visibility as one path. */
function drawGlyphs(stage: Stage, visible: readonly Visible[], now: number): void {
  const { ctx, zoom: z, reduced: low } = stage;
  for (const [role, colour] of Object.entries(COLOURS))
    for (const level of [1, 0.65, 0.3]) {
      // Levels are compared exactly, so a new step in levelOf must also be added to the list
      // above, or its skills wouldn't be drawn.
      const batch = visible.filter((row) => row.skill.role === role && row.level === level);
      if (!batch.length) continue;
      ctx.save();
      ctx.beginPath();
      for (const { skill, at } of batch) {
        // Grows from 10 to 29 world pixels: halfway through it is 19.5. Reduced signs keep a fixed
        // 14.
        const r = low ? 14 * z : (10 + 19 * progressOf(skill, now)) * z;
        const from = skill.from && stage.project(skill.from.x, skill.from.y);
        traceSkill(skill.kind, { ctx, z, r, low, x: at.x, y: at.y - 16 * z, ground: at, from });
      }
      ctx.globalAlpha *= level * (low ? 0.65 : 0.7);
      ctx.strokeStyle = colour;
      ctx.lineWidth = Math.max(1, 1.8 * z);
      ctx.stroke();
      ctx.restore();
    }
}

/** Draws the glow of healing and protecting skills on a person; returns their number. */
export function drawSurvivorSkillAura(
  stage: Stage,
  entity: CharacterView,
  point: Point,
  now: number,
  height = characterHeight(entity),
): number {
  const { ctx, zoom, reduced, skillSpriteArt: art, survivorSkillEffects } = stage;
  if (!art?.hasAuras || !survivorSkillEffects) return 0;
  const shines = survivorSkillEffects
    .active(now)
    .filter(({ kind, target, actor }) => own(AURAS, kind) && (target ?? actor) === entity.id);
  // Several skills on one person are painted over each other, so their glows add up.
  for (const skill of shines)
    art.paint(ctx, {
      family: AURAS[skill.kind]!,
      x: point.x,
      y: point.y - 0.52 * height * zoom,
      zoom,
      progress: progressOf(skill, now),
      reduced,
      alpha: 0.42,
      size: 1.18 * height,
      stretchX: 0.78,
    });
  return shines.length;
}

const DEVICE_MS = 1800;

export function drawSurvivorDevice(stage: Stage, device: Point & { type?: string; skillId?: string }): void {
  const { ctx, zoom: z, reduced, skillSpriteArt: art, frameTime, state } = stage;
  const type = String(device.type);
  const role = own(ROLE_SKILLS, device.skillId)?.role;
  const { x, y } = stage.project(device.x, device.y);
  if (art) {
    // Repeats every 1800 ms, as a device has no progress of its own: a time of 4500 gives 0.5.
    const progress = ((frameTime ?? state?.time ?? 0) % DEVICE_MS) / DEVICE_MS;
    // The type of the device decides first, then the role of its skill, with engineer as the last
    // resort.
    const family = own(SPRITES, type) ?? role ?? 'engineer';
    const size = type === 'smoke' ? 112 : 78;
    art.paint(ctx, { family, x, y: y - 16 * z, zoom: z, progress, reduced, alpha: 0.85, size });
    return;
  }
  const colour = role ? COLOURS[role] : NO_ROLE;
  ctx.save();
  ctx.beginPath();
  ctx.strokeStyle = colour;
  // Appends two hex digits of opacity, 24 of 255 or about 9 percent, which works only while the
  // colours have six digits.
  ctx.fillStyle = `${colour}18`;
  ctx.lineWidth = Math.max(1, 1.5 * z);
  traceDevice(type, ctx, x, y, z, reduced);
  ctx.stroke();
  ctx.restore();
}

export const SKILL_EFFECTS: Painter = {
  follow(stage, state) {
    (stage.survivorSkillEffects ??= new SurvivorSkillEffects()).update(state);
    // Runs with each snapshot until the art is set, so loadActivityArt is called repeatedly while
    // loading takes place.
    if (!stage.skillSpriteArt)
      void stage.loadActivityArt('skill-sprite-art', async () => {
        stage.skillSpriteArt = await SkillSpriteArt.load();
      });
  },
  behind(stage, { entity, point, npc, enemy, now, worldHeight }) {
    // The glow is for players only, so others are passed over here.
    if (!npc && !enemy) drawSurvivorSkillAura(stage, entity, point, now, worldHeight);
  },
  effects: drawSurvivorSkillEffects,
  device: drawSurvivorDevice,
};

/*
 * Loads the reviewed enemy catalogues and paints each enemy from whichever of its pictures have
 * arrived. A paint call picks signature, attack or steps from the current action, asks for the
 * clips it would like, and meanwhile draws the nearest standing frame or another enemy's. Loaded
 * pictures live in one map by path, shared by painting, preparing and releasing. The set of clips
 * already asked for has to follow that map, or released clips would not be loaded again.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { own } from '../../shared/kit/own.ts';
import { Failures } from '../kit/loading/failures.ts';
import { ART_PROVIDER, type Facings, type FrameRecord, type SkinRecord } from '../renderer/art-formats.ts';
import { CHARACTER_HEIGHT } from '../renderer/character-size.ts';
import { type AttackPose, drawEnemyAttackCue, enemyAttackPose } from '../renderer/enemy-attack.ts';
import { type Direction, DIRECTIONS } from '../renderer/directions.ts';
import { sidesFrom } from '../renderer/facing.ts';
import { SceneImageRetention } from '../renderer/images/scene-image-retention.ts';
import type { EnemyPainter, Skinned } from '../renderer/painters.ts';
import { fetchSceneResource } from '../renderer/scene-catalog.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { drawFrame } from './draw-frame.ts';
import { signatureFrameIndex } from './expansion-boss-special-motion.ts';

/** Draws zombies and bosses from the sprites of their skin. */

const WALK_CYCLE = 1240;
/**
 * Both the check of a catalogue and the timing of a blow rely on this length, so the two must
 * change together.
 */
const ATTACK_FRAMES = 8;
/**
 * Frame of impact for skins that name none, counted from 0.
 */
const CONTACT = 3;
const START_UP_LANES = 6;

export interface EnemySkin extends SkinRecord {
  visualReview?: boolean;
  attackImpactFrames?: Facings<number>;
  attackImpactFrame?: number;
  attackDesignRevision?: string;
}

export interface BossSpecialClip {
  frames: Facings<FrameRecord[]>;
  impactFrames: Facings<number>;
  heights: Facings<number>;
}

export interface EnemyCatalog {
  skins: Record<string, EnemySkin>;
  specials?: Record<string, BossSpecialClip>;
}

/** Frames that are fetched together: a still, or one direction of a movement. */
type Clip = FrameRecord | FrameRecord[];

type EnemyView = Skinned & { bossId?: string };

/** Names the skin. Players who have turned into a boss have none of their own and look like the brute. */
const identityOf = ({ skinId, kind }: EnemyView): string | undefined =>
  skinId ?? (kind === 'boss' ? 'zombie-brute' : kind && `zombie-${kind}`);
/**
 * Differs from the identity above for a bare 'boss': this gives 'zombie-boss', not the brute, so
 * such an enemy doesn't borrow the brute's attack clip.
 */
const attackIdentity = ({ skinId, kind }: EnemyView): string | undefined => skinId ?? (kind && `zombie-${kind}`);

/**
 * The counts are alternatives: with 4 and 8, a clip of five frames fails. A missing clip, or a
 * frame without a path, fails as well.
 */
const withPaths = (frames: FrameRecord[] | undefined, ...counts: number[]): boolean =>
  !!frames && counts.includes(frames.length) && frames.every(({ path }) => path);

const everyDirection = (test: (direction: Direction) => boolean): boolean => DIRECTIONS.every(test);

const reviewed = ({ visualReview, provider, height }: EnemySkin): boolean =>
  visualReview === true && provider === ART_PROVIDER && (height ?? 0) > 0;

/**
 * Painting reads idle and walk frames of any direction without checking them, so a skin has to
 * pass here for all directions before it enters the catalogue.
 */
const isWhole = (skin: EnemySkin, walk: number[], attack: boolean): boolean =>
  reviewed(skin) &&
  everyDirection(
    (direction) =>
      !!skin.idle?.[direction]?.path &&
      withPaths(skin.walk?.[direction], ...walk) &&
      (!attack || withPaths(skin.attack?.[direction], ATTACK_FRAMES)),
  );

/**
 * Stricter than for the main list: attack frames and impact frames are required, and only names
 * that start with 'zombie-' may walk in four steps.
 */
const isExpansionSkin = (identity: string, skin: EnemySkin): boolean =>
  skin.attackDesignRevision === 'zombie-r2' &&
  isWhole(skin, identity.startsWith('zombie-') ? [4, 8] : [8], true) &&
  everyDirection((direction) => Number.isInteger(skin.attackImpactFrames?.[direction]));

async function readCatalog(path: string, message: string): Promise<any> {
  const reply = await fetchSceneResource(path, { cache: 'no-cache' });
  if (!reply.ok) throw new Error(message);
  return reply.json();
}

/** Undefined if the server has no catalogue of enemies. */
async function readAllEnemies(): Promise<EnemyCatalog | undefined> {
  const reply = await fetchSceneResource('/assets/zombies-v5/catalog.json', { cache: 'no-cache' });
  if (!reply.ok) return undefined;
  const found = ((await reply.json()) as EnemyCatalog).skins;
  // Incomplete skins of the main list are dropped quietly, whereas one in the expansion list below
  // stops the whole load.
  const skins = Object.fromEntries(Object.entries(found).filter(([, skin]) => isWhole(skin, [4, 8], false)));
  try {
    const extra = await readCatalog('/assets/zombie-gigi-v1/catalog.json', 'absent');
    const gigi = extra.skins['zombie-gigi'];
    // A catalogue without this entry makes the check throw, which the catch treats like a failed
    // request.
    if (isWhole(gigi, [8], true)) skins['zombie-gigi'] = gigi;
  } catch {
    // Only this enemy is missing.
  }
  if (!EXPANSION_RUNTIME_ENABLED) return { skins };

  const expansion = await readCatalog(
    '/assets/expansion-enemy-clips-v1/catalog.json',
    'Expansion enemy catalog unavailable',
  );
  for (const [identity, skin] of Object.entries(expansion.skins as Record<string, EnemySkin>)) {
    if (!isExpansionSkin(identity, skin)) throw new Error(`Incomplete reviewed enemy ${identity}`);
    // An expansion skin replaces one of the same name from the lists before it.
    skins[identity] = skin;
  }
  const signatures = await readCatalog(
    '/assets/expansion-boss-specials-v1/native-catalog.json',
    'Native boss signature catalog unavailable',
  );
  if (!signatures.complete || signatures.reviewedClips !== 60)
    throw new Error('Native boss signature animations incomplete');
  return { skins, specials: signatures.specials };
}

export class ZombiePainter implements EnemyPainter {
  readonly catalog: EnemyCatalog;
  readonly images: Map<string, Picture>;
  /**
   * While this is set, preparing an enemy without a skin first fetches the full catalogue.
   */
  deferredCatalog = false;
  /**
   * The request in progress or already answered, shared by preparations that overlap.
   */
  private fullCatalog: Promise<EnemyCatalog | undefined> | undefined;
  private readonly loading = new Map<string, Promise<Picture | undefined>>();
  /** Clips already asked for, each known by its catalogue record, and those that failed. */
  private readonly asked = new Set<Clip>();
  private readonly failures = new Failures<Clip>();
  private readonly retention = new SceneImageRetention<EnemyView>();

  /**
   * Keeps the given objects rather than copies; later loads add to them and the start-up check
   * removes skins.
   */
  constructor(catalog: EnemyCatalog, images = new Map<string, Picture>()) {
    this.catalog = catalog;
    this.images = images;
  }

  /**
   * With defer nothing is fetched and the catalogue starts empty. With lazy the catalogue is read
   * but no pictures are. Otherwise the standing frames are loaded too.
   */
  static async load({ lazy = false, defer = false } = {}): Promise<ZombiePainter> {
    if (defer) return new ZombiePainter({ skins: {}, specials: {} });
    const painter = new ZombiePainter((await readAllEnemies()) ?? { skins: {} });
    if (!lazy) await painter.loadStills();
    return painter;
  }

  /** Loads one standing frame of each enemy and removes enemies without one. */
  private async loadStills(): Promise<void> {
    const { skins } = this.catalog;
    const identities = Object.keys(skins);
    // Each group of six must finish before the next begins, so 14 enemies load as 6, 6 and 2.
    for (let from = 0; from < identities.length; from += START_UP_LANES)
      await Promise.all(
        identities.slice(from, from + START_UP_LANES).map(async (identity) => {
          // A failed picture arrives here as undefined, so it costs only this enemy and not the
          // start-up.
          if (!(await this.image(skins[identity]!.idle!.south!.path))) delete skins[identity];
        }),
      );
  }

  private skin(identity: string | undefined): EnemySkin | undefined {
    return own(this.catalog.skins, identity);
  }

  private special(identity: string | undefined): BossSpecialClip | undefined {
    return own(this.catalog.specials ?? {}, identity);
  }

  /**
   * Gives undefined instead of rejecting when a load fails. Calls for the same path share the
   * running task, and as the task is removed at the end, a later call can try again.
   */
  image(path: string): Promise<Picture | undefined> {
    const ready = this.images.get(path);
    if (ready) return Promise.resolve(ready);
    let task = this.loading.get(path);
    if (!task) {
      task = loadSprite(path)
        .then(
          (image) => {
            this.images.set(path, image);
            return image;
          },
          () => undefined,
        )
        .finally(() => this.loading.delete(path));
      this.loading.set(path, task);
    }
    return task;
  }

  /**
   * Loads what the given enemies need before a scene shows them: the south standing frame, or with
   * full every idle, walk, attack and signature frame. Unlike the loading done while painting, a
   * failed sprite makes this reject.
   */
  async prepareEntities(entities: readonly EnemyView[], { full = false } = {}): Promise<void> {
    const done = this.retention.begin(entities);
    try {
      if (this.deferredCatalog && entities.some((enemy) => !this.skin(identityOf(enemy)))) await this.readFullCatalog();
      const identities = new Set(entities.map(identityOf));
      // Keyed by path, so a picture that several clips use is loaded once.
      const frames = new Map<string, FrameRecord>();
      for (const identity of identities) {
        const skin = this.skin(identity);
        if (!skin) continue;
        const wanted = full
          ? [skin.idle, skin.walk, skin.attack, this.special(identity)?.frames]
          : [[skin.idle?.south]];
        // Flattening lets tables of single frames and tables of clips go through the same loop.
        for (const table of wanted)
          for (const frame of Object.values(table ?? {}).flat()) if (frame?.path) frames.set(frame.path, frame);
      }
      await Promise.all(
        [...frames.values()]
          .filter(({ path }) => !this.images.has(path))
          .map(async (frame) => this.images.set(frame.path, await loadSprite(frame))),
      );
    } finally {
      // Runs after failures as well, so that the retention opened above is closed in every case.
      done();
    }
  }

  private async readFullCatalog(): Promise<void> {
    this.fullCatalog ??= readAllEnemies();
    let found: EnemyCatalog | undefined;
    try {
      found = await this.fullCatalog;
    } finally {
      // Forget a failed request, so that the next preparation tries again.
      if (!found) this.fullCatalog = undefined;
    }
    // An answer without a catalogue counts as a failure here, although the reader returns
    // undefined for it and doesn't throw.
    if (!found) throw new Error('Enemy catalog unavailable');
    // Fills the existing skins object in place, so holders of the catalogue see the new enemies.
    Object.assign(this.catalog.skins, found.skins);
    this.catalog.specials = { ...this.catalog.specials, ...found.specials };
  }

  /**
   * Trims the pictures with the skins and signatures of these enemies as the records to go by, and
   * passes on the retention's result.
   */
  retainEntities(entities: readonly EnemyView[]): number {
    const released = this.retention.trim(this.images, entities, (enemy) => [
      this.skin(identityOf(enemy)),
      this.special(identityOf(enemy)),
    ]);
    // Released clips are loaded again when they are next needed.
    if (released) for (const clip of this.asked) if (!this.isHere(clip)) this.asked.delete(clip);
    return released;
  }

  private isHere(clip: Clip): boolean {
    return Array.isArray(clip) ? clip.every(({ path }) => this.images.has(path)) : this.images.has(clip.path);
  }

  /** Starts to load a clip; meanwhile others are shown. */
  private ask(clip: Clip | undefined): void {
    // Called on each paint, so a clip already asked for, or resting after a failure, must cost
    // nothing.
    if (!clip || this.asked.has(clip) || this.failures.rests(clip)) return;
    this.asked.add(clip);
    void Promise.all([clip].flat().map(({ path }) => this.image(path))).then((images) => {
      // One failed frame makes the whole clip count as failed. The frames that did arrive stay in
      // the map and aren't fetched again on the next try.
      if (images.every(Boolean)) return;
      this.asked.delete(clip);
      this.failures.add(clip);
    });
  }

  /**
   * Chooses the frame for a direction and time and starts the loads it depends on. The image is
   * undefined when no standing frame has loaded either; the result is undefined only without a
   * skin.
   */
  frame(
    enemy: EnemyView,
    direction = 'south',
    walking = false,
    time = 0,
  ): { skin: EnemySkin; frame: FrameRecord; image: Picture | undefined } | undefined {
    const identity = identityOf(enemy);
    const skin = this.skin(identity);
    if (!skin) return undefined;
    const facing = (DIRECTIONS as readonly string[]).includes(direction) ? direction : 'south';
    const idle = skin.idle![facing]!;
    const walk = skin.walk![facing]!;
    // The cycle lasts the same for any number of steps: at 311 ms, four steps give floor(1.003) =
    // 1. The remainder wraps later cycles, and negative times count as 0.
    const wanted = walking ? walk[Math.floor((Math.max(0, time) / WALK_CYCLE) * walk.length) % walk.length]! : idle;
    this.ask(idle);
    if (walking) this.ask(walk);
    // Fetched ahead, so that a signature is ready when it begins.
    this.ask(this.special(identity)?.frames[facing]);
    const frame = this.images.has(wanted.path) ? wanted : (this.still(skin, facing as Direction) ?? idle);
    return { skin, frame, image: this.images.get(frame.path) };
  }

  /** The standing frame for this direction, or for the nearest one that has loaded. */
  private still({ idle }: EnemySkin, direction: Direction): FrameRecord | undefined {
    // The order of the sides decides what is shown, since the first loaded one wins.
    for (const side of sidesFrom(direction)) {
      const frame = idle?.[side];
      if (frame && this.images.has(frame.path)) return frame;
    }
    return undefined;
  }

  /** Another enemy's frame, while none of this one has loaded, say of a player who has just become a monster. */
  private standIn(direction: Direction): ReturnType<ZombiePainter['frame']> {
    for (const skin of Object.values(this.catalog.skins)) {
      const frame = this.still(skin, direction);
      if (frame) return { skin, frame, image: this.images.get(frame.path) };
    }
    return undefined;
  }

  /**
   * Tries the most specific picture first and falls back to steps. False means that nothing could
   * be drawn, so the caller still has to show the enemy in some other way.
   */
  paintReady(
    ctx: CanvasRenderingContext2D,
    enemy: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
  ): boolean {
    const { action } = enemy;
    const walking = !!enemy.walking;
    if (action?.special && now >= action.at && now < (action.until ?? 0))
      return (
        this.paintSignature(ctx, enemy, x, y, height, direction, now) ||
        this.paintSteps(ctx, enemy, x, y, height, direction, walking, time)
      );
    // The run ends exactly at the strike, from where the attack takes over. A missing start or
    // strike time makes the test false.
    const charging =
      action?.skill === 'charge' && now >= (action.charge?.startsAt ?? Infinity) && now < (action.strikeAt ?? 0);
    const pose = charging ? undefined : enemyAttackPose(action, now, direction);
    const skin = this.skin(attackIdentity(enemy));
    if (pose && skin?.attack?.[direction] && this.paintAttack(ctx, skin, pose, x, y, height, direction)) return true;
    // Enemies without attack frames play one walk cycle instead.
    if (pose && !pose.preparing)
      return this.paintSteps(ctx, enemy, x, y, height, direction, true, pose.recovery * WALK_CYCLE, pose);
    // An enemy still winding up without an attack clip gets here with its pose, and stands unless
    // it was walking.
    return this.paintSteps(ctx, enemy, x, y, height, direction, charging || walking, time, pose);
  }

  private paintSteps(
    ctx: CanvasRenderingContext2D,
    enemy: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    walking: boolean,
    time: number,
    pose?: AttackPose,
  ): boolean {
    // This local name hides the imported helper of the same name within the method.
    const own = this.frame(enemy, direction, walking, time);
    const found = own?.image ? own : this.standIn(direction);
    if (!found?.image) return false;
    const { skin, frame, image } = found;
    const size = height / skin.height!;
    if (!pose) {
      drawFrame(ctx, frame, image, x, y, size);
      return true;
    }
    // Requested during the wind-up already, because the strike will play these steps.
    this.ask(skin.walk?.[direction]);
    const scale = height / CHARACTER_HEIGHT;
    drawEnemyAttackCue(ctx, x, y, scale, pose);
    ctx.save();
    // Moves the origin to the enemy's position first, so that the tilt turns around that point and
    // not around the canvas corner. The frame is therefore drawn at 0, 0.
    ctx.translate(x + pose.x * scale, y + pose.y * scale);
    ctx.rotate(pose.tilt);
    drawFrame(ctx, frame, image, 0, 0, size);
    ctx.restore();
    return true;
  }

  /** Times the frames so that the one of contact appears when the server applies the hit. */
  private paintAttack(
    ctx: CanvasRenderingContext2D,
    skin: EnemySkin,
    pose: AttackPose,
    x: number,
    y: number,
    height: number,
    direction: Direction,
  ): boolean {
    const attack = skin.attack![direction]!;
    const idle = skin.idle![direction]!;
    this.ask(attack);
    this.ask(idle);
    // The impact of this direction goes before that of the whole skin, and the constant comes
    // last.
    const contact = skin.attackImpactFrames?.[direction] ?? skin.attackImpactFrame ?? CONTACT;
    // With contact at 3, half of the wind-up gives floor(1.5) = 1 and its end stays at 2. Half of
    // the recovery gives 3 + floor(2.5) = 5, and its end is held at 7.
    const index = pose.preparing
      ? Math.min(contact - 1, Math.floor(pose.progress * contact))
      : Math.min(ATTACK_FRAMES - 1, contact + Math.floor(pose.recovery * (ATTACK_FRAMES - contact)));
    // A contact of 0 would give -1 during the wind-up, so the index is raised to 0.
    const wanted = attack[Math.max(0, index)];
    const frame = wanted && this.images.has(wanted.path) ? wanted : this.still(skin, direction);
    const image = frame && this.images.get(frame.path);
    if (!image) return false;
    drawEnemyAttackCue(ctx, x, y, height / CHARACTER_HEIGHT, pose);
    drawFrame(ctx, frame, image, x, y, height / skin.height!);
    return true;
  }

  private paintSignature(
    ctx: CanvasRenderingContext2D,
    enemy: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    now: number,
  ): boolean {
    // An enemy without a skin id finds its signature by its boss id, which the choice of its body
    // doesn't look at.
    const clip = this.special(enemy.skinId ?? enemy.bossId);
    const frames = clip?.frames[direction];
    if (!clip || !frames?.length) return false;
    this.ask(frames);
    const index = signatureFrameIndex(enemy.action!, now, clip.impactFrames[direction] ?? 0, frames.length);
    // Until the right frame is here the first of the clip stands in; without that one too, the
    // caller paints steps.
    const frame = this.images.has(frames[index]!.path) ? frames[index]! : frames[0]!;
    const image = this.images.get(frame.path);
    if (!image) return false;
    // Signatures have a height for each direction, separate from the skin's, so that the enemy
    // keeps its size when the clip starts.
    drawFrame(ctx, frame, image, x, y, height / (clip.heights[direction] ?? CHARACTER_HEIGHT));
    return true;
  }
}

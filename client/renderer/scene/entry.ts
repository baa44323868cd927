import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { isOlder } from '../../kit/older.ts';
import { trimOldest } from '../../kit/oldest.ts';
import { loadingProgress } from '../../start/loading-progress.ts';
import { sceneWorkGate } from '../pacing/scene-work-gate.ts';
import { standAside } from '../pacing/slices.ts';
import { messageOf, pause, withRetries } from './retries.ts';
import type { MapSceneTransition } from './transition.ts';

/** What the entry asks of the renderer. */
export interface SceneHost {
  /** Two snapshots with one key need the same art. */
  keyOf(state: StateSnapshot): string;
  /** Whether the players of a scene that was ready can still be painted. */
  canPaint(state: StateSnapshot): boolean;
  prepare(state: StateSnapshot): Promise<void>;
  /** The ground alone, where everything else is at hand. */
  prepareGround(state: StateSnapshot): Promise<void>;
  apply(state: StateSnapshot): void;
  /** Paints one frame at once. */
  paint(): void;
  cover(): MapSceneTransition;
  status(message: string, retry?: boolean, error?: unknown): void;
  /** A map is being left: nothing of it can be clicked any more. */
  leave(): void;
  /** An entry failed: the ground that was begun is dropped. */
  abandon(): void;
  /** The scene is on screen: what may come late can be loaded. */
  shown(): void;
}

export interface SceneFailure {
  mapId: string;
  phase: 'assets' | 'render';
  message: string;
}

interface Preparation {
  task: Promise<unknown>;
  entry: boolean;
}

interface Start {
  key: string;
  request: number;
  /** A map is being entered behind a screen; else the scene goes on while more art is loaded. */
  entry: boolean;
  state: StateSnapshot;
  cover: MapSceneTransition | undefined;
}

const RETRY_MS = 5000;
/** On a busy map every newcomer makes another scene. */
const READY_SCENES = 32;
const ABANDONED = Symbol('abandoned');

/**
 * A map is shown only when its scene is prepared. Snapshots that come meanwhile wait, and the newest of them opens it;
 * art for newcomers on a map that is shown loads in the background.
 */
export class SceneEntry {
  latest: StateSnapshot | undefined;
  applied: StateSnapshot | undefined;
  ready = false;
  key: string | undefined;
  request = 0;
  failure: SceneFailure | undefined;
  transition: MapSceneTransition | undefined;
  readonly readyScenes = new Set<string>();
  readonly preparations = new Map<string, Preparation>();
  /** When a failed preparation may be tried again. */
  private readonly retryAt = new Map<string, number>();
  /** The map that is being entered, or whose entry failed and waits for the player. */
  private entering: string | undefined;
  private readonly host: SceneHost;
  private readonly now: () => number;
  private readonly rest: (ms: number) => Promise<void>;

  constructor(host: SceneHost, now = () => performance.now(), rest = pause) {
    this.host = host;
    this.now = now;
    this.rest = rest;
  }

  take(state: StateSnapshot): void {
    const last = this.latest ?? this.applied;
    if (isOlder(state, this.latest)) return;
    if (this.applied && last!.self.mapId !== state.self.mapId) {
      const before = this.transition;
      this.transition = this.host.cover();
      before?.dispose();
    }
    this.latest = state;
    const key = this.host.keyOf(state);
    if (this.readyScenes.has(key) && !this.host.canPaint(state)) this.readyScenes.delete(key);
    if (this.needsStart(key, state.self.mapId)) this.start(key, state);
    if (this.ready) this.apply(state);
  }

  /** The player asks for another try. */
  retry(): void {
    this.key = this.entering = undefined;
    if (this.latest) this.take(this.latest);
  }

  /** Painters let go of art that other scenes may need. */
  keepOnlyCurrent(): void {
    for (const key of this.readyScenes) if (key !== this.key) this.readyScenes.delete(key);
  }

  private needsStart(key: string, mapId: string): boolean {
    // People come and go while a map is entered: what they need is loaded once it is open.
    if (!this.ready) return this.entering !== mapId;
    if (this.applied?.self.mapId !== mapId) return true;
    if (this.readyScenes.has(key)) return key !== this.key;
    if (this.now() < (this.retryAt.get(key) ?? 0)) return false;
    return key !== this.key || !this.preparations.has(key);
  }

  private start(key: string, state: StateSnapshot): void {
    this.key = key;
    const request = ++this.request;
    const known = this.readyScenes.has(key);
    const cover = this.transition;
    if (known && !cover) {
      this.open();
      this.host.status('');
      return;
    }
    const entry = !this.ready || this.applied?.self.mapId !== state.self.mapId;
    if (entry) {
      loadingProgress.begin();
      this.ready = false;
      this.entering = state.self.mapId;
      this.host.leave();
      this.host.status(cover ? '' : 'กำลังเตรียมพื้นที่…');
      if (known) loadingProgress.stage('กำลังเปิดฉากจากแคช…');
    }
    const opened = this.finish({ key, request, entry, state, cover });
    if (entry) void standAside(opened);
  }

  private isNewest({ key, request }: Start): boolean {
    return this.key === key && this.request === request;
  }

  private async finish(start: Start): Promise<void> {
    const { key, state, entry, cover } = start;
    let phase: SceneFailure['phase'] = 'assets';
    try {
      const known = this.readyScenes.has(key);
      const prepared = known ? this.host.prepareGround(state) : this.prepare(start);
      const [outcome] = await Promise.all([prepared, cover?.covered]);
      if (!this.isNewest(start)) return;
      if (outcome === ABANDONED) return this.retry();
      phase = 'render';
      this.apply(this.latest!);
      this.open();
      if (entry) {
        loadingProgress.stage('กำลังวาดฉากและจัดตำแหน่งกล้อง…');
        this.host.paint();
        loadingProgress.finish();
      }
      this.remember(key);
      this.host.status('');
      if (this.transition === cover) this.transition = undefined;
      // What may come late must not hold up the last of the cover either.
      void Promise.resolve(cover?.reveal()).then(() => this.host.shown());
    } catch (error) {
      if (this.isNewest(start)) this.fail(start, phase, error);
    }
  }

  private open(): void {
    this.ready = true;
    this.entering = undefined;
  }

  private remember(key: string): void {
    this.failure = undefined;
    this.retryAt.delete(key);
    this.readyScenes.add(key);
    trimOldest(this.readyScenes, READY_SCENES);
  }

  private apply(state: StateSnapshot): void {
    this.host.apply(state);
    this.applied = state;
  }

  private fail({ key, state, entry }: Start, phase: SceneFailure['phase'], error: unknown): void {
    const { mapId } = state.self;
    this.failure = { mapId, phase, message: messageOf(error) };
    this.readyScenes.delete(key);
    for (const [other, at] of this.retryAt) if (at <= this.now()) this.retryAt.delete(other);
    this.retryAt.set(key, this.now() + RETRY_MS);
    console.error(`Scene ${mapId} failed`, error);
    if (!entry) return;
    loadingProgress.fail(error, phase === 'render' ? 'วาดฉากไม่สำเร็จ' : 'เตรียมแผนที่ไม่สำเร็จ');
    this.transition?.dispose();
    this.transition = undefined;
    this.ready = false;
    this.entering = mapId;
    this.host.abandon();
    this.host.status('โหลดพื้นที่ไม่สำเร็จ กรุณาลองอีกครั้ง', true, error);
  }

  /**
   * Whoever needs the same scene shares its preparation. Only an entry doesn't wait for one that goes on while a map is
   * shown: that dresses a whole crowd from all sides.
   */
  private prepare({ key, state, entry }: Start): Promise<unknown> {
    const running = this.preparations.get(key);
    if (running && (running.entry || !entry)) return running.task;
    const wanted = (): boolean => this.key === key;
    const task = sceneWorkGate
      .run(() =>
        withRetries(
          async () => {
            if (!wanted()) return ABANDONED;
            await this.host.prepare(this.latest ?? state).catch((error: unknown) => {
              if (wanted()) throw error;
            });
            return wanted() ? undefined : ABANDONED;
          },
          (detail) => loadingProgress.stage('โหลดฉากขัดข้อง กำลังลองอีกครั้ง…', detail),
          this.rest,
        ),
      )
      .finally(() => {
        if (this.preparations.get(key)?.task === task) this.preparations.delete(key);
      });
    this.preparations.set(key, { task, entry });
    return task;
  }
}

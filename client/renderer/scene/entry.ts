import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { isOlder } from '../../kit/older.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { loadingProgress } from '../../start/loading-progress.ts';
import { sceneWorkGate } from '../pacing/scene-work-gate.ts';
import { standAside } from '../pacing/slices.ts';
import { messageOf, pause, withRetries } from './retries.ts';
import type { MapSceneTransition } from './transition.ts';

/** The functions of the renderer that this module needs. */
export interface SceneHost {
  /** Snapshots with the same key need the same art. */
  keyOf(state: StateSnapshot): string;
  /** Whether the players of a scene that was ready can still be painted. */
  canPaint(state: StateSnapshot): boolean;
  prepare(state: StateSnapshot): Promise<void>;
  /** Prepares only the ground, if everything else is loaded. */
  prepareGround(state: StateSnapshot): Promise<void>;
  apply(state: StateSnapshot): void;
  /** Paints one frame at once. */
  paint(): void;
  cover(): MapSceneTransition;
  status(message: string, retry?: boolean, error?: unknown): void;
  /** Called when a map is left, so that nothing of it can be clicked. */
  leave(): void;
  /** Called after a failure, to discard the ground painted so far. */
  abandon(): void;
  /** Called when the scene is visible, to load less urgent art. */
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
  /** Whether a new map is entered behind a loading screen; otherwise the current one stays visible. */
  entry: boolean;
  state: StateSnapshot;
  cover: MapSceneTransition | undefined;
}

const RETRY_MS = 5000;
/** Number of prepared scenes to remember. On a busy map each new person makes a different scene. */
const READY_SCENES = 32;
const ABANDONED = Symbol('abandoned');

/**
 * Shows a map when its art is prepared. Snapshots that arrive meanwhile wait, and the newest is shown first. Art for
 * people who come later is loaded in the background.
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
  /** The map being entered, or the one that failed and is tried again. */
  private entering: string | undefined;
  /** When a map that could not be entered is tried again, by the next snapshot that comes. */
  private entryRetryAt = Infinity;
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

  /** Called when the player retries. */
  retry(): void {
    this.key = this.entering = undefined;
    if (this.latest) this.take(this.latest);
  }

  /** Forgets other scenes, since painters have dropped art that they may need. */
  keepOnlyCurrent(): void {
    for (const key of this.readyScenes) if (key !== this.key) this.readyScenes.delete(key);
  }

  private needsStart(key: string, mapId: string): boolean {
    // Ignore changes of people while a map is being entered; their art is loaded afterwards. After a failure a snapshot
    // tells that the line is back, and whoever doesn't see the map would soon be struck there.
    if (!this.ready) return this.entering !== mapId || this.now() >= this.entryRetryAt;
    if (this.applied?.self.mapId !== mapId) return true;
    if (this.readyScenes.has(key)) return key !== this.key;
    if (this.now() < (this.retryAt.get(key) ?? 0)) return false;
    return key !== this.key || !this.preparations.has(key);
  }

  private start(key: string, state: StateSnapshot): void {
    this.key = key;
    const request = ++this.request;
    this.entryRetryAt = Infinity;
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
      // Less urgent art must not delay the end of the loading screen.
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
    this.entryRetryAt = this.now() + RETRY_MS;
    this.host.abandon();
    this.host.status('โหลดพื้นที่ไม่สำเร็จ กรุณาลองอีกครั้ง', true, error);
  }

  /**
   * Shares a running preparation of the same scene. Only entering a map doesn't wait for one in the background, which
   * also prepares all directions of a whole crowd.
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

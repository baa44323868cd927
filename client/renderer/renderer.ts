import { RULES } from '../../shared/items/rules.ts';
import type { Drop, PlayerActor } from '../../shared/types/actors.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapBuilding, MapRecord, Rect, WorldObject } from '../../shared/types/world.ts';
import {
  blocked,
  getMap,
  moveWithCollision,
  nearestOpen,
  objectsInSnapshot,
  pathfind,
} from '../../shared/world/world.ts';
import { readyUIFont } from '../kit/readable-type.ts';
import type { ScenePackage } from './art-formats.ts';
import { drawSprite, Labels, levelBrush, localized } from './brush.ts';
import { characterHeight } from './character-size.ts';
import { animate } from './frame.ts';
import { createImageRegistry } from './image-registry.ts';
import { emptied } from './images/canvas.ts';
import { ImmutableSurface } from './images/immutable-surface.ts';
import type { FrameClock } from './motion/frame-clock.ts';
import type { MotionInput } from './motion/inputs.ts';
import { LocalMotion } from './motion/local-motion.ts';
import { MotionBuffer } from './motion/motion-buffer.ts';
import type { NameplateItem, PlacedPlate } from './overlays/nameplate-layout.ts';
import type { Box } from './overlays/nameplate-layout.ts';
import type { FreeLines } from './overlays/free-lines.ts';
import { Nameplates } from './overlays/nameplates.ts';
import { LocalPlayerMotionPreparation } from './own-motion-art.ts';
import {
  CombatPowerBudget,
  powerScope,
  readCombatPower,
  readPowerScope,
  saveCombatPower,
  savePowerScope,
} from './pacing/power-saving.ts';
import { onScreen } from './pacing/on-screen.ts';
import { QuietFrameBudget } from './pacing/quiet-frames.ts';
import { sceneWorkGate } from './pacing/scene-work-gate.ts';
import { addPainters, rowsOf } from './painters.ts';
import type { EnemyPainter, Figure, FootContact, NpcPainter, PlayerPainter } from './painters.ts';
import { drawCharacter } from './people/draw-character.ts';
import { drawPet } from './people/draw-pet.ts';
import { entityPosition } from './people/entity-position.ts';
import { pickWorldArea } from './picking.ts';
import { OWN_PLACES } from './places/own-places.ts';
import { defaultRenderSettings, normalizeRenderSettings, reducedDecorations } from './render-settings.ts';
import type { RenderSettings } from './render-settings.ts';
import { ActivityLoads, loadForPanel } from './scene/activities.ts';
import { applyState } from './scene/apply.ts';
import { drawBuilding } from './scene/buildings.ts';
import { DrawList, staticDraws } from './scene/draw-list.ts';
import { drawDrop } from './scene/drops.ts';
import { SceneEntry } from './scene/entry.ts';
import { Blows } from './combat/blows.ts';
import type { SceneFailure } from './scene/entry.ts';
import { buildTerrain, completeGround, type GroundInPart, prepareGround } from './scene/ground.ts';
import { Newcomers } from './scene/newcomers.ts';
import { drawObject } from './scene/objects.ts';
import { queuePlaceLabel } from './scene/place-labels.ts';
import { PlayerPickIndex } from './scene/player-pick-index.ts';
import { LeftPlaces } from './scene/left-places.ts';
import { prepareSceneAssets } from './scene/prepare.ts';
import { sceneKey } from './scene/scene-key.ts';
import { loadRenderer, loadWithRetry } from './scene/startup.ts';
import type { Progress } from './scene/startup.ts';
import { StaticDrawCache, TownSceneCache } from './scene/static-draws.ts';
import { showSceneStatus } from './scene/status.ts';
import type { Ground, Stamps } from './scene/terrain.ts';
import { TrainingMatVisibility } from './scene/training-mats.ts';
import { beginMapSceneTransition } from './scene/transition.ts';
import { fetchRenderSettings, saveRenderSettings } from './settings-store.ts';
import { DirectionalVisibility } from './sight.ts';
import type { CharacterView, DrawRecord, HitArea, Picture, Point, Presented, Stage } from './surface.ts';
import { fitViewport, followPreferences, followViewport, sceneAnchorY } from './viewport.ts';

addPainters(...OWN_PLACES);

const NARROW = 760;
const INPUT_MS = 1000;

/** The world view of the page: one canvas, its camera, and everything that painters draw with. */
export class Renderer implements Stage, FrameClock {
  readonly canvas: HTMLCanvasElement;
  readonly ctx: CanvasRenderingContext2D;
  readonly minimap: HTMLCanvasElement;
  width = 0;
  height = 0;
  dpr = 1;
  zoom = innerWidth <= NARROW ? 0.86 : 1.05;
  readonly camera: Point = { x: 7.5, y: 8 };
  world: MapRecord = getMap();
  viewportObserver: ResizeObserver | undefined;

  renderSettings: RenderSettings = defaultRenderSettings();
  settingsWrites: Promise<void> = Promise.resolve();
  settingsSaveState = '';
  settingsSaveFailed = false;
  readonly mobilePresentation = defaultRenderSettings().fps === 30;
  prefersReducedMotion = false;
  reduced = false;
  combatPowerEnabled = readCombatPower();
  powerScope = readPowerScope();
  combatPowerActive = false;
  readonly combatPowerBudget = new CombatPowerBudget();
  readonly quietFrameBudget = new QuietFrameBudget();
  nextFrame?: number;
  presentationFps = 0;
  stopFrames: (() => void) | undefined;

  state?: StateSnapshot;
  receivedAt = 0;
  /** All players of the snapshot, the own character among them. */
  everybody: readonly PlayerActor[] = [];
  sceneObjects: WorldObject[] = [];
  /** The objects of the map without the signs of shops, which are drawn above everything. */
  standingObjects: readonly WorldObject[] = [];
  shopSigns: readonly WorldObject[] = [];
  readonly entry = new SceneEntry({
    keyOf: (state) => sceneKey(state, this.objectsOf(state), this.avatar),
    canPaint: ({ self, players = [] }) => this.avatar?.sceneReadyFor?.([self, ...players]) ?? true,
    prepare: (state) => this.prepareScene(state),
    prepareGround: (state) => prepareGround(this, state),
    apply: (state) => this.applyState(state),
    paint: () => this.paintNow(),
    cover: beginMapSceneTransition,
    status: (message, retry, error) => this.sceneStatus(message, retry, error),
    leave: () => void (this.hitAreas.length = 0),
    abandon: () => this.dropTerrain(),
    shown: () => void this.completeScene().catch((error: unknown) => console.error('Less urgent art failed', error)),
  });
  private tellSeen = (): void => {};
  /** The page has shown the city for the first time. */
  readonly seen = new Promise<void>((resolve) => (this.tellSeen = resolve));
  readonly sceneLoads = new Map<string, Promise<unknown>>();
  readonly leftPlaces = new LeftPlaces();
  readonly sceneWorkGate = sceneWorkGate;
  readonly activityLoads = new ActivityLoads();
  fallbackCatalogTask: Promise<Pick<ScenePackage, 'manifest' | 'npcs' | 'enemies'>> | undefined;

  readonly localMotion: LocalMotion;
  readonly localPlayerMotion = new LocalPlayerMotionPreparation();
  readonly motion = new MotionBuffer();
  readonly positions = new Map<string, Presented>();
  commandRtt: number | undefined;
  presentationInputUntil = 0;
  inputProbe: (Point & { time: number }) | undefined;

  images = createImageRegistry();
  manifest: Stage['manifest'] = { images: {} };
  avatar?: PlayerPainter;
  npcAvatar?: NpcPainter;
  zombieAvatar?: EnemyPainter;
  onRigFootContact?: FootContact;
  neighborPreviewEnabled = true;
  readonly directionalVisibility = new DirectionalVisibility();
  readonly nameplates = new Nameplates();
  readonly blows = new Blows();
  readonly labels = new Labels();
  readonly pendingSprites = new Set<string>();

  terrain: Picture | undefined;
  terrainOrigin: Point = { x: 0, y: 0 };
  /** The ground is painted only where the player could see it at first. The rest is laid around it in panes. */
  terrainInPart: GroundInPart | undefined;
  terrainPanes: Ground[] = [];
  terrainStamps: Stamps = new Map();
  readonly terrainSurface = new ImmutableSurface();
  /** The ground of a map that is being prepared. */
  nextGround: Ground | undefined;
  outsideZoom: number | undefined;
  framedRoom: string | undefined;

  readonly townSceneCache = new TownSceneCache<DrawRecord[]>();
  readonly staticSceneCache = new StaticDrawCache<DrawRecord[]>();
  readonly drawList = new DrawList(this);
  readonly newcomers = new Newcomers();
  /** Those of the frame's records that the player sees, and how faint some of them are. */
  readonly seenRecords: DrawRecord[] = [];
  readonly recordAlphas = new Map<DrawRecord, number>();
  readonly playerPickIndex = new PlayerPickIndex();
  private readonly trainingMats = new TrainingMatVisibility();

  frameTime?: number;
  framePositions?: Map<string, Presented>;
  readonly positionsOfFrame = new Map<string, Presented>();
  frameFaceOffset: number | undefined;
  /** Duration of the last frame. */
  frameMs = 0;
  last = performance.now();
  frameCount = 0;
  fpsAt = performance.now();
  readonly hitAreas: HitArea[] = [];
  readonly placeLabels: (() => void)[] = [];
  readonly warnings: (() => void)[] = [];
  /** The bar of health of whom the player fights. */
  targetBar?: Box;
  /** Areas of the view covered by the HUD. */
  covered: readonly Box[] = [];
  /** Set only while words are written that must not cover anything. */
  freeLines?: FreeLines;
  readonly characterLabels: NameplateItem[] = [];
  readonly dropLabelAnchors: Point[] = [];
  nameplateAreas: readonly PlacedPlate[] = [];
  newsAlertPosition?: Point;
  /** Reused for each character that is drawn. */
  readonly figure = { point: { x: 0, y: 0 } } as Figure;

  constructor(canvas: HTMLCanvasElement, minimap: HTMLCanvasElement) {
    this.canvas = canvas;
    this.ctx = canvas.getContext('2d', { alpha: false })!;
    this.minimap = minimap;
    this.localMotion = new LocalMotion({
      session: crypto.randomUUID(),
      blocked,
      pathfind,
      nearestOpen,
      moveWithCollision,
      interactionRange: RULES.interactionRange,
      interactionTarget: (id) =>
        this.state && [...this.sceneObjects, ...(this.state.drops ?? [])].find((thing) => thing.id === id),
    });
    followPreferences(this);
    followViewport(this);
    void readyUIFont().then(() => {
      this.labels.clear();
      this.nameplates.clear();
    });
  }

  get sceneReady(): boolean {
    return this.entry.ready;
  }
  get sceneKey(): string | undefined {
    return this.entry.key;
  }
  get sceneFailure(): SceneFailure | undefined {
    return this.entry.failure;
  }
  get latestState(): StateSnapshot | undefined {
    return this.entry.latest;
  }
  get shownPlayers(): readonly PlayerActor[] {
    return this.trainingMats.players(this.everybody);
  }

  resize(): void {
    fitViewport(this);
  }

  applyRenderSettings(value: unknown): RenderSettings {
    const before = this.renderSettings;
    const settings = (this.renderSettings = normalizeRenderSettings(value));
    this.reduced = reducedDecorations(settings, this.prefersReducedMotion);
    if (settings.quality !== before.quality) this.resize();
    if (settings.fps !== before.fps) this.nextFrame = undefined;
    return settings;
  }

  async loadRenderSettings(): Promise<void> {
    this.settingsSaveState = '';
    this.settingsSaveFailed = false;
    this.applyRenderSettings(await fetchRenderSettings());
  }

  /** Applies settings at once and saves them to the account, one save at a time. */
  setRenderSettings(changes: Partial<RenderSettings>): RenderSettings {
    const settings = this.applyRenderSettings({ ...this.renderSettings, ...changes });
    this.settingsSaveState = 'กำลังบันทึก';
    this.settingsWrites = this.settingsWrites.then(async () => {
      const saved = await saveRenderSettings(settings);
      this.settingsSaveFailed = !saved;
      this.settingsSaveState = saved ? 'บันทึกกับ ID แล้ว' : 'บันทึกไม่สำเร็จ กรุณาลองอีกครั้ง';
    });
    return settings;
  }

  setCombatPower(enabled: unknown): boolean {
    this.combatPowerEnabled = Boolean(enabled);
    if (!enabled && this.combatPowerActive) {
      this.combatPowerActive = false;
      this.reduced = reducedDecorations(this.renderSettings, this.prefersReducedMotion);
      this.resize();
    }
    this.nextFrame = undefined;
    return saveCombatPower(enabled);
  }

  setPowerScope(scope: unknown): boolean {
    this.powerScope = powerScope(scope);
    this.nextFrame = undefined;
    return savePowerScope(this.powerScope);
  }

  iso(dx: number, dy: number): Point {
    const { tileWidth, tileHeight } = this.world;
    return { x: ((dx - dy) * tileWidth) / 2, y: ((dx + dy) * tileHeight) / 2 };
  }

  /** Moves the view down when zooming in, so that the player's face stays visible rather than the feet. */
  zoomFaceOffset(): number {
    if (!this.state || this.zoom <= 1) return 0;
    return (this.zoom - 1) * characterHeight(this.state.self, this.world) * 0.8;
  }

  /** A property instead of a method, so that rooms can replace it while they draw in their own scale. */
  project = (x: number, y: number, into: Point = { x: 0, y: 0 }): Point => {
    const { camera, zoom, width, world } = this;
    const dx = x - camera.x;
    const dy = y - camera.y;
    const top = sceneAnchorY(this) + (this.frameFaceOffset ?? this.zoomFaceOffset());
    into.x = width * 0.5 + (((dx - dy) * world.tileWidth) / 2) * zoom;
    into.y = top + (((dx + dy) * world.tileHeight) / 2) * zoom;
    return into;
  };

  unproject(sx: number, sy: number): Point {
    const { camera, zoom, width, world } = this;
    const u = (sx - width * 0.5) / zoom / world.tileWidth;
    const v = (sy - sceneAnchorY(this) - this.zoomFaceOffset()) / zoom / world.tileHeight;
    return { x: u + v + camera.x, y: v - u + camera.y };
  }

  readonly isBlocked = (x: number, y: number): boolean => blocked(x, y, this.world.id);

  /** The drawn position of a character, computed once per frame so that camera, body and effects agree. */
  entityPosition(entity: CharacterView): Presented {
    return entityPosition(this, entity);
  }

  pickPlayers(): PlayerPickIndex {
    const players = this.shownPlayers;
    return players === this.playerPickIndex.players ? this.playerPickIndex : this.playerPickIndex.update(players);
  }

  hit(x: number, y: number): HitArea | undefined {
    const { taxi } = this.pickPlayers();
    const own = this.state?.self.id;
    return pickWorldArea(this.hitAreas, x, y, (id) => id === own || taxi.has(id));
  }

  /** Whoever and whatever is on screen and can be pressed. */
  inView(): Set<string> {
    const isOnScreen = (area: HitArea): boolean => {
      const y = area.shape === 'body' ? (area.top + area.bottom) / 2 : area.y;
      return area.x > 0 && area.x < this.width && y > 0 && y < this.height;
    };
    return new Set(this.hitAreas.filter(isOnScreen).map(({ id }) => id));
  }

  hitName(x: number, y: number): PlacedPlate | undefined {
    const { taxi } = this.pickPlayers();
    return this.nameplateAreas.findLast(
      (area) =>
        x >= area.x && x <= area.x + area.width && y >= area.y && y <= area.y + area.height && !taxi.has(area.id),
    );
  }

  ring(x: number, y: number, radius: number, colour: string, lineWidth = 1): void {
    const { ctx } = this;
    ctx.beginPath();
    ctx.ellipse(x, y, radius, radius / 2, 0, 0, Math.PI * 2);
    ctx.strokeStyle = colour;
    ctx.lineWidth = lineWidth;
    ctx.stroke();
  }

  sprite(key: string, x: number, y: number, width: number, opacity = 1): void {
    drawSprite(this, this.pendingSprites, key, x, y, width, opacity);
  }

  text(value: string, x: number, y: number, colour = '#dbd9bb', size = 13, localize = true): void {
    this.labels.draw(this, localized(value, localize), x, y, colour, size, this.freeLines);
  }

  queuePlaceLabel(place: Point & Partial<Rect>, draw: () => void): void {
    queuePlaceLabel(this, place, draw);
  }

  load(progress?: Progress): Promise<void> {
    return loadRenderer(this, progress);
  }

  loadWithRetry(progress?: Progress): Promise<void> {
    return loadWithRetry(this, progress);
  }

  setState(state: StateSnapshot): void {
    this.entry.take(state);
  }

  applyState(state: StateSnapshot, objects = this.objectsOf(state)): void {
    applyState(this, state, objects);
  }

  /** The objects of a snapshot, cached for the newest one. */
  private objectsOf(state: StateSnapshot): WorldObject[] {
    if (this.knownObjects?.state !== state)
      this.knownObjects = { state, objects: objectsInSnapshot(state) as WorldObject[] };
    return this.knownObjects.objects;
  }
  private knownObjects: { state: StateSnapshot; objects: WorldObject[] } | undefined;

  /** Tries once to prepare a scene. */
  prepareScene(state: StateSnapshot): Promise<void> {
    const ready = this.prepareSceneAssets(state);
    // Drawing on a canvas for the first time allocates its memory; do it while pictures are loading.
    levelBrush(this);
    return ready;
  }

  prepareSceneAssets(state: StateSnapshot): Promise<void> {
    return prepareSceneAssets(this, state);
  }

  /** Loads less urgent art after the scene is shown. */
  private async completeScene(): Promise<void> {
    await onScreen();
    this.tellSeen();
    if (await completeGround(this)) for (const shown of rowsOf('shown')) shown(this);
  }

  buildTerrain(): void {
    buildTerrain(this);
  }

  dropTerrain(): void {
    this.terrainSurface.release();
    if (this.terrain instanceof HTMLCanvasElement) emptied(this.terrain);
    for (const { canvas } of this.terrainPanes) emptied(canvas);
    this.terrainStamps.forEach(emptied);
    this.terrain = this.terrainInPart = undefined;
    this.terrainPanes = [];
  }

  sceneStatus(message: string, retry = false, error?: unknown): void {
    const place = this.latestState && getMap(this.latestState.self.mapId).label;
    showSceneStatus(message, place, error, retry ? () => this.entry.retry() : undefined);
  }

  loadActivityArt(key: string, load: () => Promise<unknown>): Promise<void> {
    return this.activityLoads.load(key, load);
  }

  preparePanel(panel: string, state: StateSnapshot | undefined): void {
    loadForPanel(this, panel, state);
  }

  /** Shows the player's input with the next frame, before the server answers. */
  predict(type: string, data: MotionInput['data'] = {}): { inputSession: string; inputSeq: number } {
    const now = performance.now();
    this.presentationInputUntil = now + INPUT_MS;
    this.nextFrame = undefined;
    const { display } = this.localMotion;
    const moves = type === 'move' || (type === 'keys' && (data.x || data.y));
    if (display && moves) this.inputProbe = { time: now, x: display.x, y: display.y };
    return this.localMotion.issue(type, data, now);
  }

  commandResult(result: CommandResult | undefined, seq: number, rtt = 0): void {
    if (result?.ok === false) return this.localMotion.reject(seq);
    if (!result?.motion) return;
    if (rtt > 0 && Number.isFinite(rtt))
      this.commandRtt = this.commandRtt === undefined ? rtt : 0.75 * this.commandRtt + 0.25 * rtt;
    this.localMotion.confirmCommand(result.motion, performance.now(), rtt);
  }

  animate(timestamp?: number): void {
    animate(this, timestamp);
  }

  private paintNow(): void {
    this.nextFrame = undefined;
    this.animate();
  }

  staticDraws(): DrawRecord[] {
    const { world, state } = this;
    const build = (): DrawRecord[] => staticDraws(this, world);
    return world.id === 'shelter'
      ? this.townSceneCache.get(world, build)
      : this.staticSceneCache.get(world, build, state);
  }

  drawCharacter(entity: CharacterView, _dt: number, time: number, npc = false): void {
    drawCharacter(this, entity, time, npc);
  }

  drawAura(entity: CharacterView, point: Point, time: number): void {
    if (!this.reduced) for (const draw of rowsOf('aura')) draw(this, entity, point, time);
  }

  drawPet(pet: CharacterView, _dt: number, time: number): void {
    drawPet(this, pet, time);
  }

  drawBuilding(building: MapBuilding, time = performance.now()): void {
    drawBuilding(this, building, time);
  }

  drawObject(object: WorldObject, time: number, dt = 0.1): void {
    drawObject(this, object, time, dt);
  }

  drawDrop(drop: Drop): void {
    drawDrop(this, drop, this.dropLabelAnchors);
  }
}

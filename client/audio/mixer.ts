/*
 * Loads, decodes and plays the page's sounds through one Web Audio graph: a source passes its own
 * gain, the bus of its kind, the master gain and a limiter. unlock builds that graph and resumes
 * the context; until then scene only records what is wanted. play starts one-off effects, while
 * sync starts the wanted loops once the mixer is ready. Both take decoded audio from a shared
 * cache that also joins requests in flight. State can change during a load, so both paths check it
 * again before starting a source.
 */
import {
  ambienceEnabled,
  assetUrl,
  type AudioSettings,
  audioSettings,
  DEFAULT_AUDIO,
  musicEnabled,
  SCORES,
  SFX,
  type SoundKind,
} from './catalog.ts';

export type LoopKind = Exclude<SoundKind, 'sfx'>;

export interface PlayOptions {
  gain?: number;
  /** −1 is left, 1 is right. */
  pan?: number;
  rate?: number;
  /** Milliseconds before the same effect can be played again. */
  cooldown?: number;
  /** If too many effects play, those with lower priority are stopped. */
  priority?: number;
  delayMs?: number;
}

export interface MixerOptions {
  contextFactory?: () => AudioContext | undefined;
  storage?: Pick<Storage, 'getItem' | 'setItem'>;
  fetcher?: (url: string, init: { signal: AbortSignal }) => Promise<Response>;
  /** In milliseconds. */
  now?: () => number;
}

interface Loop {
  id: string;
  source: AudioBufferSourceNode;
  fade: GainNode;
}
interface Voice {
  source: AudioBufferSourceNode;
  priority: number;
}

export const SETTINGS_KEY = 'vesperun.audio.v1';

const TO_TOUCH = 'แตะเพื่อเปิดเสียง';
const LOOPS: readonly LoopKind[] = ['music', 'ambience'];

/** How many decoded sounds are kept in memory; a piece of music needs as much as hundreds of effects. */
export const KEPT: Readonly<Record<SoundKind, number>> = { sfx: 72, music: 3, ambience: 2 };
/** Loops are long but contain no high frequencies, so a lower sample rate halves their memory. */
const LOOP_RATE = 22_050;
/**
 * Covers the request and reading its body, not decoding.
 */
const LOAD_TIMEOUT = 12_000;
const RETRY_AFTER = 5_000;
/**
 * Milliseconds to wait for sound. Browsers may withhold it until the page is touched, and callers must go on without.
 */
const START_TIMEOUT = 250;

const VOICES = 20;
const COOLDOWN = 75;
const LATE = 600;
/**
 * An extra limit for delayed effects: with a delay of 200 ms, a load over 300 ms is too late.
 */
const LATE_AFTER_DELAY = 100;
const LONGEST_DELAY = 2_000;

/**
 * This and the next value are in seconds, as the audio clock is, unlike the time limits above.
 */
const RAMP = 0.06;
const FADE_IN = 0.04;

const clamp = (value: number, low: number, high: number): number => Math.min(high, Math.max(low, value));
const wait = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

function platformContext(): AudioContext | undefined {
  return typeof AudioContext === 'undefined' ? undefined : new AudioContext();
}

/** Plays all sounds of the page. It is silent until the player touches the page, and never throws. */
export class AudioMixer {
  settings: AudioSettings;
  ctx: AudioContext | undefined;
  buses: Record<SoundKind, GainNode> | undefined;
  status = TO_TOUCH;
  /** The loops of the current scene: an id, null for silence, or undefined before there is a scene. */
  wanted: Partial<Record<LoopKind, string | null>> = {};
  readonly listeners = new Set<() => void>();

  private paused = false;
  private disposed = false;
  /**
   * Raised by clearVoices; play compares it with the value from before its load to drop effects
   * silenced meanwhile.
   */
  private generation = 0;
  private master: GainNode | undefined;
  /**
   * Insertion order is order of use: buffer moves a hit to the end and keep evicts from the front.
   */
  private readonly cache = new Map<string, AudioBuffer>();
  private readonly pending = new Map<string, Promise<AudioBuffer | undefined>>();
  /**
   * The time until which a failed sound isn't requested again.
   */
  private readonly failures = new Map<string, number>();
  private readonly loops: Partial<Record<LoopKind, Loop>> = {};
  /** The latest request of each kind while its file loads. */
  private readonly requests: Partial<Record<LoopKind, { id: string }>> = {};
  private readonly voices = new Set<Voice>();
  private readonly cooldowns = new Map<string, number>();

  private readonly contextFactory: () => AudioContext | undefined;
  private readonly storage: MixerOptions['storage'];
  private readonly fetcher: NonNullable<MixerOptions['fetcher']>;
  private readonly now: () => number;

  constructor({
    contextFactory = platformContext,
    storage,
    fetcher = (url, init) => fetch(url, init),
    now = () => performance.now(),
  }: MixerOptions = {}) {
    this.contextFactory = contextFactory;
    this.storage = storage;
    this.fetcher = fetcher;
    this.now = now;
    this.settings = this.storedSettings();
  }

  /** Whether a sound would be heard now. */
  get ready(): boolean {
    return this.ctx?.state === 'running' && !this.paused && !this.disposed && !this.settings.muted;
  }

  /** Starts sound if the browser allows it. May be called at every touch. */
  async unlock(): Promise<boolean> {
    if (this.disposed) return false;
    try {
      if (!this.ctx) this.build();
      const { ctx } = this;
      if (!ctx) return this.tell('เบราว์เซอร์นี้ไม่รองรับเสียง');
      // A touch during a pause must not start sound, so the context is held suspended.
      if (this.paused) {
        if (ctx.state === 'running') await ctx.suspend();
      } else if (ctx.state !== 'running') await Promise.race([ctx.resume(), wait(START_TIMEOUT)]);
      if (this.disposed) return false;
      if (this.ready) this.sync();
      // tell returns ready, so a muted mixer yields false though its context runs.
      return this.tell(ctx.state === 'running' ? 'พร้อมเล่นเสียง' : TO_TOUCH);
    } catch {
      this.tell('แตะเพื่อลองเปิดเสียงอีกครั้ง');
      return false;
    }
  }

  setSettings(patch: Partial<AudioSettings>): void {
    this.settings = audioSettings({ ...this.settings, ...patch });
    this.level();
    try {
      (this.storage ?? localStorage).setItem(SETTINGS_KEY, JSON.stringify(this.settings));
    } catch {
      // Without storage the volumes last until the page is closed.
    }
    // Loops keep running under a master volume of 0, so unmuting doesn't restart them.
    if (this.settings.muted) this.clearVoices();
    else if (this.ready) this.sync();
    this.notify();
  }

  /** Sets music and ambience. With `cut` both start from the beginning. */
  scene(music: string, ambience: string, { cut = false } = {}): void {
    const known = Object.hasOwn(SCORES, music);
    // A score that is known but disabled means silence; an unknown id means shelter.
    const wanted = {
      music: musicEnabled(music) ? music : known ? null : 'shelter',
      ambience: ambienceEnabled(ambience) ? ambience : null,
    };
    // Stop old loops now, as the new file may load slowly.
    for (const kind of LOOPS) if (cut || wanted[kind] !== this.wanted[kind]) this.stopLoop(kind);
    this.wanted = wanted;
    if (this.ready) this.sync();
  }

  /** Plays an effect once. Returns false if it was skipped for being late or because too many are playing. */
  async play(id: string, options: PlayOptions = {}): Promise<boolean> {
    const { gain = 1, pan = 0, rate = 1, cooldown = COOLDOWN, priority = 1, delayMs = 0 } = options;
    const { sfx, master } = this.settings;
    if (!this.ready || !sfx || !master || !Object.hasOwn(SFX, id)) return false;
    const asked = this.now();
    const { generation } = this;
    // Asked at 1000 with the default 75 ms, an effect is refused at 1050 and accepted at 1075.
    if ((this.cooldowns.get(id) ?? -Infinity) + cooldown > asked) return false;
    // Set before loading, so a second request during the load is refused too.
    this.cooldowns.set(id, asked);

    const buffer = await this.buffer('sfx', id);
    const waited = this.now() - asked;
    const late = waited > LATE || (delayMs > 0 && waited > delayMs + LATE_AFTER_DELAY);
    // makeRoom comes last because it may stop another effect, which is right only if this one will
    // start.
    if (!buffer || late || !this.ready || generation !== this.generation || !this.makeRoom(priority)) return false;

    const ctx = this.ctx!;
    const source = ctx.createBufferSource();
    source.buffer = buffer;
    source.playbackRate.value = clamp(rate, 0.65, 1.4);
    const volume = ctx.createGain();
    volume.gain.value = clamp(gain, 0, 1);
    const nodes: AudioNode[] = [source, volume];
    if (typeof ctx.createStereoPanner === 'function') {
      const panner = ctx.createStereoPanner();
      panner.pan.value = clamp(pan, -1, 1);
      nodes.push(panner);
    }
    // connect returns its target, so this chains source, volume, panner if present, and bus.
    [...nodes, this.buses!.sfx].reduce((from, to) => from.connect(to));
    const voice = { source, priority };
    this.voices.add(voice);
    source.onended = () => {
      this.voices.delete(voice);
      for (const node of nodes) node.disconnect();
    };
    const delay = Number.isFinite(delayMs) ? Math.min(delayMs, LONGEST_DELAY) : 0;
    // Loading time counts towards the delay: of 300 ms with 120 spent loading, 180 remain, so it
    // starts in 0.18 seconds.
    source.start(ctx.currentTime + Math.max(0, delay - waited) / 1000);
    return true;
  }

  /** Loads and decodes a sound, once for all callers. Resolves to nothing if that fails. */
  async buffer(kind: SoundKind, id: string): Promise<AudioBuffer | undefined> {
    if (this.disposed || !isPlayable(kind, id)) return undefined;
    const key = `${kind}/${id}`;
    const kept = this.cache.get(key);
    if (kept) {
      this.cache.delete(key);
      this.cache.set(key, kept);
      return kept;
    }
    let load = this.pending.get(key);
    if (!load) {
      if ((this.failures.get(key) ?? -Infinity) > this.now()) return undefined;
      // Forgotten on success and failure alike, so the next call finds the cache or may retry.
      load = this.load(kind, id, key).finally(() => this.pending.delete(key));
      this.pending.set(key, load);
    }
    return load;
  }

  async pause(value: boolean): Promise<void> {
    if (this.paused === value) return;
    this.paused = value;
    this.clearVoices();
    this.level();
    if (!this.ctx) return;
    // pause may be called again while the context is switching. The loop repeats until what it
    // applied equals the latest wish: if true is overtaken by false during suspend, the next round
    // unlocks.
    let applied: boolean;
    do {
      applied = this.paused;
      try {
        await (applied ? this.ctx.suspend() : this.unlock());
      } catch {
        // The next touch tries again.
      }
    } while (!this.disposed && this.paused !== applied);
  }

  /** Stops all effects, including those still loading. */
  clearVoices(): void {
    this.generation++;
    for (const voice of this.voices) this.silence(voice);
  }

  stopScene(): void {
    // Without this, the next sync would start the loops again.
    this.wanted = {};
    for (const kind of LOOPS) this.stopLoop(kind);
  }

  dispose(): void {
    // Set first, so loads that finish later are neither kept nor played.
    this.disposed = true;
    this.clearVoices();
    this.stopScene();
    this.cache.clear();
    this.listeners.clear();
    this.ctx?.close().catch(() => {});
  }

  /**
   * Blocked storage or broken JSON yields the defaults, copied so that the shared object isn't
   * handed out.
   */
  private storedSettings(): AudioSettings {
    try {
      return audioSettings(JSON.parse((this.storage ?? localStorage).getItem(SETTINGS_KEY)!));
    } catch {
      return { ...DEFAULT_AUDIO };
    }
  }

  private build(): void {
    const ctx = this.contextFactory();
    if (!ctx) return;
    const master = ctx.createGain();
    // Many sounds add up in the master gain, and the compressor holds down their peaks.
    const limiter = ctx.createDynamicsCompressor();
    limiter.threshold.value = -7;
    limiter.knee.value = 12;
    limiter.ratio.value = 8;
    limiter.attack.value = 0.005;
    limiter.release.value = 0.15;
    master.connect(limiter).connect(ctx.destination);
    const bus = (): GainNode => {
      const gain = ctx.createGain();
      gain.connect(master);
      return gain;
    };
    this.ctx = ctx;
    this.master = master;
    this.buses = { music: bus(), ambience: bus(), sfx: bus() };
    this.level();
  }

  /** Applies the volumes, gradually to avoid clicks. */
  private level(): void {
    const { ctx, settings, buses } = this;
    if (!ctx || !buses) return;
    const now = ctx.currentTime;
    const ramp = ({ gain }: GainNode, to: number): void => {
      // Read before the schedule is cancelled. A linear ramp runs from the previous scheduled
      // event, so the present value is set as its start; otherwise the volume could jump.
      const from = gain.value;
      gain.cancelScheduledValues(now);
      gain.setValueAtTime(from, now);
      gain.linearRampToValueAtTime(to, now + RAMP);
    };
    // Muting and pausing act only here, so each bus keeps its own level.
    ramp(this.master!, settings.muted || this.paused ? 0 : settings.master);
    for (const kind of ['music', 'ambience', 'sfx'] as const) ramp(buses[kind], settings[kind]);
  }

  private tell(status: string): boolean {
    this.status = status;
    this.notify();
    return this.ready;
  }

  private notify(): void {
    for (const listener of this.listeners) listener();
  }

  private sync(): void {
    for (const kind of LOOPS) {
      const id = this.wanted[kind];
      if (id) void this.loop(kind, id);
    }
  }

  private async loop(kind: LoopKind, id: string): Promise<void> {
    // Lets sync run at every touch: a loop that plays or is loading is left alone.
    if (this.loops[kind]?.id === id || this.requests[kind]?.id === id) return;
    const ticket = { id };
    this.requests[kind] = ticket;
    const buffer = await this.buffer(kind, id);
    // Tickets are compared by identity. A cut can replace a request with another for the same id,
    // and only the newer one may go on.
    if (this.requests[kind] !== ticket) return;
    delete this.requests[kind];
    // The request is gone by now, so after a failure or a mute the next sync tries again.
    if (!buffer || !this.ready || this.wanted[kind] !== id) return;
    this.stopLoop(kind);

    const ctx = this.ctx!;
    const source = ctx.createBufferSource();
    source.buffer = buffer;
    source.loop = true;
    const fade = ctx.createGain();
    fade.gain.setValueAtTime(0, ctx.currentTime);
    fade.gain.linearRampToValueAtTime(1, ctx.currentTime + FADE_IN);
    source.connect(fade).connect(this.buses![kind]);
    source.start();
    this.loops[kind] = { id, source, fade };
  }

  private stopLoop(kind: LoopKind): void {
    // Without its ticket, a load still under way stops before it starts a source.
    delete this.requests[kind];
    const loop = this.loops[kind];
    if (!loop) return;
    delete this.loops[kind];
    const { source, fade } = loop;
    fade.gain.cancelScheduledValues(0);
    fade.gain.value = 0;
    stop(source);
    source.disconnect();
    fade.disconnect();
  }

  /**
   * A set iterates in insertion order, so the oldest voice of strictly lower priority gives way,
   * not the lowest; equal priority displaces nobody.
   */
  private makeRoom(priority: number): boolean {
    if (this.voices.size < VOICES) return true;
    for (const voice of this.voices)
      if (voice.priority < priority) {
        this.silence(voice);
        return true;
      }
    return false;
  }

  private silence(voice: Voice): void {
    // Deleted at once, as onended arrives later and the place is needed now.
    this.voices.delete(voice);
    stop(voice.source);
  }

  private async load(kind: SoundKind, id: string, key: string): Promise<AudioBuffer | undefined> {
    const abort = new AbortController();
    const timer = setTimeout(() => abort.abort(), LOAD_TIMEOUT);
    try {
      const reply = await this.fetcher(assetUrl(kind, id), { signal: abort.signal });
      // fetch resolves even for a 404, so this sends it to the retry handling below.
      if (!reply.ok) throw new Error(`Sound ${reply.status}`);
      const bytes = await reply.arrayBuffer();
      clearTimeout(timer);
      const isLong = kind !== 'sfx' && typeof OfflineAudioContext !== 'undefined';
      // The tiny offline context never renders; it is there because decodeAudioData resamples to
      // its context's rate.
      const buffer = await (isLong ? new OfflineAudioContext(1, 1, LOOP_RATE) : this.ctx!).decodeAudioData(bytes);
      // dispose has emptied the cache, which must not fill again.
      if (this.disposed) return undefined;
      this.keep(kind, key, buffer);
      this.failures.delete(key);
      return buffer;
    } catch {
      // A failure at 2000 blocks new requests until 7000.
      this.failures.set(key, this.now() + RETRY_AFTER);
      this.tell('เสียงบางรายการโหลดไม่สำเร็จ · กำลังลองใหม่');
      return undefined;
    } finally {
      clearTimeout(timer);
    }
  }

  /**
   * Limits count per kind, so effects can't push out music. With 73 effects, slice(0, -72) leaves
   * the oldest to delete; with 72 or fewer it leaves none.
   */
  private keep(kind: SoundKind, key: string, buffer: AudioBuffer): void {
    this.cache.set(key, buffer);
    const alike = [...this.cache.keys()].filter((other) => other.startsWith(`${kind}/`));
    for (const old of alike.slice(0, -KEPT[kind])) this.cache.delete(old);
  }
}

function isPlayable(kind: SoundKind, id: string): boolean {
  if (kind === 'music') return musicEnabled(id);
  if (kind === 'ambience') return ambienceEnabled(id);
  // Own keys only, so inherited names such as constructor don't pass.
  return kind === 'sfx' && Object.hasOwn(SFX, id);
}

function stop(source: AudioBufferSourceNode): void {
  try {
    source.stop();
  } catch {
    // Stopping a sound that has ended throws.
  }
}

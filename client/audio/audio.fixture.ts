import { AudioMixer, type MixerOptions } from './mixer.ts';

/** An audio graph that only notes what it is told. */

class Param {
  value = 0;
  setValueAtTime(value: number): void {
    this.value = value;
  }
  /**
   * The time argument is dropped and the ramp reaches its target at once, so a fade shows its
   * final value without any waiting.
   */
  linearRampToValueAtTime(value: number): void {
    this.value = value;
  }
  exponentialRampToValueAtTime(value: number): void {
    this.value = value;
  }
  cancelScheduledValues(): void {}
}

export class FakeNode {
  readonly gain = new Param();
  readonly pan = new Param();
  readonly playbackRate = new Param();
  readonly frequency = new Param();
  readonly Q = new Param();
  readonly threshold = new Param();
  readonly knee = new Param();
  readonly ratio = new Param();
  readonly attack = new Param();
  readonly release = new Param();
  buffer: { name: string } | undefined;
  type = '';
  loop = false;
  at: number | undefined;
  stopped = false;
  /**
   * Nothing here calls this handler; the end of a sound comes only when the user of the fixture
   * calls it.
   */
  onended: (() => void) | undefined;
  connect(to: FakeNode): FakeNode {
    return to;
  }
  disconnect(): void {}
  /**
   * The default of 0 makes `at` defined even for a bare `start()`, and `sounding` relies on that
   * to know a started source.
   */
  start(at = 0): void {
    this.at = at;
  }
  /**
   * A stop planned for a given time leaves `stopped` false, so `sounding` still lists that source.
   */
  stop(at?: number): void {
    if (at === undefined) this.stopped = true;
  }
}

export class FakeContext {
  state = 'suspended';
  currentTime = 0;
  readonly destination = new FakeNode();
  readonly sources: FakeNode[] = [];
  readonly tones: FakeNode[] = [];
  createGain = (): FakeNode => new FakeNode();
  createDynamicsCompressor = (): FakeNode => new FakeNode();
  createStereoPanner = (): FakeNode => new FakeNode();
  createBiquadFilter = (): FakeNode => new FakeNode();
  createBufferSource = (): FakeNode => note(this.sources);
  createOscillator = (): FakeNode => note(this.tones);
  decodeAudioData = async (name: string): Promise<{ name: string }> => ({ name });
  async resume(): Promise<void> {
    this.state = 'running';
  }
  async suspend(): Promise<void> {
    this.state = 'suspended';
  }
  async close(): Promise<void> {
    this.state = 'closed';
  }
}

function note(nodes: FakeNode[]): FakeNode {
  const node = new FakeNode();
  nodes.push(node);
  return node;
}

/** A mixer whose files arrive at once, each decoded to its own name, and whose clock stands until it is moved. */
export function fakeMixer({ fetcher, stored }: Pick<MixerOptions, 'fetcher'> & { stored?: string } = {}) {
  const ctx = new FakeContext();
  const clock = { now: 100_000 };
  const loads: string[] = [];
  const kept = new Map([['vesperun.audio.v1', stored]]);
  const storage = {
    // Without `stored` the map holds undefined under its key, and `??` turns that into null, which
    // is what browser storage gives for a missing key.
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => void kept.set(key, value),
  };
  const files: NonNullable<MixerOptions['fetcher']> = async (url) => {
    // The greedy first half removes everything up to the last slash, the second the ending:
    // `/assets/audio/v2/sfx/click.wav` becomes `click`.
    const name = url.replace(/.*\/|\.wav/g, '');
    return { ok: true, arrayBuffer: async () => name } as unknown as Response;
  };
  const mixer = new AudioMixer({
    contextFactory: () => ctx as unknown as AudioContext,
    storage,
    now: () => clock.now,
    fetcher(url, init) {
      // Logged before the fetch is tried, so failed loads and those of a custom `fetcher` are
      // counted too.
      loads.push(url);
      return (fetcher ?? files)(url, init);
    },
  });
  /** What sounds: loops and effects that were started and not stopped. */
  const sounding = (): string[] =>
    ctx.sources.filter(({ at, stopped }) => at !== undefined && !stopped).map(({ buffer }) => buffer!.name);
  return { mixer, ctx, clock, loads, kept, files, sounding };
}

/** Lets everything that waits for nothing but its turn go on. */
export const settled = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));

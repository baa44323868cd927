/*
 * Checks the mixer through fakeMixer, which lets a test replace the fetcher and the stored
 * settings and move the clock by hand. Tests unlock the mixer before they expect sound, then
 * compare what sounds, what was loaded or what play returned. Fetchers that wait on a stored
 * function let a test choose when a load ends, while settled gives pending work time to finish.
 */
import { expect, test } from 'vitest';
import { fakeMixer, settled } from './audio.fixture.ts';
import { SFX } from './catalog.ts';

test('a page is silent until it is touched, and then plays the scene it was asked for', async () => {
  const { mixer, sounding } = fakeMixer();
  mixer.scene('street', 'hospital');
  expect(await mixer.play('coin')).toBe(false);
  expect(await mixer.unlock()).toBe(true);
  await settled();
  expect(sounding()).toEqual(['street', 'hospital']);
});

// An unknown id falls back to shelter, whereas a known but disabled one gives null, hence silence.
test.each([
  ['a place without music of its own', 'nowhere', 'canal', ['shelter', 'canal'], 'shelter'],
  ['retired music and wind', 'combat', 'city', [], null],
])('%s', async (_, music, ambience, expected, wanted) => {
  const { mixer, sounding } = fakeMixer();
  await mixer.unlock();
  mixer.scene(music, ambience);
  await settled();
  expect(sounding()).toEqual(expected);
  expect(mixer.wanted.music).toBe(wanted);
});

test('a place that is left falls silent at once, and its music never starts late', async () => {
  const slow: Record<string, () => void> = {};
  const { mixer, sounding, files } = fakeMixer({
    fetcher: async (url, init) => {
      // Holds street and market back until the test calls the function stored under the file name.
      if (/street|market/.test(url)) await new Promise<void>((go) => (slow[url.replace(/.*\//, '')] = go));
      return files(url, init);
    },
  });
  await mixer.unlock();
  mixer.scene('shelter', 'city');
  await settled();
  mixer.scene('street', 'city');
  expect(sounding()).toEqual([]);
  mixer.scene('market', 'city');
  slow['market.wav']!();
  await settled();
  // Street arrives after market replaced its request, so its music must be dropped.
  slow['street.wav']!();
  await settled();
  expect(sounding()).toEqual(['market']);

  mixer.scene('market', 'city');
  await settled();
  expect(sounding()).toEqual(['market']);
  const [first] = sounding();
  // The fetcher would hold a second market download, so the restart has to come from the cache.
  mixer.scene('market', 'city', { cut: true });
  expect(sounding()).toEqual([]);
  await settled();
  expect(sounding()).toEqual([first]);
});

test('one cue at a time, within its limits', async () => {
  const { mixer, ctx, clock } = fakeMixer();
  await mixer.unlock();
  expect(await mixer.play('coin', { gain: 3, rate: 2, delayMs: 5000 })).toBe(true);
  const [coin] = ctx.sources;
  // Rate 2 is capped at 1.4 and the delay of 5000 ms at 2 seconds.
  expect([coin!.playbackRate.value, coin!.at]).toEqual([1.4, 2]);
  clock.now += 50;
  expect(await mixer.play('coin')).toBe(false);
  expect(await mixer.play('coin', { cooldown: 0 })).toBe(true);
  expect(await mixer.play('heartbeat')).toBe(false);
  // Plain objects inherit this name, so only a check for own keys refuses it.
  expect(await mixer.play('constructor')).toBe(false);
});

test('in a crowd the oldest of lower priority makes room, whoever it is', async () => {
  const { mixer, ctx } = fakeMixer();
  await mixer.unlock();
  // Only the first and oldest has priority 2; coin at 0 can displace nobody, and level at 3 takes
  // the oldest, not the lowest.
  for (let i = 0; i < 20; i++) await mixer.play('hit', { cooldown: 0, priority: i ? 0 : 2 });
  expect(await mixer.play('coin', { priority: 0 })).toBe(false);
  expect(await mixer.play('level', { priority: 3 })).toBe(true);
  expect(ctx.sources.findIndex(({ stopped }) => stopped)).toBe(0);
});

test('what comes late, or after everything was silenced, is dropped', async () => {
  const gates: (() => void)[] = [];
  const { mixer, clock, files } = fakeMixer({
    fetcher: async (url, init) => {
      await new Promise<void>((go) => gates.push(go));
      return files(url, init);
    },
  });
  await mixer.unlock();
  const late = mixer.play('coin');
  // One millisecond beyond the 600 allowed.
  clock.now += 601;
  gates[0]!();
  expect(await late).toBe(false);
  const silenced = mixer.play('level');
  mixer.clearVoices();
  gates[1]!();
  expect(await silenced).toBe(false);
});

test('a missing file is asked for again only after a while', async () => {
  const { mixer, clock, loads } = fakeMixer({ fetcher: async () => new Response(null, { status: 404 }) });
  await mixer.unlock();
  // The tries fall at 0, 4999 and 5000 ms after the failure; only the first and last load.
  for (const wait of [0, 4_999, 1]) {
    clock.now += wait;
    await mixer.play('coin', { cooldown: 0 });
  }
  expect(loads).toHaveLength(2);
  expect(mixer.status).toBe('เสียงบางรายการโหลดไม่สำเร็จ · กำลังลองใหม่');
});

test('effects and music are kept within their own bounds, those used last the longest', async () => {
  const { mixer, loads } = fakeMixer();
  await mixer.unlock();
  const ids = Object.keys(SFX).slice(0, 73);
  for (const id of ids.slice(0, 72)) await mixer.buffer('sfx', id);
  // Using the first effect again makes the second the oldest, so the 73rd drops that one.
  await mixer.buffer('sfx', ids[0]!);
  await mixer.buffer('sfx', ids[72]!);
  for (const id of ['street', 'market', 'port', 'onnut']) await mixer.buffer('music', id);
  loads.length = 0;
  for (const id of [ids[0]!, ids[1]!]) await mixer.buffer('sfx', id);
  await mixer.buffer('music', 'street');
  expect(loads.map((url) => url.replace(/.*\//, ''))).toEqual([`${ids[1]}.wav`, 'street.wav']);
});

test('the levels of the player are kept, whatever else was stored', async () => {
  // Numbers out of range are clamped, while the text values for master and muted are ignored.
  const { mixer, kept, ctx } = fakeMixer({ stored: '{"music":2,"sfx":-1,"master":"0.5","muted":"yes"}' });
  expect(mixer.settings).toEqual({ master: 1, music: 1, ambience: 0.6, sfx: 0, muted: false });
  await mixer.unlock();
  // The stored effects volume is 0, at which play refuses, so it is raised first.
  mixer.setSettings({ sfx: 0.37 });
  await mixer.play('coin');
  mixer.setSettings({ muted: true });
  expect(ctx.sources[0]!.stopped).toBe(true);
  expect(mixer.ready).toBe(false);
  expect(kept.get('vesperun.audio.v1')).toBe('{"master":1,"music":1,"ambience":0.6,"sfx":0.37,"muted":true}');
  expect(fakeMixer({ stored: '{' }).mixer.settings.music).toBe(0.15);
});

test('of two wishes for a pause the last holds', async () => {
  const { mixer, ctx } = fakeMixer();
  await mixer.unlock();
  // Not awaited, so the second wish arrives while the first is still being applied.
  void mixer.pause(true);
  await mixer.pause(false);
  await settled();
  expect([ctx.state, mixer.ready]).toEqual(['running', true]);
});

test('a browser that holds the sound back keeps nobody waiting', async () => {
  const { mixer, ctx } = fakeMixer();
  ctx.resume = () => new Promise(() => {});
  expect(await mixer.unlock()).toBe(false);
  expect(mixer.status).toBe('แตะเพื่อเปิดเสียง');
});

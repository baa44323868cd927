/*
 * Drives the coach's voice with an invented speech engine that records the lines and neither
 * speaks nor ends by itself. Each test gets its own mixer from coach, and some call the
 * utterance's handlers by hand to play the browser's part. What counts is which voice was chosen,
 * how loud it is and how many tones were played.
 */
import { expect, test, vi } from 'vitest';
import { fakeMixer } from './audio.fixture.ts';
import { trainingVoice } from './training-voice.ts';

vi.stubGlobal('document', { hidden: false });

class Utterance {
  readonly text: string;
  volume = 1;
  voice: { name: string } | undefined;
  onstart: (() => void) | null = null;
  onend: (() => void) | null = null;
  constructor(text: string) {
    this.text = text;
  }
}

async function coach(...voices: [name: string, lang: string][]) {
  const { mixer, ctx } = fakeMixer();
  await mixer.unlock();
  const spoken: Utterance[] = [];
  const speech = {
    getVoices: () => voices.map(([name, lang]) => ({ name, lang, voiceURI: name })),
    speak: (line: Utterance) => spoken.push(line),
    cancel: vi.fn(),
  };
  // A real EventTarget, as the reading adds and removes its visibilitychange listener here.
  const doc = Object.assign(new EventTarget(), { hidden: false });
  const platform = { speech, Utterance, doc } as unknown as Parameters<typeof trainingVoice>[2];
  const say = (cue?: Parameters<typeof trainingVoice>[1]): void => void trainingVoice(mixer, cue, platform);
  return { mixer, say, spoken, speech, blips: () => ctx.tones.length, ctx };
}

// Pattara goes before a male voice, a male voice before another Thai one, and a Thai voice before
// a foreign one; th_TH counts as Thai too.
test.each([
  [['Kanya Female', 'th-TH'], ['Niwat Male', 'th_TH'], 'Niwat Male'],
  [['Niwat Male', 'th-TH'], ['Microphone Pattara', 'th-TH'], 'Microphone Pattara'],
  [['Daniel Male', 'en-GB'], ['Kanya', 'th-TH'], 'Kanya'],
] as [[string, string], [string, string], string][])(
  'of %o and %o the coach is read by %s',
  async (one, other, reader) => {
    const { say, spoken } = await coach(one, other);
    say({ line: 0, text: 'ขยับ' });
    expect(spoken[0]!.voice!.name).toBe(reader);
  },
);

test('blips fill in until the voice begins and after it ends', async () => {
  const { say, spoken, blips, ctx } = await coach(['Kanya', 'th-TH']);
  say({ line: 0, text: 'ขยับ' });
  const steps = [() => {}, () => spoken[0]!.onstart!(), () => spoken[0]!.onend!()];
  // Tones after each step: one before the voice starts, none added while it reads, a second once
  // it has ended.
  const counts = steps.map((step, i) => {
    step();
    ctx.currentTime += 1;
    say(i * 3);
    return blips();
  });
  expect(counts).toEqual([1, 1, 2]);
});

test('a line ends with the sound, and without a Thai voice there are blips alone', async () => {
  const { mixer, say, spoken, speech } = await coach(['Kanya', 'th-TH']);
  say({ line: 0, text: 'ขยับ' });
  mixer.setSettings({ sfx: 0.5 });
  expect(spoken[0]!.volume).toBe(0.5);
  mixer.setSettings({ sfx: 0 });
  // Once, since the stop that opens a new line finds no reading to end on a fresh mixer.
  expect(speech.cancel).toHaveBeenCalledOnce();

  const foreign = await coach(['Daniel', 'en-GB']);
  foreign.say({ line: 0, text: 'ขยับ' });
  foreign.say(3);
  expect([foreign.spoken.length, foreign.blips()]).toEqual([0, 1]);
});

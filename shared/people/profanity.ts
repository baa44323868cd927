/** Replaces a vulgar word. It is cut to the word's length, so that a masked name still fits its limit. */
export const PROFANITY_MASK = 'xxxxx';

const THAI = `
  หี ควย เย็ด เย็ดแม่ เย็ดเข้ เหี้ย ไอ้เหี้ย อีเหี้ย สัส ไอ้สัส ไอ้สัตว์ อีสัตว์ แตด หีแม่ หีหมา อีดอก อีดอกทอง ส้นตีน หัวควย ควยเอ๊ย
  แม่มึง พ่อมึง อีร่าน ไอ้ควาย อีควาย`;

const LATIN = `
  fuck fucks fucker fuckers fucking fucked motherfucker motherfuckers motherfucking shit shits shitty shitting bullshit
  bitch bitches bitching bitchy cunt cunts dick dicks dickhead dickheads cock cocks cocksucker pussy pussies asshole
  assholes slut sluts slutty bastard bastards nigger faggot
  kuy khuay khuai huakuy aikuy kuyrai yedmae yedmair yetmae yetmair yedkhe yedped aihia eehia eedok eedork heemae`;

const LATIN_LETTER = /\p{Script=Latin}/u;

/** Harmless words that contain a listed one. */
const INNOCENT = new RegExp(
  '((?<!\\p{Script=Latin})(?:cocktails?|dickinson|scunthorpe|shii?take|kuya)(?!\\p{Script=Latin})' +
    '|หีบ|เหี่ยว|เหี้ยม(?!า)|สัสดี|สัตว์ประหลาด)',
  'iu',
);

const LOOK_ALIKES: Readonly<Record<string, string>> = {
  a: 'a4@',
  e: 'e3',
  i: 'i1!',
  o: 'o0',
  s: 's5$',
  t: 't7',
  u: 'uµ',
};

const GAP = /[\s\p{P}\p{S}\p{Cf}]/u;

/** A letter of a word, possibly repeated; a double letter must occur at least twice. */
interface Run {
  letters: string;
  min: number;
}

const spelling = (word: string): Run[] =>
  (word.match(/(.)\1*/gu) ?? []).map((run) => {
    const [letter = '', ...more] = run;
    return { letters: LOOK_ALIKES[letter] ?? letter, min: more.length + 1 };
  });

const spellings = (words: string): Run[][] => words.trim().split(/\s+/).map(spelling);

const THAI_WORDS = spellings(THAI);
const LATIN_WORDS = spellings(LATIN);

type Span = [start: number, end: number];

/** For each position in a text, where the match that ends there began; Infinity if none does. */
type Reached = number[];

/**
 * Finds a word even if its letters are repeated or separated. It goes through the text once for each letter: "$", "!"
 * and "@" can be letters or separators, and a regular expression could take forever on a hostile message.
 */
function find([first, ...rest]: Run[], text: string[], gaps: boolean[], starts: Reached): Span[] {
  let reached = afterRun(first!, text, starts);
  for (const run of rest) {
    if (reached.every((start) => start === Infinity)) return [];
    reached = afterRun(run, text, afterGap(gaps, reached));
  }
  return reached.flatMap((start, end): Span[] => (start < end ? [[start, end]] : []));
}

function afterRun({ letters, min }: Run, text: string[], from: Reached): Reached {
  const reached = from.map(() => Infinity);
  let length = 0;
  let earliest = Infinity;
  text.forEach((char, at) => {
    length = letters.includes(char) ? length + 1 : 0;
    if (length === 0) earliest = Infinity;
    if (length >= min) reached[at + 1] = earliest = Math.min(earliest, from[at + 1 - min]!);
  });
  return reached;
}

function afterGap(gaps: boolean[], reached: Reached): Reached {
  const past = [...reached];
  gaps.forEach((gap, at) => gap && (past[at + 1] = Math.min(past[at]!, past[at + 1]!)));
  return past;
}

function maskWords(text: string, name: boolean): string {
  const letters = [...text];
  const folded = letters.map((letter) => letter.toLowerCase());
  const gaps = letters.map((letter) => GAP.test(letter));
  const anywhere = [...letters, ''].map((_, at) => at);
  const latin = letters.map((letter) => LATIN_LETTER.test(letter));
  const apart = name ? anywhere : anywhere.map((at) => (latin[at - 1] ? Infinity : at));
  const spans = [
    ...THAI_WORDS.flatMap((word) => find(word, folded, gaps, anywhere)),
    ...LATIN_WORDS.flatMap((word) => find(word, folded, gaps, apart)).filter(([, end]) => name || !latin[end]),
  ].sort(([a, aEnd], [b, bEnd]) => a - b || bEnd - aEnd);

  let masked = '';
  let done = 0;
  for (const [start, end] of spans) {
    if (start < done) continue;
    masked += letters.slice(done, start).join('') + PROFANITY_MASK.slice(0, end - start);
    done = end;
  }
  return masked + letters.slice(done).join('');
}

/** In chat, Latin words are masked only if they stand alone; in names also within longer words. */
export const maskProfanity = (text: string, { name = false }: { name?: boolean } = {}): string =>
  text
    .split(INNOCENT)
    .map((part, at) => (at % 2 ? part : maskWords(part, name)))
    .join('');

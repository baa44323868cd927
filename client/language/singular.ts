/** Countable nouns in the plural, as in the English texts. */
const COUNTED = `accounts areas assignments attacks batches batteries beds bosses bottles characters charges coins companions
  connections crafts days deals deliveries diamonds districts drops enemies entrances episodes exercises failures files fragments frames friends
  goals groups hearts hits hours invites items jobs kills kinds levels maps materials medicines members messages minutes notices
  objectives offers orders people pets pieces pills places players points pulses readings recipes requests rescues ropes rounds runs sales seconds sets
  slots spots stacks steps stones stretches styles survivors tickets tiles times tins titles traces units upgrades vehicles wards waves zombies`;
/** Matches "1" with a noun, but not as part of a larger number, nor a level, rank or similar. */
const ONE = new RegExp(
  String.raw`(?<![\d.,:–]|\b(?:Lv\.|Level|Rank|Grade|Floor|Chapter|Channel|Day) ?)\b1( (?:(?!(?:and|at|for|in|of|or|per|the|to) )[a-z]+ ){0,2})(${COUNTED.split(/\s+/).join('|')})\b`,
  'g',
);

const singularOf = (plural: string): string =>
  plural === 'people' ? 'person' : plural.replace(/(?<!mb)ies$/, 'y').replace(/(?<=ch|ss)es$|s$/, '');

/** A row says "{0}th" for every rank; for 21 it reads "21st". */
const RANK = /(\d)th\b/g;
const ENDINGS: Readonly<Record<string, string>> = { 1: 'st', 2: 'nd', 3: 'rd' };

const ranked = (english: string): string =>
  english.replace(RANK, (written, last: string, at: number) =>
    ENDINGS[last] && english[at - 1] !== '1' ? last + ENDINGS[last] : written,
  );

/** A row says "every {0} seconds" for every number; for one it reads "every second". */
export const singular = (english: string): string => {
  const text = ranked(english);
  if (!text.includes('1 ')) return text;
  return text
    .replace(ONE, (_, between: string, plural: string) => `1${between}${singularOf(plural)}`)
    .replace(/\bevery 1 /g, 'every ');
};

const PLURALS = new Map(COUNTED.split(/\s+/).map((plural) => [singularOf(plural), plural]));

/** A label behind its count: "Kind" reads "5 kinds". */
export function counted(count: string, label: string): string {
  const plural = /\d\s*$/.test(count) ? PLURALS.get(label.toLowerCase()) : undefined;
  return singular(count + (plural ?? label));
}

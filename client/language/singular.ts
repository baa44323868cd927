/** What the game counts, in the plural in which the English rows write it. */
const COUNTED = `accounts areas assignments attacks batches batteries bosses bottles characters charges coins companions
  connections days deals deliveries diamonds districts drops enemies entrances episodes files fragments frames friends
  goals groups hearts hits hours invites items jobs kills kinds levels maps materials members messages minutes notices
  objectives offers orders people pets pieces places players points pulses recipes requests rounds sales seconds sets
  slots spots stacks steps stones stretches styles survivors tiles times titles traces vehicles waves zombies`;
/** A one that counts: no part of a larger figure, and no level, rank or number of something. */
const ONE = new RegExp(
  String.raw`(?<![\d.,:–]|\b(?:Lv\.|Level|Rank|Grade|Floor|Chapter|Channel|Day) ?)\b1( (?:[a-z]+ )?)(${COUNTED.split(/\s+/).join('|')})\b`,
  'g',
);

const singularOf = (plural: string): string =>
  plural === 'people' ? 'person' : plural.replace(/ies$/, 'y').replace(/(?<=ch|ss)es$|s$/, '');

/** A row says "{0} seconds" for every number; for one it reads "1 second". */
export const singular = (english: string): string =>
  english.replace(ONE, (_, between: string, plural: string) => `1${between}${singularOf(plural)}`);

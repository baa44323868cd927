/** What the game counts, in the plural in which the English rows write it. */
const COUNTED = `accounts areas assignments attacks batches batteries bosses bottles characters charges coins companions
  connections days deals deliveries diamonds districts drops enemies entrances episodes exercises failures files fragments frames friends
  goals groups hearts hits hours invites items jobs kills kinds levels maps materials medicines members messages minutes notices
  objectives offers orders people pets pieces pills places players points pulses recipes requests ropes rounds runs sales seconds sets
  slots spots stacks steps stones stretches styles survivors tickets tiles times tins titles traces upgrades vehicles wards waves zombies`;
/** A one that counts: no part of a larger figure, and no level, rank or number of something. */
const ONE = new RegExp(
  String.raw`(?<![\d.,:–]|\b(?:Lv\.|Level|Rank|Grade|Floor|Chapter|Channel|Day) ?)\b1( (?:(?!(?:and|at|for|in|of|or|per|the|to) )[a-z]+ ){0,2})(${COUNTED.split(/\s+/).join('|')})\b`,
  'g',
);

const singularOf = (plural: string): string =>
  plural === 'people' ? 'person' : plural.replace(/(?<!mb)ies$/, 'y').replace(/(?<=ch|ss)es$|s$/, '');

/** A row says "{0} seconds" for every number; for one it reads "1 second". */
export const singular = (english: string): string =>
  english.replace(ONE, (_, between: string, plural: string) => `1${between}${singularOf(plural)}`);

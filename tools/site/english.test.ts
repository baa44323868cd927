/*
 * Checks the English of the game from two ends. Texts made from the shared game data go through
 * `translate` and must come back without Thai consonants, while small rows and sources written
 * into the tests show how texts become templates, rules and reports. The translator is loaded
 * once, before the tests are declared, and shared by those that translate. The last test measures
 * the module built from the project's own translation files.
 */
import { expect, test } from 'vitest';
import { describeZone, hintOf, targetLine } from '../../client/core/hud-texts.ts';
import { SETS } from '../../shared/crafting/crafting.ts';
import { BOSSES } from '../../shared/enemies/bosses.ts';
import { ZOMBIES } from '../../shared/enemies/zombies.ts';
import { AURAS, BANNERS, FASHIONS, RECIPES, SLOT_NAMES } from '../../shared/items/customization.ts';
import { FISHING_KEEPER, FISHING_SPOT, FISHING_SPOTS } from '../../shared/items/fishing.ts';
import { itemText } from '../../shared/items/item-text.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { asWritten } from '../../shared/kit/as-written.ts';
import { dojoChapterEntries } from '../../shared/story/dojo-quests.ts';
import { MAPS, OBJECTS } from '../../shared/world/world.ts';
import { assemble, contentModule } from './english.ts';
import { staleRows } from './stale-english.ts';
import { textsOf } from './texts.ts';
import { loadTranslate } from './translate.ts';

/**
 * Must be the project's root: `filesIn` gives an empty list for folders that don't exist, so
 * elsewhere the size test at the end could pass on an empty table.
 */
const root = process.cwd();
const translate = await loadTranslate(root);

// Each row holds a Thai text and its exact English, spaces included. If both sides are equal, the
// text must come back unchanged.
test.each([
  // A whole text, keeping its spaces.
  [' บันทึกไม่สำเร็จ  ', ' Could not save  '],
  ['XP สะสม', 'Total XP'],
  ['โรงคราฟ', 'Workshop'],
  ['SAFE ZONE · ไม่มีซอมบี้', 'SAFE ZONE · No zombies'],
  ['฿', '฿'],
  // A known word after a key or a count, or before a number.
  ['E คุย', 'E Talk'],
  ['5 ทอง', '5 gold'],
  ['ระยะประชิด 2', 'Melee range 2'],
  ['ตำนาน 0.5%', 'Legendary 0.5%'],
  // A text with values: the longer rule comes first, and values are translated too.
  ['1,200 ทอง', '1,200 gold'],
  ['1,200 ช่อง', '1,200 tiles'],
  ['0 / 3 คัน', '0 / 3 vehicles'],
  ['เซรุ่มเกรด IV', 'Grade IV serum'],
  ['Auto โจมตีมอนสเตอร์ใกล้ที่สุด · เปิด', 'Auto attack nearest monster · On'],
  ['เคยเดินทาง 5 / 12 พื้นที่', 'Visited 5 / 12 areas'],
  ['กลุ่ม 10 อันดับแรก · สัปดาห์นี้', 'Top 10 · Group · This week'],
  ['เพลง: แสงเช้าบนทางกลับบ้าน', 'Music: Morning Light on the Way Home'],
  // Pieces between separators are translated one by one.
  ['คุย · ยิง', 'Talk · Shoot'],
  ['คุย · กขค', 'Talk · กขค'],
  // A rule's value never spans several pieces, and before "kg" it must be a number.
  ['วาร์ปไปโรงคราฟช่างเอก · ภายใน · SAFE ZONE', "Warp to Ek's Workshop · Inside · SAFE ZONE"],
  ['คลังเพิ่ม 5 กก.', 'คลังเพิ่ม 5 กก.'],
  // The singular after 1, but not for "Lv.1".
  ['1 วินาที', '1 second'],
  ['1 ตัว', '1 kill'],
  ['ตกปลาได้และเก็บสำเร็จ · 3 / 5 ครั้ง', 'Fish caught and kept · 3 / 5'],
  ['ผู้เล่นออนไลน์ 1 คน', '1 player online'],
  ['รับได้ทุก 1 ชั่วโมง', 'Once every hour'],
  ['5 ชนิด', '5 kinds'],
  ...[1, 4, 12, 23].map((rank, i) => [
    `รับประกันครั้งที่ ${rank} เมื่อยังไม่ได้ชิ้นนี้ (นับครั้งที่ได้สิทธิ์ดรอป)`,
    `certain at the latest with your ${['1st', '4th', '12th', '23rd'][i]} credited kill`,
  ]),
  // A player's own words stay, even if they equal a known text.
  [`กระซิบถึง ${asWritten('ยกเลิก')}`, 'Whisper to ยกเลิก'],
  [`กระซิบถึง ${asWritten('ทอง · 5 ทอง')}`, 'Whisper to ทอง · 5 ทอง'],
])('%j reads %j', (thai, english) => expect(translate(thai, 'en')).toBe(english));

test('the HUD speaks English of every thing, place and enemy', () => {
  // Built by the HUD's own functions, so that the words they put around a name are tested along
  // with it.
  const texts = [
    ...OBJECTS.map((thing) => hintOf(thing)),
    ...Object.values(MAPS).map((map) => describeZone(map)),
    ...[...Object.values(ZOMBIES), ...Object.values(BOSSES)].map(({ name }) => targetLine({ name, level: 3 })),
  ];
  // Filtering, rather than checking one by one, makes a failure list every text that still holds
  // Thai. The range covers consonants only, so the sign ฿, which stays in English, doesn't count.
  expect(texts.filter((text) => /[ก-ฮ]/.test(translate(text, 'en')))).toEqual([]);
});

test('every name and description, generated ones too, can be read in English', () => {
  const texts = [
    ...Object.keys(ITEMS).flatMap((type) => [ITEMS[type]!.name, itemText(type)]),
    ...Object.values(SETS).flatMap(({ name, bonuses }) => [name, ...bonuses.map(({ label }) => label)]),
    ...Object.values({ ...RECIPES, ...FASHIONS }).map(({ name }) => name),
    ...[SLOT_NAMES, AURAS, BANNERS].flatMap((labels) => Object.values(labels)),
    ...[FISHING_KEEPER, FISHING_SPOT, ...FISHING_SPOTS].flatMap(({ label, action }) => [label, action]),
  ];
  expect(texts.filter((text) => /[ก-ฮ]/.test(translate(text, 'en')))).toEqual([]);
});

test('the journal speaks English of every episode, whatever its tasks name', () => {
  // Names by id, as the journal's tasks look them up. A row with a `label` gives that, any other
  // its `name`; if an item and a map shared an id, the map's name would win.
  const names = Object.fromEntries(
    [...Object.entries(ITEMS), ...Object.entries(MAPS)].map(([id, row]) => [
      id,
      'label' in row ? String(row.label) : String(row.name),
    ]),
  );
  const episodes = [1, 2].flatMap((chapter) => dojoChapterEntries({ id: 'me' }, names, chapter));
  // A missing description becomes an empty text, so that `translate` gets a string for each entry.
  const texts = episodes.flatMap(({ name, description = '', objectives }) => [
    name,
    description,
    ...objectives.map(({ label }) => label),
  ]);
  expect(texts.filter((text) => /[ก-ฮ]/.test(translate(text, 'en')))).toEqual([]);
});

test('what goes into a text is told from what counts in it', () => {
  // In single quotes, so the `${…}` parts stay source text for `textsOf` to read and aren't filled
  // in here.
  const source = 'say(`คุยกับ ${giverName(id)} ${SKILLS[skill]} ${LIMITS[0]} ครั้ง`, markup` placeholder="ราคา"${none}`)';
  expect(textsOf('a.ts', source)).toEqual(['คุยกับ {~0} {~1} {2} ครั้ง', 'ราคา']);
  // หลัง is one of the words in `COUNTS`, so a plain `{0}` before it would accept numbers only.
  // The `~` overrules that, and the pattern takes any text.
  const [row] = [{ thai: 'ฝึก{~0} หลังงาน', english: 'Train {0} after work', at: 'a:1' }];
  expect(assemble([row!]).rules[0]!.regex).toBe('^ฝึก([\\s\\S]*?) หลังงาน$');
});

test('a row that no text will ever reach is reported', () => {
  // `frameOf` drops the numbers of values: the first two rows both become `ไพ่ {}`, so the second
  // can't apply. The third has no value and thus a frame of its own.
  const rows = [
    { thai: 'ไพ่ {0}', english: 'Card {0}', at: 'a:1' },
    { thai: 'ไพ่ {1}', english: 'The {1}', at: 'b:1' },
    { thai: 'ไพ่', english: 'Cards', at: 'b:2' },
  ];
  expect(assemble(rows).problems).toEqual([expect.stringMatching(/^b:1: never applies, a:1/)]);
  // Now the first row is passed as already taken, the way `assembleAll` passes the core's rows to
  // the other table. It still blocks `b:1`, and `b:2` stays free.
  expect(assemble(rows.slice(1), [rows[0]!]).problems).toHaveLength(1);
});

test('a row whose Thai has gone is named, but none that a page puts together', () => {
  const texts = ['สี{~0} ใหม่', 'เงิน', 'ซื้อ {0} ชิ้น'];
  // สีเงิน is no text by itself, but สี stands before a value and เงิน is a text, so a page can
  // join them. No text holds ทอง or ซื้อเลย, so those rows are stale.
  const rows = ['สีเงิน', 'ซื้อ {0} ชิ้น · สีเงิน (ผม)', 'สีทอง', 'ซื้อเลย {0} ชิ้น'].map((thai) => ({ thai, english: '', at: '' }));
  expect(staleRows(rows, texts).map(({ thai }) => thai)).toEqual(['สีทอง', 'ซื้อเลย {0} ชิ้น']);
});

test('the authored English fits into the copy of the code that the desktop program carries', () => {
  // Counted in bytes because a Thai letter takes three in UTF-8; the length of the string would
  // come out too small.
  expect(Buffer.byteLength(contentModule(root))).toBeLessThan(2 * 1024 * 1024);
});

import { grouped } from '../../kit/numbers.ts';
import { PUNCHES } from '../../story/courage-yard.ts';
import { TOWN } from '../../body/town.ts';
import { CASH_EXCHANGE } from '../../economy/cash-shop.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../districts/expansion-release.ts';
import { CHANCE_WITHOUT_BAIT, FISHING_ITEMS, FISHING_KEEPER, FISH_TYPES, fishChance } from '../../items/fishing.ts';
import { RETIRED_MATERIALS } from '../../items/material-retirement.ts';
import { ITEMS } from '../../items/rules.ts';
import { own } from '../../kit/own.ts';
import { NAME_CHANGE } from '../../people/name-change.ts';
import { ALL_STORY_QUESTS, DOJO_GIVERS } from '../../story/dojo-quests.ts';
import { OBJECTS } from '../../world/world.ts';
import type { EncounterDrop } from '../drops.ts';
import { encounters } from './encounters.ts';
import { itemNamed } from './items.ts';
import { type Offer, offersAt } from './offers.ts';
import { recipeList } from './recipes.ts';

/** One way to get an item. */
export type ItemSource =
  | ({ kind: 'drop'; encounter: string; mapId: string } & EncounterDrop)
  | { kind: 'craft'; recipe: string; count: number; mapId: string }
  | ({ kind: 'shop'; service: string; npc: string; mapId: string; minLevel: number } & Offer)
  | { kind: 'other'; text: string; mapId?: string }
  | { kind: 'retired'; text: string };

const GOLD = 'ทองหาได้จากขายวัสดุและรางวัลภารกิจ · เงินที่ตกจากผู้เล่นเป็นทองเดิมของผู้เล่น ไม่ใช่ทองใหม่จากซอมบี้';
const EXCHANGE = `Duke: แลก ${CASH_EXCHANGE.diamonds} เพชรเป็น ${CASH_EXCHANGE.gold} ทอง · วันละ ${CASH_EXCHANGE.dailyLimit} ครั้ง`;
const TOWN_MAP = 'shelter';
const HEADQUARTERS = 'headquarters-inside';

const other = (text: string, mapId?: string): ItemSource => ({ kind: 'other', text, ...(mapId && { mapId }) });

const CRATE = OBJECTS.find(({ id }) => id === 'supply')!;

/** Gifts, exchanges and prizes that are in no other table. */
const OTHER_SOURCES: readonly (readonly [type: string, source: ItemSource])[] = [
  ['food', other(`แลกกับป้ามาลีหน้าร้านข้าวผัด: ${itemNamed('scrap').name} ×${TOWN.takeawayScrap} → อาหาร ×1`, TOWN_MAP)],
  ['food', other('รางวัลเควสแสงสุดท้ายของประเวศจากหมอนิด ×1', TOWN_MAP)],
  ['serum2', other('รางวัลเควสแสงสุดท้ายของประเวศจากหมอนิด ×1', TOWN_MAP)],
  ['supplies', other(`ค้นลังเวชภัณฑ์ พิกัด (${CRATE.x}, ${CRATE.y}) ระหว่างภารกิจหมอนิด`, CRATE.mapId)],
  ['khomFaek', other(`รางวัลภารกิจลุงมั่น: ต่อยสมชายด้วยมือเปล่าให้ครบ ${PUNCHES} ครั้ง แล้วกลับไปรับรางวัล · รับครั้งเดียว`, TOWN_MAP)],
  ['sakuraBossHeart', other(itemNamed('sakuraBossHeart').description!, 'sakura-dojo')],
  ['masteryPotionBasic', other('รางวัลแคมเปญเติมเพชรเดือนตุลาคม 2026 ตามแพ็กที่เข้าเงื่อนไข · ไม่ใช่ของดรอปจากมอนสเตอร์')],
  [
    'enhanceWard',
    other('รางวัลจบดันเจี้ยนคุ้งซากุระ 1 ใบต่อปาร์ตี้ สุ่มแบ่งให้ผู้รอดจนจบรอบ · และแคมเปญเติมเพชรตามเงื่อนไข', 'sakura-dojo'),
  ],
];

const TICKET_GOLD = grouped(NAME_CHANGE.gold);

const TICKETS: readonly (readonly [type: string, source: ItemSource])[] = [
  [
    'groupAppearanceTicket',
    other(
      `Duke: ${TICKET_GOLD} ทอง หรือ ${NAME_CHANGE.diamonds} เพชร · ซื้อรวมเดือนละ ${NAME_CHANGE.monthlyLimit} ใบ รีเซ็ตวันที่ 1 เวลา 00:00 ไทย · หัวหน้ากลุ่มใช้เปลี่ยนรูปแบบ สี และสัญลักษณ์ธงกลุ่ม ครั้งละ 1 ใบ`,
      HEADQUARTERS,
    ),
  ],
  [
    'nameChangeTicket',
    other(
      `Duke (พ่อค้าเดอะดูก): ${TICKET_GOLD} ทอง หรือ ${NAME_CHANGE.diamonds} เพชร · ซื้อรวมเดือนละ ${NAME_CHANGE.monthlyLimit} ใบ รีเซ็ตวันที่ 1 เวลา 00:00 ไทย · ใช้ในหน้าต่างตัวละครแทนจ่ายตรง ${NAME_CHANGE.diamonds} เพชร`,
      HEADQUARTERS,
    ),
  ],
];

/** All ways to get each item, sorted as readers look for them: hunting, crafting, shops, others. */
function collectSources(): Record<string, ItemSource[]> {
  const sources: Record<string, ItemSource[]> = Object.fromEntries(Object.keys(ITEMS).map((type) => [type, []]));
  const add = (type: string, source: ItemSource): void => {
    itemNamed(type);
    sources[type]!.push(source);
  };

  add('cash', other(GOLD));
  add('cash', other(EXCHANGE, HEADQUARTERS));
  for (const { id, mapId, drops } of encounters)
    for (const drop of drops) add(drop.type, { kind: 'drop', encounter: id, mapId, ...drop });
  for (const { id, output, outputCount, station } of recipeList)
    add(output, { kind: 'craft', recipe: id, count: outputCount, mapId: station.mapId });
  for (const { service = '', label: npc, mapId } of OBJECTS)
    for (const [type, offer] of offersAt(service))
      add(type, { kind: 'shop', service, npc, mapId, minLevel: itemNamed(type).minLevel ?? 1, ...offer });
  for (const type of ['fishingRod', 'fishingBait']) {
    const { label: npc, mapId } = FISHING_KEEPER;
    add(type, { kind: 'shop', service: 'fishing', npc, mapId, price: FISHING_ITEMS[type]!.price!, minLevel: 1 });
  }
  for (const type of FISH_TYPES) add(type, other(fishText(type), TOWN_MAP));
  for (const [type, source] of OTHER_SOURCES) add(type, source);
  for (const [type, source] of storyRewards()) add(type, source);
  for (const [type, source] of TICKETS) add(type, source);
  for (const [old, replacement] of Object.entries(RETIRED_MATERIALS))
    add(old, { kind: 'retired', text: `เลิกดรอปแล้ว · แปลงของเดิม 1:1 เป็น${itemNamed(replacement).name}` });
  return sources;
}

const fishText = (type: string): string =>
  `ตกปลาที่ท่าน้ำลุงชื่นด้วยเบ็ดธรรมดาและเหยื่อไส้เดือน · ไม่ใช้เหยื่อได้เฉพาะปลาหาง่าย ชนิดละ ${CHANCE_WITHOUT_BAIT}% · โอกาสเมื่อใส่เหยื่อ ${fishChance(type)}% เมื่อปลาไม่หลุดและเก็บเข้ากระเป๋าได้ · ดูคู่มือระบบตกปลา`;

function storyRewards(): [type: string, source: ItemSource][] {
  return ALL_STORY_QUESTS.filter(({ storyChapter }) => EXPANSION_RUNTIME_ENABLED || storyChapter !== 2).flatMap(
    ({ items, storyName, chapter, name, giver }) =>
      items
        .filter(([type]) => Object.hasOwn(ITEMS, type))
        .map(([type, count]): [string, ItemSource] => {
          const person = own(DOJO_GIVERS, giver);
          const text = `รางวัลภารกิจ ${storyName} ตอน ${chapter}: ${name} · ${person?.name ?? giver} · ×${count} · รับครั้งเดียวตามลำดับเนื้อเรื่อง`;
          return [type, other(text, person?.mapId)];
        }),
  );
}

export const sourcesByItem: Readonly<Record<string, readonly ItemSource[]>> = collectSources();

/*
 * Draws the encyclopedia's pages on enemies: the list of kinds and regional bosses, the page of
 * one kind, and the page of one encounter, meaning an enemy at a certain map and level. Readers go
 * from the list to a kind and on to its encounters, while bosses link straight to theirs. The
 * markup contains only placeholders for pictures, so each of these pages passes mountMonsterArt as
 * its start function. The note on pet traces is shared by the kind and encounter pages.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import type { PetDefinition } from '../../shared/companions/pet-definition.ts';
import { PET_CATALOG, PET_CREDIT } from '../../shared/companions/pets.ts';
import {
  counts,
  encounterById,
  encounters,
  RULES,
  type WikiEncounter,
  ZOMBIES,
} from '../../shared/encyclopedia/wiki.ts';
import { pacedInfectionChance } from '../../shared/enemies/combat-pacing.ts';
import { own } from '../../shared/kit/own.ts';
import type { EnemyKind } from '../../shared/types/enemies.ts';
import { MAPS } from '../../shared/world/world.ts';
import { encounterLink } from './encounters.ts';
import { monsterArt, mountMonsterArt } from './monster-art.ts';
import {
  cards,
  heading,
  itemName,
  joined,
  link,
  mapLink,
  number,
  type Page,
  pct,
  spot,
  table,
  tag,
  tags,
} from './page.ts';
import { dropChance, dropNote, quantity } from './sources.ts';

const HOUR = 3_600_000;
const MINUTE = 60_000;

/**
 * Spread into heading as its last two arguments, the parent page and its label, so the breadcrumb
 * leads back to the list.
 */
const MONSTERS = ['monsters', 'มอนสเตอร์และบอส'] as const;

/**
 * A boss has a kind as well, so bosses are taken out here; otherwise they would widen the level
 * range and add rows to the kind's table.
 */
const groupsOf = (kind: string): WikiEncounter[] =>
  encounters.filter((encounter) => encounter.kind === kind && !encounter.bossId);

export const monstersPage = (): Page => ({
  content: markup`
    ${heading('มอนสเตอร์และบอส', `${counts.monsters} ชนิดทั่วไป · ${counts.spawns} จุดเกิด · ${counts.bosses} บอสประจำพื้นที่`)}
    <h2>ผู้ติดเชื้อทั่วไป</h2>${cards(Object.entries(ZOMBIES).map(kindCard))}
    <h2 data-i18n-sense="หลายตัว">บอสประจำพื้นที่</h2>${cards(encounters.filter(({ bossId }) => bossId).map(bossCard))}
    <h2>บอสจากผู้เล่นติดเชื้อเต็ม</h2>
    <p class="note">${`เมื่อเชื้อถึง 100% จะเกิดร่างกลายพันธุ์ที่ถือทองและของสวมที่ผู้เล่นเสียไป HP และ ATK ขึ้นกับเลเวลของผู้เล่น บอสอยู่ ${RULES.bossLife / HOUR} ชั่วโมง ไม่มีของดรอปคงที่ เมื่อล้มแล้วของที่ถือไว้ตกเป็นศพของผู้เล่นคนนั้น เมืองปลอดภัยจะย้ายบอสไปเขตกักกัน`}</p>`,
  start: mountMonsterArt,
});

function kindCard([kind, { name, skinId }]: [string, EnemyKind]): Markup {
  const groups = groupsOf(kind);
  // May be empty for a kind without spawn points. Math.min and Math.max would then give Infinity
  // and -Infinity, so the range is only drawn when there are groups.
  const levels = groups.map(({ level }) => level);
  // Several groups can share a map. Groups at levels 3 and 5 of one map give "Lv.3–5" and a count
  // of 1 map.
  const maps = [...new Set(groups.map(({ mapId }) => mapId))];
  return markup`
    <article class="card">${monsterArt(skinId, name)}
      <h3>${link('monster', kind, name)}</h3>
      ${
        groups.length
          ? markup`<p>${`Lv.${Math.min(...levels)}–${Math.max(...levels)} · ${maps.length} แผนที่`}</p>
            <small>${joined(maps.map(mapLink), ' / ')}</small>`
          : markup`<p class="muted">ไม่มีจุดเกิดประจำ</p>`
      }</article>`;
}

const bossCard = (boss: WikiEncounter): Markup => markup`
  <article class="card">${monsterArt(boss.skinId, boss.name)}
    ${tags(tag(`BOSS · Lv.${boss.level}`, 'gold'))}
    <h3>${encounterLink(boss)}</h3>
    <p>${mapLink(boss.mapId)}<br />HP ${number(boss.hp)} · ATK ${boss.damage}</p>
    ${link('encounter', boss.id, 'ดูดรอปและเวลาเกิดใหม่ →')}</article>`;

/**
 * Takes the kind from the page address, so an unknown one has to give undefined instead of
 * throwing. The own lookup is what that check relies on.
 */
export function monsterPage(kind: string): Page | undefined {
  const monster = own(ZOMBIES, kind);
  if (!monster) return undefined;
  const { name, skinId, lootTheme, infection } = monster;
  // The page shows the paced chance, not the raw value of the definition. encounterPage passes its
  // own figures through the same function, so change both together.
  const chance = pacedInfectionChance(monster.chance, monster);
  return {
    content: markup`
      ${heading(name, '', ...MONSTERS)}${monsterArt(skinId, name, true)}
      <p class="lead">${lootTheme}</p>${petTraceNote(kind)}
      <p>${`โอกาสเพิ่มเชื้อเมื่อโจมตีโดน ${pct(chance)} · เพิ่มเชื้อ ${infection} จุดเปอร์เซ็นต์ก่อนผลต้านเชื้อ`}</p>
      <h2>พบที่ไหน / แต่ละเลเวล</h2>
      ${table(
        ['แผนที่', 'เลเวล', 'HP / ATK', 'ดรอปและจุดเกิด'],
        groupsOf(kind).map(({ id, mapId, level, hp, damage }) => [
          mapLink(mapId),
          level,
          `${hp} / ${damage}`,
          link('encounter', id, 'ดูรายการดรอป →'),
        ]),
      )}
      <p class="muted">เลือกแผนที่และเลเวลด้านบนเพื่อดูอัตราดรอปที่ตรงกับตัวที่กำลังล่า</p>`,
    start: mountMonsterArt,
  };
}

/**
 * Covers ordinary enemies and bosses alike; bossId decides the tag, the wording of the pet note
 * and whether the closing note on boss loot appears. Returns undefined for an unknown id.
 */
export function encounterPage(id: string): Page | undefined {
  const encounter = own(encounterById, id);
  if (!encounter) return undefined;
  const { name, mapId, level, skinId, kind, bossId, hp, damage, respawnMs, positions, infection, drops } = encounter;
  // Worked out from the encounter's own values rather than those of its kind, so the figure
  // belongs to this map and level.
  const chance = pacedInfectionChance(encounter.chance, encounter);
  return {
    content: markup`
      ${heading(name, `${MAPS[mapId]!.label} · Lv.${level}`, ...MONSTERS)}${monsterArt(skinId, name, true)}
      ${petTraceNote(kind, !!bossId)}
      ${tags(bossId ? tag('บอสประจำพื้นที่', 'gold') : tag('มอนสเตอร์ทั่วไป'), tag(`HP ${hp}`), tag(`ATK ${damage}`))}
      <p><span>พบที่</span> ${mapLink(mapId)} ${`· เกิดใหม่หลังถูกกำจัด ${respawnTime(respawnMs)}`}</p>
      <p class="muted">${`จุดเกิด ${positions.map(spot).join(' · ')} · เป็นจุดเริ่มต้น มอนสเตอร์เคลื่อนที่ได้`}</p>
      <p>${`โอกาสเพิ่มเชื้อเมื่อโจมตีโดน ${pct(chance)} · เพิ่ม ${infection} จุดเปอร์เซ็นต์ก่อนผลต้านเชื้อ`}</p>
      <h2>${`ดรอปอะไรบ้าง (${drops.length})`}</h2>${dropNote}
      ${table(
        ['ไอเทม', 'หมวดดรอป', 'จำนวน', 'โอกาส'],
        drops.map((drop) => [itemName(drop.type), drop.source, quantity(drop.type, drop.count), dropChance(drop)]),
      )}
      ${
        bossId &&
        markup`<p class="note">บอสประจำพื้นที่สุ่มเสบียงและวัสดุคราฟด้วย ตารางนี้รวมดรอปเหล่านั้นแล้ว บอสที่เกิดจากผู้เล่นติดเชื้อเต็มใช้สัมภาระของผู้เล่นคนนั้นแทน ไม่มีตารางดรอปคงที่</p>`
      }`,
    start: mountMonsterArt,
  };
}

/**
 * Below one minute the time is given in seconds: 45,000 ms is 45 seconds, while exactly 60,000 ms
 * is already 1 minute.
 */
export const respawnTime = (ms: number): string =>
  ms < MINUTE ? `${number(ms / 1000)} วินาที` : `${number(ms / MINUTE)} นาที`;

/** The pets whose traces this enemy drops. */
export function petTraceNote(kind: string, boss = false): Markup | false {
  // Pets without traces are left out even if they list this kind.
  const pets = Object.values(PET_CATALOG).filter(({ kinds, traces }) => traces && kinds.includes(kind));
  if (!pets.length) return false;
  // The check above guarantees a first pet, which is what the cast tells the compiler. The
  // sentence names one chance for all listed pets: the first pet's own, or the general one from
  // PET_CREDIT if it sets none.
  const [{ traceChance = PET_CREDIT.traceChance }] = pets as [PetDefinition];
  // For a boss the text gives a range of traces per pet and no chance; for other enemies it gives
  // the chance of a single trace.
  const find = boss
    ? `ได้ ${PET_CREDIT.bossTraces.least}–${PET_CREDIT.bossTraces.most} ร่องรอยต่อชนิด`
    : `แต่ละชนิดมีโอกาส ${pct(traceChance)} ได้ 1 ร่องรอย`;
  // Each name gets its own element, so that it can be translated separately from the rest of the
  // sentence.
  const names = pets.map(({ name }) => markup`<span>${name}</span>`);
  return markup`
    <section><h2>ร่องรอยสัตว์เลี้ยง</h2>
      <p>${joined(names, ' / ')} ${`· ${find} · ผู้ร่วมต่อสู้ตามเกณฑ์ได้รับแยกกัน`}</p>
      ${link('pets', '', 'ดูร้านสัตว์เลี้ยงและเงื่อนไขรับเลี้ยง →')}</section>`;
}

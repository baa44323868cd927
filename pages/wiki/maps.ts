/*
 * Draws the page of all maps and the page of a single map from the encyclopedia's map records. The
 * first puts the world chart above two groups of cards, outdoor and indoor; the second joins the
 * route, exits, encounters, services and drops of one map. Small functions each draw one section,
 * and those for services and drops return false when they have no rows, so that their headings
 * vanish too. The drop section regroups the encounters' drops by item, which turns "what does this
 * enemy drop" into "who drops this item".
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { counts, ITEMS, mapList, type WikiEncounter, type WikiMap } from '../../shared/encyclopedia/wiki.ts';
import type { EncounterDrop } from '../../shared/encyclopedia/drops.ts';
import { EDGE_NAMES, MAPS } from '../../shared/world/world.ts';
import { startChart, worldChart } from './atlas.ts';
import { encounterLink, encounterTable } from './encounters.ts';
import { cards, heading, itemName, link, mapLink, type Page, pct, spot, table, tag, tags } from './page.ts';

/**
 * A map without a range counts as open to levels 1 to 20. A range of [3, 7] becomes "Lv.3–7".
 */
const levels = ({ levelRange = [1, 20] }: WikiMap): string => `Lv.${levelRange.join('–')}`;

export function mapCard(map: WikiMap): Markup {
  // Ordinary enemies are counted by kind, bosses one by one: the same kind placed at levels 2 and
  // 4 gives two encounters but adds only 1 here.
  const kinds = new Set(map.encounters.filter(({ bossId }) => !bossId).map(({ kind }) => kind));
  const bosses = map.encounters.filter(({ bossId }) => bossId);
  return markup`
    <article class="card">
      ${tags(tag(map.zone === 'safe' ? 'SAFE' : 'PvE', 'green'), tag(levels(map)))}
      <h3>${mapLink(map.id)}</h3>
      <p>${map.description}</p>
      <small class="muted">${`${kinds.size} ชนิดทั่วไป · ${bosses.length} บอส`}</small></article>`;
}

export const mapsPage = (): Page => ({
  content: markup`
    ${heading('แผนที่ทั้งหมด', `${counts.outdoors} พื้นที่ภายนอก และ ${counts.interiors} แผนที่ภายในอาคาร`)}
    ${worldChart}
    <h2>พื้นที่สำรวจและเมือง</h2>${cards(mapList.filter(({ indoor }) => !indoor).map(mapCard))}
    <h2>ภายในอาคาร</h2>${cards(mapList.filter(({ indoor }) => indoor).map(mapCard))}`,
  start: startChart,
});

/**
 * Returns undefined for an unknown id, as DrawPage allows, so the caller must handle a missing
 * page.
 */
export function mapPage(id: string): Page | undefined {
  const map = mapList.find((row) => row.id === id);
  if (!map) return undefined;
  const { label, description, zone, indoor, encounters } = map;
  return {
    content: markup`
      ${heading(label, description, 'maps', 'แผนที่ทั้งหมด')}
      ${tags(
        tag(zone === 'safe' ? 'เขตปลอดภัย' : 'PvE', 'green'),
        tag(levels(map)),
        tag(indoor ? 'ภายในอาคาร' : 'พื้นที่สำรวจ'),
      )}
      <h2>เส้นทางจากเมืองประเวศ</h2>${route(map)}${exits(map)}
      <h2>มอนสเตอร์และบอสในพื้นที่</h2>
      ${
        encounters.length
          ? encounterTable(encounters)
          : markup`<p class="note">พื้นที่ปลอดภัย ไม่มีจุดเกิดมอนสเตอร์หรือบอสประจำพื้นที่</p>`
      }
      ${services(map)}${bestDrops(encounters)}`,
  };
}

/**
 * The chain starts at the shelter and adds the destination of each portal in order, so an empty
 * route shows just the shelter. The edge is added only where the portal has one.
 */
const route = ({ route: portals }: WikiMap): Markup => markup`
  <p class="route">${mapLink('shelter')}${portals.map(
    ({ destination, edge }) =>
      markup` → ${mapLink(destination!.mapId)}${edge && markup` <small class="muted">${`(ออก${EDGE_NAMES[edge]})`}</small>`}`,
  )}</p>`;

/**
 * Each portal needs a destination whose map exists in MAPS; otherwise drawing the page throws.
 * Portals without an edge show only the name of the map they lead to.
 */
const exits = ({ objects }: WikiMap): Markup => markup`
  <p class="exits">${objects
    .filter(({ kind }) => kind === 'portal')
    .map(({ edge, destination }) => {
      const { label } = MAPS[destination!.mapId]!;
      return link('map', destination!.mapId, edge ? `${EDGE_NAMES[edge]} → ${label}` : label);
    })}</p>`;

function services({ objects }: WikiMap): Markup | false {
  const places = objects.filter(({ kind }) => kind !== 'portal' && kind !== 'citizen');
  if (!places.length) return false;
  // The service is the fallback when the action is missing or empty.
  const rows = places.map((place) => [place.label, place.action || place.service, spot(place)]);
  return markup`<h2>บริการ / จุดโต้ตอบ</h2>${table(['ชื่อ', 'บริการ', 'พิกัด'], rows)}`;
}

interface Find {
  drop: EncounterDrop;
  encounter: WikiEncounter;
}

/** All drops of a map, each with the enemy that drops it most often. */
function bestDrops(encounters: readonly WikiEncounter[]): Markup | false {
  // Grouped by item type. Each list gets its first entry when it is created, so no list in this
  // map is ever empty, which the reads of the first and last place below rely on.
  const finds = new Map<string, Find[]>();
  for (const encounter of encounters)
    for (const drop of encounter.drops) {
      const known = finds.get(drop.type);
      if (known) known.push({ drop, encounter });
      else finds.set(drop.type, [{ drop, encounter }]);
    }
  if (!finds.size) return false;
  // Item names are Thai, and plain string comparison would order them by code unit instead of by
  // the rules of the language.
  const thai = new Intl.Collator('th');
  const rows = [...finds]
    .sort(([a], [b]) => thai.compare(ITEMS[a]!.name, ITEMS[b]!.name))
    .map(([type, places]) => {
      // Highest chance first, so the first entry is the best source and the last one has the
      // lowest chance. The sort is stable: on a tie the encounter listed earlier wins. It reorders
      // only the lists built above, not the map's own data.
      places.sort((a, b) => b.drop.chance - a.drop.chance);
      const { drop, encounter } = places[0]!;
      const lowest = places.at(-1)!.drop.chance;
      // Chances of 0.05 and 0.02 give "2%–5%"; if all places have 0.05, the cell is just "5%".
      const chance = lowest === drop.chance ? pct(lowest) : `${pct(lowest)}–${pct(drop.chance)}`;
      return [itemName(type), markup`${encounterLink(encounter)} Lv.${encounter.level}`, chance];
    });
  return markup`
    <h2>${`ของดรอปทั้งหมดในแผนที่นี้ (${finds.size})`}</h2>
    <p class="muted">ช่วงเปอร์เซ็นต์มาจากชนิดและเลเวลที่มีในพื้นที่ กดไอเทมเพื่อดูว่าตัวไหนดรอปมากที่สุด</p>
    ${table(['ไอเทม', 'มอนสเตอร์ที่ให้โอกาสสูงสุด', 'ช่วงโอกาส / ตัว'], rows)}`;
}

/*
 * Lists the places and people of a town as buttons and sends the player towards the one pressed.
 * The Place lists are built once, when the module loads, from the shared world tables; render then
 * picks the hub or home directory by the player's current map. Each button carries its target and
 * map as data attributes, and goTo turns these into an interact request, either for the target or
 * for the next gate on the way.
 */
import { MECHANIC } from '../../../shared/companions/vehicles.ts';
import { TRAINING_EXERCISES } from '../../../shared/town/training.ts';
import { RULES } from '../../../shared/items/play-rules.ts';
import { inNewCraftCity } from '../../../shared/items/cosmic-progression.ts';
import { own } from '../../../shared/kit/own.ts';
import { CITY_CONSTRUCTION_ENABLED, CITY_LEVELS } from '../../../shared/progress/city-construction.ts';
import { TOWN_CITIZENS } from '../../../shared/town/citizens.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { INTERIORS, OBJECTS } from '../../../shared/world/world.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { nextGate } from '../../map/atlas.ts';
import { purse } from '../common/counter.ts';

/** The directory of the town's services. Choosing one makes the player walk there. */

interface Place {
  /** The map of a fixed place; people who walk about have none and are followed. */
  mapId?: string;
  /**
   * The id sent with the interact request, so it must be one the server knows as an object or
   * person.
   */
  target: string;
  label: string;
  note?: string;
  sign?: string;
}

/**
 * Prefix shared by the hub's services and maps. It selects the hub counters and is cut from the
 * map name in their labels.
 */
const HUB = 'bangphlat-';
const HOME = 'shelter';

const SIGNS: Readonly<Record<string, string>> = {
  petShop: '🐾',
  inn: '☾',
  restaurant: '◕',
  pharmacy: '✚',
  workshop: '⚒',
};

/** Keepers whose id differs from that of their building. */
const KEEPERS: Readonly<Record<string, string>> = { garage: MECHANIC, headquarters: 'warehouse' };

const COACH: Place = {
  mapId: HOME,
  target: 'training',
  label: 'ครูฝึกวิทย์',
  note: `คุยเพื่อออกกำลังกาย ${RULES.trainingDuration / 1000} วินาที · สุ่ม ${TRAINING_EXERCISES.length} ท่า / รับบัฟ HP`,
  sign: 'ϟ',
};

/**
 * An outdoor house is reached on the home map, any other on its own interior map. An indoor house
 * with id "inn" gets the map "inn-inside" and, as KEEPERS has no entry for it, the target "inn".
 */
const HOUSES: readonly Place[] = Object.entries(INTERIORS).map(([id, { label, npc, outdoor }]) => ({
  mapId: outdoor ? HOME : `${id}-inside`,
  target: own(KEEPERS, id) ?? id,
  label,
  note: npc,
  sign: own(SIGNS, id) ?? '▣',
}));

const BUILDER: Place = {
  mapId: HOME,
  target: 'city-builder',
  label: 'ช่วยกันอัปเมือง',
  note: `ส่งวัสดุร่วมกัน · ${CITY_LEVELS.length} ระดับ · รางวัลทุกคน`,
  sign: '⚒',
};

/**
 * These places have no mapId, so goTo looks for no gate and sends the person's id directly.
 */
const CITIZENS: readonly Place[] = TOWN_CITIZENS.map(({ id, label, age }) => ({
  target: id,
  label: `${label} · ${age} ปี · เดินไปคุย →`,
}));

const REPORTER: Place = { mapId: HOME, target: 'town-news', label: '▶ พี่ต้น · กิจกรรมคลิป ContentCreator →' };
const MARKET: Place = { mapId: HOME, target: 'player-market', label: 'ตลาดพ่อค้าเร่ · ฝากขาย / ซื้อสินค้าผู้เล่น →' };

/**
 * Objects without a service drop out through the optional call, and the elevator is excluded by
 * name. For the label, a map called "bangphlat-floor2-inside" would be shortened to "floor2".
 */
const HUB_COUNTERS: readonly Place[] = OBJECTS.filter(
  ({ service }) => service?.startsWith(HUB) && service !== 'bangphlat-elevator',
).map(({ id, mapId, label }) => ({
  mapId,
  target: id,
  label: `${label} · ${mapId.replace(HUB, '').replace('-inside', '')}`,
}));

/**
 * The sign decides the layout: with one, the entry gets an icon before the text and an arrow after
 * it; without one, neither appears.
 */
const entry = ({ mapId, target, label, note, sign }: Place): Markup => markup`
  <button type="button" class="directory-entry" data-target="${target}" data-map="${mapId}">
    ${sign && markup`<i aria-hidden="true">${sign}</i>`}
    <span><strong>${label}</strong>${note && markup`<small>${note}</small>`}</span>
    ${sign && markup`<i aria-hidden="true">→</i>`}</button>`;

/**
 * A constant, since nothing in it depends on the player.
 */
const hubDirectory = markup`
  <h2>เมืองบางพลัด</h2>
  <p class="muted">เลือกบริการ แล้วเดินไปหาเจ้าหน้าที่ตามชั้น</p>
  <div class="directory">${HUB_COUNTERS.map(entry)}</div>`;

/**
 * A function because the purse and the list of citizens depend on the player. Citizens are shown
 * only on the home map; having no map of their own, they could not be routed to through a gate
 * from elsewhere.
 */
const homeDirectory = (self: SelfState): Markup => markup`
  <small class="eyebrow" translate="no">REDIRA / SAFE HAVEN</small>
  <h2>เมืองประเวศ</h2>
  <p class="muted">ร้านกะเพราคุยกับป้ามาลีหน้าร้านได้เลย ส่วนอาคารบริการอื่นให้เดินเข้าไปหาเจ้าของร้าน</p>
  <p class="wallet">${purse(self)}</p>
  <div class="directory">${[COACH, ...HOUSES].map(entry)}</div>
  <p class="muted">เมืองและภายในอาคารไม่มีซอมบี้ · ออกสำรวจ Lv.1–5 ทางถนนร้าง · Lv.6–10 ทางประตูสวนหลวงฝั่งตะวันตก</p>
  ${CITY_CONSTRUCTION_ENABLED && markup`<div class="directory">${entry(BUILDER)}</div>`}
  ${self.mapId === HOME && markup`<h3>แวะคุยกับชาวเมือง</h3><div class="directory">${CITIZENS.map(entry)}</div>`}
  <div class="directory">${entry(REPORTER)}${entry(MARKET)}</div>`;

export const TOWN_DIRECTORY: Panel = {
  remembered: true,
  render(root, game) {
    const { self } = game.state!;
    revise(root, inNewCraftCity(self.mapId) ? hubDirectory : homeDirectory(self));
    // One handler serves the entries of both directories, as they share the same markup.
    press(root, '[data-target]', ({ dataset }) => goTo(game, dataset.map, dataset.target!));
  },
};

/** Walks to the next gate on the way, or to the target itself. */
function goTo(game: Game, mapId: string | undefined, target: string): void {
  // When the place has a map and nextGate finds a gate towards it, that gate becomes the target
  // for this press. With no map or no gate, the request names the target itself.
  const gate = mapId && nextGate(game.state!.self.mapId, mapId);
  // Switches to the world panel before the request goes out, without waiting for the reply.
  game.openPanel('world');
  void game.send('interact', { target: gate ? gate.id : target });
}

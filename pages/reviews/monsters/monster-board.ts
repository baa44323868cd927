/*
 * Shows a card for each enemy that passes the filters, with its picture, values and drops. A slow
 * timer reads the state of the picture queue again, replaces the shared `rows` and `counts` and
 * redraws all cards. A fast timer only swaps the frame inside the portraits, so walking doesn't
 * rebuild the page. The form fields hold the filters, and changing one redraws from the data read
 * last. Pictures fall back from a full walk to a still and then to a text.
 */
import { flag, type Markup, markup } from '../../../client/kit/drawing/markup.ts';
import { matchesLocalizedText, ready } from '../../../client/language/i18n.ts';
import { mountLanguageUI } from '../../../client/language/language-ui.ts';
import { MAPS } from '../../../shared/world/world.ts';
import {
  type BoardEntry,
  type Drop,
  dropsOf,
  ENTRIES,
  itemName,
  percent,
  respawnMinutes,
  signatureOf,
  strengthOf,
} from './enemies.ts';
import { cutOut, STAGE } from './figure.ts';

/** A page with all enemies: art, values and drops. It updates itself while pictures are being drawn. */

interface QueueRow {
  /**
   * Matches the `skinId` of an entry. The other fields are optional, and a missing one counts as
   * not done yet.
   */
  id: string;
  /**
   * Frames by direction; null marks a frame that doesn't exist yet.
   */
  walk?: Record<string, (string | null)[]>;
  idle?: Record<string, string>;
  source?: string;
  ready?: boolean;
  repairPending?: boolean;
  sourceReviewed?: boolean;
}

const READ_EVERY = 30_000;
const STEP_MS = 160;

const part = <T extends HTMLElement>(id: string): T => document.getElementById(id) as T;
const value = (id: string): string => part<HTMLSelectElement>(id).value;

let rows: ReadonlyMap<string, QueueRow> = new Map();
let counts: { sources?: number; walkDirections?: number } = {};

/** A walking animation, if all its frames exist. */
const walkOf = (row: QueueRow | undefined, direction: string): string[] => {
  const frames = row?.walk?.[direction] ?? [];
  // One missing frame holds back the whole direction, so a walk never plays with gaps. An unknown
  // direction gives an empty list as well.
  return frames.every(Boolean) ? (frames as string[]) : [];
};

function imagesOf(row: QueueRow | undefined, direction: string): string[] {
  const walk = walkOf(row, direction);
  if (walk.length) return walk;
  // The source picture only stands in for south; other directions need an idle picture of their
  // own or stay empty.
  const still = row?.idle?.[direction] || (direction === 'south' && row?.source);
  return still ? [still] : [];
}

/**
 * `step` finds portraits by `data-skin` and looks up their row with it. The single frames in the
 * details get no skin and lie outside the portrait, so they stay still.
 */
const figure = (address: string, label: string, skinId = ''): Markup => markup`
  <svg viewBox="0 0 ${STAGE} ${STAGE}" width="128" height="128" role="img" aria-label="${label}" data-skin="${skinId}">${cutOut(address)}</svg>`;

/**
 * The first match wins, so the order is a ranking: a row that is ready shows as such even if a
 * repair is still marked.
 */
function stateOf(row: QueueRow | undefined): string {
  if (row?.ready) return 'ตรวจภาพครบแล้ว';
  if (row?.repairPending) return 'รุ่นแรกผิดสัดส่วน · กำลังแก้';
  if (row?.sourceReviewed) return 'ต้นแบบผ่าน · รอท่าเดิน';
  return row?.source ? 'ภาพรอตรวจ' : 'รอภาพต้นแบบ';
}

function card(entry: BoardEntry, open: boolean): Markup {
  const { key, type, name, skinId } = entry;
  const [map, direction] = [value('map'), value('direction')];
  const row = rows.get(skinId);
  const spots = entry.spots.filter(({ mapId }) => map === 'all' || mapId === map);
  const levels = spots.map(({ level }) => level);
  // Needs at least one spot, as Math.min of nothing is Infinity. `draw` ensures this by passing
  // only entries found on the chosen map, and with `all` each entry has a spot.
  const [lowest, highest] = [Math.min(...levels), Math.max(...levels)];
  const [health, blow] = strengthOf(entry, lowest, highest);
  const images = imagesOf(row, direction);
  // Counts directions whose walk is complete, not frames.
  const walks = Object.keys(row?.walk ?? {}).filter((way) => walkOf(row, way).length).length;
  const maps = [...new Set(spots.map(({ mapId }) => MAPS[mapId]?.label ?? mapId))];
  const boss = type === 'boss';
  const signature = boss && signatureOf(key);
  // Gets the filtered spots, so an ordinary enemy's best chances refer to the chosen map; a boss
  // has the same list everywhere.
  const drops = dropsOf(entry, spots);
  return markup`
    <article class="card">
      <small class="eyebrow" translate="no">${boss ? 'BOSS' : 'INFECTED'} / LV.${lowest}${highest > lowest && `–${highest}`}</small>
      <div class="monster-portrait">${
        images[0] ? figure(images[0], name, skinId) : markup`<span class="muted">รอ PixelLab</span>`
      }</div>
      <h2>${name}</h2>
      <p>${`${stateOf(row)} · เดิน ${walks}/8 ทิศ`}</p>
      <p class="muted monster-maps">${maps.join('\n')}</p>
      <p>${`HP ${health} · โจมตี ${blow} · ${boss ? `เกิดใหม่ ${respawnMinutes(key)} นาที` : 'ตามเลเวลที่เกิดจริง'}`}</p>
      ${
        images.length > 1 &&
        markup`<details><summary>${`ดูครบ ${images.length} เฟรม · ${direction}`}</summary><div class="monster-frames">${images.map(
          (image, i) =>
            markup`<figure>${figure(image, `เฟรม ${i + 1}`)}<figcaption>${i + 1}/${images.length}</figcaption></figure>`,
        )}</div></details>`
      }
      ${signature && markup`<p>ชิ้นส่วน <span>${signature}</span></p>`}
      <details data-drops="${key}"${flag('open', open)}>
        <summary>${
          boss
            ? `ของเฉพาะบอสและวัตถุดิบตีบวก ${drops.length} รายการ`
            : `อัตราดรอป ${drops.length} รายการ · อัตราดีที่สุดในพื้นที่ที่เลือก`
        }</summary>
        <table><tr><th>วัสดุ / แหล่ง</th><th>ต่อครั้ง</th></tr>${drops.map(dropRow)}</table>
      </details>
    </article>`;
}

const dropRow = ({ type, chance, spot }: Drop): Markup => markup`
  <tr>
    <td>${itemName(type)}${spot && markup`<small>${MAPS[spot.mapId]?.label} Lv.${spot.level}</small>`}</td>
    <td>${percent(chance)}</td>
  </tr>`;

function draw(): void {
  const [map, kind, search] = [value('map'), value('kind'), value('search')];
  // Read before the cards are replaced, because new markup would otherwise close every drop table
  // the user has opened, at each redraw.
  const open = new Set(
    [...document.querySelectorAll<HTMLElement>('[data-drops][open]')].map(({ dataset }) => dataset.drops),
  );
  const found = ENTRIES.filter(
    ({ type, spots, words }) =>
      (kind === 'all' || kind === type) &&
      (map === 'all' || spots.some(({ mapId }) => mapId === map)) &&
      matchesLocalizedText(search, ...words),
  );
  const none = markup`<p class="muted">ไม่พบรายการ</p>`;
  part('cards').innerHTML = (
    found.length ? markup`${found.map((entry) => card(entry, open.has(entry.key)))}` : none
  ).text;
  // Counts all rows of the queue whatever the filters are; only the last number in the status
  // follows them.
  const passed = [...rows.values()].filter((row) => row.ready).length;
  part('status').textContent =
    `ภาพใหม่ดาวน์โหลด ${counts.sources ?? 0}/34 · เดินใหม่ ${counts.walkDirections ?? 0}/272 ทิศ · ตรวจผ่านเข้าเกม ${passed}/42 ตัวตน · พบ ${found.length} รายการ`;
}

async function read(file: string): Promise<any> {
  // Bypasses the browser's cache, since the same address is read again and again for news.
  const reply = await fetch(`/assets/zombies-v5/${file}`, { cache: 'no-store' });
  // `fetch` also resolves for replies such as 404, so these are turned into errors for `follow` to
  // catch.
  if (!reply.ok) throw new Error(`${file}: ${reply.status}`);
  return reply.json();
}

async function follow(): Promise<void> {
  try {
    // Both files must arrive before anything is replaced. If either fails, the old rows and cards
    // remain, only the status text changes, and the next timer tries again.
    const [queue, status] = await Promise.all([read('review.json'), read('status.json')]);
    rows = new Map((queue.rows as QueueRow[]).map((row) => [row.id, row]));
    counts = status;
  } catch {
    part('status').textContent = 'อ่านสถานะคิวไม่ได้ กรุณารีเฟรช';
    return;
  }
  draw();
}

function step(): void {
  const direction = value('direction');
  for (const portrait of document.querySelectorAll<SVGElement>('.monster-portrait [data-skin]')) {
    // The frame follows from the clock, not from a counter, so a redraw doesn't set the walk back
    // and walks of equal length keep step. With 8 frames, a clock at 1600 gives 10 % 8 = frame 2.
    // Portraits without a full walk keep their still.
    const walk = walkOf(rows.get(portrait.dataset.skin!), direction);
    if (walk.length) portrait.innerHTML = cutOut(walk[Math.floor(Date.now() / STEP_MS) % walk.length]!).text;
  }
}

await ready;
mountLanguageUI();
for (const { id, label, zone } of Object.values(MAPS))
  if (zone === 'pve') part<HTMLSelectElement>('map').add(new Option(label, id));
for (const id of ['map', 'kind', 'search', 'direction']) part(id).addEventListener('input', draw);
// The first cards appear once this has read the queue; after a failure they come with the next
// successful read or a changed field.
void follow();
setInterval(() => void follow(), READ_EVERY);
setInterval(step, STEP_MS);

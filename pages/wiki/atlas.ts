import { type Markup, markup } from '../../client/kit/markup.ts';
import { mountWorldAtlas } from '../../client/map/bangkok-atlas.ts';
import { type Page, url } from './page.ts';

/** The city's atlas within a page. */

export const worldChart: Markup = markup`
  <section class="wiki-atlas" aria-label="แผนที่และเส้นทางในเกม"></section>
  <p class="muted">แผนที่เดียวกับในเกม · ลากเลื่อน ซูม และกดเลือกพื้นที่ แล้วเปิดรายละเอียดเส้นทาง มอนสเตอร์ และของดรอป · เส้นทางอ้างอิงจากเมืองประเวศ</p>`;

export const startChart: Page['start'] = (root, left) => {
  const dispose = mountWorldAtlas(root.querySelector<HTMLElement>('.wiki-atlas')!, (id) => {
    location.hash = url('map', id);
  });
  left.addEventListener('abort', dispose);
};

/*
 * Shows the world's atlas in a wiki page, with `worldChart` as the empty frame and `startChart`
 * filling it.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { mountWorldAtlas } from '../../client/map/bangkok-atlas.ts';
import { type Page, url } from './page.ts';

/** The city's atlas within a page. */

export const worldChart: Markup = markup`
  <section class="wiki-atlas" aria-label="แผนที่และเส้นทางในเกม"></section>
  <p class="muted">แผนที่เดียวกับในเกม · ลากเลื่อน ซูม และกดเลือกพื้นที่ แล้วเปิดรายละเอียดเส้นทาง มอนสเตอร์ และของดรอป · เส้นทางอ้างอิงจากเมืองประเวศ</p>`;

/** Readers count as standing in the first town. */
const reader = { self: { mapId: 'shelter' } };

/**
 * Looks for the frame by its class, so the page's content must include `worldChart`.
 */
export const startChart: Page['start'] = (root) =>
  mountWorldAtlas(
    root.querySelector<HTMLElement>('.wiki-atlas')!,
    () => reader,
    () => Promise.resolve(undefined),
    () => {},
    (id) => {
      // Changing the hash doesn't reload the document.
      location.hash = url('map', id);
    },
    undefined,
    { wiki: true },
  );

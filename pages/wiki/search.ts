/*
 * Searches the wiki for the query, handing over translate for the lookup, and lists the hits as
 * links. An empty query changes only the description; the search still runs.
 */
import { markup } from '../../client/kit/drawing/markup.ts';
import { translate } from '../../client/language/i18n.ts';
import { searchWiki } from '../../shared/encyclopedia/wiki.ts';
import { heading, type Page, tag, url } from './page.ts';

export function searchPage(query: string): Page {
  const found = searchWiki(query, translate);
  const description = query ? `“${query}” · พบ ${found.length} รายการ` : 'พิมพ์ชื่อในช่องค้นหาเพื่อเริ่มต้น';
  return {
    content: markup`
      ${heading('ผลการค้นหา', description)}
      ${
        found.length
          ? markup`<ul class="results">${found.map(
              ({ type, id, label, group }) =>
                markup`<li><a href="${url(type, id)}">${tag(group)} <b>${label}</b></a></li>`,
            )}</ul>`
          : markup`<p class="empty">ไม่พบรายการ ลองใช้ชื่อสั้นลงหรือค้นด้วยชื่อวัตถุดิบ</p>`
      }`,
    start() {
      // The search field is not part of this page's content, so it is looked up in the document,
      // not in root.
      document.querySelector<HTMLInputElement>('#search')!.value = query;
    },
  };
}

/*
 * Draws the reporter's panel and handles what is pressed in it. The frame holds a hub and a hidden
 * article side by side, and renderTownNews shows one or the other, then starts loading the live
 * news into the hub. Loaded items become cards that can be unfolded and may carry a reward, which
 * claim requests from the server. The conversation's revision decides whether a render starts
 * afresh or only rewrites dates, so repeated renders don't close an open article or load the news
 * again. The enlarged picture lives in a dialog outside this markup and is closed separately on
 * each change of view and on leaving.
 */
import { LATEST_TOWN_NEWS } from '../../../../shared/town/town-news.ts';
import type { NewsItem } from '../../../../shared/types/news.ts';
import { messageOf } from '../../../core/api.ts';
import type { Panel } from '../../../core/panels.ts';
import { write } from '../../../kit/drawing/write.ts';
import { sakuraNewsArticle } from './sakura-news-article.ts';
import { type OpenDialog, openDialog } from '../../../kit/dialog.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { safePicture } from '../../../kit/safe-address.ts';
import { getLocale } from '../../../language/i18n.ts';
import { toTop } from '../../../kit/drawing/focus.ts';
import { openDungeonMap } from '../../../map/atlas.ts';
import { bannerPreview } from '../creators/creator-banner.ts';
import { markTownNewsRead } from './town-news-alert.ts';

/** The reporter's panel: a main article, the programme for clips, and the town's news. */

interface NewsOptions {
  /** The conversation's revision; a new conversation loads the news again. */
  revision?: number;
  close(): void;
  onMap(): void;
  onCreator(): void;
}

/**
 * These belong to the main article and are used by both the frame and the enlarged picture. A news
 * item's own image gets another name in card, so that the two don't mix.
 */
const { image, imageAlt, promoBackground } = LATEST_TOWN_NEWS;

const PIN = markup`<svg viewBox="0 0 24 24" class="news-sign" aria-hidden="true"><path d="M12 21c-4.5-5-6.5-8.3-6.5-11.3a6.5 6.5 0 0 1 13 0C18.5 12.7 16.5 16 12 21zM12 7.5a2.3 2.3 0 1 0 0 4.6 2.3 2.3 0 0 0 0-4.6z" /></svg>`;
const PLAY = markup`<svg viewBox="0 0 24 24" class="news-sign" aria-hidden="true"><path d="M8 5v14l11-7z" /></svg>`;

/**
 * Built once when the module loads, article included, so values such as the key price are fixed
 * from then on. Both views are in the markup from the start, and changing between them needs no
 * new drawing.
 */
const FRAME = markup`
  <div class="news-hub">
    <header><small class="eyebrow" translate="no">REDIRA / COMMUNITY BOARD</small><h2>ข่าวสารและกิจกรรม</h2>
      <p class="muted">พี่ต้น คนข่าว อ่านข่าวรับไอเทมฟรี · เปิดอ่านข่าวแล้วกดรับรางวัล</p></header>
    <div class="news-cards">
      <button type="button" data-news-story style="--dojo-promo: url(${promoBackground})"><img src="${image}" alt="${imageAlt}" />
        <small>ข่าวจากชุมชน</small><b>ดันเจี้ยนใหม่<br />เงาซากุระ<br />คลองเตย</b>${PIN}<span>เปิดอ่านข่าว <i aria-hidden="true">→</i></span></button>
      <button type="button" data-news-creator>${bannerPreview('ภาพประกอบกิจกรรม Content Creator สีดำทอง')}<small>กิจกรรมทำคลิปโปรโมท</small><b translate="no">CONTENT<br />CREATOR</b>${PLAY}
        <span>ส่งคลิป · รับฉายา <i aria-hidden="true">→</i></span></button>
    </div>
    <section class="news-live"><h3>ข่าวล่าสุด</h3><p class="muted" role="status">กำลังโหลดข่าว…</p></section>
    <p class="muted">อ่านข่าวเมือง หรือส่งเรื่องราวของคุณให้คนภายนอกได้รู้จัก Vesperun</p>
  </div>
  <article class="news-article" hidden><button type="button" class="button-quiet" data-news-back>← กลับข่าวสารและกิจกรรม</button>
    ${sakuraNewsArticle(LATEST_TOWN_NEWS)}</article>`;

/**
 * The revision last drawn in each root, as text. The weak keys let a discarded root be collected
 * together with its entry.
 */
const shown = new WeakMap<HTMLElement, string>();

export function renderTownNews(root: HTMLElement, { revision, close, onMap, onCreator }: NewsOptions): void {
  // The check for the hub matters because other content may have replaced this panel in the same
  // root, even though the revision is still the same. Without a revision the panel is drawn anew
  // on each call.
  if (revision !== undefined && shown.get(root) === String(revision) && root.querySelector('.news-hub'))
    return writeDates(root);
  shown.set(root, String(revision));
  root.innerHTML = FRAME.text;
  const hub = root.querySelector<HTMLElement>('.news-hub')!;
  const article = root.querySelector<HTMLElement>('.news-article')!;
  // The target view must be visible before the focus call, as a hidden element can't take focus.
  // Focus goes to the button that leads back, so keyboard users keep their place, and
  // preventScroll leaves the position that toTop has set.
  const turn = (toArticle: boolean, focus: string): void => {
    closeTownNewsImage();
    hub.hidden = toArticle;
    article.hidden = !toArticle;
    toTop(root);
    root.querySelector<HTMLElement>(focus)!.focus({ preventScroll: true });
  };
  press(root, '[data-news-story]', () => turn(true, '[data-news-back]'));
  press(root, '[data-news-back]', () => turn(false, '[data-news-story]'));
  press(root, '[data-news-creator]', onCreator);
  press(root, '[data-news-map]', onMap);
  press(root, '[data-news-close]', close);
  press(root, '.town-news-poster', showImage);
  // Not awaited, so the frame shows its loading text meanwhile. The section is looked up now: if
  // the panel is redrawn before the reply, the late result goes to the old, detached section and
  // not to the new one.
  void loadNews(root.querySelector<HTMLElement>('.news-live')!);
}

const dateText = (at: string | number): string => new Date(at).toLocaleString(getLocale());

/** Writes the dates again, as the language may have changed. */
function writeDates(root: HTMLElement): void {
  // data-at holds milliseconds as text, hence the conversion back to a number before formatting.
  for (const date of root.querySelectorAll<HTMLElement>('[data-at]')) write(date, dateText(Number(date.dataset.at)));
}

async function loadNews(section: HTMLElement): Promise<void> {
  let news: NewsItem[];
  try {
    const reply = await fetch('/api/journalist/news', { cache: 'no-store' });
    ({ news } = await reply.json());
    // Thrown inside the try so that a refused request, a reply that isn't JSON and a list of the
    // wrong shape all end in the same message.
    if (!reply.ok || !Array.isArray(news)) throw new Error('No news');
  } catch {
    section.textContent = 'โหลดข่าวไม่สำเร็จ กรุณาปิดแล้วคุยกับพี่ต้นอีกครั้ง';
    return;
  }
  // Items count as read once the list has loaded, even if none is unfolded. A failed load returns
  // earlier and leaves the reporter's sign as it was.
  markTownNewsRead(news);
  section.innerHTML =
    markup`<h3>ข่าวล่าสุด</h3>${news.length ? news.map(card) : markup`<p class="muted">ยังไม่มีข่าวใหม่</p>`}`.text;
  press(section, '[data-news-toggle]', (button) => {
    // Relies on card placing the details directly after the toggle button; an element put between
    // them would be folded instead.
    const details = button.nextElementSibling as HTMLElement;
    details.hidden = !details.hidden;
    button.setAttribute('aria-expanded', String(!details.hidden));
    write(button, details.hidden ? 'เปิดอ่านข่าว' : 'ปิดข่าว');
  });
  press(section, '[data-news-claim]', (button) => claim(button as HTMLButtonElement));
}

function card({
  id,
  title,
  content,
  image: picture,
  created_at: at,
  reward_type: reward,
  reward_count: count,
  rewardName,
  claimed,
}: NewsItem): Markup {
  // The picture's address comes with the news item, so it passes through safePicture, and an image
  // is only built if that returns an address.
  const address = safePicture(picture);
  // The date is written twice: as milliseconds for writeDates, which couldn't parse a localized
  // text back, and as the text to read. The reward's name is stored on the button because claim
  // sees only the button, not the item.
  return markup`
    <article class="card news-item"><h4>${title}</h4><small class="muted" translate="no" data-at="${Number(new Date(at))}">${dateText(at)}</small>
      <button type="button" class="button-quiet" data-news-toggle aria-expanded="false">เปิดอ่านข่าว</button>
      <div class="news-details" hidden>${address && markup`<img src="${address}" alt="ภาพประกอบ ${title}" loading="lazy" />`}<p class="news-text">${content}</p>
        ${
          reward &&
          markup`<button type="button" class="button" data-news-claim="${id}" data-reward="${rewardName}"${flag('disabled', claimed)}>${
            claimed ? `รับ ${rewardName} แล้ว` : `รับ ${rewardName} × ${count}`
          }</button>`
        }</div></article>`;
}

/** Claims a reward. An error is shown on the button, which can be pressed again. */
async function claim(button: HTMLButtonElement): Promise<void> {
  const { newsClaim: id = '', reward } = button.dataset;
  // Held before the request goes out, and released only in the catch. After a success the button
  // stays held, as the reward has been claimed.
  hold(button, true);
  try {
    const reply = await fetch(`/api/journalist/news/${encodeURIComponent(id)}/claim`, { method: 'POST' });
    // Read before the status is checked, since a refusal carries its reason in the body's error
    // field.
    const body = await reply.json();
    if (!reply.ok) throw new Error(body?.error || 'รับรางวัลไม่สำเร็จ');
    write(button, `รับ ${reward} แล้ว`);
  } catch (error) {
    write(button, messageOf(error));
    hold(button, false);
  }
}

/**
 * The dialog of the enlarged picture while it is open; its closing callback clears this again.
 */
let picture: OpenDialog | undefined;

export function closeTownNewsImage(): void {
  picture?.close();
}

function showImage(): void {
  // Closing an earlier dialog first keeps a second press from losing the only reference to it.
  closeTownNewsImage();
  picture = openDialog(
    'town-news-image-dialog',
    imageAlt,
    markup`<div class="dialog-actions"><button type="button" class="button-quiet" data-close aria-label="ปิดภาพข่าว">ปิดภาพ ×</button>
        <button type="button" class="button-quiet" data-enlarge aria-pressed="false">ขยาย 2×</button></div>
      <div class="news-picture"><img src="${image}" alt="${imageAlt}" /></div>`,
    () => (picture = undefined),
  );
  const { element } = picture;
  // Keys pressed in the dialog don't bubble on to listeners further up the page.
  element.addEventListener('keydown', (event) => event.stopPropagation());
  // toggle returns the new state, from which both the pressed state and the label are set, so the
  // three can't disagree.
  press(element, '[data-enlarge]', (button) => {
    const large = element.classList.toggle('enlarged');
    button.setAttribute('aria-pressed', String(large));
    write(button, large ? 'พอดีจอ' : 'ขยาย 2×');
  });
}

export const NEWS: Panel = {
  talk: { with: ['town-news'] },
  casual: true,
  sheet: 'news-drawer',
  render: (root, game) =>
    renderTownNews(root, {
      revision: game.state!.self.interaction?.revision,
      close: () => game.openPanel('world'),
      onMap: () => openDungeonMap(game),
      onCreator: () => void game.send('creator', { action: 'open' }),
    }),
  // Built from the same revision that renderTownNews compares, so both take the same change as a
  // new conversation.
  signature: ({ self }) => String(self.interaction?.revision),
  leave: closeTownNewsImage,
};

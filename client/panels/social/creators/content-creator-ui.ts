/*
 * Draws two panels from the same creator data: the programme with its rules, form and submitted
 * clips, and the mailbox in which rewards are claimed. Rendering starts from the snapshot each
 * time, and what the player does goes out as a `creator` command, so the outcome appears with a
 * later snapshot rather than being written into local state. Both panels share one signature, made
 * from the player's id and the creator data.
 */
import {
  CREATOR_CAMPAIGN,
  CREATOR_RULES,
  CREATOR_TITLE,
  type CreatorMail,
  type CreatorSubmission,
  type CreatorView,
} from '../../../../shared/progress/content-creator.ts';
import type { Send } from '../../../../shared/types/commands.ts';
import type { Panel } from '../../../core/panels.ts';
import { write } from '../../../kit/drawing/write.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { safeLink } from '../../../kit/safe-address.ts';
import { getLocale } from '../../../language/i18n.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { bannerPreview } from './creator-banner.ts';

/** The programme for players who publish clips: rules, submitted clips, and rewards by mail. */

const STANDING: Readonly<Record<CreatorSubmission['status'], string>> = {
  pending: 'รอตรวจ',
  approved: 'ผ่านแล้ว · ได้รับฉายาแล้ว',
  rejected: 'ไม่ผ่าน · ส่งผลงานใหม่ได้',
};

/**
 * The standing and the list of works are empty here; renderCreator fills them after drawing the
 * frame.
 */
const FRAME = markup`
  <header><small class="eyebrow" translate="no">COMMUNITY / CONTENT CREATOR</small><h2>${CREATOR_CAMPAIGN.title}</h2>
    <p>พี่ต้น: “ข้างนอกอาจคิดว่าเมืองนี้เงียบไปแล้ว ถ่ายเรื่องของคุณให้เขาเห็นว่าเรายังอยู่กันเถอะ”</p></header>
  ${bannerPreview()}
  <p class="muted">รางวัลฉายา Content Creator แสดงเหนือชื่อตัวละคร พร้อมออร่าตกแต่ง · หนึ่งครั้งต่อตัวละคร · ไม่มีโบนัสต่อสู้</p>
  <details class="card" open><summary>กติกาและไอเดียคลิป</summary><ol class="creator-rules">${CREATOR_RULES.map((rule) => markup`<li>${rule}</li>`)}</ol>
    <p class="muted">ลองทำ: วันแรกในประเวศ / เกือบไม่รอดจากซอมบี้ / ทัวร์ Safe Zone / ชวนเพื่อนเอาตัวรอด</p></details>
  <div class="creator-standing"></div>
  <section><h3 data-i18n-sense="คลิป">ผลงานของคุณ</h3><div class="creator-works"></div></section>`;

/**
 * The browser checks the required fields and lengths before `submit` fires. The consent box has no
 * name, so it must be ticked but isn't part of the data sent.
 */
const FORM = markup`
  <form class="card creator-form">
    <label class="field">ชื่อผลงาน<input name="title" required minlength="3" maxlength="100" /></label>
    <label class="field">ลิงก์คลิปสาธารณะ<input name="url" type="url" required maxlength="1000" placeholder="TikTok, YouTube, Facebook หรือเว็บอื่น" /></label>
    <label class="field">เล่าเกี่ยวกับคลิป / ชื่อช่อง<textarea name="note" rows="3" maxlength="1000"></textarea></label>
    <label class="creator-consent"><input type="checkbox" required /> <span>เป็นผลงานของฉัน และทำตามกติกาข้างต้น</span></label>
    <button class="button">ส่งคลิปให้พี่ต้นตรวจ</button><p role="status"></p></form>`;

/** The form is kept with its content until it has been sent. */
function standing({ owned, mail, submissions }: CreatorView): Markup {
  // Comes before the check for waiting clips: once there is a reward or mail, the form is no
  // longer offered.
  if (owned || mail.length) return markup`<p class="card">ผลงานผ่านแล้ว! ได้รับฉายาเข้าตัวแล้ว สวมใส่ได้ที่ ตัวละคร → ฉายา</p>`;
  // One pending clip is enough to withhold the form. With nothing but rejected clips, or none, the
  // player can submit.
  const waits = submissions.some(({ status }) => status === 'pending');
  return waits ? markup`<p class="card">พี่ต้นรับคลิปแล้ว รอแอดมินตรวจผลงาน</p>` : FORM;
}

/**
 * Stands in when the snapshot has no creator data; it leads to the form and an empty list.
 * Diamond's aura is on here, just as the aura list treats a missing value.
 */
const UNKNOWN: CreatorView = {
  submissions: [],
  mail: [],
  owned: false,
  equipped: false,
  premiumEquipped: false,
  auraEquipped: false,
  diamondEquipped: false,
  diamondAuraEquipped: true,
};

/**
 * The frame goes first, because the two inner redraws look for their places inside it.
 */
export function renderCreator(root: HTMLElement, creator: CreatorView = UNKNOWN, send: Send): void {
  redraw(root, FRAME);
  redraw(root.querySelector<HTMLElement>('.creator-standing')!, standing(creator));
  // Submissions are listed in reverse, the last one first. `map` makes a new array, so reversing
  // it leaves the snapshot's own untouched.
  redraw(
    root.querySelector<HTMLElement>('.creator-works')!,
    creator.submissions.length
      ? markup`${creator.submissions.map(work).reverse()}`
      : markup`<p class="muted">ยังไม่มีผลงาน เริ่มเรื่องแรกของคุณได้เลย</p>`,
  );
  // Missing when standing() has drawn a card in place of the form.
  const form = root.querySelector<HTMLFormElement>('.creator-form');
  // Assigning `onsubmit` replaces the handler of the previous render, where adding a listener
  // would send a clip several times.
  if (form)
    form.onsubmit = (event) => {
      // Without this the browser would submit the form itself and leave the page.
      event.preventDefault();
      void submit(form, send);
    };
}

/**
 * The fields aren't cleared here. The form gives way to the waiting card when a snapshot contains
 * the pending clip.
 */
async function submit(form: HTMLFormElement, send: Send): Promise<void> {
  // The named fields are all text inputs, which is what makes the cast to strings hold.
  const { title, url, note } = Object.fromEntries(new FormData(form)) as Record<string, string>;
  const result = await busy(form.querySelector('button')!, () =>
    send('creator', { action: 'submit', title, url, note }),
  );
  // Looked up in the form that was sent, so an answer arriving after it was replaced does no more
  // than change a detached element.
  const line = form.querySelector('[role="status"]')!;
  write(line, result?.ok ? 'ส่งแล้ว รอแอดมินตรวจ' : result?.error || 'ยังส่งไม่สำเร็จ กรุณาลองใหม่');
}

function work({ title, url, status, reviewNote }: CreatorView['submissions'][number]): Markup {
  // If safeLink gives nothing back, the card is drawn without a link but keeps its title and
  // status.
  const link = safeLink(url);
  return markup`<article class="card"><h4 translate="no">${title}</h4><p class="muted">${STANDING[status]}</p>
    ${link && markup`<a href="${link}" target="_blank" rel="noopener noreferrer">เปิดคลิป ↗</a>`}
    ${reviewNote && markup`<p><span>ข้อความจากแอดมิน:</span> <span translate="no">${reviewNote}</span></p>`}</article>`;
}

/**
 * The button for wearing the title appears just for those who own it, below the letters.
 */
export function renderCreatorMail(
  root: HTMLElement,
  { mail, owned, equipped }: CreatorView = UNKNOWN,
  send: Send,
): void {
  redrawSteadily(
    root,
    markup`<header><small class="eyebrow" translate="no">SURVIVOR / MAILBOX</small><h2>จดหมายของคุณ</h2></header>
      ${mail.length ? mail.map(letter) : markup`<p class="card">ยังไม่มีจดหมาย เมื่อผลงานคลิปผ่าน แอดมินจะส่งรางวัลมาที่นี่ แม้คุณออฟไลน์</p>`}
      ${
        owned &&
        markup`<button type="button" class="button-quiet" data-wear="${String(!equipped)}">${equipped ? `ถอดฉายา ${CREATOR_TITLE}` : `ใช้ฉายา ${CREATOR_TITLE}`}</button>
          <p class="muted">ฉายาจะแสดงเหนือชื่อคุณ พร้อมออร่าตกแต่ง</p>`
      }`,
  );
  // The button carries the id of its letter, so one handler serves the whole mailbox.
  press(root, '[data-claim]', (button) =>
    busy(button, () => send('creator', { action: 'claim', mailId: button.dataset.claim })),
  );
  // `data-wear` holds the state wanted, not the present one: an equipped title has "false" there
  // and sends `enabled: false`.
  press(root, '[data-wear]', (button) =>
    busy(button, () => send('creator', { action: 'equip', enabled: button.dataset.wear === 'true' })),
  );
}

/**
 * A letter with `claimedAt` stays in the list, but its button is disabled and says that the reward
 * has been received.
 */
const letter = ({ id, sentAt, subject, body, claimedAt }: CreatorMail): Markup => markup`
  <article class="card creator-mail"><small class="muted"><span>จากพี่ต้น ·</span> <span translate="no">${new Date(sentAt).toLocaleString(getLocale())}</span></small>
    <h3>${subject}</h3><p>${body}</p>${bannerPreview()}
    <button type="button" class="button" data-claim="${id}"${flag('disabled', claimedAt)}>${claimedAt ? 'รับรางวัลแล้ว' : `รับฉายา ${CREATOR_TITLE}`}</button></article>`;

/**
 * Changes elsewhere in the snapshot, such as in the player's diamonds, leave this value the same.
 */
const signature: Panel['signature'] = ({ self: { id, creator } }) => signatureOf([id, creator]);

export const CREATOR: Panel = {
  talk: { with: ['creator'] },
  render: (root, { state, send }) => renderCreator(root, state!.self.creator, send),
  signature,
};

export const MAIL: Panel = {
  render: (root, { state, send }) => renderCreatorMail(root, state!.self.creator, send),
  signature,
};

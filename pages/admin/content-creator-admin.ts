/*
 * Lists submitted clips and sends an administrator's decision on the pending ones. refreshCreators
 * fetches the submissions, replaces the region's HTML and binds the new forms; review posts a
 * decision and then runs refreshCreators again. No state is kept between these calls: the clip's
 * id travels in the form's data-id and the decision in the value of the pressed button.
 */
import { messageOf } from '../../client/core/api.ts';
import { adminApi } from '../../client/admin/admin-ui.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { safeLink } from '../../client/kit/safe-address.ts';
import { bannerPreview } from '../../client/panels/social/creators/creator-banner.ts';
import { CREATOR_RULES, type CreatorSubmission } from '../../shared/progress/content-creator.ts';
import { reloadAfter, thaiTime } from './page.ts';

/** Reviewing clips that players have submitted. */

const STATUS: Readonly<Record<CreatorSubmission['status'], string>> = {
  pending: 'รอตรวจ',
  approved: 'อนุมัติแล้ว',
  rejected: 'ไม่ผ่าน',
};

/**
 * Does nothing if the page has no creator-admin element. A failed request rejects before the HTML
 * is touched, so the old list stays.
 */
export async function refreshCreators(): Promise<void> {
  const region = document.getElementById('creator-admin');
  if (!region) return;
  const { submissions } = await adminApi<{ submissions: CreatorSubmission[] }>('/api/admin/creators');
  const waiting = submissions.filter(({ status }) => status === 'pending').length;
  region.innerHTML = markup`
    ${bannerPreview()}
    <details><summary>เกณฑ์การตรวจ</summary><ol>${CREATOR_RULES.map((rule) => markup`<li>${rule}</li>`)}</ol></details>
    <p>รอตรวจ ${waiting} ผลงาน · เปิดคลิปเพื่อตรวจเนื้อหาจริงก่อนอนุมัติ</p>
    ${submissions.length ? submissions.map(entry) : markup`<p class="muted">ยังไม่มีผลงานส่งเข้ามา</p>`}`.text;
  // Replacing the HTML has dropped the former forms together with their handlers, so these have to
  // be attached after each refresh.
  for (const form of region.querySelectorAll('form'))
    form.addEventListener('submit', (event) => {
      event.preventDefault();
      void review(form, (event.submitter as HTMLButtonElement).value);
    });
}

async function review(form: HTMLFormElement, decision: string): Promise<void> {
  const result = form.querySelector('output')!;
  const note = String(new FormData(form).get('note'));
  // A note of nothing but spaces doesn't count as a reason. Approving works without a note.
  if (decision === 'rejected' && !note.trim()) {
    result.textContent = 'กรุณาระบุเหตุผลที่ไม่ผ่าน';
    return;
  }
  const buttons = form.querySelectorAll('button');
  // Keeps a second decision from being sent while the first is under way. Only a failed request
  // enables the buttons again.
  for (const button of buttons) button.disabled = true;
  try {
    await adminApi('/api/admin/creators/review', { id: form.dataset.id, decision, note });
  } catch (error) {
    result.textContent = messageOf(error);
    for (const button of buttons) button.disabled = false;
    return;
  }
  // If just the reload fails, the old form is still there to show that the decision was saved, and
  // its buttons stay disabled.
  result.textContent = await reloadAfter('บันทึกผลการตรวจแล้ว', refreshCreators);
}

const entry = (clip: CreatorSubmission): Markup => {
  const link = safeLink(clip.url);
  return markup`
  <article class="card">
    <small class="muted">${STATUS[clip.status]} · ${thaiTime(clip.submittedAt)}</small>
    <h3 translate="no">${clip.title}</h3>
    <p>ผู้เล่น <span translate="no">${clip.playerName} · ${clip.playerId}</span></p>
    <p class="admin-prose" translate="no">${clip.note}</p>
    ${link && markup`<a href="${link}" target="_blank" rel="noopener noreferrer">เปิดคลิปเพื่อตรวจ ↗</a>`}
    ${clip.status === 'pending' ? reviewForm(clip) : markup`<p><span translate="no">${clip.reviewNote}</span> <span>· ผู้ตรวจ ${clip.reviewerId}</span></p>`}
  </article>`;
};

/**
 * The checkbox has no name, so it isn't part of the form's data; being required, it makes the
 * browser hold back both buttons' submissions until it is ticked.
 */
const reviewForm = ({ id }: CreatorSubmission): Markup => markup`
  <form class="admin-form" data-id="${id}">
    <label class="field">ข้อความถึงผู้เล่น / เหตุผลที่ไม่ผ่าน<textarea name="note" maxlength="1000" rows="2"></textarea></label>
    <label class="admin-tick"><input type="checkbox" required />ฉันเปิดคลิปและตรวจตามกติกาแล้ว</label>
    <button class="button" value="approved">อนุมัติ · ส่ง Banner</button>
    <button class="button-quiet" value="rejected">ไม่ผ่าน</button>
    <output></output>
  </form>`;

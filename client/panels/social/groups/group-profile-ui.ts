/*
 * Shows a group's profile and lets its leader change the description, picture and flag. The forms
 * are written once, and each later drawing fills only the places around them, so typed text
 * survives. An unsaved picture lives in a draft kept per panel root, outside the page elements,
 * and goes from chosen to prepared to saved. Each drawing connects that draft to the controls now
 * in the page. The flag is confirmed before it is sent; description and picture are sent at once.
 */
import { BANNERS } from '../../../../shared/items/customization.ts';
import { ticketsOf } from '../../../../shared/items/tickets.ts';
import { flagColor, GROUP_EMBLEMS, GROUP_LOOK_TICKET } from '../../../../shared/people/group-appearance.ts';
import { NAME_CHANGE } from '../../../../shared/people/name-change.ts';
import type { CommandResult, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { amount } from '../../../language/numbers.ts';
import { write } from '../../../kit/drawing/write.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { busy, hold, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { safePicture } from '../../../kit/safe-address.ts';
import { crest } from './group-crest.ts';
import { IMAGE_HELP, prepareGroupImage } from './group-image.ts';
import type { GroupTab, GroupView, GroupVisit } from './group-view.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** The group's description, picture and coat of arms. */

/** The forms are drawn once with the saved values; changes in them stay until saved. */
const groupProfileMarkup = (group: GroupView, leads: boolean): Markup => markup`
  <section class="card"><h3>โปรไฟล์กลุ่ม</h3><div class="group-words"></div>
    ${
      leads &&
      markup`<details data-key="description"><summary>แก้ไขคำแนะนำกลุ่ม</summary><form class="group-description">
        <label class="field">คำแนะนำกลุ่ม<textarea name="description" data-group-input="profile-description" maxlength="300" rows="3">${group.description}</textarea></label>
        <button class="button">บันทึกคำแนะนำ</button><p class="muted" role="status"></p></form></details>`
    }
    ${leads ? markup`<details data-key="image"><summary>เปลี่ยนรูปกลุ่ม</summary>${PREVIEW}${PICTURE_FORM}</details>` : markup`${PREVIEW}<p class="muted">หัวหน้ากลุ่มเป็นผู้แก้ไขโปรไฟล์และรูปกลุ่ม</p>`}
  </section>
  <details class="card" data-key="banner"><summary>สัญลักษณ์สำรอง</summary>
    <div class="group-emblem"></div>${leads ? flagForm(group) : markup`<p class="muted">หัวหน้ากลุ่มเป็นผู้ปรับธง</p>`}</details>`;

/**
 * Declared after the function that uses it, which works because that function first runs when the
 * tab is drawn, after the module has loaded.
 */
const PREVIEW = markup`<div class="group-picture"></div>`;

/**
 * The accept list only guides the browser's file dialog, so prepareGroupImage has to deal with
 * whatever file arrives.
 */
const PICTURE_FORM = markup`
  <label class="field">เลือกรูปกลุ่ม<input type="file" accept="image/png,image/webp,image/jpeg" /></label>
  <p class="muted">${IMAGE_HELP}</p>
  <div class="dialog-actions"><button type="button" class="button" data-save-picture>บันทึกรูปกลุ่ม</button>
    <button type="button" class="button-quiet" data-drop-picture>กลับไปใช้สัญลักษณ์เดิม</button></div>
  <p class="muted">เปลี่ยนรูปหรือกลับไปใช้สัญลักษณ์เดิม ใช้บัตรเปลี่ยนรูปลักษณ์กลุ่ม 1 ใบ ตามกติกาธงเดิม</p>
  <p class="group-picture-status" role="status"></p>`;

/**
 * The field names pattern, emblem and color become the fields of the 'banner' command, so renaming
 * one here changes what is sent.
 */
function flagForm({ banner }: GroupView): Markup {
  // Without a banner, chosen is undefined and matches no option; the browser then selects the
  // first one.
  const option = (value: string, label: string, chosen?: string): Markup =>
    markup`<option value="${value}"${flag('selected', value === chosen)}>${label}</option>`;
  return markup`
    <form class="group-flag">
      <label class="field">รูปแบบ<select name="pattern">${Object.entries(BANNERS).map(([id, name]) => option(id, name, banner?.pattern))}</select></label>
      <label class="field">สัญลักษณ์<select name="emblem">${GROUP_EMBLEMS.map((emblem) => option(emblem, emblem, banner?.emblem))}</select></label>
      <label class="field">สีธง<input type="color" name="color" data-group-input="banner-color" value="${flagColor(banner?.color)}" /></label>
      <p class="muted"></p><button class="button">บันทึกธงกลุ่ม</button></form>`;
}

export const PROFILE: GroupTab = {
  label: 'โปรไฟล์กลุ่ม',
  render(body, visit) {
    const { group, leads, self, send, confirm } = visit;
    const { name, description, banner } = group;
    // Draw the forms once per group and role; later only the parts around them change.
    if (body.dataset.profile !== `${group.id} ${leads}`) {
      // The role is part of the key, so when the lead changes hands the forms appear or vanish
      // although the group is the same.
      body.dataset.profile = `${group.id} ${leads}`;
      body.innerHTML = groupProfileMarkup(group, leads).text;
    }
    // Defined after the block above, which may have replaced all elements; anything looked up
    // earlier could be detached.
    const part = <T extends HTMLElement = HTMLElement>(selector: string): T => body.querySelector<T>(selector)!;
    const picture = safePicture(banner?.image);
    redraw(
      part('.group-words'),
      markup`${picture && markup`<img src="${picture}" width="96" height="48" alt="รูปกลุ่มปัจจุบัน" />`}
        ${description ? markup`<p translate="no">${description}</p>` : markup`<p class="muted">ยังไม่มีคำแนะนำกลุ่ม</p>`}`,
    );
    // The null comes after the spread and so overrides the saved picture: this place shows the
    // emblem even while a picture is in use.
    redraw(
      part('.group-emblem'),
      markup`${crest({ ...banner, image: null })}<p><span>สัญลักษณ์ของ</span> <b class="group-name">${name}</b></p>
        <p class="muted">เมื่อมีรูปกลุ่ม รูปจะแสดงแทนสัญลักษณ์นี้ข้างชื่อสมาชิก · กลับมาใช้สัญลักษณ์ได้ด้วยปุ่มด้านบน · ฉายาที่สวมอาจแสดงแทนรูปกลุ่ม</p>`,
    );
    // Everything below needs forms that exist only for leaders; going on would make part return
    // null and the next access throw.
    if (!leads) return void redraw(part('.group-picture'), previewOf(picture));
    mountGroupProfile(body, visit);

    const flags = part<HTMLFormElement>('.group-flag');
    const tickets = ticketsOf(self, GROUP_LOOK_TICKET).length;
    write(
      flags.querySelector('p')!,
      `บัตรคงเหลือ ${tickets} ใบ · เปลี่ยนครั้งละ 1 ใบ · ซื้อที่ Duke ${amount(NAME_CHANGE.gold)} ทอง หรือ ${NAME_CHANGE.diamonds} เพชร`,
    );
    // Set on each drawing, as the payment hold can begin or end while the form stays in place.
    hold(flags.querySelector('button')!, !!self.paymentHold);
    flags.onsubmit = (event) => {
      event.preventDefault();
      // Read before the question is asked, so what is confirmed is the look at the time of
      // submitting, even if the fields change meanwhile.
      const look = Object.fromEntries(new FormData(flags));
      confirm('บันทึกรูปลักษณ์กลุ่ม?', 'ใช้บัตรเปลี่ยนรูปลักษณ์กลุ่ม 1 ใบ · รูปลักษณ์เดิมไม่เสียบัตร', () => send('banner', look));
    };
    const words = part<HTMLFormElement>('.group-description');
    words.onsubmit = (event) => {
      event.preventDefault();
      void saveDescription(words, send);
    };
  },
};

/**
 * An empty address counts as no picture and gives the placeholder text instead of a broken image.
 */
const previewOf = (picture: string, alt = 'รูปกลุ่มปัจจุบัน'): Markup =>
  picture ? markup`<img src="${picture}" alt="${alt}" />` : markup`<span class="muted">รูปกลุ่มแนวนอน</span>`;

/**
 * The text stays in the field whatever the result. A missing result or an empty error falls back
 * to the general failure message, so the status never ends up blank.
 */
async function saveDescription(form: HTMLFormElement, send: Send): Promise<void> {
  const { value: description } = form.elements.namedItem('description') as HTMLTextAreaElement;
  const result = await busy(form.querySelector('button')!, () => send('group', { action: 'profile', description }));
  write(form.querySelector('[role="status"]')!, result?.ok ? 'บันทึกคำแนะนำแล้ว' : result?.error || 'บันทึกไม่สำเร็จ');
}

/** A chosen picture that isn't saved yet. */
interface Draft {
  /**
   * The draft counts only for this group id; mountGroupProfile starts a new one when it differs.
   */
  group: string;
  /**
   * Absent until preparation succeeds, and again after saving.
   */
  image?: string;
  /** Number of the latest choice; results of earlier ones are ignored. */
  choice: number;
  /**
   * True during preparation and saving; it bars both buttons and the file field.
   */
  busy: boolean;
  /**
   * Kept here, so the message survives the tab being drawn anew.
   */
  status: string;
  /**
   * Renewed on each mount, so show judges the payment hold and the saved picture by the latest
   * state.
   */
  self: SelfState;
  /** Updates the current controls. */
  show(): void;
}

/**
 * Keyed by the panel's root, so a draft outlives a change of tab, and goes when the root itself is
 * no longer referenced.
 */
const drafts = new WeakMap<HTMLElement, Draft>();

function mountGroupProfile(body: HTMLElement, { root, group, self, send }: GroupVisit): void {
  let draft = drafts.get(root);
  if (draft?.group !== group.id) {
    draft = { group: group.id, choice: 0, busy: false, status: '', self, show() {} };
    drafts.set(root, draft);
  }
  // A const keeps both the narrowed type and this very draft inside the callbacks below, which a
  // reassigned let would not.
  const mine = draft;
  const control = <T extends HTMLElement>(selector: string): T => body.querySelector<T>(selector)!;
  const file = control<HTMLInputElement>('input[type="file"]');
  mine.self = self;
  // Replaced on every mount. Work that began under an earlier drawing calls mine.show when it ends
  // and so reaches the current controls.
  mine.show = () => {
    const { image, busy: working, status, self: now } = mine;
    const hung = safePicture(now.group?.banner?.image);
    const barred = working || !!now.paymentHold;
    file.disabled = working;
    hold(control<HTMLButtonElement>('[data-save-picture]'), barred || !image);
    // Going back to the emblem makes sense only if a picture is saved; an unsaved one isn't
    // enough.
    hold(control<HTMLButtonElement>('[data-drop-picture]'), barred || !hung);
    write(control('.group-picture-status'), status);
    redraw(control('.group-picture'), image ? previewOf(image, 'ตัวอย่างรูปกลุ่มก่อนบันทึก') : previewOf(hung));
  };
  const set = (change: Partial<Draft>): void => {
    assign(mine, change);
    mine.show();
  };

  // Browsers don't tell of the same name chosen again.
  file.onclick = () => (file.value = '');
  file.onchange = async () => {
    const [chosen] = file.files ?? [];
    // Closing the dialog without a file leaves the earlier draft and its preview as they were.
    if (!chosen) return;
    const choice = mine.choice + 1;
    // The old image is dropped before the new one is ready, so the preview and the save button
    // can't refer to the previous choice.
    set({ choice, image: undefined, busy: true, status: 'กำลังเตรียมภาพ…' });
    // A failed preparation is turned into a status text here, so the code goes on and busy is
    // cleared. No image is set then, and saving stays barred.
    const made: Partial<Draft> = await prepareGroupImage(chosen).then(
      (image) => ({ image, status: 'ดูตัวอย่างก่อนบันทึก · ความโปร่งใสยังอยู่' }),
      (error: Error) => ({ status: error.message }),
    );
    if (mine.choice === choice) set({ ...made, busy: false });
  };
  // A null image asks for the saved picture to be removed. On success the draft is emptied and the
  // preview falls back to the saved picture; on failure the image stays, so the player can try
  // again without choosing it anew.
  const save = async (image: string | null): Promise<void> => {
    if (mine.busy) return;
    set({ busy: true, status: 'กำลังบันทึก…' });
    const result: CommandResult | undefined = await send('group', { action: 'profileImage', image });
    set({
      busy: false,
      ...(result?.ok ? { image: undefined, status: 'บันทึกรูปกลุ่มแล้ว' } : { status: result?.error || 'บันทึกไม่สำเร็จ' }),
    });
  };
  press(body, '[data-save-picture]', () => mine.image && save(mine.image));
  press(body, '[data-drop-picture]', () => save(null));
  // Brings the controls in line with the draft at once, since they may be freshly written while
  // the draft already holds an image or message.
  mine.show();
}

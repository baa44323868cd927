/*
 * Draws three name styles with a preview that can be switched on and off, and a main button that
 * wears the style, takes it off or leads to where it can be had. rightsOf reduces the snapshot to
 * owned and worn per style, and frame() puts all of that into the markup. When redraw reports no
 * change, the render stops there and the handlers of the earlier render go on working with equal
 * data. The selected style and the preview's switch live in that render's closure, so they start
 * afresh whenever the frame is redrawn.
 */
import { twoDigits } from '../../../../shared/kit/numbers.ts';
import { CREATOR_CAMPAIGN } from '../../../../shared/progress/content-creator.ts';
import type { CreatorView } from '../../../../shared/progress/content-creator.ts';
import type { ActionOf, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { Game } from '../../../core/game.ts';
import { write } from '../../../kit/drawing/write.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import type { PlayerPainter } from '../../../renderer/painters.ts';
import type { Preview } from '../../../renderer/pacing/preview-frames.ts';
import { standingPreview } from '../../common/figure-preview.ts';
import { openShop } from './open-shop.ts';

/** Three styles for the player's name, each with a preview. */

type Style = 'creator' | 'premium' | 'diamond';

/**
 * The texts of one style together with the `creator` action that switches it, so show() and the
 * main button need no branch per style for them.
 */
interface Words {
  mark: string;
  name: string;
  source: string;
  unlocked: string;
  description: string;
  worn: string;
  available: string;
  /** Labels of the main button: worn, owned, not owned. */
  buttons: readonly [off: string, on: string, get: string];
  /** Labels of the preview's switch: on, off. */
  preview: readonly [shown: string, hidden: string];
  action: ActionOf<'creator'>;
}

const STYLES: Readonly<Record<Style, Words>> = {
  creator: {
    mark: '✦',
    name: 'Content Creator',
    source: 'รางวัลจากการส่งคลิป',
    unlocked: 'ปลดล็อกแล้ว',
    description: 'แสดงฉายา Content Creator เหนือชื่อ · ออร่าเปิดปิดแยกในแท็บออร่า',
    worn: '● กำลังสวมใส่',
    available: '● ปลดล็อกแล้ว',
    buttons: ['ถอดฉายา', 'ใช้ฉายา', 'ส่งคลิปเพื่อรับฉายา'],
    preview: ['ถอดฉายาในตัวอย่าง', 'ลองใส่ฉายา'],
    action: 'equip',
  },
  premium: {
    mark: '♛',
    name: 'Premium สีทอง',
    source: 'สมาชิก Premium',
    unlocked: 'สิทธิ์กำลังใช้งาน',
    description: 'เปิดชื่อสีทอง Premium หรือปิดให้เป็นชื่อปกติ · ออร่าเลือกแยกในแท็บออร่า',
    worn: '● กำลังใช้งาน',
    available: '● ใช้สิทธิ์ได้',
    buttons: ['ปิดชื่อสีทอง', 'ใช้ชื่อสีทอง', 'ดูแพ็ก Premium'],
    preview: ['ปิดสีทองในตัวอย่าง', 'ลองใช้สีทอง'],
    action: 'premiumTitle',
  },
  diamond: {
    mark: '◇',
    name: 'Diamond Supporter',
    source: 'สมาชิก Diamond รายปี',
    unlocked: 'สิทธิ์กำลังใช้งาน',
    description: 'เปิดกรอบชื่อ Diamond รอบชื่อตัวละคร หรือปิดให้เป็นชื่อปกติ · ออร่าเปิดปิดแยกในแท็บออร่า',
    worn: '● กำลังใช้งาน',
    available: '● ใช้สิทธิ์ได้',
    buttons: ['ปิดกรอบ Diamond', 'ใช้กรอบ Diamond', 'ดูแพ็ก Diamond'],
    preview: ['ปิดกรอบในตัวอย่าง', 'ลองใส่กรอบ'],
    action: 'diamondTitle',
  },
};
/**
 * The order of the keys in STYLES is the order of the buttons, and their number is the total in
 * the badge.
 */
const IDS = Object.keys(STYLES) as Style[];

type Rights = Readonly<Record<Style, { owned: boolean; worn: boolean }>>;

/**
 * Owning premium or diamond comes from the membership, and wearing it needs both the membership
 * and the switch. A lapsed membership therefore counts as not worn even if the switch is still on.
 */
function rightsOf({ creator, premium, supporter }: SelfState): Rights {
  return {
    creator: { owned: !!creator?.owned, worn: !!creator?.equipped },
    premium: { owned: !!premium, worn: !!premium && !!creator?.premiumEquipped },
    diamond: { owned: !!supporter, worn: !!supporter && !!creator?.diamondEquipped },
  };
}

/**
 * Whatever the handlers capture must show up in this markup, or they would keep outdated values
 * after an unchanged redraw. That is why the state of the mails is written to `data-mail`: two
 * letters, one of them claimed, give "read new", and claiming the other changes it to "read read".
 */
const frame = (rights: Rights, name: string, mails: string): Markup => markup`
  <section class="creator-titles" data-mail="${mails}">
    <header><small class="eyebrow" translate="no">SURVIVOR / TITLES</small><h3>ฉายาของคุณ</h3>
      <p class="muted">เลือกกรอบหรือสีชื่อ แล้วดูตัวอย่างก่อนใช้ · ออร่าเลือกแยกในแท็บออร่า</p>
      <p class="badge">${twoDigits(IDS.filter((id) => rights[id].owned).length)} / ${twoDigits(IDS.length)} ปลดล็อก</p></header>
    <div class="title-choices" role="group" aria-label="เลือกฉายาที่ต้องการดู">${IDS.map((id) => choice(id, rights[id]))}</div>
    <div class="title-card">
      <div class="portrait-stage"><canvas width="320" height="320" aria-hidden="true"></canvas>
        <small class="muted">ตัวอย่างป้ายชื่อในเกม</small>
        <p class="creator-title-name"><strong>${name}</strong></p>
        <small class="muted">ออร่าทองและฟ้าอมเขียวเป็นเอฟเฟกต์แยก</small></div>
      <div><small class="eyebrow" translate="no">EXCLUSIVE · PLAYER TITLE</small><h4></h4><p class="title-description"></p><p class="title-state"></p>
        <div class="dialog-actions"><button type="button" class="button-quiet" data-title-preview></button>
          <button type="button" class="button" data-title-use></button></div>
        <p class="title-hint muted">ทำคลิป Vesperun อย่างน้อย ${CREATOR_CAMPAIGN.seconds} วินาที แล้วส่งลิงก์สาธารณะให้ตรวจ</p>
        <button type="button" class="button-quiet" data-title-programme>${rights.creator.owned ? 'ดูผลงานที่ส่ง ↗' : 'อ่านกติกาก่อนส่ง ↗'}</button>
        <p class="error-line" role="alert"></p></div>
    </div>
  </section>`;

/**
 * Drawn without `aria-pressed`, which show() sets when the selection is known.
 */
function choice(id: Style, { owned, worn }: Rights[Style]): Markup {
  const { mark, name, source, unlocked } = STYLES[id];
  return markup`<button type="button" data-title="${id}"><i aria-hidden="true">${mark}</i>
    <span><b>${name}</b><small class="muted">${source} · ${owned ? unlocked : 'ยังไม่ปลดล็อก'}</small></span>
    <small>${worn ? 'กำลังใช้' : 'ดูตัวอย่าง'}</small></button>`;
}

/**
 * A worn style wins, the creator's before diamond. Premium needs just to be owned, so someone who
 * has premium and diamond but wears neither starts on premium.
 */
const firstLook = ({ creator, premium, diamond }: Rights): Style =>
  creator.worn ? 'creator' : diamond.worn ? 'diamond' : premium.owned ? 'premium' : 'creator';

const previews = new WeakMap<HTMLElement, Preview>();
/** The player as the last snapshot had them. */
const wearers = new WeakMap<HTMLElement, SelfState>();

export function renderCreatorTitles(
  root: HTMLElement,
  self: SelfState,
  send: Send,
  openPanel: (name: string) => void,
  painter?: PlayerPainter,
): void {
  // Stored before the early return, because an existing preview reads the player from here.
  wearers.set(root, self);
  // The markup may be unchanged while the figure isn't, so the preview is told to draw again in
  // either case. On the first render there is none yet.
  previews.get(root)?.invalidate();
  const rights = rightsOf(self);
  const { mail = [] }: Partial<CreatorView> = self.creator ?? {};
  if (
    !redraw(
      root,
      frame(rights, self.name || 'ผู้รอดชีวิต', mail.map(({ claimedAt }) => (claimedAt ? 'read' : 'new')).join(' ')),
    )
  )
    return;
  const part = <T extends HTMLElement = HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  let selected = firstLook(rights);
  // The preview starts with the style on, owned or not; switching it sends nothing.
  let tried = true;

  const preview = standingPreview(part<HTMLCanvasElement>('canvas'), painter, {
    feet: { x: 160, y: 235 },
    height: 180,
    scale: 2.65,
    // Looked up at drawing time, so the figure follows snapshots that arrive after this render.
    wearer: () => wearers.get(root)!,
  });
  // Replaces the entry of the canvas that went away with the former frame.
  previews.set(root, preview);

  // Brings everything that depends on `selected` and `tried` up to date. The `preview` taken from
  // STYLES is a pair of labels and hides the outer Preview of the same name.
  function show(): void {
    const { name, description, worn, available, buttons, preview } = STYLES[selected];
    const right = rights[selected];
    const creator = selected === 'creator';
    // The title isn't owned but a letter is there. With one unclaimed letter the state line points
    // to the mail; with all of them claimed it says not unlocked, while the button still opens the
    // mailbox.
    const waiting = creator && !right.owned && mail.length > 0;
    const unclaimed = waiting && mail.some(({ claimedAt }) => !claimedAt);
    for (const button of root.querySelectorAll<HTMLElement>('[data-title]'))
      button.setAttribute('aria-pressed', String(button.dataset.title === selected));
    write(part('h4'), name);
    write(part('.title-description'), description);
    write(
      part('.title-state'),
      right.worn ? worn : right.owned ? available : unclaimed ? '● รับฉายาในจดหมาย' : '◇ ยังไม่ปลดล็อก',
    );
    // Worn is tested before owned: worn takes label 0, owned but not worn label 1, neither label
    // 2.
    write(part('[data-title-use]'), waiting ? 'เปิดจดหมายรับฉายา' : buttons[right.worn ? 0 : right.owned ? 1 : 2]);
    // The label names what a press will do, so an active preview offers to take the style off.
    write(part('[data-title-preview]'), preview[tried ? 0 : 1]);
    part('[data-title-preview]').setAttribute('aria-pressed', String(tried));
    part('.title-hint').hidden = !creator || rights.creator.owned;
    part('[data-title-programme]').hidden = !creator;
    // Assigning `className` drops the former style's class, so the base class has to be repeated.
    // Diamond gives `name-diamond`, and a preview that is off gives `name-plain`.
    part('.creator-title-name').className = `creator-title-name name-${tried ? selected : 'plain'}`;
  }

  async function openProgramme(): Promise<void> {
    const result = await send('creator', { action: 'open', source: 'titles' });
    // Looked up after the wait, since the root may have been redrawn with other content by then;
    // without the line the message is dropped.
    const line = root.querySelector('[role="alert"]');
    if (result?.ok) openPanel('creator');
    else if (line) write(line, result?.error || 'เปิดหน้าส่งคลิปไม่สำเร็จ');
  }

  press(root, '[data-title]', ({ dataset }) => {
    selected = dataset.title as Style;
    show();
  });
  press(root, '[data-title-preview]', () => {
    tried = !tried;
    show();
  });
  press(root, '[data-title-programme]', openProgramme);
  press(root, '[data-title-use]', () => {
    const { owned, worn } = rights[selected];
    // An owned style is toggled with its own action: worn premium sends `premiumTitle` with
    // `enabled: false`.
    if (owned) return send('creator', { action: STYLES[selected].action, enabled: !worn });
    // The shop opens on the yearly packs for diamond and on the monthly ones for premium.
    if (selected !== 'creator') return openShop(selected === 'diamond' ? 'year' : 'month');
    // The creator's title can't be bought. Any letter leads to the mailbox, and without one the
    // programme opens once its command has succeeded.
    return mail.length ? openPanel('mail') : openProgramme();
  });
  show();
}

/**
 * Needs a game whose state has already arrived, as `state!` isn't checked.
 */
export const titlesTab = (place: HTMLElement, { state, send, renderer, openPanel }: Game): void =>
  renderCreatorTitles(place, state!.self, send, openPanel, renderer.avatar);

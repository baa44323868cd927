/*
 * Draws a list of auras, a canvas with the player's figure wearing the selected one, and a single
 * button that applies, buys or leads to the shop. standingOf turns the selected id and the last
 * snapshot into the card's texts and the button's command, so what the button says and what it
 * sends come from the same place. Selecting an aura changes local state and the preview; nothing
 * is sent until the button is pressed. The selection is keyed by the owner, while the preview and
 * the snapshot are keyed by the view, so a selection can outlast the element it was made in.
 */
import { amount } from '../../../language/numbers.ts';
import { AURA_PRICE, AURAS } from '../../../../shared/items/customization.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { Fields, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { Game } from '../../../core/game.ts';
import { write } from '../../../kit/drawing/write.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import type { Preview } from '../../../renderer/pacing/preview-frames.ts';
import type { PlayerPainter } from '../../../renderer/painters.ts';
import type { CharacterView } from '../../../renderer/surface.ts';
import { standingPreview, studioStyle } from '../../common/figure-preview.ts';
import { openShop } from './open-shop.ts';

/** The list of auras, with a preview on the player's figure. */

const SUPPORTER = 'supporter';
/**
 * These two auras are handled beside the AURAS table: the `creator` command switches them, whereas
 * the rest go through `aura`.
 */
const CREATOR = 'contentCreator';

/** The selected aura, shared by the character's tab and the merchant. */
const selections = new WeakMap<HTMLElement, string>();
/**
 * Kept by view because a later render that finds the frame already drawn makes no new preview, yet
 * must still invalidate the existing one.
 */
const previews = new WeakMap<HTMLElement, Preview>();
/** The player as the last snapshot had them. */
const wearers = new WeakMap<HTMLElement, SelfState>();

/**
 * Takes undefined too, which is what an owner without a selection yields; renderAuras then falls
 * back to firstLook.
 */
const isAura = (id: unknown): boolean => !!own(AURAS, id) || id === SUPPORTER || id === CREATOR;

/**
 * The two special ids are tested before the table lookup, whose `!` relies on the id having passed
 * isAura or come from the table's own keys.
 */
const nameOf = (id: string): string =>
  id === CREATOR ? 'Content Creator' : id === SUPPORTER ? 'Diamond Supporter' : AURAS[id]!;

/**
 * What the card shows for one aura and what its button does. A disabled standing may still carry a
 * command; holding the button is what keeps it from being sent.
 */
interface Standing {
  detail: string;
  button: string;
  disabled?: boolean;
  /** The button's command; without one the button leads to the shop. */
  command?: readonly [type: 'creator', fields: Fields<'creator'>] | readonly [type: 'aura', fields: Fields<'aura'>];
  /** Opens the panel for submitting a clip afterwards. */
  toCreator?: boolean;
}

/**
 * Decides from the snapshot alone, with one order of precedence: the creator's aura covers
 * Diamond, and Diamond covers the ordinary ones. A missing `diamondAuraEquipped` counts as on, so
 * a supporter without creator data has diamondWorn true, and their ordinary `aura` isn't reported
 * as active.
 */
export function standingOf(id: string, self: SelfState): Standing {
  const { creator, supporter, ownedAuras = [], aura, diamonds = 0, paymentHold } = self;
  const creatorWorn = !!creator?.auraEquipped;
  const diamondWorn = !!supporter && creator?.diamondAuraEquipped !== false && !creatorWorn;
  if (id === CREATOR) {
    // The command asks for the opposite of the present state: worn sends `enabled: false`, owned
    // but not worn sends `enabled: true`.
    const command = ['creator', { action: 'auraEquip', enabled: !creatorWorn }] as const;
    if (creatorWorn)
      return {
        detail: 'ออร่า Content Creator กำลังใช้งาน · ฉายาเลือกแยกในแท็บฉายา',
        button: 'ปิดออร่า Content Creator',
        command,
      };
    if (creator?.owned)
      return { detail: 'ปลดล็อกแล้ว · ออร่าแยกจากฉายา เลือกใช้ได้ฟรี', button: 'ใช้ออร่า Content Creator', command };
    return {
      detail: 'ทดลองดูออร่าได้ฟรี · ส่งคลิปเพื่อปลดล็อก Content Creator',
      button: 'ส่งคลิปเพื่อปลดล็อก',
      command: ['creator', { action: 'open', source: 'titles' }],
      toCreator: true,
    };
  }
  if (id === SUPPORTER) {
    // The switch works even while the creator's aura hides this one.
    const command = ['creator', { action: 'diamondAura', enabled: !diamondWorn }] as const;
    if (diamondWorn)
      return { detail: 'สิทธิ์ Diamond กำลังใช้งาน · ขนนกสีเขียวฟ้าลอยรอบตัว', button: 'ปิดออร่า Diamond', command };
    const detail = 'ทดลองดูออร่าขนนก Diamond ได้ฟรี · รับสิทธิ์จากแพ็ก Premium 1 ปี';
    // Without the supporter right there is no command, which makes the button open the shop.
    return supporter ? { detail, button: 'เปิดออร่า Diamond', command } : { detail, button: 'กดซื้อ Diamond' };
  }
  // An ordinary aura that is covered by one of the special two isn't active, so its button stays
  // usable and can send the same id again.
  const active = aura === id && !creatorWorn && !diamondWorn;
  // Taking the aura off needs no ownership, so `none` never reaches the purchase branches below.
  const owned = id === 'none' || ownedAuras.includes(id);
  const name = nameOf(id);
  // Spreading `false` adds nothing, so `purchase` is present just for an aura that isn't owned
  // yet.
  const command = ['aura', { aura: id, ...(!owned && { purchase: true }) }] as const;
  if (active)
    return { detail: 'กำลังใช้ออร่านี้', button: id === 'none' ? 'ไม่ได้ใช้ออร่า' : 'กำลังใช้งาน', disabled: true, command };
  if (owned) return { detail: 'ปลดล็อกแล้ว · เปลี่ยนใช้ได้ฟรี', button: id === 'none' ? 'ปิดออร่า' : `ยืนยันใช้ ${name}`, command };
  const button = `ยืนยันซื้อ ${name} · ${AURA_PRICE} เพชร`;
  // Checked after ownership: a payment hold blocks buying but not changing to an aura the player
  // already has.
  if (paymentHold) return { detail: 'บัญชีอยู่ระหว่างตรวจสอบการชำระ', button, disabled: true, command };
  return diamonds >= AURA_PRICE
    ? { detail: `ซื้อครั้งเดียว ${AURA_PRICE} เพชร · ใช้ได้ถาวร`, button, command }
    : { detail: `ต้องมี ${AURA_PRICE} เพชรจึงจะซื้อได้`, button, disabled: true, command };
}

/**
 * Holds no player data. The purse, the choices and the card's texts are filled in by renderAuras
 * once this is in place.
 */
const FRAME = markup`
  <section class="aura-chooser">
    <h3>ออร่ารอบตัว</h3><p class="aura-purse muted"></p>
    <div class="portrait-stage"><canvas width="320" height="330" role="img" aria-label="ตัวอย่างตัวละครยืนหันหน้าและออร่าที่เลือก"></canvas>
      <small class="muted">ตัวอย่าง · ยืนด้านหน้า</small></div>
    <div class="aura-choices" role="group" aria-label="เลือกออร่า"></div>
    <div class="card"><h4 class="aura-name"></h4><p class="aura-detail muted"></p><button type="button" class="button" data-aura-confirm></button>
      <p class="error-line" role="alert"></p></div>
    <p class="muted">ออร่าเป็นของตกแต่ง ไม่มีโบนัสต่อสู้ · เลือกดูตัวอย่างก่อนยืนยัน</p>
  </section>`;

/**
 * Without an explicit owner the view must already have a parent, since a WeakMap can't take null
 * as a key.
 */
export function renderAuras(
  view: HTMLElement,
  self: SelfState,
  send: Send,
  painter: PlayerPainter | undefined,
  owner: HTMLElement = view.parentElement!,
  openCreator: () => void = () => {},
): void {
  // A valid selection is left alone, so a new snapshot doesn't move the player away from the aura
  // they are looking at.
  if (!isAura(selections.get(owner))) selections.set(owner, firstLook(self));
  const chosen = (): string => selections.get(owner)!;
  wearers.set(view, self);
  const fresh = redraw(view, FRAME);
  const part = <T extends HTMLElement = HTMLElement>(selector: string): T => view.querySelector<T>(selector)!;
  write(
    part('.aura-purse'),
    `เพชรคงเหลือ ${amount(self.diamonds ?? 0)} · ออร่าทั่วไปปลดล็อกออร่าละ ${AURA_PRICE} เพชร · Diamond มากับแพ็กรายปี · Content Creator ได้จากการส่งคลิป`,
  );
  // The choices are drawn without `aria-pressed`; show() at the end of the render marks the
  // selected one.
  redraw(part('.aura-choices'), choices(self));
  if (fresh) {
    const preview = standingPreview(part<HTMLCanvasElement>('canvas'), painter, {
      feet: { x: 160, y: 285 },
      height: 234,
      scale: 2,
      shadow: { y: 288, width: 65, height: 12 },
      // Read through a function, so the preview made on the first render follows later snapshots
      // and selections.
      wearer: () => previewed(wearers.get(view)!, chosen()),
    });
    previews.set(view, preview);
  }

  const button = part<HTMLButtonElement>('[data-aura-confirm]');
  const show = (): void => {
    const id = chosen();
    const standing = standingOf(id, self);
    for (const choice of view.querySelectorAll<HTMLElement>('[data-aura]'))
      choice.setAttribute('aria-pressed', String(choice.dataset.aura === id));
    write(part('.aura-name'), nameOf(id));
    write(part('.aura-detail'), standing.detail);
    write(button, standing.button);
    hold(button, !!standing.disabled);
    // An error belongs to the previous attempt or selection.
    write(part('[role="alert"]'), '');
    previews.get(view)!.invalidate();
  };
  press(view, '[data-aura]', ({ dataset }) => {
    selections.set(owner, dataset.aura!);
    show();
  });
  press(view, '[data-aura-confirm]', async () => {
    const { command, toCreator } = standingOf(chosen(), self);
    if (!command) return openShop('year');
    // Held while the request runs. A failure releases the button here; after a success it is
    // released by the next show(), if the new standing permits it.
    hold(button, true);
    const [type, fields] = command;
    const result = await send(type, fields);
    if (!result?.ok) {
      write(part('[role="alert"]'), result?.error || 'ยังไม่สำเร็จ กรุณาลองอีกครั้ง');
      hold(button, false);
    } else if (toCreator) openCreator();
  });
  show();
}

/**
 * Uses the same precedence as standingOf, so the list opens on the aura that is in effect. An id
 * that AURAS doesn't have becomes `none`.
 */
function firstLook({ creator, supporter, aura }: SelfState): string {
  if (creator?.auraEquipped) return CREATOR;
  if (supporter && creator?.diamondAuraEquipped !== false) return SUPPORTER;
  return own(AURAS, aura) ? aura! : 'none';
}

/** The player with that aura. */
const previewed = (self: SelfState, id: string): CharacterView => ({
  ...self,
  aura: id,
  creatorAura: id === CREATOR,
  supporterAura: id === SUPPORTER,
  horsePillEffect: undefined,
});

/**
 * The table's auras come first in its own order, then the two special ones. The supporter's line
 * tells whether the right exists, not whether the aura is switched on.
 */
function choices({ ownedAuras = [], supporter, creator }: SelfState): Markup {
  const choice = (id: string, line: string): Markup =>
    markup`<button type="button" data-aura="${id}"><b>${nameOf(id)}</b><small class="muted">${line}</small></button>`;
  return markup`${Object.keys(AURAS).map((id) =>
    choice(id, id === 'none' ? 'ถอดฟรี' : ownedAuras.includes(id) ? 'ปลดล็อกแล้ว' : `${AURA_PRICE} เพชร`),
  )}${choice(SUPPORTER, supporter ? 'สิทธิ์กำลังใช้งาน' : 'ทดลองดู · แพ็ก Diamond รายปี')}${choice(
    CREATOR,
    creator?.owned ? 'ปลดล็อกแล้ว' : 'ลองดู · ส่งคลิปเพื่อรับ',
  )}`;
}

/** Draws the list in the character's tab or at the diamond merchant, who needs the styles loaded as well. */
export function auraTab(place: HTMLElement, { state, send, renderer, openPanel }: Game): void {
  studioStyle();
  // The drawer's content element is the owner, so the selection survives when `place` is replaced
  // inside it.
  renderAuras(place, state!.self, send, renderer.avatar, document.querySelector<HTMLElement>('#drawer-content')!, () =>
    openPanel('creator'),
  );
}

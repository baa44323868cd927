/*
 * Opens a dialog with a player's public profile and then mounts the portrait in it. The text,
 * equipment and an empty canvas are written first, so the profile can be read while the portrait
 * is being prepared. Closing the dialog sends a portrait-stop event to its element, the only link
 * from here to a portrait that is already running.
 */
import { itemName } from '../../../../shared/items/item-name.ts';
import { SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { asWritten } from '../../../../shared/kit/as-written.ts';
import { own } from '../../../../shared/kit/own.ts';
import { CREATOR_TITLE } from '../../../../shared/progress/content-creator.ts';
import type { EquipmentKind } from '../../../../shared/types/item.ts';
import type { PublicProfile } from '../../../../shared/types/rankings.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { openDialog } from '../../../kit/dialog.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import type { PlayerPainter } from '../../../renderer/painters.ts';
import { mountProfilePortrait, PORTRAIT_SIZE } from '../../common/profile-portrait.ts';

/** Shows a player's public profile: looks, equipment and pets. */
export async function showLeaderboardProfile(profile: PublicProfile, avatar?: PlayerPainter): Promise<void> {
  // The closing callback uses element, which is only assigned when openDialog returns. That works
  // because the callback is merely stored here and reads the variable when the dialog closes.
  const { element } = openDialog(
    'ranking-dialog ranking-profile',
    'โปรไฟล์สาธารณะ',
    content(profile),
    () => element.dispatchEvent(new Event('portrait-stop')),
    { stays: true },
  );
  element.addEventListener('keydown', (event) => event.stopPropagation());
  // Needs the dialog's markup in place, as the canvas and the status line are part of it. Awaiting
  // it passes a failure on to the caller.
  await mountProfilePortrait(element, profile, avatar);
}

function content(profile: PublicProfile): Markup {
  const { name, pets = [], creatorTitle, supporterName, premiumName } = profile;
  const creator = creatorTitle === CREATOR_TITLE;
  // The first match wins: supporter, premium, creator, plain. A creator with a premium name gets
  // the premium style, but the creator title is still written before the name.
  const style = supporterName ? 'diamond' : premiumName ? 'premium' : creator ? 'creator' : 'plain';
  // The separator goes before each pet but the first. A missing level, or 0, is shown as 1.
  const companions = pets.map((pet, i) => markup`${i > 0 && ' · '}<span>${pet.name}</span> · Lv.${pet.level || 1}`);
  // Equipment is listed by SLOT_NAMES and not by what is worn, so the order is fixed and empty
  // slots appear too.
  return markup`
    <header class="ranking-profile-top"><div><small class="eyebrow">ผู้รอดชีวิต · โปรไฟล์สาธารณะ</small><h2>${name}</h2></div>
      <button type="button" class="icon-button" data-close aria-label="ปิดหน้าต่างตัวละคร">×</button></header>
    <div class="ranking-profile-body">
      <section class="portrait-stage" aria-label="ตัวละครด้านหน้า ออร่า และสัตว์เลี้ยง">
        <p class="ranking-profile-name name-${style}">${creator && markup`<small>${CREATOR_TITLE}</small> `}${name}</p>
        <canvas width="${PORTRAIT_SIZE.width}" height="${PORTRAIT_SIZE.height}" role="img" aria-label="ตัวละคร ${asWritten(name)} มองด้านหน้า พร้อมออร่าและสัตว์เลี้ยง"></canvas>
        <p class="muted">${companions.length ? companions : 'ไม่มีสัตว์เลี้ยงที่กำลังใช้งาน'}</p>
      </section>
      <section><h3>ของสวมใส่</h3><p class="muted">อุปกรณ์ที่สวมอยู่ตอนเปิดดูโปรไฟล์</p>
        <dl class="ranking-gear">${Object.entries(SLOT_NAMES).map(([slot, label]) => gear(label, own(profile.wornEquipment ?? {}, slot)))}</dl></section>
    </div>
    <p class="muted" role="status">กำลังเตรียมภาพตัวละคร…</p>`;
}

type Worn = NonNullable<PublicProfile['wornEquipment']>[EquipmentKind];

/**
 * A slot with no entry and an entry without a type are both shown as empty. The enhancement is
 * turned into a boolean first, so that 0 gives no suffix and no stray digit.
 */
function gear(label: string, worn?: Worn): Markup {
  if (!worn?.type) return markup`<div class="empty"><dt>${label}</dt><dd class="muted">ว่าง</dd></div>`;
  const { type, enhancement, rarity } = worn;
  return markup`<div><dt>${label}</dt><dd>${itemIcon({ ...worn, type })}<b>${itemName(type)}${!!enhancement && ` +${enhancement}`}</b>
    <small class="muted">${rarity}</small></dd></div>`;
}

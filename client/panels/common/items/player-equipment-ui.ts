/*
 * Shows what a player wears, as a row of slots with the details of one chosen piece, and runs the
 * dialog for inspecting another player. `wornIn` resolves a slot to a unit, its definition and its
 * grade, and the markup functions draw from that. The dialog keeps only the player's id and the
 * chosen slot, and `update` looks the player up in the current state each time, so it has to be
 * called when the state changes. Gear and portrait are redrawn separately, because the portrait
 * should restart only when the look changes.
 */
import { attunedWeaponCatalog } from '../../../../shared/combat/weapon-balance.ts';
import { effectText, playerWeaponCatalog } from '../../../../shared/crafting/crafting.ts';
import { SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { itemDefinition, RARITIES } from '../../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { asWritten } from '../../../../shared/kit/as-written.ts';
import { keysOf } from '../../../../shared/kit/entries.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { PlayerActor } from '../../../../shared/types/actors.ts';
import type { Looks } from '../../../../shared/types/appearance.ts';
import type { EquipmentKind, ItemDefinition, ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { CharacterView } from '../../../renderer/surface.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { zoneAt } from '../../../../shared/world/world.ts';
import type { Game } from '../../../core/game.ts';
import type { Widgets } from '../../../core/widgets.ts';
import { write } from '../../../kit/drawing/write.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { type OpenDialog, openDialog } from '../../../kit/dialog.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { mountProfilePortrait, type Portrayed } from '../profile-portrait.ts';
import { guardPercent } from './item-ui.ts';

/** What somebody wears, slot by slot. */

type Wearer = Pick<Looks, 'wornEquipment'> &
  Partial<Pick<SelfState, 'name' | 'groupName' | 'level' | 'mapId' | 'skills'>>;

/**
 * A filled slot, with all that is needed to draw it.
 */
interface Worn {
  unit: Partial<ItemUnit> & { type: string };
  /**
   * Already adjusted to this unit and its wearer, so its figures can differ from those in `ITEMS`.
   */
  definition: ItemDefinition;
  /** Includes the enhancement level. */
  name: string;
  grade: { name: string; color: string };
}

/** The item table with weapons adjusted to the wearer's skills, or to the level if it isn't the player. */
const catalogOf = (wearer: Wearer): typeof ITEMS =>
  wearer.skills
    ? playerWeaponCatalog(wearer, ITEMS)
    : attunedWeaponCatalog(ITEMS, wearer.level || 1, !!wearer.mapId && zoneAt(wearer.mapId) === 'pve');

/**
 * Gives nothing for an empty slot and also for a type this page does not know, so both are drawn
 * as empty.
 */
function wornIn(slot: string, wearer: Wearer): Worn | undefined {
  const unit = own(wearer.wornEquipment ?? {}, slot) as Worn['unit'] | undefined;
  const definition = itemDefinition(unit, catalogOf(wearer));
  if (!unit || !definition) return undefined;
  const { enhancement } = unit;
  return {
    unit,
    definition,
    name: definition.name + (enhancement ? ` +${enhancement}` : ''),
    grade: own(RARITIES, definition.rarity) ?? RARITIES.Common,
  };
}

/**
 * The detail stands above the slots and is left out if the selected slot is missing or empty. A
 * wearer without a level is shown as level 1.
 */
export const equipmentMarkup = (wearer: Wearer, selectedSlot?: string): Markup => markup`
  <header class="worn-by">
    <small class="eyebrow">อุปกรณ์ที่สวมใส่</small>
    <h3 class="player-name">${wearer.name}</h3>
    ${wearer.groupName && markup`<span class="group-name">${wearer.groupName}</span>`}
    <span class="badge">Lv. ${wearer.level ?? 1}</span>
  </header>
  <p class="muted">เลือกอุปกรณ์เพื่อดูรายละเอียดของชิ้นนั้น</p>
  ${equipmentDetailMarkup(wearer, selectedSlot)}
  <div class="worn-slots">${keysOf(SLOT_NAMES).map((slot) => slotMarkup(slot, wearer, slot === selectedSlot))}</div>`;

/**
 * An empty slot is a plain `div` without `data-equipment-slot`, so it can't be chosen; a filled
 * one is a button.
 */
function slotMarkup(slot: EquipmentKind, wearer: Wearer, selected: boolean): Markup {
  const worn = wornIn(slot, wearer);
  if (!worn)
    return markup`<div class="worn-slot empty"><span aria-hidden="true">◇</span>
      <small>${SLOT_NAMES[slot]}</small> <span>ไม่ได้สวมใส่</span></div>`;
  const { unit, name, grade } = worn;
  return markup`
    <button type="button" class="worn-slot" data-equipment-slot="${slot}" aria-pressed="${String(selected)}">
      ${itemIcon(unit, 'equipment-item-image')}
      <small>${SLOT_NAMES[slot]}</small>
      <strong style="color: ${grade.color}">${name}</strong>
      <small><span>${grade.name}</span> ›</small>
    </button>`;
}

/** All about one worn piece; nothing for an empty slot. */
export function equipmentDetailMarkup(wearer: Wearer, slot?: string, { compact = false } = {}): Markup {
  // The slot may be any string, so it must be a key of `SLOT_NAMES` before the gear is searched
  // for it.
  const worn = slot !== undefined && own(SLOT_NAMES, slot) ? wornIn(slot, wearer) : undefined;
  if (!worn) return NOTHING;
  const { unit, definition, name, grade } = worn;
  // With `compact` the notes go into a fold, but only if there are any, so that no empty fold
  // appears.
  const notes = notesOn(worn).map((note) => markup`<p>${note}</p>`);
  return markup`
    <section class="worn-detail" tabindex="-1" aria-label="รายละเอียดอุปกรณ์">
      <header>${itemIcon(unit, 'equipment-item-image')}
        <div><small>${own(SLOT_NAMES, slot)} · ${grade.name}</small>
          <h4 style="color: ${grade.color}">${name}</h4></div></header>
      <small class="muted">คุณสมบัติของชิ้นนี้</small>
      <p>${effectText(definition) || 'ไม่มีโบนัสค่าสถานะ'}</p>
      ${compact && notes.length ? markup`<details><summary>คำอธิบายเพิ่มเติม</summary>${notes}</details>` : notes}
    </section>`;
}

function notesOn({ unit, definition }: Worn): string[] {
  const { weaponAttunement, kind, minLevel, description } = definition;
  // `false` for other kinds and 0 for a broken weapon; the filter at the end drops both, as it
  // does a missing level or description.
  const guard = kind === 'weapon' && guardPercent(unit);
  return [
    weaponAttunement && `ถนัดคาตานะ Lv.${weaponAttunement.effectiveLevel} · พลังเพิ่มตามระดับต่อสู้ในเขต PvE`,
    guard && `ลดแรงปะทะกายภาพจากซอมบี้ ${guard}%`,
    minLevel && `ระดับที่ต้องการ Lv. ${minLevel}`,
    description,
  ].filter((note): note is string => !!note);
}

/** A text of everything that the portrait shows. */
const portraitSignature = (player: Portrayed & CharacterView): string =>
  signatureOf([
    player.id,
    player.appearance,
    player.look,
    player.equipmentVisuals,
    player.equipment,
    player.wornEquipment,
    player.avatar,
    player.aura,
    player.supporterAura,
    player.creatorAura,
    player.horsePillEffect,
    player.pets,
  ]);

/**
 * `update` writes inside `.inspected` only, so the heading and the close button outlast every
 * redraw and keep their focus.
 */
const FRAME = markup`
  <header class="dialog-head"><h2>ของสวมใส่ผู้เล่น</h2>
    <button type="button" class="icon-button" data-close aria-label="ปิด">×</button></header>
  <div class="inspected"></div>
  <footer class="muted">อัปเดตตามเกมจริง · ESC เพื่อปิด</footer>`;

const PREPARING = 'กำลังเตรียมภาพตัวละคร…';

/**
 * Depends on nothing but the name. The gear has an empty container of its own, so a change of
 * equipment leaves this markup, and with it the canvas, as it was.
 */
const stage = (name?: string): Markup => markup`
  <figure class="portrait-stage">
    <canvas width="480" height="430" role="img" aria-label="ตัวละคร ${asWritten(name)} พร้อมของสวมใส่"></canvas>
    <p role="status">${PREPARING}</p>
  </figure>
  <div class="inspected-gear"></div>`;

/** The dialog in which one player looks at another's gear. */
export function mountPlayerEquipment(game: Game): Widgets['playerEquipment'] {
  // Set exactly while the dialog is open; closing it clears the variable.
  let dialog: OpenDialog | undefined;
  let playerId = '';
  // The slot whose details are shown, reset when a player is opened.
  let slot: string | undefined;
  // The signature of the portrait last started. Empty means that the next update must start one.
  let painted = '';

  const find = ({ players }: StateSnapshot): PlayerActor | undefined => players.find(({ id }) => id === playerId);

  function update(): void {
    const { state } = game;
    // Makes `update` harmless to call while the dialog is closed or before there is a state.
    if (!dialog || !state) return;
    const body = dialog.element.querySelector<HTMLElement>('.inspected')!;
    const player = find(state);
    // If the stage was drawn anew, its canvas is blank, so the old signature is forgotten. This
    // also covers a player who left the map and came back looking the same.
    if (redraw(body, player ? stage(player.name) : markup`<p>ผู้เล่นออกจากแผนที่แล้ว</p>`)) painted = '';
    if (!player) return;
    redrawSteadily(body.querySelector<HTMLElement>('.inspected-gear')!, equipmentMarkup(player, slot), '.worn-detail');
    // Pets are kept in the state beside the players and not in them, so those of this owner are
    // added for the portrait and its signature.
    const pets = state.pets.filter(({ owner }) => owner === playerId);
    const portrayed = { ...player, pets: pets.map(({ type, name = '', level }) => ({ type, name, level })) };
    // Fields outside the signature, such as the level, don't restart the portrait. Whatever new
    // the portrait should react to has to be added to `portraitSignature`.
    const look = portraitSignature(portrayed);
    if (look === painted) return;
    // Stored before the portrait is mounted, which is not awaited, so that updates arriving
    // meanwhile don't start it again.
    painted = look;
    portray(portrayed, body.querySelector<HTMLElement>('.portrait-stage')!);
  }

  /** Replaces the portrait that is still running there. */
  function portray(player: Portrayed, stage: HTMLElement): void {
    // Has to come before the new mount, since both portraits use the same stage and canvas.
    stage.dispatchEvent(new Event('portrait-stop'));
    write(stage.querySelector('[role="status"]')!, PREPARING);
    void mountProfilePortrait(stage, player, game.renderer.avatar);
  }

  function choose(chosen: string): void {
    slot = chosen;
    // Draws the details first, because the element that gets the focus below exists only after
    // that.
    update();
    const { element } = dialog!;
    element.scrollTop = 0;
    element.querySelector('.inspected-gear')!.scrollTop = 0;
    // Moves keyboard and screen reader users to the details. `preventScroll` keeps the focus from
    // undoing the scrolling just set. If the piece has been taken off meanwhile, there is nothing
    // to focus.
    element.querySelector<HTMLElement>('.worn-detail')?.focus({ preventScroll: true });
  }

  return {
    update,
    isOpen: () => !!dialog,
    open(id) {
      // Does nothing without a state or if the player is no longer in it.
      if (!game.state?.players.some((player) => player.id === id)) return;
      playerId = id;
      slot = undefined;
      painted = '';
      game.standStill();
      // An open dialog is reused, so opening another player switches its content in place. The
      // callback clears the variable on closing, and the next call then builds a new dialog.
      dialog ??= openDialog('player-equipment', 'ของสวมใส่ผู้เล่น', FRAME, () => (dialog = undefined));
      press(dialog.element, '[data-equipment-slot]', ({ dataset }) => choose(dataset.equipmentSlot!));
      update();
      // Comes after the update, so that the dialog is already filled when the focus enters it.
      dialog.element.querySelector<HTMLElement>('[data-close]')!.focus();
    },
  };
}

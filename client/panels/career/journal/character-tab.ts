/*
 * Builds the character tab and the profile behind it. The profile is the player's own record with
 * the worn units, the look and the player's pets added; without a player there is none, and
 * characterMarkup returns a hint instead. The tab leaves two containers empty, for the portrait
 * and for the live statistics: liveStatsMarkup makes the content of the latter, and
 * characterPortraitKey gives a string to compare before the former is drawn again.
 */
import { SLOT_NAMES, visibleEquipment, wornUnit } from '../../../../shared/items/customization.ts';
import { publicEquipment } from '../../../../shared/items/player-equipment.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { keysOf } from '../../../../shared/kit/entries.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { PetActor, PlayerActor } from '../../../../shared/types/actors.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { getMap } from '../../../../shared/world/world.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { equipmentMarkup } from '../../common/items/player-equipment-ui.ts';
import { button, empty, note, statValue } from './journal-markup.ts';
import type { JournalView } from './journal-view.ts';
import { fishingMasteryMarkup, masteryMarkup } from './mastery-cards.ts';
import { selectedRole } from '../skills/survivor-ability.ts';
import { coreCard, coreStats, statsMarkup } from './stats-ui.ts';

/** The player as others see them, with their pets, the skills behind their weapons, and the very units that they wear. */
export interface CharacterProfile extends PlayerActor {
  skills?: SelfState['skills'];
  /**
   * Keyed by slot, with an entry for just the slots that publicEquipment reports.
   */
  wornEquipment: Record<string, ItemUnit>;
  pets: PetActor[];
}

/** The record may lack a bag if it is empty. */
const withBag = (self: SelfState): SelfState => ({
  ...self,
  inventory: self.inventory ?? [],
  equipment: self.equipment ?? {},
});

/**
 * Gives undefined until the snapshot has a player. The spread of the record comes first because
 * the fields after it replace its own: a stored look is kept, and a null or absent one is worked
 * out from the visible equipment.
 */
export function characterProfile(state: StateSnapshot | undefined): CharacterProfile | undefined {
  if (!state?.self) return undefined;
  const self = withBag(state.self);
  // The slots come from the public view of the equipment, the units from the record itself. The
  // assertion below relies on wornUnit finding a unit for each slot named here.
  const slots = keysOf(publicEquipment(self, ITEMS));
  return {
    ...self,
    wornEquipment: Object.fromEntries(slots.map((slot) => [slot, wornUnit(self, slot)!])) as Record<string, ItemUnit>,
    look: self.look ?? visibleEquipment(self, ITEMS),
    pets: (state.pets ?? []).filter(({ owner }) => owner === self.id),
  };
}

/**
 * A key of all that the portrait shows; it ignores changes such as wounds and steps, which would restart the animation.
 */
export function characterPortraitKey(profile: CharacterProfile | undefined): string {
  if (!profile) return '';
  const { id, appearance, look, equipmentVisuals, avatar, aura, pets } = profile;
  const { supporterAura, creatorAura, horsePillEffect } = profile;
  // A pet counts by id, type, name and level alone. Going from level 4 to 5 changes the key; a
  // change in its other fields doesn't.
  const company = pets.map((pet) => [pet.id, pet.type, pet.name, pet.level]);
  return signatureOf([
    id,
    appearance,
    look,
    equipmentVisuals,
    avatar,
    aura,
    supporterAura,
    creatorAura,
    horsePillEffect,
    company,
  ]);
}

/**
 * Whether the two foldable parts are open is written from the view, because the markup is built
 * anew each time and they would otherwise come out folded.
 */
export function characterMarkup(state: StateSnapshot, view: JournalView): Markup {
  const profile = characterProfile(state);
  if (!profile) return empty('เลือกตัวละครเพื่อดูผู้รอดชีวิตของคุณ');
  const { characterSlot, characterGearOpen, characterStatsOpen } = view;
  // A slot that SLOT_NAMES doesn't have becomes false here, and equipmentMarkup then gets
  // undefined, as if no slot were chosen.
  const slot = own(SLOT_NAMES, characterSlot) && characterSlot;
  return markup`
    <section class="su-character" data-character-id="${state.self.id}">
      ${overview(state.self)}
      ${coreStats(state.self, criticalCard(state.self))}
      <div data-character-masteries>${masteryMarkup(state.self)}${fishingMasteryMarkup(state.self)}</div>
      <details id="su-character-gear" data-character-details="gear"${flag('open', characterGearOpen)}>
        <summary>อุปกรณ์ที่สวมใส่</summary>${equipmentMarkup(profile, slot || undefined)}</details>
      <details id="su-character-stats" data-character-details="stats"${flag('open', characterStatsOpen)}>
        <summary>รายละเอียดตัวละคร</summary><div data-stats-live></div></details>
    </section>`;
}

/** The stats change in every snapshot, so they are drawn separately, and only while they are visible. */
export const liveStatsMarkup = ({ self, time }: StateSnapshot): Markup => statsMarkup(withBag(self), time);

function overview(self: SelfState): Markup {
  const { name, level = 1, mapId, channel = 1, group, groupName } = self;
  const { survivorTitle } = self;
  const role = selectedRole(self);
  // With || rather than ??, an empty group name also gives way to groupName. If both are empty,
  // the line about the group is left out.
  const groupLabel = (group?.name as string | undefined) || groupName;
  return markup`
    <div class="su-overview">
      <div class="su-portrait" data-character-portrait="body"></div>
      <div class="su-character-summary">
        <small class="eyebrow">ผู้รอดชีวิตของคุณ</small><h3 translate="no">${name}</h3>
        <p class="su-badges"><span class="badge">Lv. ${level}</span>${role && markup`<span class="badge">${role.name}</span>`}${
          survivorTitle?.name && markup`<span class="badge">${survivorTitle.name}</span>`
        }</p>
        <p>${getMap(mapId).label} · CH${channel}</p>
        ${groupLabel && markup`<p><span>กลุ่ม </span><span translate="no">${groupLabel}</span></p>`}
        <div class="su-actions">${button('openAppearance', 'รูปลักษณ์และแฟชั่น')}${button('tab', 'จัดบิลด์', { data: { tab: 'roles' } })}</div>
        ${note('ค่าสถานะพื้นฐานปัจจุบัน · โบนัสตามเป้าหมายคิดตอนโจมตี')}
      </div>
    </div>`;
}

function criticalCard({ critChance, roleCritChance }: SelfState): Markup {
  // The double negation turns 0 or an absent chance into false, so the template isn't handed a
  // bare 0 to print after the base chance.
  const role = !!roleCritChance && markup`<small>บิลด์ต่อซอมบี้ +${statValue('critChance', roleCritChance)}</small>`;
  return coreCard('✦', 'โอกาสคริติคอลพื้นฐาน', markup`${statValue('critChance', critChance)}${role}`);
}

/*
 * Draws the whole journal: a header about the player, a row of tab buttons, and the content of one
 * tab. TABS holds the label and the drawing function of each tab, so the buttons and the content
 * come from the same table. The appearance tab is just an empty container and the feedback line
 * starts empty; neither gets its content here.
 */
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { own } from '../../../../shared/kit/own.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { characterMarkup } from './character-tab.ts';
import { collectionMarkup } from './collection-tab.ts';
import { button, empty, number } from './journal-markup.ts';
import type { JournalTab, ShownView } from './journal-view.ts';
import { radioMarkup } from '../radio/radio-station.ts';
import { plainRolesMarkup, selectedRole, survivorHudView } from '../skills/survivor-ability.ts';
import { survivorArt } from '../skills/survivor-art.ts';
import { deepRolesMarkup } from '../skills/survivor-career-ui.ts';

/** The journal as a whole: who it belongs to, its tabs, and what one of them shows. */

export const JOURNAL_NAME = 'สมุดบันทึกผู้รอดชีวิต';

interface Tab {
  label: string;
  render(state: StateSnapshot, view: ShownView): Markup;
}

function rolesMarkup(state: StateSnapshot, view: ShownView): Markup {
  // The detailed page needs a build in survivorRoles; without one the plain page is drawn from the
  // same state and view.
  return state.self.survivorRoles?.build ? deepRolesMarkup(state, view) : plainRolesMarkup(state, view);
}

/**
 * The order of the entries is the order of the buttons, and the type demands an entry for each
 * JournalTab.
 */
export const TABS: Readonly<Record<JournalTab, Tab>> = {
  character: { label: 'ตัวละคร/ความชำนาญ', render: characterMarkup },
  appearance: { label: 'รูปลักษณ์', render: () => markup`<div data-character-studio></div>` },
  roles: { label: 'อาชีพ / สกิล', render: rolesMarkup },
  mission: { label: 'วิทยุกู้ภัย', render: radioMarkup },
  collection: { label: 'ผลงาน', render: collectionMarkup },
};

export function survivorUpgradeMarkup(state: StateSnapshot | undefined, view: ShownView): Markup {
  if (!state?.self) return empty('เลือกตัวละครเพื่อดูข้อมูล');
  const { self } = state;
  // A name that TABS doesn't have falls back to the character tab, so that the lookup below finds
  // a render function. The fallback isn't written to the view.
  const shown = own(TABS, view.tab) ? view.tab : 'character';
  const worn = self.survivorProgress?.equippedTitle;
  return markup`
    <header class="su-head">
      <div class="su-head-portrait" data-character-portrait="header">${survivorArt('roles', selectedRole(self)?.id ?? 'hunter')}</div>
      <div class="su-head-name"><small class="eyebrow" translate="no">VESPERUN / SURVIVOR JOURNAL</small><h2>${JOURNAL_NAME}</h2>
        <p><strong translate="no">${self.name}</strong> <span>Lv.${number(self.level ?? 1)} · ${survivorHudView(state).role}</span></p>
        ${worn && markup`<p class="su-worn-title">${worn.name}</p>`}</div>
      <button type="button" class="icon-button" data-up-action="close" title="ปิด" aria-label="ปิดสมุดบันทึกผู้รอดชีวิต">×</button>
    </header>
    <nav class="tabs su-tabs" aria-label="${JOURNAL_NAME}">${Object.entries(TABS).map(([tab, { label }]) =>
      button('tab', label, { pressed: tab === shown, data: { tab }, className: 'su-tab' }),
    )}</nav>
    <div class="su-content" data-up-content>${TABS[shown].render(state, view)}</div>
    <p class="su-feedback" role="status" data-up-feedback></p>`;
}

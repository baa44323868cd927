import { api, messageOf } from '../../core/api.ts';
import { characterPanelSignature } from '../../core/drawer-refresh.ts';
import type { Game } from '../../core/game.ts';
import { readPreference, writePreference } from '../../kit/local-preferences.ts';
import type { Panel } from '../../core/panels.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { studioStyle } from '../common/figure-preview.ts';
import { updateAppearanceAvailability } from './character-studio.ts';

/** The tabs for changing one's appearance, name, fashion, titles and aura. */
const TABS = {
  appearance: 'รูปลักษณ์',
  identity: 'เปลี่ยนชื่อ',
  fashion: 'Avatar',
  titles: 'ฉายา',
  banner: 'ออร่า',
} as const;

type TabName = keyof typeof TABS;

/** Draws a tab into `place` or updates it there. `place` is kept until another tab opens, `panel` even longer. */
export type CharacterTab = (place: HTMLElement, game: Game, panel: HTMLElement) => void;

const PREFERENCE = 'character-tab';

/** Creates the panel. Its tabs are given in `client/features.ts`. */
export function characterPanel(tabs: Partial<Record<TabName, CharacterTab>>): Panel {
  const names = (Object.keys(TABS) as TabName[]).filter((name) => tabs[name]);
  const frame = markup`
    <small class="eyebrow" translate="no">SURVIVOR / IDENTITY</small>
    <h2>ตัวละครของคุณ</h2>
    <div class="tabs" role="tablist">
      ${names.map((name) => markup`<button type="button" role="tab" data-character-tab="${name}">${TABS[name]}</button>`)}</div>
    <div class="character-tab"></div>
    <button type="button" class="button-quiet" data-logout>ออกจากระบบ</button>`;

  function render(root: HTMLElement, game: Game): void {
    studioStyle();
    redraw(root, frame);
    press(root, '[data-character-tab]', ({ dataset }) => {
      writePreference(PREFERENCE, dataset.characterTab);
      show(root, game);
    });
    press(root, '[data-logout]', (button) => busy(button, () => logOut(game)));
    show(root, game);
  }

  function show(root: HTMLElement, game: Game): void {
    const remembered = readPreference(PREFERENCE);
    const name = names.find((known) => known === remembered) ?? names[0]!;
    for (const button of root.querySelectorAll<HTMLElement>('[data-character-tab]'))
      button.setAttribute('aria-selected', String(button.dataset.characterTab === name));
    const area = root.querySelector('.character-tab')!;
    let place = area.querySelector<HTMLElement>(`:scope > [data-shown="${name}"]`);
    if (!place) {
      place = document.createElement('div');
      place.dataset.shown = name;
      area.replaceChildren(place);
    }
    tabs[name]!(place, game, root);
  }

  return {
    render,
    signature: characterPanelSignature,
    live: (root, { state }) => updateAppearanceAvailability(root, state!.self),
  };
}

async function logOut({ toast }: Game): Promise<void> {
  try {
    await api('/api/auth/logout');
    location.reload();
  } catch (error) {
    toast(messageOf(error), 'bad');
  }
}

import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { compactScreen } from '../../../hud/hud-folds.ts';
import { betweenPresses } from '../../../kit/pressing/aim.ts';
import { revise } from '../../../kit/drawing/redraw.ts';
import { forget, write } from '../../../kit/drawing/write.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hasSkillSlots } from '../../common/has-skill-slots.ts';
import { button, clock } from '../journal/journal-markup.ts';
import type { ShownView } from '../journal/journal-view.ts';
import { selectedRole, survivorAbilityCommand, survivorHudView } from './survivor-ability.ts';
import { survivorArt } from './survivor-art.ts';
import { deepRoleQuickbarMarkup } from './survivor-role-ui.ts';

/** The strip beside the attack button: the skills of the build, or the one ability on servers without builds. */

/** On these wide but low screens the bar is part of the other controls. */
const INLINE = '(min-width: 820px) and (max-width: 1100px) and (max-height: 550px) and (pointer: fine)';

function abilityBarMarkup(state: StateSnapshot, view: ShownView): Markup {
  const { role, ability, wait, openingSeconds, warning, disabled } = survivorHudView(state);
  const held = disabled || !survivorAbilityCommand(state, view);
  return markup`
    ${button('open', 'ตัวละคร')}
    <button type="button" class="su-ability-button" data-up-action="ability" title="${role} · ${ability}"${flag('disabled', held)}>
      <span data-role-icon>${survivorArt('roles', selectedRole(state.self)?.id ?? 'hunter')}</span>
      <strong data-role-name>${role}</strong><small data-role-ready>${wait ? `พร้อมอีก ${clock(wait)}` : ability}</small></button>
    <p class="su-opening" data-combat-opening${flag('hidden', !openingSeconds)}>จังหวะสวน · ${openingSeconds} วินาที</p>
    <p class="su-warning" data-survival-warning${flag('hidden', !warning)}>${warning}</p>`;
}

/** Moves a button of the HUD into the bar while the bar has a place for it, and back otherwise. */
function lodger(id: string): (findPlace: () => Element | null) => void {
  let tool: HTMLElement | null = null;
  let home: Node | null = null;
  let next: Node | null = null;
  return (findPlace) => {
    if (!tool) {
      tool = document.getElementById(id);
      [home, next] = [tool?.parentNode ?? null, tool?.nextSibling ?? null];
    }
    if (!tool) return;
    const here = tool;
    const move = (): void => {
      const place = findPlace();
      if (place === here.parentNode) return;
      if (place) place.append(here);
      else if (here.parentNode !== home) home!.insertBefore(here, next?.parentNode === home ? next : null);
    };
    // A button that moves while it is pressed never hears of the click.
    if (here.isConnected) betweenPresses(move);
    else move();
  };
}

export interface SkillBar {
  readonly element: HTMLElement;
  /** Draws the bar; with `held` its markup is kept, since the player is pressing on it. */
  draw(state: StateSnapshot | undefined, view: ShownView, held: boolean): void;
  say(text: string): void;
  forget(): void;
}

export function createSkillBar(root: HTMLElement, written: () => void): SkillBar {
  const element = document.createElement('aside');
  element.className = 'survivor-hud';
  element.setAttribute('aria-label', 'สกิลและสมาธิ');
  element.hidden = true;
  const tools = [lodger('sprint-button'), lodger('auto-settings-button')];
  const inline = matchMedia(INLINE);
  const compact = compactScreen();
  let deep: boolean | undefined;
  let wasCompact = false;
  let foldsChat = false;

  const toolsPlace = (): Element | null => element.querySelector('[data-survivor-hud-tools]');

  function settle(): void {
    for (const moveTo of tools) moveTo(toolsPlace);
    written();
  }

  const show = (bar: Markup): boolean => revise(element, bar, { settle, instead: [], remembers: true });

  function place(): void {
    const controls = document.querySelector('.combat-controls');
    const joins = !!controls && (deep || inline.matches);
    element.classList.toggle('su-inline', joins);
    if (joins) controls.insertBefore(element, controls.querySelector(':scope > .action-dock'));
    else root.append(element);
    const nowCompact = !!deep && compact.matches;
    foldsChat = nowCompact && (foldsChat || !wasCompact);
    wasCompact = nowCompact;
  }

  /** Folds the chat once, as there is no room for both; afterwards the player decides. */
  function foldChat(): void {
    const toggle = foldsChat && document.querySelector<HTMLElement>('.chat-toggle');
    if (!toggle) return;
    foldsChat = false;
    // Nobody's chat shuts while they write.
    if (toggle.getAttribute('aria-expanded') === 'true' && !toggle.closest('#chat:focus-within')) toggle.click();
  }

  inline.addEventListener('change', place);
  compact.addEventListener('change', place);
  place();

  return {
    element,
    forget: () => forget(element),
    draw(state, view, held) {
      element.hidden = !state?.self;
      if (!state?.self) return;
      const skills = hasSkillSlots(state.self);
      if (skills !== deep) {
        const comes = deep === undefined;
        deep = skills;
        element.classList.toggle('su-deep', deep);
        forget(element);
        place();
        // The chat began folded; if it is open now, the player has opened it.
        if (comes) foldsChat = false;
      }
      if (!held) show(deep ? deepRoleQuickbarMarkup(state, view, view.bindings) : abilityBarMarkup(state, view));
      foldChat();
    },
    say(text) {
      const line = element.querySelector('[data-role-feedback]');
      if (line) write(line, text);
    },
  };
}

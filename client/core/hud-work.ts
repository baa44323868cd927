/*
 * Keeps the HUD's elements in step with the game's values without touching the page needlessly.
 * Each method of the class gets its element through one shared lookup, compares what the page
 * holds with the wanted value and writes on a difference. Menu badges take a separate path: they
 * are found or created inside their button and remembered by that button.
 */
import { write, writeAttribute } from '../kit/drawing/write.ts';

/**
 * The HUD is updated ten times a second but rarely changes: elements are looked up once, and only changes are written.
 */

const FIXED = new Set(
  `#player-name|#hp-value|#hp-bar|#hunger-value|#fatigue-value|#infection-value|#combat-level|#player-count|#xp-label|#xp-bar|
  #minimap-title|#map-number|#bag-count|#zone-name|#zone-tag|#zone-description|#target-name|#target-type|#target-hp-value|
  #target-hp-bar|#coordinates|#hud-weight-value|#game-shell|#player-card|#portrait|#world|#minimap|#target-card|#target-trade|
  #target-equipment|#attack-button small|.attack-cooldown|#training-progress|#training-progress .training-status|
  #training-progress strong|#training-progress .bar span|#meal-progress|#meal-progress .meal-status|#meal-progress strong|
  #meal-progress .bar span|#death-overlay|#death-continue|#death-wait|#death-title|#death-status|#death-detail|
  #interaction-hint|#nearby-button strong|#nearby-button small`
    .split('|')
    .map((selector) => selector.trim()),
);

export class HudBindings {
  readonly #document: Document;
  readonly #kept = new Map<string, HTMLElement>();

  constructor(page: Document) {
    this.#document = page;
  }

  /**
   * Only selectors in the fixed list are kept; others are queried on each call. A kept element
   * that has left the page is looked up again, and a miss is not remembered, so an element added
   * later is found.
   */
  element(selector: string): HTMLElement | null {
    if (!FIXED.has(selector)) return this.#document.querySelector<HTMLElement>(selector);
    const kept = this.#kept.get(selector);
    if (kept?.isConnected) return kept;
    const found = this.#document.querySelector<HTMLElement>(selector);
    if (found) this.#kept.set(selector, found);
    else this.#kept.delete(selector);
    return found;
  }

  text(selector: string, value: unknown): void {
    write(this.element(selector)!, String(value));
  }

  /**
   * The selector must match, since taking `style` from null throws.
   */
  style(selector: string, key: 'width' | 'color' | 'display', value: string): void {
    const { style } = this.element(selector)!;
    if (style[key] !== value) style[key] = value;
  }

  css(selector: string, key: string, value: string): void {
    const { style } = this.element(selector)!;
    if (style.getPropertyValue(key) !== value) style.setProperty(key, value);
  }

  /**
   * Any value is reduced to true or false, so 0, '' and undefined remove the class.
   */
  toggle(selector: string, key: string, value: unknown): void {
    const { classList } = this.element(selector)!;
    if (classList.contains(key) !== !!value) classList.toggle(key, !!value);
  }
}

type BadgeKind = 'friends' | 'mail';

/**
 * Weak keys let a discarded button go together with its entry.
 */
const badges = new WeakMap<Element, { kind: BadgeKind; badge: HTMLElement }>();

/** The unread count inside a menu button. */
export function updateHudBadge(button: HTMLElement, kind: BadgeKind, count: number, title?: string): void {
  const badge = badgeOf(button, kind);
  // Without a title, or with an empty one, the button keeps the title it has.
  if (title) writeAttribute(button, 'title', title);
  if (badge.hidden !== (count === 0)) badge.hidden = count === 0;
  // For 120, friends show "99+" and mail " · 120"; for 0, friends hold a hidden "0" and mail an
  // empty text.
  const text = kind === 'friends' ? (count > 99 ? '99+' : String(count)) : count ? ` · ${count}` : '';
  if (badge.textContent !== text) badge.textContent = text;
}

function badgeOf(button: HTMLElement, kind: BadgeKind): HTMLElement {
  const known = badges.get(button);
  // Redrawing a button's content detaches its badge, so the parent is checked before reuse.
  if (known?.kind === kind && known.badge.parentElement === button) return known.badge;
  const mark = kind === 'friends' ? 'data-friend-unread' : 'data-mail-unread';
  // A badge already in the button's markup is adopted before a new one is made, which avoids
  // doubles.
  const badge = button.querySelector<HTMLElement>(`b[${mark}]`) ?? newBadge(button, mark);
  badges.set(button, { kind, badge });
  return badge;
}

function newBadge(button: HTMLElement, mark: string): HTMLElement {
  const badge = document.createElement('b');
  badge.setAttribute(mark, '');
  button.append(badge);
  return badge;
}

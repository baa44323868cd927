import { mkdirSync, writeFileSync } from 'node:fs';
import type { BrowserContext, Page, Request } from 'playwright-core';
import { afterAll, expect } from 'vitest';
import { anchorShare } from '../client/renderer/viewport.ts';
import { carryOut } from '../origin/commands/index.ts';
import type { Origin } from '../origin/server.ts';
import type { Player } from '../origin/simulation/game.ts';
import { warp } from '../origin/simulation/moving/travel.ts';
import type { CommandResult } from '../shared/types/commands.ts';
import type { Position } from '../shared/types/world.ts';
import { MAPS } from '../shared/world/world.ts';
import { play, type Playing } from './browser.ts';
import { misnamed, type Originals } from './tour-names.ts';

/** Shared by the tours through the whole game: a phone in English, and the checks made at every stop. */

/** The narrowest supported screen. Without animations, so that a stop doesn't change while it is checked. */
export const PHONE = {
  viewport: { width: 320, height: 640 },
  hasTouch: true,
  locale: 'en-GB',
  reducedMotion: 'reduce',
} as const;

type Kind = 'english' | 'layout' | 'name';

interface Finding {
  kind: Kind;
  stop: string;
  text: string;
}

interface Looking {
  /** The player in the middle of the city, whom nothing may cover. */
  figure?: Player;
  /** Whether this place is in Thai only. */
  thai?: boolean;
}

interface Met {
  thai: string;
  english: string;
  as: string;
}

/** A visitor's current stop, the number of unanswered commands, and the number of pages opened. */
interface Way {
  stop: string;
  asking: number;
  pages: number;
}

/** A tour by one or several visitors at once. It notes what goes wrong, and fails at the end with the full list. */
export class Tour {
  readonly name: string;
  /** Commands that the server has carried out, by type and action. */
  readonly done: string[] = [];
  private readonly faults: string[] = [];
  private readonly findings = new Map<string, Finding>();
  private readonly refusals: string[] = [];
  private readonly met = new Map<string, Met>();
  private readonly ways = new Map<BrowserContext, Way>();
  private stops = 0;

  constructor(name: string) {
    this.name = name;
  }

  /** Notes every error of this visitor's pages and of the server at the current stop. */
  async watch(visitor: BrowserContext): Promise<void> {
    const way: Way = { stop: 'the way in', asking: 0, pages: 0 };
    const askedOn = new WeakMap<Request, number>();
    this.ways.set(visitor, way);
    const fault = (text: string): void => this.fault(way.stop, text);
    await visitor.addInitScript(noteTexts);
    visitor.on('weberror', (error) => fault(`page error: ${error.error().stack ?? error.error()}`));
    visitor.on(
      'console',
      (message) => message.type() === 'error' && fault(`console: ${message.text()} ${message.location().url}`),
    );
    visitor.on('response', (reply) => reply.status() >= 400 && fault(`${reply.status()} ${reply.url()}`));
    const asks = (request: Request): boolean => request.method() === 'POST' && request.url().endsWith('/api/command');
    visitor.on('request', (request) => {
      way.asking += Number(asks(request));
      way.pages += Number(request.isNavigationRequest());
      askedOn.set(request, way.pages);
    });
    visitor.on('requestfinished', async (request) => {
      if (!asks(request)) return;
      const answer = (await (await request.response())?.json().catch(() => undefined)) as CommandResult | undefined;
      way.asking -= 1;
      const { type, action = '' } = request.postDataJSON() as Record<string, string>;
      if (answer?.ok) this.done.push(`${type} ${action}`.trim());
      else if (answer) this.refusals.push(`${way.stop} | ${request.postData()} | ${answer.error}`);
    });
    visitor.on('requestfailed', (request) => {
      way.asking -= Number(asks(request));
      const reason = request.failure()?.errorText;
      // Requests of a page that was left, or of a counter that was closed, are cancelled. The page's service worker
      // reports that as a failure, which doesn't count.
      const wanted = askedOn.get(request) === way.pages && !request.url().includes('/assets/loading-');
      if (reason !== 'net::ERR_ABORTED' && wanted) fault(`${reason} ${request.url()}`);
    });
  }

  private fault(stop: string, text: string): void {
    this.faults.push(`${stop}: ${text}`);
  }

  /** Goes to one stop. An error there is noted, and the tour goes on. */
  async at(page: Page, stop: string, visit: () => Promise<unknown>): Promise<void> {
    this.ways.get(page.context())!.stop = stop;
    this.stops += 1;
    try {
      await visit();
    } catch (error) {
      this.fault(stop, String(error).split('\n').slice(0, 6).join('\n  '));
    }
    const screen = page.locator('#loading[data-error]:visible, [data-map-loading][data-error]');
    if (await screen.count()) this.fault(stop, `error screen: ${await screen.first().innerText()}`);
  }

  /** Closes a page. What it was still loading is cancelled, as on a page that is left. */
  async close(page: Page): Promise<void> {
    this.ways.get(page.context())!.pages += 1;
    await page.close();
  }

  /** Waits until all commands are answered. */
  async settled(page: Page): Promise<void> {
    const way = this.ways.get(page.context())!;
    await expect.poll(() => way.asking, { interval: 20 }).toBe(0);
  }

  /** Checks the screen for remaining Thai, and for things that don't fit or are covered. */
  async look(page: Page, place: string, { figure, thai: mayBe = false }: Looking = {}): Promise<void> {
    const feet = figure && anchorShare(MAPS[figure.self.mapId] ?? {}, 320, 640);
    const { thai, layout } = await page.evaluate(read, feet);
    if (!mayBe) for (const text of thai) this.note('english', place, text);
    for (const text of layout) this.note('layout', place, text);
    for (const text of await page.evaluate(misnamed)) this.note('name', place, text);
  }

  private note(kind: Kind, stop: string, text: string): void {
    const finding = { kind, stop, text };
    this.findings.set(JSON.stringify(finding), finding);
  }

  /** Collects the page's texts in both languages, before the page is left. */
  async collect(page: Page): Promise<void> {
    for (const row of await page.evaluate(() => (window as unknown as Noting).textsMet.splice(0)))
      this.met.set(JSON.stringify(row), row);
  }

  /** Writes the lists, and fails if anything was wrong. */
  end(): void {
    const folder = 'build/tour';
    mkdirSync(folder, { recursive: true });
    const findings = [...this.findings.values()];
    const lines = (kind: Kind): string[] =>
      findings.filter((finding) => finding.kind === kind).map(({ stop, text }) => `${stop} | ${text}`);
    const write = (what: string, rows: string[]): void =>
      writeFileSync(`${folder}/${this.name}.${what}.txt`, `${rows.join('\n')}\n`);
    write('layout', lines('layout'));
    write('names', lines('name'));
    write('thai', lines('english'));
    write('faults', this.faults);
    write('refusals', this.refusals);
    write(
      'texts',
      [...this.met.values()].map(({ as, thai, english }) => `${as} | ${thai} | ${english}`),
    );
    expect(this.stops).toBeGreaterThan(0);
    expect([...this.faults, ...findings.map(({ kind, stop, text }) => `${stop}: ${kind}: ${text}`)]).toEqual([]);
  }
}

/** A tour that all tests of one file belong to. */
export function useTour(name: string): Tour {
  const tour = new Tour(name);
  afterAll(() => tour.end());
  return tour;
}

export interface Walker extends Playing {
  /** Carries out a command on the server, as the player's page could send it. */
  ask(type: string, fields?: Record<string, unknown>, who?: Player): CommandResult;
  /** Moves the player and waits until the page shows the place. */
  go(to: Position): Promise<void>;
  /** Walks up to somebody nearby and waits for the conversation. */
  approach(id: string): Promise<void>;
}

let asked = 0;

/** A player who can't be hurt, on a phone in English. */
export async function setOut(tour: Tour, visitor: BrowserContext, origin: Origin, name: string): Promise<Walker> {
  await tour.watch(visitor);
  const playing = await play(visitor, origin, name);
  const { page, player } = playing;
  const { game } = origin.city;
  player.immortal = true;
  const ask: Walker['ask'] = (type, fields = {}, who = player) => {
    const envelope = { id: `tour-${(asked += 1)}`, mapId: who.self.mapId, outdoorChannel: 1, returnState: false };
    return carryOut(game, who, { ...envelope, type, ...fields });
  };
  const go = async (to: Position): Promise<void> => {
    warp(game, player, to);
    await shown(page, to.mapId);
  };
  const approach = async (id: string): Promise<void> => {
    player.self.interaction = null;
    await expect
      .poll(() => {
        // The page may still stop a walk from before; then it starts again.
        if (player.self.interaction?.id !== id && !player.errand) ask('interact', { target: id });
        return player.self.interaction?.id;
      })
      .toBe(id);
  };
  return { ...playing, ask, go, approach };
}

/** Waits until the page shows this map without a cover. */
export async function shown(page: Page, mapId: string): Promise<void> {
  const number = String(Object.keys(MAPS).indexOf(mapId) + 1).padStart(2, '0');
  await page.waitForFunction(
    (number) => {
      const failed = document.querySelector('#loading[data-error]');
      const covered = document.querySelector('#loading:not(.hidden), [data-map-loading]');
      return failed || (!covered && document.querySelector('#map-number')!.textContent === number);
    },
    number,
    { timeout: 90_000 },
  );
}

interface Noting {
  textsMet: Met[];
  thaiOf: Originals;
}

/** Runs in the page before its scripts: remembers the Thai of every text that is shown in English. */
function noteTexts(): void {
  const known = new Set<string>();
  const textsMet: Met[] = [];
  const thaiOf: Originals = new WeakMap();
  Object.assign(window, { textsMet, thaiOf });
  const isThai = (text: string | null | undefined): boolean => /[\u0e01-\u0e3a\u0e40-\u0e5b]/.test(text ?? '');
  new MutationObserver((changes) => {
    for (const { type, target, oldValue, attributeName } of changes) {
      const as = attributeName ?? 'text';
      const now = type === 'attributes' ? (target as Element).getAttribute(as) : target.nodeValue;
      const translated = isThai(oldValue) && !isThai(now);
      thaiOf.set(target, { ...thaiOf.get(target), [as]: (translated ? oldValue : now) ?? '' });
      if (!now || !translated || known.has(`${as}|${oldValue}`)) continue;
      known.add(`${as}|${oldValue}`);
      textsMet.push({ as, thai: oldValue!.trim(), english: now.trim() });
    }
  }).observe(document, {
    subtree: true,
    characterData: true,
    characterDataOldValue: true,
    attributeOldValue: true,
    attributeFilter: ['title', 'placeholder', 'aria-label', 'alt'],
  });
}

/**
 * Runs in the page once it is drawn: returns remaining Thai, and elements that don't fit. `feet` is the position of the
 * player's own figure, as a share of the height.
 */
async function read(feet: number | undefined): Promise<{ thai: string[]; layout: string[] }> {
  const frame = (): Promise<number> => new Promise((drawn) => requestAnimationFrame(drawn));
  const speaksThai = (): boolean =>
    !!document.querySelector('[data-language-picker]') && document.documentElement.lang !== 'en';
  const began = await frame();
  while ((await frame()) < began + 30_000 && speaksThai());

  const [thai, layout]: [string[], string[]] = [[], []];
  const nameOf = (element: Element): string => {
    const own = (one: Element): string =>
      one.tagName.toLowerCase() + (one.id ? `#${one.id}` : [...one.classList].map((name) => `.${name}`).join(''));
    const parent = element.parentElement;
    return `${parent && !element.id ? `${own(parent)} > ` : ''}${own(element)}`;
  };
  const modal = [...document.querySelectorAll('dialog[open]')].at(-1);
  const everything = [...(modal ?? document.body).querySelectorAll<HTMLElement>('*')].filter((element) =>
    element.checkVisibility({ opacityProperty: true, visibilityProperty: true }),
  );

  for (const element of everything) {
    if (element.closest('[data-language-picker], .language-settings, script, style')) continue;
    const written = [...element.childNodes].filter((node) => node.nodeType === Node.TEXT_NODE);
    const said = [
      ...written.map((node) => ['text', node.nodeValue]),
      ...['title', 'placeholder', 'aria-label', 'alt'].map((name) => [name, element.getAttribute(name)]),
    ];
    for (const [as, text] of said)
      if (text && /[\u0e01-\u0e3a\u0e40-\u0e5b]/.test(text)) thai.push(`${as} | ${text.trim()} | ${nameOf(element)}`);
  }

  /** May be wider than the screen: the movable map, and rows that scroll sideways. */
  const slides = (element: Element): boolean => {
    const { cursor, overflowX, overflowY } = getComputedStyle(element);
    if (cursor === 'grab') return true;
    return (
      /auto|scroll/.test(overflowX) && (overflowY === 'hidden' || element.scrollHeight <= element.clientHeight + 1)
    );
  };
  /** May extend further: an invisible larger area for touch. */
  const sticksOut = (element: Element): boolean => {
    const box = element.getBoundingClientRect();
    const out = ({ left, right, width }: DOMRect): boolean =>
      width > 0 && (right > box.right + 1 || left < box.left - 1);
    const search = (node: Node): boolean => {
      if (node instanceof Element) {
        const { position, display, overflowX } = getComputedStyle(node);
        if (/absolute|fixed/.test(position) || display === 'none') return false;
        // What a box cuts off is checked by that box's own size.
        return out(node.getBoundingClientRect()) || (overflowX === 'visible' && [...node.childNodes].some(search));
      }
      const words = document.createRange();
      words.selectNode(node);
      return [...words.getClientRects()].some(out);
    };
    return [...element.childNodes].some(search);
  };
  const tooWide = everything.filter((element) => {
    const style = getComputedStyle(element);
    if (!element.clientWidth || /^(inline|contents)$/.test(style.display) || element.matches('canvas, img, svg, svg *'))
      return false;
    if (style.textOverflow === 'ellipsis' || slides(element) || element.closest('.visually-hidden')) return false;
    return element.scrollWidth > element.clientWidth + 1 && sticksOut(element);
  });
  for (const element of tooWide)
    if (!tooWide.some((inner) => inner !== element && element.contains(inner)))
      layout.push(`wide | ${nameOf(element)} | ${element.scrollWidth} in ${element.clientWidth}`);

  for (const button of everything) {
    if (!button.matches('button[data-close], button[class*="close"], [data-up-action="close"], [data-action="close"]'))
      continue;
    const { left, right, top, bottom } = button.getBoundingClientRect();
    const size = `${Math.round(left)},${Math.round(top)} to ${Math.round(right)},${Math.round(bottom)}`;
    if (left < 0 || top < 0 || right > innerWidth + 1 || bottom > innerHeight + 1)
      layout.push(`close button off the screen | ${nameOf(button)} | ${size}`);
    else if (!button.contains(document.elementFromPoint((left + right) / 2, (top + bottom) / 2)))
      layout.push(`close button covered | ${nameOf(button)} | ${size}`);
  }

  if (feet !== undefined) {
    const over = new Set<Element>();
    for (let up = 4; up <= 60; up += 8)
      for (const aside of [-10, 0, 10]) {
        const top = document.elementFromPoint(innerWidth / 2 + aside, innerHeight * feet - up);
        if (top && top.id !== 'world') over.add(top);
      }
    for (const element of over) layout.push(`over the own figure | ${nameOf(element)} |`);
  }
  return { thai, layout };
}

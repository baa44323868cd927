/*
 * Keeps the page in the chosen language and offers the picker that changes it. Mounting walks the
 * whole document once; after that a mutation observer passes on what is added or changed, and a
 * language change walks everything again. Each walk goes through `show`, which remembers source
 * and output per node. That memory is what lets Thai come back and what stops the observer from
 * answering its own writes for ever.
 */
import { getLanguage, getLanguageLoadError, languageUrl, ready, setLanguage, translate } from './i18n.ts';
import type { Language } from './resolve.ts';

/** Translates the whole page, including everything that is added later. */

const UNTOUCHED = [
  'script, style, code, pre, textarea, [contenteditable], [translate=no], [data-i18n-skip]',
  '#chat-log, .chat-log, .friend-chat-log, .chat-message, .chat-person',
  '.player-name, .group-name, [data-player-name], [data-group-name], #player-name, .group-avatar',
  '.group-history strong, .group-identity h2, .friends-list strong, .friend-name, .friend-avatar',
  '.entry-identity strong, .ranking-profile-top h2, .ranking-profile-name',
  '.su-character-summary h3, .su-radio-member strong, .creator-title-name strong',
].join();

const ATTRIBUTES = ['title', 'placeholder', 'aria-label', 'alt'];
const META = 'meta[name="description"], meta[property="og:description"], meta[property="og:title"]';
/**
 * Buttons on which "ปิด" means closing something. Elsewhere the word is looked up like other
 * texts.
 */
const CLOSES = `button[data-close], button[data-dismiss], button[data-action="close"], button[data-up-action="close"],
  button[class*="close"]`;
const FAILED = 'Could not load English. Try again.';

/**
 * One entry per text or attribute: `source` is what the page wrote, `output` what was put in its
 * place, and `language` the one it was made for.
 */
interface Written {
  source: string;
  output: string;
  language: Language;
}

/** The original text and its translation for each node, to restore Thai and to recognise new texts. */
const memory = new WeakMap<Node, Record<string, Written>>();

function englishFor(source: string, key: string, element: Element): string {
  // For words with two meanings: headings of tables use the row "อันดับ (ตาราง)".
  const sense = key === 'text' && element.getAttribute('data-i18n-sense');
  // The sense is part of the looked-up text, so the tables need a row for the pair; without one
  // the brackets would be shown.
  if (sense && getLanguage() === 'en') return translate(`${source.trim()} (${sense})`);
  const name = key === 'text' ? element.getAttribute('data-i18n-name') : null;
  // Only what follows the name is translated, so a name that is also a Thai word stays as it is.
  if (name && source.startsWith(name)) return name + translate(source.slice(name.length));
  if (source.trim() === 'ปิด' && (key === 'aria-label' || key === 'title' || element.closest(CLOSES)))
    return getLanguage() === 'en' ? source.replace('ปิด', 'Close') : source;
  return translate(source);
}

/**
 * If the page writes "คุย", "Talk" is put there and both are remembered. The observer reports that
 * write, but "Talk" is the known output in the same language, so it ends here. After a switch to
 * Thai, "Talk" still equals the output, so "คุย" is taken as the source again. Any other text is
 * new from the page and becomes the source.
 */
function show(node: Node, element: Element, key: string, current: string, write: (text: string) => void): void {
  let known = memory.get(node);
  if (!known) memory.set(node, (known = {}));
  const before = known[key];
  const language = getLanguage();
  // Writing a translation is a change that is reported, too.
  if (before?.output === current && before.language === language) return;
  const source = before && current === before.output ? before.source : current;
  const output = englishFor(source, key, element);
  known[key] = { source, output, language };
  // Setting even an equal value would be reported as another change.
  if (output !== current) write(output);
}

export function translateTree(root: Node | null | undefined): void {
  if (!root) return;
  const holder = root instanceof Element ? root : root.parentElement;
  // An added node can lie deep inside an untouched part, and `visit` looks only at the node itself
  // and downwards, so the ancestors are checked here.
  if (holder?.closest(UNTOUCHED)) return;
  visit(root);
}

function visit(node: Node): void {
  if (node.nodeType === Node.TEXT_NODE) {
    const text = node as Text;
    if (text.parentElement && text.data.trim())
      show(text, text.parentElement, 'text', text.data, (value) => (text.data = value));
    return;
  }
  if (node.nodeType !== Node.ELEMENT_NODE && node.nodeType !== Node.DOCUMENT_NODE) return;
  if (node instanceof Element) {
    if (node.matches(UNTOUCHED)) return;
    visitElement(node);
  }
  for (const child of Array.from(node.childNodes)) visit(child);
}

/**
 * Runs before the children are visited, so an option's text is still the original when it is fixed
 * as its value.
 */
function visitElement(element: Element): void {
  carryLanguage(element);
  // An option without `value` would submit its translated text.
  if (element instanceof HTMLOptionElement && !element.hasAttribute('value')) element.value = element.text;
  const names = element.matches(META) ? ['content'] : ATTRIBUTES;
  for (const name of names) {
    const value = element.getAttribute(name);
    if (value) show(element, element, name, value, (text) => element.setAttribute(name, text));
  }
}

/**
 * Links within the page stay as they are, since `languageUrl` would turn them into full addresses.
 * Writing `href` isn't observed, so this causes no further round.
 */
function carryLanguage(element: Element | null | undefined): void {
  const href = element?.tagName === 'A' ? element.getAttribute('href') : null;
  if (!href || href.startsWith('#')) return;
  const address = languageUrl(href);
  if (address !== href) element!.setAttribute('href', address);
}

const LANGUAGES = [
  ['th', 'ไทย', 'ภาษาไทย'],
  ['en', 'EN', 'English'],
] as const;

function buildPicker(): HTMLElement {
  const picker = document.createElement('div');
  picker.className = 'language-picker';
  picker.dataset.languagePicker = '';
  // Sets `translate="no"`, which is among the untouched selectors: labels and the failure notice
  // keep their wording.
  picker.translate = false;
  picker.setAttribute('role', 'group');
  picker.setAttribute('aria-label', 'Language / ภาษา');
  for (const [tag, label, title] of LANGUAGES) {
    const button = document.createElement('button');
    Object.assign(button, { type: 'button', lang: tag, textContent: label, title });
    button.dataset.language = tag;
    button.addEventListener('click', async () => {
      button.disabled = true;
      try {
        // False means that a later choice overtook this one, so a notice stays. A failed load
        // throws instead, and pressing again retries it. Which button counts as pressed is set by
        // `update`, on the language event.
        if (await setLanguage(tag)) picker.querySelector('[role="status"]')?.remove();
      } catch {
        tellFailure(picker);
      } finally {
        button.disabled = false;
      }
    });
    picker.append(button);
  }
  picker.addEventListener('keydown', (event) => event.stopPropagation());
  return picker;
}

function tellFailure(picker: HTMLElement): void {
  if (picker.querySelector('[role="status"]')) return;
  const notice = document.createElement('small');
  notice.setAttribute('role', 'status');
  notice.textContent = FAILED;
  picker.append(notice);
}

/** The current place for the language menu: sign-in screen, settings, or the header of other pages. */
function placeFor(): Element | null {
  if (!document.querySelector('#game-shell'))
    return (
      document.querySelector('.site-header, .launch-header, .download-header, .wiki-header, header') ?? document.body
    );
  // The first header that isn't inside something hidden wins, then the settings; null if the game
  // page has neither at the moment.
  const headers = document.querySelectorAll('.auth-screen .auth-header, .entry-screen .entry-heading');
  return (
    Array.from(headers).find((header) => !header.closest('.hidden, [hidden]')) ??
    document.querySelector('[data-game-language-settings]')
  );
}

export function mountLanguageUI(): void {
  if (document.querySelector('[data-language-picker]')) return;
  document.documentElement.lang = getLanguage();
  const picker = buildPicker();
  const onGamePage = !!document.querySelector('#game-shell');

  // Touches the page only when something differs. The observer calls this after its changes, and
  // appending the picker anew each time would be a change again, without end. With no place for
  // it, the picker waits hidden in the body.
  function place(): void {
    const to = placeFor();
    if (to && picker.parentElement !== to) to.append(picker);
    if (!to && picker.parentElement !== document.body) document.body.append(picker);
    if (picker.hidden !== !to) picker.hidden = !to;
  }

  function update(): void {
    translateTree(document.documentElement);
    for (const button of picker.querySelectorAll<HTMLElement>('[data-language]'))
      button.setAttribute('aria-pressed', String(button.dataset.language === getLanguage()));
  }

  place();
  update();
  const language = getLanguage();
  void ready.then(() => {
    // The page may have started before its language was loaded.
    if (getLanguage() !== language) {
      document.documentElement.lang = getLanguage();
      update();
    }
    // `ready` doesn't reject when loading fails, so the error is asked for separately.
    if (getLanguageLoadError()) tellFailure(picker);
  });

  new MutationObserver((changes) => {
    // A node reported several times in one batch is visited once, and nodes that have left the
    // page since are skipped.
    const roots = new Set<Node>();
    for (const change of changes) {
      if (change.type === 'childList') change.addedNodes.forEach((node) => roots.add(node));
      else roots.add(change.target);
    }
    for (const root of roots) if (root.isConnected) translateTree(root);
    if (onGamePage) place();
  }).observe(document.documentElement, {
    subtree: true,
    childList: true,
    characterData: true,
    attributes: true,
    attributeFilter: [...ATTRIBUTES, 'content', 'translate'],
  });
  const welcome = document.querySelector('#welcome');
  // Screens are switched by `class` and `hidden`, which the observer above doesn't watch, so the
  // picker's place is looked up again here.
  if (onGamePage && welcome)
    new MutationObserver(place).observe(welcome, { attributes: true, attributeFilter: ['class', 'hidden'] });
  document.addEventListener('vsp-language-change', update);
  // Changes of `href` aren't observed either. The capture phase comes before the link is followed,
  // so an address set late still gets the language.
  document.addEventListener('click', ({ target }) => carryLanguage((target as Element).closest?.('a')), true);
}

import { keepTypedNumbers } from '../../client/kit/pressing/browser-habits.ts';
import { markup } from '../../client/kit/drawing/markup.ts';
import { ready } from '../../client/language/i18n.ts';
import { mountLanguageUI } from '../../client/language/language-ui.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { own } from '../../shared/kit/own.ts';
import { heading, link, type Page, url } from './page.ts';
import { PAGES } from './pages.ts';

/** The encyclopedia: the address says which page is shown, as `#type/id`. */

/** The section of each kind of page, for the navigation. */
const SECTIONS: Readonly<Record<string, string>> = {
  item: 'items',
  map: 'maps',
  monster: 'monsters',
  encounter: 'monsters',
  recipe: 'recipes',
};

const missing: Page = {
  content: markup`${heading('ไม่พบหน้าที่ต้องการ')}
    <p>ลิงก์นี้ไม่มีใน Wiki ปัจจุบัน ${link('home', '', 'กลับหน้าภาพรวม')}</p>`,
};

const content = document.getElementById('content')!;
const form = document.getElementById('search-form')!;
const search = document.getElementById('search') as HTMLInputElement;

let requests = 0;
let shown: AbortController | undefined;

/** How a step of the history was left: what its fields held, and how high the uppermost thing in view stood. */
interface Leaving {
  values: string[];
  place: number;
  top: number;
}
const left = new Map<unknown, Leaving>();
/** The step that is shown, by the mark that the history keeps of it. */
let step: unknown;

const fields = (): HTMLInputElement[] => [...content.querySelectorAll<HTMLInputElement>('input, select')];
const places = (): DOMRect[] =>
  [...content.querySelectorAll('h2, tr, .card')].map((place) => place.getBoundingClientRect());

function keepStep(): void {
  const all = places();
  const place = all.findIndex(({ bottom }) => bottom > 0);
  left.set(step, { values: fields().map(({ value }) => value), place, top: all[place]?.top ?? 0 });
}

function restoreStep({ values, place, top }: Leaving): void {
  fields().forEach((field, i) => {
    if (field.value === values[i]) return;
    field.value = values[i]!;
    field.dispatchEvent(new Event('input', { bubbles: true }));
  });
  // Cards that were never seen are as high as most, and would push the others away once they are.
  for (const card of content.querySelectorAll<HTMLElement>('.card')) card.style.contentVisibility = 'visible';
  scrollBy(0, (places()[place]?.top ?? top) - top);
}

function readAddress(): { type: string; id: string } {
  const [type, id = ''] = location.hash.slice(1).split('/');
  try {
    return { type: type || 'home', id: decodeURIComponent(id) };
  } catch {
    return { type: 'missing', id: '' };
  }
}

async function render(): Promise<void> {
  const request = ++requests;
  const { type, id } = readAddress();
  const draw = await own(PAGES, type)?.();
  if (request !== requests) return;
  const page = draw?.(id) ?? missing;

  shown?.abort();
  shown = new AbortController();
  content.innerHTML = page.content.text;
  page.start?.(content, shown.signal);
  markSection(own(SECTIONS, type) ?? type);
  document.title = `${content.querySelector('h1')?.textContent ?? 'Wiki'} · Vesperun Wiki`;
  scrollTo(0, 0);
  if (!history.state) history.replaceState(Date.now(), '');
  step = history.state;
  const before = left.get(step);
  if (before) restoreStep(before);
}

function markSection(section: string): void {
  for (const entry of document.querySelectorAll<HTMLElement>('[data-section]')) {
    if (entry.dataset.section !== section) entry.removeAttribute('aria-current');
    else {
      entry.setAttribute('aria-current', 'page');
      entry.scrollIntoView({ block: 'nearest', inline: 'center' });
    }
  }
}

/** Shows an error and leaves the previous page. */
function tellFailure(error: unknown): void {
  console.error(error);
  const notice = document.createElement('p');
  notice.className = 'error';
  notice.setAttribute('role', 'alert');
  notice.textContent = 'เปิดข้อมูลไม่สำเร็จ กรุณารีเฟรชหน้าอีกครั้ง';
  if (shown) content.prepend(notice);
  else content.replaceChildren(notice);
  scrollTo(0, 0);
}

form.addEventListener('submit', (event) => {
  event.preventDefault();
  location.hash = url('search', search.value.trim());
});
document.querySelector('.skip')!.addEventListener('click', (event) => {
  event.preventDefault();
  content.focus();
  content.scrollIntoView();
});
// Back shows a page as it was left.
history.scrollRestoration = 'manual';
// After a change of the language the address differs in more than its end, and `hashchange` doesn't come.
window.addEventListener('popstate', () => {
  keepStep();
  render()
    .catch(tellFailure)
    .finally(() => content.focus({ preventScroll: true }));
});

if (!EXPANSION_RUNTIME_ENABLED) document.querySelector('[data-section="expansion"]')!.remove();
await ready;
mountLanguageUI();
keepTypedNumbers();
render().catch(tellFailure);

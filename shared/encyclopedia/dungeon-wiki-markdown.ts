/*
 * Renders the dungeon guides as one Markdown text. A contents list links to an anchor for each
 * dungeon, then a chapter per dungeon walks through its sections and puts a section's
 * illustrations between its heading and its text. The helpers return arrays of blocks that are
 * spread into one flat list and joined with blank lines, so an empty array leaves no gap. Item
 * icons come from the caller's lookup.
 */
import { SAKURA_HEART } from '../dungeon/samurai-dungeon.ts';
import { ITEMS } from '../items/rules.ts';
import { own } from '../kit/own.ts';
import type { GuideSection } from '../types/guide.ts';
import { DUNGEON_WIKI } from './dungeon-wiki.ts';
import type { DungeonWikiEntry, GuideIllustration } from './dungeon-wiki.ts';

/** Web path of an item's icon. */
type IconPath = (itemId: string) => string | null | undefined;

const anchor = (id: string): string => `<a id="${id}"></a>`;
const picture = (alt: string, path: string): string => `![${alt}](public${path})`;

/** The guides of all dungeons as Markdown. */
export function dungeonWikiMarkdown(iconPath: IconPath = () => undefined): string {
  return [
    anchor('dungeon'),
    '## ดันเจี้ยน',
    'เลือกคู่มือของดันเจี้ยนที่อยากลง แต่ละแห่งมีเงื่อนไข ภารกิจ บอส และรางวัลของตัวเอง',
    ...DUNGEON_WIKI.map(
      ({ id, name, releaseReady }) => `- [${name}](#dungeon-${id}) · ${releaseReady ? 'เปิดให้ลง' : 'อยู่ระหว่างพัฒนา'}`,
    ),
    ...DUNGEON_WIKI.flatMap((entry) => chapter(entry, iconPath)),
  ].join('\n\n');
}

/**
 * Illustrations are looked up by the section's position, so a section without an entry simply
 * shows its text.
 */
const chapter = ({ id, name, guide, illustrations }: DungeonWikiEntry, iconPath: IconPath): string[] => [
  anchor(`dungeon-${id}`),
  `### ${name}`,
  guide.intro,
  ...guide.sections.flatMap((section, i) => [
    `#### ${section.title}`,
    ...(illustrations[i] ?? []).flatMap((shown) => illustration(shown, iconPath)),
    ...blocks(section),
  ]),
];

function illustration(shown: GuideIllustration, iconPath: IconPath): string[] {
  // The diagram kinds carry only a name and no picture or text, so they fall through to the
  // default and add nothing to the Markdown.
  switch (shown.kind) {
    case 'image':
      return [picture(shown.alt, shown.src), shown.caption];
    case 'people':
      return [
        ...shown.entries.flatMap(({ src, name, note }) => [picture(name, src), note]),
        ...optional(shown.caption),
      ];
    case 'items':
      return [...shown.ids.flatMap((id, i) => item(id, shown.notes?.[i], iconPath)), ...optional(shown.caption)];
    default:
      return [];
  }
}

const optional = (text: string | undefined): string[] => (text ? [text] : []);

/**
 * An id without an entry in ITEMS is shown as the id itself.
 */
function item(id: string, note: string | undefined, iconPath: IconPath): string[] {
  const name = own(ITEMS, id)?.name ?? id;
  // The heart has a fixed picture and does not consult the lookup. Other paths lose their query,
  // so `/icons/rope.png?v=2` becomes `/icons/rope.png` and can name a file under `public`. Without
  // a path only the link remains.
  const path = id === SAKURA_HEART ? '/assets/dungeon-wiki-v1/heart.svg' : iconPath(id)?.split('?')[0];
  const link = `[${name}](#item-${id})`;
  return [...(path ? [picture(name, path)] : []), note ? `${link} · ${note}` : link];
}

/**
 * The table's lines are joined by single newlines into one block, because the blank lines used
 * between blocks would break a Markdown table apart.
 */
const blocks = ({ steps = [], paragraphs = [], bullets = [], table, after = [] }: GuideSection): string[] => [
  ...steps.map((step, i) => `${i + 1}. ${step}`),
  ...paragraphs,
  ...bullets.map((bullet) => `- ${bullet}`),
  ...(table ? [[row(table.heads), row(table.heads.map(() => '---')), ...table.rows.map(row)].join('\n')] : []),
  ...after,
];

/** Escapes `|`, which would end a table cell. */
const row = (cells: readonly (string | undefined)[]): string =>
  `| ${cells.map((cell) => (cell ?? '').replaceAll('|', '／')).join(' | ')} |`;

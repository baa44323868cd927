import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { filesIn } from './files.ts';

/** Fields and tables with notes for artists, balancing or search, which players never read. */
const NOTES =
  /\.(art|sourceArt|sourceBonuses|sourceEffect|sourceFormula|sourceSlot|quantityPolicy|policy|note|sheet)\b|^CRAFT_SOURCE|^searchIndex/;

export interface TableTexts {
  /** Texts for players, with the table that each is in. Many are composed only when the game loads. */
  shown: Map<string, string>;
  notes: Set<string>;
}

/** The readings of a text: of several actions, buttons show only the first. */
const readings = (text: string, path: string): string[] =>
  path.endsWith('.action') ? [text, text.split(' / ')[0]!] : [text];

/** All texts in tables that shared modules export. */
export async function tableTexts(root: string): Promise<TableTexts> {
  const texts: TableTexts = { shown: new Map(), notes: new Set() };
  const seen = new Set<object>();

  function collect(value: unknown, path: string, file: string): void {
    if (typeof value === 'string') {
      if (NOTES.test(path)) texts.notes.add(value);
      else for (const text of readings(value, path)) if (!texts.shown.has(text)) texts.shown.set(text, file);
    } else if (typeof value === 'object' && value !== null && !seen.has(value)) {
      seen.add(value);
      if (value instanceof Map) for (const each of value.values()) collect(each, path, file);
      else for (const [name, each] of Object.entries(value)) collect(each, `${path}.${name}`, file);
    }
  }

  for (const file of filesIn(root, 'shared').filter((name) => /(?<!\.test)\.ts$/.test(name))) {
    const tables = (await import(pathToFileURL(join(root, file)).href)) as Record<string, unknown>;
    for (const [name, table] of Object.entries(tables)) collect(table, name, file);
  }
  return texts;
}

/*
 * Gathers the texts of items, sets, recipes, cosmetics and fishing places and expects an English
 * form for those with Thai letters. The keys come from the part before the first bar in the
 * .en.txt files under shared and client, found relative to the working directory. A text passes by
 * an exact key, or by a frame or split whose parts pass in turn.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { SETS } from '../crafting/crafting.ts';
import { AURAS, BANNERS, FASHIONS, RECIPES, SLOT_NAMES } from './customization.ts';
import { FISHING_KEEPER, FISHING_SPOT, FISHING_SPOTS } from './fishing.ts';
import { ITEMS } from './rules.ts';

const rows = ['shared', 'client']
  .flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => join(folder, file)))
  .filter((file) => file.endsWith('.en.txt'))
  .flatMap((file) => readFileSync(file, 'utf8').split('\n'))
  .map((row) => row.split('|')[0]!);
const whole = new Set(rows);
/**
 * Longest first, so that a specific frame is tried before a shorter one that fits the same text.
 */
const frames = rows
  .filter((row) => /\{\d\}/.test(row))
  .sort((a, b) => b.length - a.length)
  .map((row) => new RegExp(`^${row.replace(/[.*+?^$()[\]\\]/g, '\\$&').replace(/\{\d+\}/g, '(.*?)')}$`));

/** The page finds a text whole, as a label before a value, in a frame, or piece by piece between its dots. */
function hasEnglish(text: string): boolean {
  if (!/[\u0E00-\u0E7F]/.test(text) || whole.has(text)) return true;
  // A text that ends in " +5%" is looked up without that ending.
  if (whole.has(text.replace(/ [+−-]?\d[\d,.%]*$/, ''))) return true;
  const [, ...values] = frames.map((frame) => frame.exec(text)).find((match) => match) ?? [];
  if (values.length) return values.every(hasEnglish);
  const pieces = text.split(/\s*[·→]\s*/);
  // A text without separators would come back as its own single piece, so the length check ends
  // the recursion.
  return pieces.length > 1 && pieces.every(hasEnglish);
}

test('every name and description, generated ones too, can be read in English', () => {
  const texts = [
    ...Object.values(ITEMS).flatMap(({ name, description = '' }) => [name, description]),
    ...Object.values(SETS).flatMap(({ name, bonuses }) => [name, ...bonuses.map(({ label }) => label)]),
    ...Object.values({ ...RECIPES, ...FASHIONS }).map(({ name }) => name),
    ...[SLOT_NAMES, AURAS, BANNERS].flatMap((labels) => Object.values(labels)),
    ...[FISHING_KEEPER, FISHING_SPOT, ...FISHING_SPOTS].flatMap(({ label, action }) => [label, action]),
  ];
  expect(texts.filter((text) => !hasEnglish(text))).toEqual([]);
});

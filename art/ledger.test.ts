/*
 * Checks the list of contradictions between two families, with texts read from an object instead
 * of from files.
 */
import { expect, test } from 'vitest';
import { contradictions } from './ledger.ts';

const [one, other, third] = ['a', 'b', 'c'].map((digit) => digit.repeat(64)) as [string, string, string];

test('the art build refuses two pictures under one name, and digests that belong to another picture', () => {
  // The digests stand in three notations: an object on one line, one over several lines, and a key
  // or query. Nobody draws the lamp, so its digest counts as wrong.
  const texts: Record<string, string> = {
    '/assets/inn/catalog.json': `{"path":"/assets/bed.png","sha256":"${one}"}`,
    'client/table.gen.ts': `{\n  "path": "/assets/bed.png",\n  "sha256": "${other}"\n}`,
    '/assets/rig.json': `{"/assets/bed.png":"${one}","mask":"/assets/lamp.png?sha256=${one}"}`,
  };
  const texted = Object.keys(texts).map((path) => ({ path, sha256: third }));
  const inn = [{ path: '/assets/bed.png', sha256: one }, ...texted];
  const read = (path: string): string => texts[path]!;
  expect(contradictions({ inn, hub: [{ path: '/assets/bed.png', sha256: other }] }, read)).toEqual([
    '/assets/bed.png is drawn differently by inn and hub',
    "inn names /assets/bed.png in client/table.gen.ts with a digest that its file doesn't have",
    "inn names /assets/lamp.png in /assets/rig.json with a digest that its file doesn't have",
  ]);
  // Two families may draw the same path if the digests agree.
  expect(contradictions({ inn: inn.slice(0, 2), hub: inn.slice(0, 1) }, read)).toEqual([]);
});

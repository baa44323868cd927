/*
 * Checks that the numbers written in descriptions agree with the rules they describe. Each text is
 * paired with an object of rules, every number in it is extracted, and the text is reported if one
 * of them matches no reading of a rule. The check knows nothing of meaning: a figure passes when
 * it equals any rule in its object.
 */
import { expect, test } from 'vitest';
import { ROLE_SPECIALIZATIONS } from '../careers/builds/specializations.ts';
import { SURVIVOR_TITLES } from '../careers/survivor-progress.ts';
import { TACTICAL_COMBAT, weaponTactics } from '../combat/weapon-tactics.ts';
import { SETS } from '../crafting/crafting.ts';
import { FORTUNE_CARDS } from '../town/fortune-deck.ts';

type Rules = Readonly<Record<string, unknown>>;

/** A rule's number in the forms in which texts show it: as it is, in percent, in seconds or kilograms. */
const readings = (value: unknown): number[] =>
  typeof value === 'number'
    ? [value, value * 100, value / 1000].map((one) => Math.abs(Math.round(one * 100) / 100))
    : [];

/** Texts with figures that don't occur in their rules. */
const untrue = (rows: readonly (readonly [text: string, rules: Rules])[]): string[] =>
  rows.flatMap(([text, rules]) => {
    // A rule of 1500 admits 1500, 150000 and 1.5. Signs are dropped on both sides, a text without
    // digits passes, and "1,500" would be read as the two figures 1 and 500.
    const known = new Set(Object.values(rules).flatMap(readings));
    return (text.match(/\d+(\.\d+)?/g) ?? []).every((figure) => known.has(Number(figure))) ? [] : [text];
  });

const added = (rows: readonly Rules[]): Rules =>
  rows.reduce((sum, row) => {
    // Only numbers are summed, so `{ armor: 2, label: 'x' }` and `{ armor: 3 }` give `{ armor: 5
    // }`.
    const keys = Object.keys(row).filter((key) => typeof row[key] === 'number');
    return { ...sum, ...Object.fromEntries(keys.map((key) => [key, Number(sum[key] ?? 0) + Number(row[key])])) };
  }, {});

test('a text that tells a rule tells its figures', () => {
  expect(
    untrue([
      ...Object.values(ROLE_SPECIALIZATIONS).map(({ mechanic }) => [mechanic.description, mechanic.params] as const),
      ...SURVIVOR_TITLES.map(({ description, target }) => [description, { target }] as const),
      ...FORTUNE_CARDS.map(({ effect, proposedEffect }) => [effect, { ...proposedEffect, unit: 1 }] as const),
      ...['crowbar', 'weapon-cargoPike', 'kitchenKnife', 'gear-cargoHook'].map(
        (type) =>
          [
            weaponTactics(null, type).description,
            { ...TACTICAL_COMBAT, light: TACTICAL_COMBAT.lightSpeed - 1 },
          ] as const,
      ),
      ...Object.values(SETS).flatMap(({ bonuses }) =>
        bonuses.map(({ label }, i) => {
          const rows = bonuses as readonly unknown[] as readonly Rules[];
          // A label with this prefix tells the total of its own row and all rows before it, while
          // other labels tell their own row alone.
          const rules = label.startsWith('รวม') ? added(rows.slice(0, i + 1)) : rows[i]!;
          return [label, { ...rules, lowHealth: 0.3 }] as const;
        }),
      ),
    ]),
  ).toEqual([]);
});

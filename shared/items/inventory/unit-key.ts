import type { ItemUnit } from '../../types/item.ts';

/** JSON with sorted fields, so that equal records give equal texts. */
function canonical(value: unknown): string {
  if (typeof value !== 'object' || value === null) return JSON.stringify(value) ?? 'null';
  if (Array.isArray(value)) return `[${value.map(canonical).join(',')}]`;
  const record = value as Record<string, unknown>;
  const fields = Object.keys(record)
    .filter((key) => record[key] !== undefined)
    .sort()
    .map((key) => `${JSON.stringify(key)}:${canonical(record[key])}`);
  return `{${fields.join(',')}}`;
}

/** Fields and text of a unit whose key was computed before. */
interface Sample {
  fields: string[];
  values: unknown[];
  key: string;
}

/** Most units in a bag equal one of the last few of their type: reusing these texts saves writing new ones. */
const samples = new Map<string, Sample[]>();
const SAMPLES_PER_TYPE = 8;

function isLike(unit: ItemUnit, { fields, values }: Sample): boolean {
  let at = 0;
  for (const field in unit) {
    if (field === 'id') continue;
    if (fields[at] !== field || values[at] !== unit[field as keyof ItemUnit]) return false;
    at++;
  }
  return at === fields.length;
}

/** Text of all fields except the id: units with equal texts are interchangeable. */
export function unitKey(unit: ItemUnit): string {
  const known = samples.get(unit.type) ?? [];
  for (const sample of known) if (isLike(unit, sample)) return sample.key;

  const { id: _id, ...attributes } = unit;
  const key = canonical(attributes);
  const values = Object.values(attributes);
  // Units with records inside aren't cached, as these could change unnoticed.
  if (values.every((value) => typeof value !== 'object' || value === null)) {
    samples.set(unit.type, [{ fields: Object.keys(attributes), values, key }, ...known].slice(0, SAMPLES_PER_TYPE));
  }
  return key;
}

/**
 * The id is a hash (FNV-1a) of the workbook's name, so that a material can be renamed for players and keep its id
 * (`renameMaterials`). With another name in the workbook it would be another item: `npm run check` names the lost one.
 */
export function materialId(name: string): string {
  let hash = 2_166_136_261;
  for (const character of name) hash = Math.imul(hash ^ character.codePointAt(0)!, 16_777_619) >>> 0;
  return `material-${hash.toString(36)}`;
}

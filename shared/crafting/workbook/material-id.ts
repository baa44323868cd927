/** Ids hash the workbook's name (FNV-1a over code points), so that renaming a material on screen keeps its id. */
export function materialId(name: string): string {
  let hash = 2_166_136_261;
  for (const character of name) hash = Math.imul(hash ^ character.codePointAt(0)!, 16_777_619) >>> 0;
  return `material-${hash.toString(36)}`;
}

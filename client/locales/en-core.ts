/** Included in every page. The build fills it from the `.en.txt` files of this folder. */
export const CORE_ENGLISH: ReadonlyMap<string, string> = new Map();

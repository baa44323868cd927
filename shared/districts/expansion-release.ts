/** The one switch of the Lv.11–20 world: maps, enemies, gear, mastery levels and the second chapter. */
export const EXPANSION_RUNTIME_ENABLED: boolean = true;

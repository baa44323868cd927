/**
 * Whether the Lv.11–20 world is open: maps, enemies, gear, mastery levels and the second chapter. It stays true: much
 * has been built on that world since, and without it the server doesn't load.
 */
export const EXPANSION_RUNTIME_ENABLED: boolean = true;

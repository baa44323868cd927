/*
 * Maps each wiki page name to a function that imports a module and hands back its draw function.
 * The caller awaits the entry first and then draws with the result, so a failed import rejects
 * before anything is drawn. The keys are the names other pages pass to link, such as 'recipe' or
 * 'market', so renaming a key means changing those calls too.
 */
import type { DrawPage } from './page.ts';

/** Modules are loaded when one of their pages is first opened, as some calculate the drops of all maps. */
export const PAGES: Readonly<Record<string, () => Promise<DrawPage>>> = {
  home: async () => (await import('./home.ts')).home,
  search: async () => (await import('./search.ts')).searchPage,
  items: async () => (await import('./listing.ts')).itemsPage,
  item: async () => (await import('./items.ts')).itemPage,
  recipes: async () => (await import('./listing.ts')).recipesPage,
  recipe: async () => (await import('./recipes.ts')).recipePage,
  maps: async () => (await import('./maps.ts')).mapsPage,
  // Shares its module with the entry above. A repeated import of the same path resolves to the
  // module already loaded, so the second page does not run its top-level code again.
  map: async () => (await import('./maps.ts')).mapPage,
  monsters: async () => (await import('./monsters.ts')).monstersPage,
  monster: async () => (await import('./monsters.ts')).monsterPage,
  encounter: async () => (await import('./monsters.ts')).encounterPage,
  expansion: async () => (await import('./expansion.ts')).expansionPage,
  dungeon: async () => (await import('./dungeon-wiki.ts')).dungeonWikiPage,
  sets: async () => (await import('./sets.ts')).setsPage,
  enhancement: async () => (await import('./enhancement.ts')).enhancementPage,
  salvage: async () => (await import('./salvage.ts')).salvagePage,
  vehicles: async () => (await import('./vehicles.ts')).vehiclesPage,
  pets: async () => (await import('./guides.ts')).petsPage,
  mastery: async () => (await import('./guides.ts')).masteryPage,
  medical: async () => (await import('./guides.ts')).medicalPage,
  groups: async () => (await import('./guides.ts')).groupsPage,
  fishing: async () => (await import('./guides.ts')).fishingPage,
  market: async () => (await import('./guides.ts')).marketPage,
  guide: async () => (await import('./starter-guide.ts')).guidePage,
};

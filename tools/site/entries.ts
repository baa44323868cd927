/**
 * Scripts with a fixed address: the page's start, workers, and modules that the desktop program checks. Everything else
 * becomes chunks whose names change with their content.
 */

/** Each bundled into one file without shared chunks, so that a new start page never runs with old modules. */
export const START_SCRIPTS: Readonly<Record<string, string>> = {
  '/game-entry.js': 'client/game-entry.ts',
  '/game-start-gate.js': 'client/start/game-start-gate.ts',
  '/game-patch-client.js': 'client/start/game-patch-client.ts',
  '/game-patch-page.js': 'client/start/game-patch-page.ts',
  '/game-patch-config.js': 'client/start/game-patch-config.ts',
};

/** Scripts that aren't modules, because they must run before any module, or where some browsers accept none. */
export const CLASSIC_SCRIPTS: Readonly<Record<string, string>> = {
  '/start-reset.js': 'client/start/start-reset.ts',
  '/loading-recovery.js': 'client/start/loading-recovery.ts',
  '/game-update-bootstrap.js': 'client/start/game-update-bootstrap.ts',
  '/game-patch-worker.js': 'client/start/game-patch-worker.ts',
};

/**
 * Workers started by pages: each a single script with everything it needs, which every browser can start. They are part
 * of the signed revision; `startPageWorker` makes sure that they match their page's.
 */
export const PAGE_WORKERS: Readonly<Record<string, string>> = {
  '/figure-worker.js': 'client/rig-rework-v1/workshop-worker.ts',
  '/presence-worker.js': 'client/start/presence-worker.ts',
  '/sheet-worker.js': 'client/renderer/images/sheet-worker.ts',
};

/** The game, bundled on its own so that it loads as a few large files. */
export const GAME_SCRIPTS: Readonly<Record<string, string>> = { '/app.js': 'client/app.ts' };

/** The English of all content, which every page loads from the same address. */
export const CONTENT_SCRIPTS: Readonly<Record<string, string>> = {
  '/locales/en-content.js': 'client/locales/en-content.ts',
};

/** Modules that the desktop program checks. They share chunks with the scripts of the pages. */
export const CHECKED_SCRIPTS: Readonly<Record<string, string>> = {
  '/state-stream.js': 'client/core/state-stream.ts',
  '/renderer.js': 'client/renderer/renderer.ts',
  '/sprite-loader.js': 'client/renderer/sprite-loader.ts',
  '/local-motion.js': 'client/renderer/motion/local-motion.ts',
  '/power-saving.js': 'client/renderer/pacing/power-saving.ts',
  '/resource-budget.js': 'client/renderer/images/resource-budget.ts',
};

/** Style sheets with a fixed address; all others are imported by these. */
export const STYLES: Readonly<Record<string, string>> = {
  '/play.css': 'pages/play/play.css',
  '/landing.css': 'pages/landing/landing.css',
  '/wiki.css': 'pages/wiki/wiki.css',
  '/maintenance.css': 'pages/maintenance/maintenance.css',
  '/admin.css': 'pages/admin/admin.css',
  '/game-patch.css': 'client/start/game-patch.css',
  '/game-update-bootstrap.css': 'client/start/game-update-bootstrap.css',
  '/survivor-upgrade.css': 'client/panels/career/survivor-upgrade.css',
  '/survivor-collection.css': 'client/panels/career/survivor-collection.css',
  '/character-studio.css': 'client/panels/player/character-studio.css',
  '/world-atlas-page.css': 'client/map/world-atlas-page.css',
  '/audio/audio.css': 'client/settings/settings.css',
  '/admin-ui.css': 'client/admin/admin-ui.css',
};

/** Font files, under the names that style sheets and desktop program use. */
export const FONTS: Readonly<Record<string, string>> = {
  '/assets/fonts/sarabun/Sarabun-Regular.ttf': '@expo-google-fonts/sarabun/400Regular/Sarabun_400Regular.ttf',
  '/assets/fonts/sarabun/Sarabun-SemiBold.ttf': '@expo-google-fonts/sarabun/600SemiBold/Sarabun_600SemiBold.ttf',
  '/assets/fonts/signs/emoji.woff2': '@fontsource/noto-emoji/files/noto-emoji-emoji-400-normal.woff2',
  '/assets/fonts/signs/plus.woff2': '@fontsource/dotgothic16/files/dotgothic16-103-400-normal.woff2',
};

/** Pages with another address than their folder's name. */
export const PAGE_NAMES: Readonly<Record<string, string>> = { landing: 'index' };

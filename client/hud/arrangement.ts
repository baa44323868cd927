import type { Game } from '../core/game.ts';
import type { Widget } from '../core/widgets.ts';
import { mountDesktopGameMenu } from './menu/desktop-game-menu.ts';
import { paintMenuIcons } from './menu/game-menu.ts';
import { followSizes, mountFolds } from './hud-folds.ts';
import { watchPlayerName } from './player-card/player-name-fit.ts';
import { mountFullscreen, mountTouchMenu } from './menu/touch-tools.ts';

const element = (selector: string): HTMLElement => document.querySelector<HTMLElement>(selector)!;

/** Puts the fixed parts of the HUD where this screen has room for them. Draws nothing of the game. */
export function arrangeHud({ renderer }: Pick<Game, 'renderer'>): Widget {
  const [shell, nav, topbar] = ['#game-shell', '.nav-tabs', '.topbar'].map(element) as [
    HTMLElement,
    HTMLElement,
    HTMLElement,
  ];
  mountTouchMenu(shell, nav, topbar);
  mountDesktopGameMenu(shell, nav, topbar);
  mountFullscreen(element('.audio-header-tools'), element('#help-button'));
  mountFolds(shell);
  followSizes(shell, topbar, (covered) => (renderer.covered = covered));
  watchPlayerName(element('#player-name'));
  paintMenuIcons(nav).catch((error: unknown) => console.error(error));
  return {};
}

/*
 * Wires the survivor's journal to the running game through callbacks for sending commands, reading
 * state, travelling and aiming. The appearance studio gets a derived game whose openPanel closes
 * the journal first. navigate turns a destination into either another panel or a travel command.
 */
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import type { Widgets } from '../../core/widgets.ts';
import { mountProfilePortrait } from '../common/profile-portrait.ts';
import { createAppearanceStudio } from './looks/appearance-studio.ts';
import type { Destination } from './journal/journal-actions.ts';
import { mountSurvivorUpgrade } from './journal/survivor-upgrade-ui.ts';

/** Creates the survivor's journal; `looks` is the panel in which players change their appearance. */
export const survivorSheet =
  (looks: Panel) =>
  (game: Game): Widgets['survivorSheet'] => {
    // The studio closes the journal through an arrow function because journal has no value yet
    // while its own options are being built.
    const journal = mountSurvivorUpgrade({
      send: (type, body) => game.send(type, body),
      getState: () => (game.choosingCharacter ? undefined : game.state),
      root: document.querySelector<HTMLElement>('#game-shell')!,
      navigate: (to) => navigate(game, to),
      standStill() {
        game.widgets.groundTargeting?.cancel();
        game.stopMoving();
      },
      restDuring: (work, vain) => game.widgets.touchStick?.restDuring(work, vain),
      requestGroundTarget: async (skill) => game.bring('groundTargeting')?.request(skill),
      mountPortrait: (stage, profile) => mountProfilePortrait(stage, profile, game.renderer.avatar),
      studio: createAppearanceStudio(
        looks,
        openingBehind(game, () => journal.close()),
      ),
    });
    return { ...journal, reset: () => journal.update(undefined) };
  };

/** The game for a panel inside the journal: opening another panel closes the journal first. */
const openingBehind = (game: Game, close: () => void): Game =>
  Object.create(game, {
    openPanel: {
      value: ((name, options) => {
        // The call below goes to the real game, not to the derived object, so openPanel does not
        // call itself.
        close();
        game.openPanel(name, options);
      }) satisfies Game['openPanel'],
    },
  }) as Game;

function navigate(game: Game, to: Destination): void {
  if ('panel' in to) return game.openPanel(to.panel);
  const { mapId, x, y, channel } = to;
  game.openPanel('world');
  game.standStill();
  // Both coordinates must be finite; with only one of them target stays undefined and no exact
  // place is sent.
  const exact = Number.isFinite(x) && Number.isFinite(y);
  void game.send('travel', { destination: mapId, target: exact ? { x, y } : undefined, channel });
}

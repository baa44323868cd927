import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { characterPanelSignature } from '../../../core/drawer-refresh.ts';
import type { Game } from '../../../core/game.ts';
import type { Panel } from '../../../core/panels.ts';

/** The appearance panel inside the journal. Its element is kept when the journal is drawn again. */
export interface AppearanceStudio {
  /** Shows the panel in `place`, or detaches it if there is none. */
  show(place: HTMLElement | null, state: StateSnapshot | undefined): void;
  /** Removes the panel, since another character needs a new one. */
  release(): void;
}

const TYPING = 'input, select, textarea';

export function createAppearanceStudio(panel: Panel, game: Game): AppearanceStudio {
  let element: HTMLElement | undefined;
  let drawn = '';

  function rest(): void {
    if (element && drawn) panel.leave?.(element);
    drawn = '';
  }

  return {
    show(place, state) {
      if (!place || !state) return rest();
      if (!element) {
        element = document.createElement('div');
        element.className = 'su-character-studio character-studio';
      }
      if (element.parentElement !== place) place.append(element);
      const key = characterPanelSignature(state);
      const focused = document.activeElement;
      const typing = !!drawn && element.contains(focused) && !!focused?.matches(TYPING);
      if (key !== drawn && !typing) {
        drawn = key;
        panel.render(element, game);
      }
      panel.live?.(element, game);
    },
    release() {
      rest();
      element?.remove();
      element = undefined;
    },
  };
}

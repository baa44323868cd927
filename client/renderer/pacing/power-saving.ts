/*
 * Stores whether power saving is on and whether it applies at all times or only in combat, and
 * decides for each frame if it takes effect. Stored text is normalised when read, so missing or
 * unknown values end in a default instead of an error. CombatPowerBudget has to be asked again for
 * each frame, because it remembers the map last seen and when the hold after a fight ends.
 */
import type { Actor } from '../../../shared/types/actors.ts';
import { defaultRenderSettings } from '../render-settings.ts';
import type { Device } from '../render-settings.ts';
import { serverNow } from './quiet-frames.ts';
import type { Liveliness } from './quiet-frames.ts';

export type PowerScope = 'always' | 'combat';
type Store = Pick<Storage, 'getItem' | 'setItem'>;

const ENABLED_KEY = 'vsp-combat-power-v1';
const SCOPE_KEY = 'vsp-power-scope-v1';

function read(key: string, storage?: Store): string | null {
  try {
    return (storage ?? localStorage).getItem(key);
  } catch {
    return null;
  }
}

function save(key: string, value: string, storage?: Store): boolean {
  try {
    (storage ?? localStorage).setItem(key, value);
    return true;
  } catch {
    return false;
  }
}

/** Power saving is on by default on phones. */
export function readCombatPower(storage?: Store, device?: Device): boolean {
  const stored = read(ENABLED_KEY, storage);
  // An explicit choice wins; null or any other text falls back to the device, where a default of
  // 30 fps turns saving on.
  return stored === 'on' || (stored !== 'off' && defaultRenderSettings(device).fps === 30);
}

export const saveCombatPower = (enabled: unknown, storage?: Store): boolean =>
  save(ENABLED_KEY, enabled ? 'on' : 'off', storage);

export const powerScope = (value: unknown): PowerScope => (value === 'combat' ? 'combat' : 'always');

export const readPowerScope = (storage?: Store): PowerScope => powerScope(read(SCOPE_KEY, storage));

export const savePowerScope = (scope: unknown, storage?: Store): boolean => save(SCOPE_KEY, powerScope(scope), storage);

export interface PowerView extends Pick<Liveliness, 'sceneReady' | 'state' | 'receivedAt'> {
  combatPowerEnabled: boolean;
  powerScope: PowerScope;
}

const EARSHOT = 10;
/** How long power saving stays on after a fight, so that the resolution doesn't change between two blows. */
const HOLD_MS = 3000;

const isFighting = ({ action }: Partial<Actor>, now: number): boolean =>
  action?.type === 'attack' && (action.until ?? 0) > now;

/** Decides whether to save power in a frame: always, or only during fights nearby. */
export class CombatPowerBudget {
  until: number | undefined;
  map: string | undefined;

  active(view: PowerView, time: number): boolean {
    const { state, sceneReady } = view;
    const self = state?.self;
    if (!view.combatPowerEnabled) {
      this.until = undefined;
      return false;
    }
    if (view.powerScope === 'always') return sceneReady && Boolean(self);
    // A new map or a missing player ends the hold at once, so a fight on the old map has no effect
    // here.
    if (self?.mapId !== this.map) {
      this.map = self?.mapId;
      this.until = undefined;
    }
    // Attacks end in server time, while the hold below runs on the page's clock.
    const now = serverNow(view, time);
    const near = ({ x, y }: Actor): boolean => Math.hypot(x - self!.x, y - self!.y) < EARSHOT;
    const fight =
      self &&
      (state.autoAttack?.enabled ||
        isFighting(self, now) ||
        state.enemies?.some((enemy) => isFighting(enemy, now) && near(enemy)));
    // Each frame with a fight extends the hold: if one was last seen at 5000, saving is still
    // active at 7999 and ends at 8000.
    if (fight) this.until = time + HOLD_MS;
    return time < (this.until ?? -Infinity);
  }
}

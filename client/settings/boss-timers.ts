import { readPreference, writePreference } from '../kit/local-preferences.ts';

/** Whether the player wants to see when the bosses of a map come back. */

export const BOSS_TIMER_PREFERENCE = 'show-boss-countdown';
/** Event on the window, so that every board follows at once. */
export const TIMERS_CHANGED = 'boss-countdown-setting';

export const bossTimersWanted = (): boolean => readPreference(BOSS_TIMER_PREFERENCE) !== false;

/** Ties a checkbox of the settings to the choice. */
export function bindBossCountdownSetting(input: HTMLInputElement): void {
  input.checked = bossTimersWanted();
  input.addEventListener('change', () => {
    writePreference(BOSS_TIMER_PREFERENCE, input.checked);
    window.dispatchEvent(new Event(TIMERS_CHANGED));
  });
}

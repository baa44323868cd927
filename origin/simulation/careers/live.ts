import { SURVIVOR_BUILD_RULES } from '../../../shared/careers/survivor-builds.ts';
import { loginDay } from '../../../shared/progress/login-rewards.ts';
import { heal } from '../bodies.ts';
import { awake, type Game, type Player } from '../game.ts';
import { careerOf } from './career.ts';
import { liveDevices } from './devices.ts';
import { running, spend } from './effects.ts';
import { liveRadio } from './radio/live.ts';
import { liveTechniques } from './technique.ts';

const FOCUS_PER_SECOND = 2;
/** If more time than this has passed, the machine slept, and nobody played. */
const LONGEST_TICK = 1000;

/** What time does to careers: focus comes back, effects run out, and the day's play is counted. */
export function liveCareers(game: Game, ms: number): void {
  liveDevices(game, ms);
  liveRadio(game, ms);
  liveTechniques(game);
  for (const player of awake(game)) {
    const career = careerOf(player);
    career.focus = Math.min(SURVIVOR_BUILD_RULES.focusMax, career.focus + (FOCUS_PER_SECOND * ms) / 1000);
    recoverOn(game, player);
    if (career.effects.some(({ until }) => until <= game.time)) {
      career.effects = career.effects.filter(({ until }) => until > game.time);
      if (!running(player, 'survey', game.time)) career.survey = [];
    }
    countPlay(game, player, ms);
  }
}

/** Heals the patient of an emergency treatment twice more, a second apart. */
function recoverOn(game: Game, player: Player): void {
  const effect = running(player, 'criticalHealHot', game.time);
  if (!effect || game.time < effect.until - 500 - 1000 * effect.charges!) return;
  spend(player, effect.name, game.time);
  heal(player, effect.amount ?? 0);
}

/** Counts the time played today; at midnight it starts again, with nothing claimed. */
function countPlay(game: Game, player: Player, ms: number): void {
  const career = careerOf(player);
  const day = loginDay(game.time);
  const today = career.loginRewards?.day === day ? career.loginRewards : { day, milliseconds: 0, claimed: [] };
  career.loginRewards = { ...today, milliseconds: (today.milliseconds ?? 0) + Math.min(ms, LONGEST_TICK) };
}

import { GIVEN_UP } from '../origin/home.ts';
import { AlreadyOpen } from '../origin/lock.ts';

/** Ends this program if another one uses the game's state file, and says where the game runs. */
export function leaveItToTheOther(error: unknown): never {
  if (!(error instanceof AlreadyOpen)) throw error;
  console.error(error.message);
  process.exit(GIVEN_UP);
}

import type { CommandRequest, CommandResult } from '../../shared/types/commands.ts';
import { saidWhileLoading } from '../../shared/world/arrival.ts';
import { refuse, type Game, type Handlers, type Player } from '../simulation/game.ts';
import { arrive } from '../simulation/moving/arrival.ts';
import { refigure } from '../simulation/figures.ts';
import { sound } from '../simulation/tell.ts';
import { admin } from './admin.ts';
import { bag } from './bag.ts';
import { canal } from './canal.ts';
import { careers } from './careers.ts';
import { chat } from './chat.ts';
import { community } from './community.ts';
import { creators } from './creators.ts';
import { isSound } from './door.ts';
import { dungeon } from './dungeon.ts';
import { fighting } from './fighting.ts';
import { fishing } from './fishing.ts';
import { friends } from './friends.ts';
import { groups } from './groups.ts';
import { market } from './market.ts';
import { MOVED_ON, movement } from './movement.ts';
import { people } from './people.ts';
import { person } from './person.ts';
import { pets } from './pets.ts';
import { places } from './places.ts';
import { quests } from './quests.ts';
import { service } from './service.ts';
import { taxi } from './taxi.ts';
import { trade } from './trade.ts';
import { vehicles } from './vehicles.ts';
import { warehouse } from './warehouse.ts';

/** Every command of the game, by its type. A domain adds its table here. */
const HANDLERS: Handlers = {
  ...movement,
  ...fighting,
  ...places,
  ...people,
  ...quests,
  ...person,
  ...bag,
  ...warehouse,
  ...market,
  ...trade,
  ...service,
  ...careers,
  ...canal,
  ...dungeon,
  ...community,
  ...vehicles,
  ...taxi,
  ...pets,
  ...fishing,
  ...chat,
  ...friends,
  ...groups,
  ...creators,
};

/** Commands that the next one of the same kind replaces. All others are remembered by id, so that none acts twice. */
const FLEETING: ReadonlySet<string> = new Set([...Object.keys(movement), 'attack', 'sprint']);
const REMEMBERED = 100;

/** Trade commands: the player hears coins when their money changes. */
const DEALS: ReadonlySet<string> = new Set(
  [service, market, vehicles, pets, fishing, taxi].flatMap((table) => Object.keys(table)),
);

const purseOf = ({ self }: Player): string => `${self.coins} ${self.activityGold} ${self.diamonds}`;

const UNKNOWN = 'ไม่รู้จักคำสั่งนี้';
const FAILED = 'ทำรายการไม่สำเร็จ กรุณาลองอีกครั้ง';

/** Carries out one command of one player, at most once for each id. */
export function carryOut(game: Game, player: Player, command: CommandRequest): CommandResult {
  if (!isSound(command)) return refuse(UNKNOWN);
  return once(game, player, command, onArrival(HANDLERS[command.type] as Deed));
}

/** A command ends the player's protection on arrival. One that was meant for the place before is refused. */
const onArrival =
  (deed: Deed): Deed =>
  (game, player, command) => {
    const { self } = player;
    if (self.opening && !saidWhileLoading(command.type, command)) {
      if (command.mapId !== self.mapId) return refuse(MOVED_ON);
      arrive(player, game.clock());
    }
    return deed(game, player, command);
  };

/** Carries out an administrator's command; the caller has checked that the player is one. */
export const administer = (game: Game, player: Player, command: CommandRequest): CommandResult =>
  once(game, player, command, admin);

/** A handler whose caller has checked that the command is of its type. */
type Deed = (game: Game, player: Player, command: CommandRequest) => Partial<CommandResult> | void;

/** What pages send without their player, as after a broken line or when a friend writes. */
const comesByItself = ({ type, action }: CommandRequest): boolean =>
  type === 'arrived' || (type === 'friendChat' && action === 'read');

function once(game: Game, player: Player, command: CommandRequest, deed: Deed): CommandResult {
  const answered = player.answers.find(([id]) => id === command.id);
  if (answered) return { ...answered[1], duplicate: true };
  if (!comesByItself(command)) player.actedAt = game.clock();
  const purse = purseOf(player);
  let result: CommandResult;
  try {
    result = { ok: true, ...deed(game, player, command) };
    refigure(player, game.clock());
    if (DEALS.has(command.type) && purseOf(player) !== purse) sound(game, player, 'coin');
  } catch (error) {
    console.error(`Command "${command.type}" failed:`, error);
    result = refuse(FAILED);
  }
  // A refusal has changed nothing, and its reason may be gone when the same command comes again. A failure may have
  // changed something; and on the market, where pages ask until they are answered, what was refused stays refused.
  const settled = result.ok || result.error === FAILED || command.type === 'market';
  if (settled && !FLEETING.has(command.type))
    player.answers = [...player.answers.slice(1 - REMEMBERED), [command.id, result]];
  return result;
}

import { isAttackCooldown } from '../../shared/combat/attack-feedback.ts';
import type {
  CommandRequest,
  CommandResult,
  CommandType,
  Envelope,
  Wish,
  Wishes,
} from '../../shared/types/commands.ts';
import type { SelfState } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { saidWhileLoading } from '../../shared/world/arrival.ts';
import { sameChannel } from '../../shared/world/channels.ts';
import type { Game } from './game.ts';
import { attemptAt } from './purchases.ts';
import { guarded, tell, tellPresent } from './widgets.ts';
import { keepUnchanged } from './state-delta.ts';
import { CONNECTION_LOST } from './toast.ts';

type Field = { [Type in Wish]: keyof Wishes[Type] }[Wish];
/** The fields of whatever command it is. */
type Data = Partial<Record<Exclude<Field, keyof Envelope>, unknown>> & Partial<Envelope>;

/** What players do with their character by hand. The page shows it before the server has answered. */
const PREDICTED = new Set<Wish>(['keys', 'move', 'interact', 'lootOpen', 'target', 'autoAttack']);
const LOCKED_BY_INTRODUCTION = new Set<Wish>([...PREDICTED, 'travel']);
const ENDS_TRAVEL = new Set<Wish>([...PREDICTED, 'cancelRest', 'sitRest']);
const STARTS_ROUTE = new Set<Wish>(['move', 'interact', 'lootOpen']);
const WITHOUT_STATE = new Set<Wish>(['arrived', 'keys', 'move', 'target', 'attack']);

const ALREADY_DONE = 'ครั้งก่อนดำเนินการไปแล้ว จึงไม่คิดซ้ำ';

const TIMEOUT = 4_000;
const ATTACK_TIMEOUT = 8_000;
type Moving = Parameters<Game['renderer']['predict']>[1];

/** When the player lets go of the keys and the server doesn't confirm it, the stop is sent again after these times. */
const RELEASE_RESENDS = [300, 750];

const refused = (error: string): CommandResult => ({ ok: false, error });

const isTextChat = (type: Wish, data: Data): boolean =>
  type === 'chat' || type === 'chatDetail' || type === 'friendChat' || (type === 'group' && data.action === 'chat');

const isRelease = (type: Wish, data: Data): boolean => type === 'keys' && !data.x && !data.y;

/** Forgets the held direction without telling the server. */
export function dropSteering(game: Game): void {
  const { steering } = game;
  clearTimeout(steering.refresh);
  steering.keys.clear();
  steering.last = '0,0';
  steering.press = undefined;
}

/** The only way in which panels and widgets send something to the server. It always resolves, never throws. */
export async function send(
  game: Game,
  type: Wish,
  data: Data = {},
  quiet = false,
  travelStep = false,
): Promise<CommandResult | undefined> {
  if (game.choosingCharacter) return refused('กำลังเลือกตัวละคร');
  const { state, renderer, steering } = game;
  if (state && introductionHolds(state, type, data)) return { ok: true, introLocked: true };
  if (type === 'travel') {
    dropSteering(game);
    game.openPanel('world');
    if (leadsElsewhere(state?.self, data)) game.toast(`เปลี่ยนเป็น CH${data.channel} ก่อนตามตำแหน่งนี้`, 'info');
    else tell(game, 'mapTravel', (travel) => travel.start(data.destination as string, data.target as never));
    return undefined;
  }
  if (!travelStep && ENDS_TRAVEL.has(type)) tellPresent(game, 'mapTravel', (travel) => travel.cancel());
  if (STARTS_ROUTE.has(type)) {
    clearTimeout(steering.refresh);
    steering.last = '0,0';
  }
  const release = isRelease(type, data);
  if (state && renderer.sceneReady && (game.connected || release) && PREDICTED.has(type))
    data = { ...data, ...renderer.predict(type === 'lootOpen' ? 'interact' : type, data as Moving) };
  const market = type === 'market' && state && game.bring('market');
  if (market)
    return market.send(
      state.self.id,
      state.self.mapId,
      data,
      async (payload) => (await post(game, 'market', payload, quiet)).reply,
    );
  // A trip tells from the next states whether a step without an answer has worked.
  if (travelStep) return (await post(game, type, data, quiet)).reply;
  const result = sendCommand(game, type, data, quiet);
  if (release && data.inputSeq !== undefined) resendRelease(game, data);
  return result;
}

/** Whether what somebody wants to walk to is on the other channel, where they would find nothing. */
function leadsElsewhere(self: SelfState | undefined, { destination, channel }: Data): boolean {
  const mapId = destination as string;
  return !!channel && !sameChannel({ mapId, channel: Number(channel) }, { mapId, channel: self?.channel });
}

function introductionHolds({ self }: StateSnapshot, type: Wish, data: Data): boolean {
  if (!self.introPending && !self.introEscort && !self.introQuestLock) return false;
  if (type === 'interact' && data.target === 'courage-uncle' && self.introEscort) return false;
  return LOCKED_BY_INTRODUCTION.has(type);
}

function resendRelease(game: Game, data: Data): void {
  for (const delay of RELEASE_RESENDS)
    setTimeout(() => {
      const { seq, ack } = game.renderer.localMotion;
      if (game.steering.last !== '0,0' || seq !== data.inputSeq || ack >= seq) return;
      void sendCommand(game, 'keys', data, true);
    }, delay);
}

export async function sendCommand(
  game: Game,
  type: CommandType,
  data: Data = {},
  quiet = false,
): Promise<CommandResult> {
  const { reply, error } = await post(game, type, data, quiet);
  return reply ?? { ...refused(error!), unanswered: true };
}

/** Posts one request. Without a `reply` in the result nobody knows whether the server has acted. */
async function post(
  game: Game,
  type: CommandType,
  data: Data,
  quiet: boolean,
): Promise<{ reply?: CommandResult; error?: string }> {
  const { state, renderer, widgets } = game;
  const unanswered = (error: string, shown: boolean): { error: string } => {
    if (shown) game.toast(error, 'danger');
    return { error };
  };
  if (!state || !game.connected) return unanswered('กำลังเชื่อมต่อเซิร์ฟเวอร์ใหม่', !quiet);
  if (!renderer.sceneReady && !saidWhileLoading(type, data)) return unanswered('กำลังโหลดพื้นที่ กรุณารอสักครู่', false);
  if (type === 'service' && data.action === 'enhance')
    guarded('audio', () => widgets.audio?.mixer.play('enhanceStart', { priority: 3, cooldown: 700 }));

  const { inputSeq } = data;
  const start = performance.now();
  const { id, again, lost } = attemptAt(state.self, type, data);
  const command = request(state, id, type, data);
  let reply: CommandResult;
  let signedOut: boolean;
  try {
    ({ reply, signedOut } = await exchange(state, command));
    if (reply.code === 'NO_PAGE') {
      await comeBack(game);
      ({ reply, signedOut } = await exchange(state, command));
    }
  } catch {
    lost();
    if (inputSeq !== undefined) renderer.commandResult(undefined, inputSeq, 0);
    return unanswered(CONNECTION_LOST, !quiet);
  }
  // A page that isn't let in hears nothing of what it had asked for before.
  if (signedOut || reply.code === 'NO_PAGE') lost();
  const roundTrip = performance.now() - start;
  // The command is answered already: an error in the page's own work below must not change the answer.
  if (reply.state)
    guarded('update', () => {
      const next = { ...keepUnchanged(game.state, reply.state!), networkRtt: roundTrip };
      game.applyState(next);
    });
  if (inputSeq !== undefined) guarded('prediction', () => renderer.commandResult(reply, inputSeq, roundTrip));
  // The sign-in screen will tell the player why.
  if (signedOut) game.feed?.checkSession();
  const silent = quiet || signedOut || isAttackCooldown(type, reply);
  guarded('audio', () => widgets.audio?.result(type, data, reply, silent));
  if (!reply.ok && !silent && typeof reply.error === 'string') game.toast(reply.error, 'danger');
  if (again && reply.ok && reply.duplicate && !silent) game.toast(ALREADY_DONE, 'info');
  return { reply };
}

const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** For presses that are kept while the connection is lost. */
export async function connected(game: Pick<Game, 'connected'>): Promise<void> {
  while (!game.connected) await pause(50);
}

/** The server has forgotten this page, for instance after the computer slept: enter the city again. */
async function comeBack(game: Game): Promise<void> {
  const before = game.state;
  game.feed?.checkSession();
  for (let left = TIMEOUT; left > 0 && game.state === before; left -= 50) await pause(50);
}

function request({ self }: StateSnapshot, id: string, type: CommandType, data: Data): CommandRequest {
  const { returnState: _never, ...fields } = data;
  return {
    id,
    mapId: self.mapId,
    outdoorChannel: self.channel,
    type,
    ...fields,
    returnState: !isTextChat(type, data) && !WITHOUT_STATE.has(type),
  };
}

async function exchange(
  state: StateSnapshot,
  command: CommandRequest,
): Promise<{ reply: CommandResult; signedOut: boolean }> {
  const { type, action } = command;
  const picture = type === 'group' && action === 'profileImage';
  const answer = await fetch(picture ? '/api/group-image' : '/api/command', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'X-Player': state.self.id },
    body: JSON.stringify(command),
    signal: AbortSignal.timeout(type === 'attack' ? ATTACK_TIMEOUT : TIMEOUT),
  });
  const reply = (await answer.json()) as CommandResult | null;
  if (typeof reply !== 'object' || reply === null || Array.isArray(reply)) throw new Error('Unreadable reply');
  return { reply, signedOut: answer.status === 401 };
}

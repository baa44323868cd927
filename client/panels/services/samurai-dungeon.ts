import type { DungeonView, PartyMember, RunView } from '../../../shared/dungeon/dungeon-view.ts';
import { SAKURA_BALANCE, SAKURA_LOOT_TEXT, SAKURA_ROOMS, SAMURAI } from '../../../shared/dungeon/samurai-dungeon.ts';
import { SAKURA_RUN } from '../../../shared/dungeon/sakura-run.ts';
import { asWritten } from '../../../shared/kit/as-written.ts';
import { minutesAndSeconds } from '../../../shared/kit/numbers.ts';
import type { PlayerActor } from '../../../shared/types/actors.ts';
import type { ActionOf, CommandResult, Fields } from '../../../shared/types/commands.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Point } from '../../../shared/types/world.ts';
import { distance } from '../../../shared/world/world.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { reasonOf } from '../../core/toast.ts';
import { enterWindow, isAtHand } from '../../kit/drawing/focus.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { awaitPause } from '../../kit/pressing/held-keys.ts';
import { press } from '../../kit/pressing/press.ts';
import { confirmed } from '../../kit/pressing/question.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { translate } from '../../language/i18n.ts';
import { voiceOf } from '../../audio/medic-voice.ts';
import { disposeDojoConversations, renderDojoQuest } from '../quests/story-giver.ts';
import { renderSakuraExchange } from './sakura-exchange.ts';

/** The dungeon party: members, progress and the next rooms. */

const KEEPER = 'sakura-keeper';
/** Includes the boss's room. */
const ROOMS = Object.keys(SAKURA_ROOMS).length + 1;
const LEAVING = 'ออกจากดันเจี้ยนตอนนี้จะเสียสิทธิ์รับรางวัล ต้องการออกหรือไม่?';

const FRAME = markup`
  <div data-launcher></div>
  <div class="dungeon-sheet" data-sheet>
    <header data-head></header>
    <div data-story></div>
    <div data-keeper></div>
    <div data-exchange></div>
    <div data-party></div>
  </div>`;

/** All data from which the overlay is drawn. */
interface Scene {
  self: SelfState;
  view: DungeonView;
  /** Seconds until the run ends, or until the next may begin. */
  left: number;
  /** What the party waits for. */
  pause: string | undefined;
  selecting: boolean;
  busy: boolean;
  notice: string;
}

export function mountSamuraiDungeon(game: Game): Widget {
  const overlay = document.createElement('section');
  overlay.className = 'dungeon-party';
  overlay.setAttribute('aria-label', 'ปาร์ตี้เงาซากุระ');
  overlay.hidden = true;
  overlay.innerHTML = FRAME.text;
  const invitation = document.createElement('dialog');
  invitation.className = 'dialog dungeon-invitation';
  document.querySelector('#chat')!.before(overlay);
  document.querySelector('#game-shell')!.append(invitation);
  const part = (name: string): HTMLElement => overlay.querySelector<HTMLElement>(`[data-${name}]`)!;

  let minimized = true;
  let selecting = false;
  let shown = false;
  let busy = false;
  let notice = '';
  /** The player has closed the conversation, but the server doesn't know yet. */
  let dismissed = false;
  /** The talk with the keeper that opened the window. */
  let talk: number | undefined;
  let heard = '';
  /** Whether a run was under way at the last update. */
  let running = false;
  /** Whose choice of the way the party waited for at the last update. */
  let chooser: string | undefined;
  const selected = new Set<string>();

  async function command(
    action: ActionOf<'dungeon'>,
    fields: Fields<'dungeon'> = {},
  ): Promise<CommandResult | undefined> {
    if (busy) return undefined;
    busy = true;
    update();
    const result = await game.send('dungeon', { action, ...fields });
    notice = result?.ok === false ? (reasonOf(result) ?? '') : '';
    if (result?.ok && action === 'leave') dismissed = true;
    busy = false;
    update();
    return result;
  }

  function listenToKeeper(self: SelfState | undefined): void {
    const now = self ? signatureOf([self.interaction, self.quest, self.skills, self.inventory]) : '';
    if (now === heard) return;
    heard = now;
    if (self) renderDojoQuest(part('keeper'), self, game.send, KEEPER, { voice: voiceOf(game) });
    else {
      disposeDojoConversations(part('keeper'));
      revise(part('keeper'), markup``);
    }
  }

  function update(state: StateSnapshot = game.state!): void {
    const { self, time } = state;
    const view = self.dungeon;
    invite(invitation, view?.invite?.leaderName);
    const talks = self.interaction?.id === KEEPER;
    const spoken = talks ? self.interaction!.revision : undefined;
    if (spoken !== talk) {
      if (talks) minimized = false;
      dismissed = false;
    }
    talk = spoken;
    // Minimise the window for all members when a run starts, so that they see the room.
    if (view?.run && !running) [minimized, selecting] = [true, false];
    running = !!view?.run;
    // It opens once for whoever has to choose the way, and closes for the fight that follows.
    const chooses = chooserOf(view?.run);
    if (chooses !== chooser) minimized = chooses !== self.id;
    chooser = chooses;
    const team = view?.run ?? view?.party;
    overlay.hidden = !view || !(team || view.rewards.length || (talks && !dismissed));
    const open = !overlay.hidden && !minimized;
    overlay.closest('.game-shell')?.classList.toggle('party-open', open);
    const opens = open && !shown;
    shown = open;
    listenToKeeper(open && talks ? self : undefined);
    if (overlay.hidden) return;

    const until = view!.run?.endsAt ?? view!.readyAt ?? 0;
    const left = Math.max(0, Math.ceil((until - time) / 1000));
    const scene = { self, view: view!, left, pause: awaited(view!.run, state), selecting, busy, notice };
    part('launcher').hidden = open;
    part('sheet').hidden = !open;
    part('exchange').hidden = !talks;
    if (!open) {
      revise(part('launcher'), launcher(scene));
      return;
    }
    revise(part('head'), head(view!));
    revise(part('story'), introduction(view!));
    revise(part('party'), party(scene));
    if (talks)
      renderSakuraExchange(part('exchange'), self, {
        selected,
        busy,
        exchange: (offer, itemIds) => command('exchange', { offer, itemIds }),
      });
    if (opens) enterWindow(part('sheet'));
  }

  press(overlay, '[data-fold]', () => {
    minimized = !minimized;
    update();
  });
  // Escape closes panels and dialogs first, and belongs to text fields; then it works like the window's own close
  // button.
  document.addEventListener('keydown', (event) => {
    if (event.code !== 'Escape' || event.defaultPrevented || overlay.hidden || minimized || game.panel !== 'world')
      return;
    if (!isAtHand(overlay) || document.querySelector('dialog[open]')) return;
    event.preventDefault();
    (
      overlay.querySelector<HTMLElement>('[data-dismiss]') ?? part('head').querySelector<HTMLElement>('[data-fold]')
    )?.click();
  });
  press(overlay, '[data-select]', () => {
    selecting = !selecting;
    update();
  });
  press(overlay, '[data-dismiss]', () => {
    dismissed = true;
    // Rewards that wait keep it on the screen.
    minimized = true;
    void game.send('closeInteraction', {}, true);
    update();
  });
  press(overlay, '[data-do]', async ({ dataset }) => {
    if (dataset.do !== 'leave' || !running || (await confirmed(translate(LEAVING))))
      return command(dataset.do as ActionOf<'dungeon'>);
  });
  press(overlay, '[data-invite]', ({ dataset }) => command('invite', { target: dataset.invite }));
  press(overlay, '[data-route]', ({ dataset }) => command('route', { route: dataset.route }));
  press(invitation, '[data-do]', ({ dataset }) => {
    if (performance.now() > invitedAt + UNREAD_MS) return command(dataset.do as ActionOf<'dungeon'>);
  });
  // The invitation closes only when the server withdraws it, whatever the answer was.
  invitation.addEventListener('cancel', (event) => {
    event.preventDefault();
    if (performance.now() > Math.max(invitedAt, writtenAt) + UNREAD_MS) void command('decline');
  });
  // Whoever was writing in the chat goes on for a moment.
  invitation.addEventListener('keydown', ({ key, repeat }) => {
    if (repeat || key.length > 1) return;
    writtenAt = performance.now();
    if (key !== ' ') awaitPause(invitation);
  });
  return { update };
}

/** The invitation comes by itself, and a press just then was meant for the game. */
const UNREAD_MS = 500;
let invitedAt = -Infinity;
let writtenAt = -Infinity;

function invite(dialog: HTMLDialogElement, leaderName: string | undefined): void {
  if (leaderName === undefined) {
    if (dialog.open) dialog.close();
    return;
  }
  revise(
    dialog,
    markup`<h2>คำเชิญเข้าดันเจี้ยน</h2>
      <p><b translate="no">${leaderName}</b> <span>ชวนคุณเข้าปาร์ตี้เงาซากุระ</span></p>
      <p class="muted">ใช้กุญแจของหัวหน้าเพียง 1 ดอกเมื่อเริ่ม · ตายไม่ได้รางวัล</p>
      <footer class="dialog-foot"><button type="button" class="button-quiet" data-do="decline">ปฏิเสธ</button>
        <button type="button" class="button" data-do="accept" autofocus>ยอมรับ</button></footer>`,
  );
  if (dialog.open) return;
  invitedAt = performance.now();
  awaitPause(dialog);
  dialog.showModal();
}

/** In the fork no enemy comes before the leader has chosen the way. */
const chooserOf = (run: RunView | undefined): string | undefined =>
  run?.phase === 'room' && run.room === 'fork' && !run.route ? run.leader : undefined;

/** What the party waits for; undefined while it has something to do. */
function awaited(run: RunView | undefined, { self, players }: StateSnapshot): string | undefined {
  if (run?.room === 'waves' && !run.progress) return awaitedInCircle(self, players);
  const chooser = run?.members.find(({ id }) => id === chooserOf(run));
  if (!chooser) return undefined;
  if (chooser.id === self.id) return 'เลือกทางซ้ายหรือขวา';
  const name = asWritten(chooser.name);
  return chooser.away ? `รอ ${name} กลับมา` : `รอ ${name} เลือกทาง`;
}

/** Whoever stands in the circle already waits for those who don't. */
function awaitedInCircle(self: SelfState, players: readonly PlayerActor[]): string | undefined {
  const { circle, radius } = SAKURA_RUN.waves;
  const isInside = (one: Point): boolean => distance(one, circle) <= radius;
  const late = players.filter((one) => !one.dead && !isInside(one)).map(({ name }) => asWritten(name));
  return isInside(self) && late.length ? `รอ ${late.join(', ')} เข้าวง` : undefined;
}

function launcher({ view: { run, party: team, rewards }, left, pause }: Scene): Markup {
  const open = markup`<span data-i18n-sense="ปาร์ตี้">เปิด</span>`;
  const standing = run ? minutesAndSeconds(left) : rewards.length ? `รับของ ${rewards.length}` : open;
  const members = run?.members.filter(({ alive }) => alive) ?? team?.members ?? [];
  return markup`<button type="button" class="button-quiet" data-fold aria-expanded="false">
    <b>ปาร์ตี้ ${members.length}/${SAMURAI.maxPlayers}</b> <span>${standing}</span>
    ${pause && markup`<small>${pause}</small>`}</button>`;
}

function head({ run }: DungeonView): Markup {
  return markup`
    <div><small class="eyebrow">สำนักดาบคุ้งซากุระ</small><h2>${run?.roomName ?? 'ปาร์ตี้ · เงาซากุระ'}</h2></div>
    <button type="button" class="icon-button" data-fold aria-expanded="true" aria-label="ย่อหน้าต่าง">−</button>`;
}

function introduction({ run, party: team, story }: DungeonView): Markup {
  const { minPlayers, maxPlayers, minLevel, maxMs } = SAMURAI;
  if (run || team) return markup``;
  return markup`<p>${story}</p>
    <p class="muted">ลงคนเดียวหรือเป็นปาร์ตี้ ${minPlayers}–${maxPlayers} คน · Lv.${minLevel} ขึ้นไป · กุญแจหัวหน้า 1 ดอกต่อปาร์ตี้ · ความยากเดียวสำหรับทีม 2–3 คน · เวลาสูงสุด ${maxMs / 60_000} นาที</p>`;
}

function party(scene: Scene): Markup {
  const { self, view, selecting, busy, notice } = scene;
  const { run, party: team, rewards, candidates } = view;
  const { members = [], leader } = run ?? team ?? {};
  const leads = leader === self.id;
  const held = flag('disabled', busy);
  const slot = (member: PartyMember | undefined): Markup =>
    member
      ? memberCard(member, self.id)
      : markup`<button type="button" class="dungeon-member empty" data-select${flag('disabled', busy || !leads || run)}>ว่าง <b aria-hidden="true">＋</b></button>`;
  return markup`
    <div class="dungeon-members">${Array.from({ length: SAMURAI.maxPlayers }, (_, i) => slot(members[i]))}</div>
    ${
      selecting &&
      !run &&
      members.length < SAMURAI.maxPlayers &&
      markup`<section class="card"><h3>คนที่พร้อมในสำนัก</h3>
        ${!candidates.length && markup`<p>ยังไม่มีผู้เล่นที่พร้อมในห้องนี้</p>`}
        <div class="dungeon-buttons">${candidates.map(
          ({ id, name }) =>
            markup`<button type="button" class="button-quiet" data-invite="${id}"${held}><b translate="no">${name}</b> <span>เชิญ ＋</span></button>`,
        )}
        <button type="button" class="button-quiet" data-select>ปิดรายชื่อ</button></div></section>`
    }
    ${run ? progress(run, scene) : preparation(scene)}
    <p class="muted">${view.rewardInfo ?? SAKURA_LOOT_TEXT}</p>
    <footer class="dungeon-buttons">
      ${!members.length && markup`<button type="button" class="button" data-do="create"${held}>สร้างปาร์ตี้</button>`}
      ${
        team &&
        !run &&
        leads &&
        markup`<button type="button" class="button" data-do="start" data-once="diamonds"${flag('disabled', busy || members.length < SAMURAI.minPlayers)}>เริ่มดัน · ใช้กุญแจหัวหน้า 1 ดอก</button>`
      }
      ${!!rewards.length && markup`<button type="button" class="button" data-do="claim"${held}>รับรางวัลที่รอ ${rewards.length} ชิ้น</button>`}
      ${
        members.length
          ? markup`<button type="button" class="button-quiet" data-do="leave" data-once="diamonds"${held}>${
              run ? 'ออกดัน · เสียสิทธิ์รางวัล' : leads ? 'ยกเลิกปาร์ตี้' : 'ออกปาร์ตี้'
            }</button>`
          : markup`<button type="button" class="button-quiet" data-dismiss>ปิด</button>`
      }
    </footer>
    ${notice && markup`<p class="error-line" role="status">${notice}</p>`}`;
}

const memberCard = ({ id, name, leader, alive, away }: PartyMember, selfId: string): Markup => markup`
  <div class="dungeon-member${!alive && ' dead'}">
    <small>${id === selfId ? 'เรา' : 'คนอื่น'}${leader && ' · หัวหน้า'}</small>
    <b translate="no">${name}</b>
    ${alive ? away && markup`<small>หลุดเกม</small>` : markup`<small>หมดสิทธิ์รางวัล</small>`}
  </div>`;

const seconds = (ms: number, most: number): number => Math.min(most / 1000, Math.floor(ms / 1000));

function progress(run: RunView, { self, left, pause, busy }: Scene): Markup {
  const { hint, index, phase, room, risk, bossKilled } = run;
  const { waves, seals } = SAKURA_RUN;
  const inRoom = phase === 'room' && room;
  const held = (run.seals ?? []).map((ms) => `${seconds(ms, seals.holdMs)}/${seals.holdMs / 1000}`);
  const way = (side: string, label: string): Markup =>
    markup`<button type="button" class="button" data-route="${side}"${flag('disabled', busy)}>${label}</button>`;
  return markup`
    <section class="card dungeon-run">
      <p>${hint}</p>
      <p><b>ห้อง ${Math.min(ROOMS, index + 1)}/${ROOMS} · เหลือ ${minutesAndSeconds(left)}</b></p>
      ${inRoom === 'waves' && markup`<p>รวมพล ${seconds(run.progress ?? 0, waves.holdMs)}/${waves.holdMs / 1000} วินาที</p>`}
      ${inRoom === 'seals' && markup`<p>ผนึก ${held[0]} · ${held[1]} · ${held[2]} วินาที</p>`}
      ${
        chooserOf(run) === self.id
          ? markup`<div class="dungeon-buttons">${way('left', 'ทางซ้าย · ตรอกโคมแดง')}${way('right', 'ทางขวา · สะพานจันทร์')}</div>`
          : pause && markup`<p role="status">${pause}</p>`
      }
      ${risk && markup`<p>โรนินคลั่ง · ${SAKURA_RUN.fork.waves} เวฟ เวฟละ ${SAKURA_BALANCE.forkCount} ตัว · ความยากคงที่</p>`}
      ${bossKilled && markup`<p>บอสสิ้นแล้ว รอผนึกคลายเมื่อครบ ${SAKURA_RUN.successAfterMs / 60_000} นาที</p>`}
    </section>`;
}

function preparation({ self, left }: Scene): Markup {
  const keys = self.inventory.filter(({ type }) => type === SAMURAI.key).length;
  return markup`
    <p><b>กุญแจ ${keys} ดอก</b>${!!left && ` · คูลดาวน์ ${Math.ceil(left / 60)} นาที`}</p>
    <p class="muted">หัวหน้าออกจากสำนัก: ยกเลิกปาร์ตี้ · สมาชิกออก: ออกจากทีม<br />ไม่มีคูลดาวน์ · เริ่มรอบใหม่ได้ทันทีเมื่อพร้อม · ตายไม่ได้ของดัน</p>`;
}

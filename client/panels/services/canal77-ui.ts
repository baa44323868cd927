/*
 * Runs the panel of a person in the canal quarter: a menu with a greeting, from which the player
 * reaches their story, a favour, and with the host the ring fights. Each view replaces the whole
 * content of the same root and leads back to the menu. The views share a visit, which carries the
 * data the menu was drawn from, so quest states change only when render starts a new visit. Render
 * does so when the signature differs; otherwise it leaves the open view alone. Requests go through
 * one function that writes a refusal into the current view's error line.
 */
import {
  ARENA_MAP,
  CANAL_NPCS,
  CANAL_QUESTS,
  type CanalNpc,
  type CanalQuestRow,
  RING_ROUND,
} from '../../../shared/districts/canal77.ts';
import type { Wishes } from '../../../shared/types/commands.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { reasonOf } from '../../core/toast.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { getLanguage } from '../../language/i18n.ts';
import { focusFirst, toTop } from '../../kit/drawing/focus.ts';
import { type ConversationOptions, renderNpcDialogue } from '../common/talk/medic-dialogue.ts';

/** The people at the canal and in warehouse 77: conversations, favours and fights. */

/** The player's data for this quarter. */
type CanalView = Partial<NonNullable<SelfState['canal77']>>;

/**
 * Passed from view to view while the player moves through the menu. Its canal data stays that of
 * the last render, whereas talk reads the player from the game's present state.
 */
interface Visit {
  root: HTMLElement;
  game: Game;
  npc: CanalNpc;
  canal: CanalView;
}

const HOST = 'fight77-sing';
const COMMUNITY = 'ชุมชนริมคลองประเวศฯ';

/**
 * Undefined if the player's interaction is with nobody from this quarter; render then changes
 * nothing.
 */
const npcOf = ({ self }: StateSnapshot): CanalNpc | undefined =>
  CANAL_NPCS.find(({ id }) => id === self.interaction?.id);

/** Blows in the ring don't redraw the panel, only a new fight does. */
const signature = ({ self, fight77 }: StateSnapshot): string =>
  signatureOf([getLanguage(), self.interaction?.id, self.canal77, fight77?.id, fight77?.status]);

/** The data from which each menu was drawn. */
const drawn = new WeakMap<HTMLElement, string>();

export const CANAL: Panel = {
  talk: { with: ['canal77'] },
  casual: true,
  sheet: 'quest-drawer',
  signature,
  render: function renderCanalInteract(root, game) {
    const state = game.state!;
    const npc = npcOf(state);
    // The story, a favour or the rules may be open in place of the menu. Drawing again for
    // unchanged data would throw the player back to the menu, so that happens only for an emptied
    // root or a new signature.
    if (!npc || (root.childElementCount && drawn.get(root) === signature(state))) return;
    drawn.set(root, signature(state));
    showMenu({ root, game, npc, canal: state.self.canal77 ?? {} });
  },
};

/** Starts a conversation, which ends by itself when its element is removed. */
function talk(
  { root, game, npc }: Visit,
  lines: readonly string[],
  after: () => void,
  options: ConversationOptions,
): void {
  const { id, name, role, skinId, mapId } = npc;
  // Each caller has to draw an element with data-talk before it starts a conversation.
  const place = root.querySelector<HTMLElement>('[data-talk]')!;
  // Gives the greeting and the story different ids, as only the story passes a detailLabel. For a
  // person with the id 'ann' they would be 'ann' and 'anntalk'.
  const topic = { id: options.detailLabel ? `${id}talk` : id, status: 'available' };
  // The caller's options come after the general ones and can replace them, but the last two
  // settings follow the options and can't be overridden.
  renderNpcDialogue(place, game.state!.self, topic, undefined, after, undefined, {
    name,
    subtitle: role,
    location: mapId === ARENA_MAP ? 'สังเวียนโกดัง 77' : 'ตลาดท่าเก่า',
    header: COMMUNITY,
    portrait: `/assets/full-skins-v4/${skinId}/source.png`,
    lines,
    ...options,
    autoStart: true,
    watchDetach: true,
  });
}

const errorLine = markup`<p class="error-line" role="status" data-error></p>`;

function draw({ root }: Visit, view: Markup): void {
  // Asked before the redraw, which may remove the focused element. Focus moves into the new view
  // only if it was in the old one, so a player typing elsewhere isn't interrupted.
  const held = root.contains(document.activeElement);
  redraw(root, view);
  toTop(root);
  if (held) focusFirst(root);
}

/**
 * The type parameter ties the fields to the request, so a fight's action can't be sent with a
 * favour's fields.
 */
async function ask<Type extends 'canal77' | 'fight77'>(
  { root, game }: Visit,
  type: Type,
  fields: Wishes[Type],
): Promise<void> {
  const result = await game.send(type, fields);
  // Looked up after the answer, since the view may have changed meanwhile. The conversation view
  // has no such line, and there the message is dropped. A success empties the line.
  const line = root.querySelector('[data-error]');
  if (line) line.textContent = result?.ok === false ? (reasonOf(result) ?? '') : '';
}

function showMenu(visit: Visit): void {
  const { root, game, npc, canal } = visit;
  const { name, role, questId, mapId, greeting } = npc;
  // Stays undefined if the player's data has no row for this person's favour; the menu then leaves
  // the entry out.
  const quest = canal.quests?.find(({ id }) => id === questId);
  // A reason here does three things to the entry: it replaces the description, changes the badge
  // to locked and disables the button.
  const first = quest && comesFirst(quest, npc);
  draw(
    visit,
    markup`
      <div data-talk></div>
      <section class="canal-menu">
        <small class="eyebrow">${mapId === ARENA_MAP ? 'โกดัง 77' : COMMUNITY}</small>
        <h2>คุยกับ${name}</h2>
        <p class="muted">${role}</p>
        ${choice('talk', 'พูดคุย', 'ฟังเรื่องราวของคนที่นี่', 'สนทนา')}
        ${quest && choice('quest', quest.name, first ?? quest.description, first ? 'ยังไม่ปลดล็อก' : standingOf(quest), !!first)}
        ${npc.id === HOST && ringChoices(canal)}
        ${errorLine}
        <button type="button" class="button-quiet" data-leave data-enter>จบบทสนทนา</button>
      </section>`,
  );
  // Needs the element drawn just above. The greeting plays each time the menu is shown, and
  // finishing it leads straight into the story.
  talk(visit, [greeting], () => showTalk(visit), { className: 'medic-greeting', nextLabel: 'คุยต่อ →' });
  // The quest entry is drawn only if there is a quest, which is what the assertion relies on. The
  // last branch takes whatever isn't named before it, which leaves 'join'.
  press(root, '[data-choice]', ({ dataset }) => {
    if (dataset.choice === 'talk') showTalk(visit);
    else if (dataset.choice === 'quest') showQuest(visit, quest!);
    else if (dataset.choice === 'rules') showContent(visit, 'กติกาโกดัง 77', RULES);
    else if (dataset.choice === 'surrender') showSurrender(visit);
    else void ask(visit, 'fight77', { action: 'join' });
  });
  press(root, '[data-leave]', () => game.openPanel('world'));
}

const choice = (id: string, title: string, line: string, standing: string, barred = false): Markup => markup`
  <button type="button" class="medic-topic" data-choice="${id}" data-enter${flag('disabled', barred)}><i aria-hidden="true">›</i>
    <span><strong>${title}</strong><small>${line}</small></span> <b class="badge">${standing}</b></button>`;

/**
 * A participant can only give up and everybody else can only join, so the two entries never appear
 * together. Times are kept in milliseconds: 5000 would read as 5 seconds.
 */
const ringChoices = ({ participant }: CanalView): Markup => markup`
  ${choice('rules', 'กติกาการประลอง', 'PVP เฉพาะลาน จบรอบเลือดเต็ม ของไม่ตก', 'ข้อมูล')}
  ${
    participant
      ? choice('surrender', 'ยอมแพ้', 'จบรอบและกลับจุดพักทันที', 'ยืนยัน')
      : choice(
          'join',
          'เข้าลานประลอง',
          `วาร์ปเข้าไปรอผู้ท้าชิงทันที · ครบสองคนเริ่มนับ ${RING_ROUND.countdownMs / 1000} วินาที`,
          'เข้าเลย',
        )
  }`;

const standingOf = ({ status }: CanalQuestRow): string =>
  ({ completed: 'จบแล้ว', ready: 'พร้อมส่ง', active: 'กำลังทำ', available: 'ภารกิจใหม่' })[status];

/** What to do before this person has anything to say about the favour. */
function comesFirst({ status, locked, prerequisite, giver }: CanalQuestRow, { id }: CanalNpc): string | undefined {
  const nameOf = (person: string): string => CANAL_NPCS.find((npc) => npc.id === person)!.name;
  // The lock is tested first, so the player is sent to the earlier favour before hearing who gives
  // this one. A locked row must name its prerequisite.
  if (locked) {
    const before = CANAL_QUESTS[prerequisite!];
    return `ทำ “${before.name}” ให้${nameOf(before.giver)}ก่อน`;
  }
  // Bars only a favour that isn't accepted yet. If A gives it and B receives it, B's entry names A
  // at first and opens as soon as the player has accepted.
  return status === 'available' && giver !== id ? `รับภารกิจนี้จาก${nameOf(giver)}ก่อน` : undefined;
}

/**
 * Shows nothing but the conversation; its end returns to the menu, which greets the player again.
 */
function showTalk(visit: Visit): void {
  draw(visit, markup`<div data-talk></div>`);
  talk(visit, visit.npc.story, () => showMenu(visit), { detailLabel: '← กลับเมนู', nextLabel: '← กลับเมนู' });
}

/**
 * The frame for favours, rules and giving up. It includes the error line that ask writes to.
 * Callers attach the handler of their primary button afterwards, as the button doesn't exist
 * before this has drawn it.
 */
function showContent(visit: Visit, title: string, body: Markup, primary?: Markup): void {
  draw(
    visit,
    markup`<section class="canal-menu"><h2>${title}</h2>${body}${errorLine}
      <footer class="dialog-foot">${primary}<button type="button" class="button-quiet" data-back>← กลับเมนู</button></footer></section>`,
  );
  press(visit.root, '[data-back]', () => showMenu(visit));
}

const STANDINGS: Readonly<Record<CanalQuestRow['status'], string>> = {
  completed: '✓ จบแล้ว รับรางวัลแล้ว',
  ready: '✓ เป้าหมายครบ กลับไปส่งกับผู้รับภารกิจ',
  active: 'รับแล้ว · ทำเป้าหมายให้ครบ',
  available: 'ยังไม่ได้รับภารกิจ',
};

function showQuest(
  visit: Visit,
  { id: questId, name, description, rewardXp, status, giver, turnIn }: CanalQuestRow,
): void {
  const { id } = visit.npc;
  // Accepting and handing in may be tied to different people. With giver A and receiver B, the
  // button works at A while the favour is available and at B once it is ready; otherwise it is
  // shown disabled.
  const allowed = (status === 'available' && giver === id) || (status === 'ready' && turnIn === id);
  // The empty label of a completed favour means that no button is drawn at all.
  const label = { available: 'กดรับเควส', ready: 'ส่งภารกิจและรับรางวัล', active: 'กำลังทำภารกิจ', completed: '' }[status];
  showContent(
    visit,
    name,
    markup`<p>${description}</p>
      <p class="muted">ความชำนาญต่อสู้ +${rewardXp} XP · ทำได้ครั้งเดียวต่อตัวละคร</p>
      <p role="status">${STANDINGS[status]}</p>`,
    label
      ? markup`<button type="button" class="button" data-quest data-enter${flag('disabled', !allowed)}>${label}</button>`
      : undefined,
  );
  press(visit.root, '[data-quest]', (button) => {
    // Held before the request goes out, so that a second press doesn't send it again.
    hold(button as HTMLButtonElement, true);
    // Anything but 'available' is sent as handing in. Of the other states only 'ready' gets here,
    // because the button is disabled for an active favour.
    return ask(visit, 'canal77', { action: status === 'available' ? 'accept' : 'submit', questId });
  });
}

/**
 * Built once when the module loads, with the times taken from the ring's settings. A round of
 * 180000 ms would be shown as 3 minutes.
 */
const RULES = markup`
  <p>กดเข้าลานแล้ววาร์ปไปรอ · ครบสองคนนับถอยหลัง ${RING_ROUND.countdownMs / 1000} วินาที · รอบละ ${RING_ROUND.lengthMs / 60_000} นาที · หลุดเกมเกิน ${RING_ROUND.awayMs / 1000} วินาทีถือว่าแพ้ · ออกจากลานถือว่ายอมแพ้</p>
  <p>PVP เฉพาะคู่ที่ลงทะเบียนและอยู่ในเส้นลาน คนดูปลอดภัย</p>
  <p>จบแล้วฟื้น HP เต็มทั้งคู่ กลับจุดพัก ของไม่ตก เงินไม่หาย ไม่มีศพ · การต่อสู้ในลานไม่ให้ XP เพื่อกันปั๊ม</p>`;

/**
 * A step in between, so that one press in the menu can't end a fight; the request leaves only with
 * the second button.
 */
function showSurrender(visit: Visit): void {
  showContent(
    visit,
    'ยอมแพ้ประลอง',
    markup`<p>จบรอบฟื้นเลือดเต็มทั้งคู่ ของไม่ตก เงินไม่หาย ไม่มีศพ</p>`,
    markup`<button type="button" class="button" data-surrender data-enter>ยืนยัน</button>`,
  );
  press(visit.root, '[data-surrender]', (button) => {
    hold(button as HTMLButtonElement, true);
    return ask(visit, 'fight77', { action: 'surrender' });
  });
}

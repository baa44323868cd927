/*
 * Shows the doctor's panel: a menu of her quests and the story chapter, or the conversation and
 * details of the chosen one. Each render finds the container's selection and passes it to draw,
 * which fills a slot marked with the current topic. Choosing a topic changes the selection and
 * draws again, without waiting for new player data. The selection lasts for one visit, so renders
 * during it keep the topic and the next visit starts at the menu.
 */
import { MEDIC_ID, questLists } from '../../../shared/story/quests.ts';
import type { Send } from '../../../shared/types/commands.ts';
import type { QuestEntry, QuestStatus } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { redrawSteadily, toTop } from '../../kit/drawing/focus.ts';
import { renderMedicDialogue } from '../common/talk/medic-dialogue.ts';
import type { NextTopic } from '../common/talk/medic-lines.ts';
import type { Voice } from '../../audio/medic-voice.ts';
import { rewards, steps } from './quest-markup.ts';
import { disposeDojoConversations, renderDojoQuest } from './story-giver.ts';
import { answerOf, storyTalk, storyWith } from './story-phases.ts';

/** The doctor's quests: a menu of topics, then a conversation about each. */

interface Visit {
  player: SelfState;
  send: Send;
  close: () => void;
  voice: Voice;
}

/** The chosen topic, for one conversation. */
interface Selection {
  playerId: string;
  /**
   * Tells one visit from the next; a new number drops the chosen topic.
   */
  revision: number | undefined;
  topic?: string;
}

/**
 * MENU only marks the slot while no topic is chosen, whereas CHAPTER is a real topic that stands
 * beside the quest ids.
 */
const MENU = 'menu';
const CHAPTER = 'chapter';
const selections = new WeakMap<Element, Selection>();

export function renderMedicQuest(
  container: HTMLElement,
  player: SelfState,
  send: Send,
  close: () => void,
  voice: Voice = () => {},
): void {
  const { id: playerId, interaction } = player;
  const revision = interaction?.revision;
  let selection = selections.get(container);
  // The same player and revision mean the same conversation, so its topic stays. A container that
  // is new here starts with no topic, which means the menu.
  if (selection?.playerId !== playerId || selection.revision !== revision)
    selections.set(container, (selection = { playerId, revision }));
  draw(container, selection, { player, send, close, voice });
}

function draw(container: HTMLElement, selection: Selection, visit: Visit): void {
  const { active, available, completed } = questLists(visit.player.quest, visit.player.inventory);
  // Fixes the order of the menu too: active quests first, then available ones, then completed
  // ones.
  const quests = [...active, ...available, ...completed];
  const quest = quests.find(({ id }) => id === selection.topic);
  // A topic whose quest is no longer listed falls back to the menu. The chapter is no quest and
  // must be spared.
  if (selection.topic !== CHAPTER && !quest) selection.topic = undefined;

  const before = container.querySelector<HTMLElement>('[data-medic-slot]');
  // Must run before the redraw, while the old slot is still there. Going from the menu to a quest
  // ends what the slot held; a render with the same topic leaves its conversation running.
  if (before && before.dataset.medicSlot !== (selection.topic ?? MENU)) disposeDojoConversations(before);

  // Scrolls up only on a choice; an ordinary render must not move the player's view.
  const choose = (topic?: string): void => {
    selection.topic = topic;
    draw(container, selection, visit);
    toTop(container);
  };
  press(container, '[data-topic]', (button) => choose(button.dataset.topic));
  press(container, '[data-topics]', () => choose());
  // Also serves the leave button in a quest's details, which renderMedicEntry gives no handler.
  // Both the menu and a topic draw a slot, so there is one to dispose of.
  press(container, '[data-leave]', () => {
    disposeDojoConversations(container.querySelector<HTMLElement>('[data-medic-slot]')!);
    visit.close();
  });

  if (!selection.topic) return drawMenu(container, quests, visit);
  redraw(
    container,
    markup`<button type="button" class="button-quiet quest-back" data-topics>← เลือกภารกิจ</button>
      <div data-medic-slot="${selection.topic}"></div>`,
  );
  const slot = container.querySelector<HTMLElement>('[data-medic-slot]')!;
  // A topic without a quest can only be the chapter here, as draw has cleared all others.
  if (quest) renderMedicEntry(slot, quest, visit);
  else renderDojoQuest(slot, visit.player, visit.send, MEDIC_ID, { voice: visit.voice });
}

const GREETING = 'อ้าว เข้ามาเลย ๆ วันนี้อยากคุยเรื่องภารกิจไหนกับฉันดี';

function drawMenu(container: HTMLElement, quests: readonly QuestEntry[], { player, voice }: Visit): void {
  redraw(
    container,
    markup`<div class="medic-greeting" data-medic-slot="${MENU}"></div>
      <span class="eyebrow">คุยกับหมอนิด</span>
      <h2>วันนี้ให้ฉันช่วยเรื่องไหนดี?</h2>
      <p class="muted">เลือกเรื่องที่ต้องการคุยได้เลย</p>
      <div class="medic-topics"></div>
      <button type="button" class="button-quiet" data-leave data-enter>ไว้คุยกันใหม่</button>`,
  );
  const topics = container.querySelector<HTMLElement>('.medic-topics')!;
  // The story comes last, after all quests, and is there even when no quest is listed.
  redrawSteadily(topics, markup`${quests.map(topicButton)}${storyTopic}`);
  // The greeting starts by itself above the topics. If the story has an answer for her to give on
  // this visit, she says that instead, and her button then moves the focus to the first topic.
  renderMedicDialogue(
    container.querySelector<HTMLElement>('[data-medic-slot]')!,
    player,
    { id: 'medic-greeting', status: 'greeting' },
    undefined,
    () => topics.querySelector('button')?.focus(),
    // She talks without a tap, so sound can't be enabled here.
    (cue) => (cue === 'unlock' ? undefined : voice(cue)),
    { lines: [answerOf(player, MEDIC_ID) ?? GREETING], autoStart: true, nextLabel: 'เลือกเรื่องที่จะคุย ↓' },
  );
}

/**
 * Short words for the menu, while STANDINGS has the longer ones for the details. The Record type
 * makes a new status fail to compile until both have a text for it.
 */
const BADGES: Readonly<Record<QuestStatus, string>> = {
  completed: 'รับรางวัลแล้ว',
  ready: 'พร้อมส่ง',
  available: 'รับได้',
  active: 'กำลังทำ',
  locked: '',
};

const topicButton = ({ id, name, status, completed }: QuestEntry): Markup => markup`
  <button type="button" class="medic-topic" data-topic="${id}" data-enter>
    <i aria-hidden="true">✚</i>
    <span><strong>${name}</strong><small>${
      completed ? 'ดูเรื่องราวและรางวัลที่ได้รับ' : 'ดูเป้าหมายและคุยเรื่องภารกิจนี้'
    }</small></span>
    <b class="badge quest-${status}">${BADGES[status]}</b><i aria-hidden="true">›</i>
  </button>`;

const storyTopic = markup`
  <button type="button" class="medic-topic" data-topic="${CHAPTER}" data-enter>
    <i aria-hidden="true">Ⅰ</i>
    <span><strong>บทที่ 1 · ภารกิจสำนักดาบ</strong><small>คุยกับหมอนิดเกี่ยวกับภารกิจบทที่ 1</small></span>
    <i aria-hidden="true">›</i>
  </button>`;

/** What waits after a finished quest: her own next one, or else the story, wherever it goes on. */
export function whatIsNext(player: SelfState): NextTopic | undefined {
  const { active, available } = questLists(player.quest, player.inventory);
  // Active quests come before available ones, so a quest in hand is named before a new offer.
  const [hers] = [...active, ...available];
  if (hers) return hers;
  const { current } = storyWith(player, MEDIC_ID);
  // The last line of her story talk serves as the description. With no current episode the result
  // is undefined, and nothing is announced.
  return current && { id: current.id, description: storyTalk(player, MEDIC_ID).lines.at(-1) };
}

function renderMedicEntry(slot: HTMLElement, quest: QuestEntry, visit: Visit): void {
  const { player, send, voice } = visit;
  // Used for the end of a talk and for plain renders alike. Only the first also scrolls to the
  // top, so new data doesn't move someone who is reading.
  const showDetails = (): void => {
    redrawSteadily(slot, details(quest));
    // The button is disabled while the quest is active and missing once it is completed, so
    // turning in happens only when it is ready.
    const command = quest.status === 'available' ? 'questAccept' : 'questTurnIn';
    press(slot, '[data-quest]', (button) => busy(button, () => send(command, { questId: quest.id })));
  };
  const talking = renderMedicDialogue(
    slot,
    player,
    quest,
    quest.completed ? whatIsNext(player) : undefined,
    () => {
      showDetails();
      toTop(slot);
    },
    voice,
  );
  // No conversation holds the slot, so the details are drawn right away.
  if (!talking) showDetails();
}

const STANDINGS: Readonly<Record<QuestStatus, string>> = {
  completed: 'สำเร็จแล้ว · รับรางวัลแล้ว',
  ready: 'ครบเป้าหมาย · พร้อมส่ง',
  available: 'รับภารกิจได้',
  active: 'กำลังทำภารกิจ',
  locked: '',
};

/**
 * A completed quest gets thanks in place of its steps, and its rewards are headed as received.
 */
const details = (quest: QuestEntry): Markup => markup`
  <article class="quest-details">
    <span class="eyebrow">หมอนิด · ภารกิจครั้งเดียว</span>
    <h2>${quest.name}</h2>
    <p>${quest.description}</p>
    <b class="badge quest-${quest.status}">${STANDINGS[quest.status]}</b>
    ${quest.completed ? markup`<p>ขอบใจที่ช่วยผู้รอดชีวิต ภารกิจนี้จบแล้วและไม่สามารถรับซ้ำได้</p>` : markup`<h4>สิ่งที่ต้องทำ</h4>${steps(quest.objectives)}`}
    ${rewards(quest.completed ? 'รางวัลที่ได้รับ' : 'รางวัล', quest.rewards)}
    ${!quest.completed && action(quest)}
    <footer class="quest-foot">
      <p class="muted">ฟื้นพลังได้ที่บ้านพัก หรือใช้ไอเท็มรักษาจากสัมภาระ</p>
      <button type="button" class="button-quiet" data-leave data-enter>ปิดหน้าต่าง</button>
    </footer>
  </article>`;

/**
 * Can be pressed when the quest is available or ready. While it is active the turn-in label
 * already shows, but disabled.
 */
const action = ({ id, status }: QuestEntry): Markup => markup`
  <button type="button" class="button" data-quest="${id}" data-enter${flag('disabled', status === 'active')}>${
    status === 'available' ? 'กดรับเควส' : 'ส่งภารกิจและรับรางวัล'
  }</button>`;

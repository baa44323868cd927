/*
 * Shows the talk with the old man, then the details of his quest with a button to accept it or
 * take the reward. Each render works out the quest from the player's progress and first offers the
 * container to the dialogue; the details are drawn when the dialogue calls back, or at once if it
 * has nothing to say. A key for each container remembers which state its details show, so renders
 * that change nothing leave them alone.
 */
import { CLUB_DAMAGE, COURAGE_QUEST_ID, courageQuestView, PUNCHES } from '../../../shared/story/courage-yard.ts';
import type { Send } from '../../../shared/types/commands.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { itemIcon } from '../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { toTop } from '../../kit/drawing/focus.ts';
import { renderNpcDialogue } from '../common/talk/medic-dialogue.ts';
import type { Voice } from '../../audio/medic-voice.ts';
import { steps } from './quest-markup.ts';

/** The first quest: an old man at the workshop teaches the player to fight with ten punches. */

type CourageQuest = ReturnType<typeof courageQuestView>;

const FACE = '/assets/courage-yard-v1/uncle.png';
/**
 * Frames 0 to 39 of the talking portrait, in playing order.
 */
const TALKING = Array.from({ length: 40 }, (_, i) => `/assets/courage-yard-v1/uncle-motion/${i}.png`);

/** The quest state whose details each container shows. */
const shown = new WeakMap<Element, string>();

export function renderCourageQuest(
  container: HTMLElement,
  player: SelfState,
  send: Send,
  close: () => void,
  voice?: Voice,
): void {
  const quest = courageQuestView(player.quest);
  // Holds all that the details depend on, plus the visit. A hit that takes the count from 4 to 5
  // changes the key and so redraws them, and so does coming back with a new revision.
  const key = JSON.stringify([player.id, player.interaction?.revision, quest.status, quest.hits]);
  // The key alone isn't enough: something else may have been drawn into the container since, and
  // then the details must come back.
  if (shown.get(container) === key && container.querySelector('.courage-quest')) return;

  const showDetails = (): void => {
    // The key is stored only here, when the details really appear. Stored earlier, it would claim
    // details that the player can't see yet.
    shown.set(container, key);
    redraw(container, details(quest));
    toTop(container);
    // The button is disabled while the quest is active and absent once it is completed, so the
    // second command goes out only when the quest is ready.
    press(container, '[data-courage]', (button) =>
      busy(button, () =>
        send(quest.status === 'available' ? 'questAccept' : 'questTurnIn', { questId: COURAGE_QUEST_ID }),
      ),
    );
    press(container, '[data-leave]', close);
  };
  const talking = renderNpcDialogue(container, player, quest, undefined, showDetails, voice, {
    name: 'ลุงมั่น',
    subtitle: 'ผู้ผูกความกล้าไว้ข้างร้านช่าง',
    location: 'ลานฝึกใจ · ข้างร้านช่าง',
    className: 'courage-vn',
    portrait: FACE,
    frames: TALKING,
    detailLabel: quest.status === 'available' ? 'กดรับเควส · ดูรายละเอียด →' : 'ดูเป้าหมายและรางวัล',
    lines: courageLines(quest),
  });
  // Without a conversation nobody calls showDetails, and the container would keep its old content.
  if (!talking) showDetails();
}

/**
 * Picks the old man's lines by status alone; only the active ones use the hits. With 4 hits the
 * first of them says 4 out of 10.
 */
export function courageLines({ status, hits }: Pick<CourageQuest, 'status' | 'hits'>): string[] {
  switch (status) {
    case 'completed':
      return [
        'สวมคมแฝกจากกระเป๋าก่อนออกประตู แล้วดูแลดี ๆ นะ ลุงเหลาเองกับมือ ตรงด้ามบิดนิดหน่อย นั่นแหละลายเซ็น',
        'ความกล้าไม่ใช่การไม่กลัว มันคือการทำเรื่องที่ต้องทำทั้งที่ยังกลัวอยู่',
        'ทีนี้ไปหาหมอนิดที่คลินิกในศูนย์พักพิง บอกว่าลุงมั่นส่งมา หมอต้องการคนช่วยผู้รอดชีวิต',
      ];
    case 'ready':
      return [
        'ครบสิบหมัด เห็นไหม มือเธอหยุดสั่นแล้ว',
        'ลุงไม่ได้อยากให้เธอเก่งที่สุด ขอแค่ตอนเจอของจริงอย่ายืนตัวแข็งก็พอ',
        `เอาคมแฝกที่ลุงเหลานี่ไป ตีแรงขึ้น ${CLUB_DAMAGE} และเป็นของเธอคนเดียว`,
        'รับแล้วไปหาหมอนิดที่คลินิกในศูนย์พักพิงนะ หมอมีงานต่อไปรออยู่',
      ];
    case 'active':
      return [
        `หายใจช้า ๆ ตอนนี้ต่อยโดนแล้ว ${hits} จาก ${PUNCHES} หมัด`,
        'ถอดอาวุธในสัมภาระก่อน แล้วใช้มือเปล่าต่อยสมชาย เชือกแน่นดี ลุงยืนอยู่ใกล้ ๆ นี่เอง',
        'ครบสิบแล้วกลับมาหาลุง คมแฝกรออยู่',
      ];
    // Covers available and whatever status isn't named above, so there is always something to say.
    default:
      return [
        'อย่าเพิ่งรีบออกประตู มายืนข้างลุงก่อน',
        'เมื่อก่อนลุงซ่อมของอยู่ร้านข้าง ๆ นี่แหละ เห็นคนเดินออกไปทั้งที่มือยังสั่น หลายคนไม่ได้เดินกลับมา',
        'คนที่ผูกอยู่นั่นชื่อสมชาย เคยขนของให้ร้านช่าง เราเจอเขาติดเชื้ออยู่ข้างกำแพง เลยมัดไว้กับเสาทั้งข้อมือ ลำตัว และข้อเท้า เขาเอื้อมมาไม่ถึงเธอหรอก',
        'ที่ให้ต่อยนี่ไม่ใช่เรื่องสนุก แต่ให้รู้ว่าเสียงมันดังแค่ไหน และมือของเธอยังสู้ไหว',
        `ถอดอาวุธ แล้วต่อยให้โดนสิบหมัด ลุงจะให้คมแฝกไม้ที่เหลาเอง ตีแรงขึ้น ${CLUB_DAMAGE} ให้เธอใช้เอง เอาไปแลกใครไม่ได้`,
        'เริ่มที่หมัดแรกตรงนี้ ก่อนจะต้องใช้ความกล้าของจริงนอกกำแพง',
      ];
  }
}

const details = (quest: CourageQuest): Markup => markup`
  <article class="quest-details courage-quest">
    <span class="eyebrow">ลานข้างร้านช่าง</span>
    <h2>${quest.name}</h2>
    <p>${quest.description}</p>
    ${steps(quest.objectives)}
    <div class="courage-reward">
      ${itemIcon('khomFaek')}
      <p><strong>คมแฝกคู่ใจ</strong><small>ดาเมจ +${CLUB_DAMAGE} · ผูกกับตัวละคร · เทรดไม่ได้</small></p>
    </div>
    <p class="muted">ถอดอาวุธในสัมภาระ แล้วคลิก/แตะสมชายเพื่อเดินเข้าระยะและต่อย หรือเลือกเป้าหมายแล้วกดโจมตี · อาวุธใช้ลองดาเมจได้ แต่ไม่นับหมัดเควส</p>
    ${quest.completed ? onward : action(quest)}
    <button type="button" class="button-quiet" data-leave data-enter>กลับไปลานฝึก</button>
  </article>`;

/**
 * Depends on no quest state, so one copy serves every render.
 */
const onward = markup`
  <p class="quest-done">✓ รับรางวัลแล้ว</p>
  <p>ภารกิจต่อเนื่อง: ไปคุยกับหมอนิดที่คลินิกในศูนย์พักพิง เพื่อรับงานช่วยผู้รอดชีวิต</p>`;

/**
 * One button for three states: accept, claim the reward, or a disabled count such as 4/10 while
 * punches are still missing.
 */
const action = ({ status, hits }: CourageQuest): Markup => markup`
  <button type="button" class="button" data-courage data-enter${flag('disabled', status === 'active')}>${
    status === 'available' ? 'กดรับเควส' : status === 'ready' ? 'รับคมแฝกคู่ใจ' : `ต่อยให้ครบ · ${hits}/${PUNCHES}`
  }</button>`;

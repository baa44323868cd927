/*
 * Puts the training coach on a counter in two stages: a spoken conversation first, then a menu of
 * ways to train. The figures in the spoken lines and in the menu are worked out once, when the
 * module loads, from the same shared rules, so the two agree. Each render first offers the space
 * to the dialogue; only when that declines is the menu drawn and its buttons wired. The buttons
 * act through the desk, and asking for another render is how control passes between the two
 * stages.
 */
import { fitnessFatigueCost } from '../../../shared/body/fitness.ts';
import { RULES } from '../../../shared/items/rules.ts';
import { TRAINING_BUFF_MAX_DURATION, TRAINING_EXERCISES, trainingReward } from '../../../shared/town/training.ts';
import { trainingVoice } from '../../audio/training-voice.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { toTop } from '../../kit/drawing/focus.ts';
import { disposeNpcDialogue, renderNpcDialogue } from '../common/talk/medic-dialogue.ts';
import type { VoiceCue } from '../../audio/medic-voice.ts';
import type { Counter } from '../common/counter.ts';

/** The coach: a conversation, then a choice of exercises. */

const FOLDER = '/assets/training-coach-dialogue-v2';

/**
 * Milliseconds to minutes, unrounded: 3,600,000 gives 60, and 90,000 gives 1.5.
 */
const minutes = (ms: number): number => ms / 60_000;
const ROUND = RULES.trainingDuration / 1000;
const LONGEST = minutes(TRAINING_BUFF_MAX_DURATION);

/** Times as the coach says them; any other is shown in digits. */
const IN_WORDS: Readonly<Record<string, string>> = { '8 วินาที': 'แปดวินาที', '60 นาที': 'หกสิบนาที' };
/**
 * The lookup needs number and unit together: '8 วินาที' turns into 'แปดวินาที' with no space,
 * while '10 วินาที' has no entry and keeps its digits, with a space before them to part them from
 * the Thai text.
 */
const said = (time: string): string => IN_WORDS[time] ?? ` ${time}`;

/**
 * The motion frames are numbered from 0.png to 39.png, so the length here must match the files in
 * the folder.
 */
const COACH = {
  name: 'ครูฝึกวิทย์',
  subtitle: 'ผู้ดูแลลานออกกำลังกาย',
  location: 'ลานฝึกชุมชน · ประเวศ',
  header: 'ลานออกกำลังกาย',
  detailLabel: 'เลือกวิธีฝึก →',
  nextLabel: 'เลือกวิธีฝึก →',
  className: 'training-vn',
  spokenVoice: true,
  portrait: `${FOLDER}/source.png`,
  frames: Array.from({ length: 40 }, (_, i) => `${FOLDER}/motion/${i}.png`),
  frameMs: 25,
  lines: [
    'มาแล้วเหรอ ดี สู้กับซอมบี้ต้องใช้แรง แล้วแรงไม่ได้มากับการนั่งมองฉัน ขยับตัวกันหน่อย',
    `ฉันจะสุ่มท่าให้เอง วิดพื้นบ้าง ซิตอัปบ้าง กระโดดตบบ้าง ทำครบ${said(`${ROUND} วินาที`)}ได้ทั้งความชำนาญและบัฟ HP`,
    `จะเอาครั้งเดียว หรือทำต่อเนื่องจนกว่าจะพอก็เลือกเอา บัฟสะสมได้ถึง${said(`${LONGEST} นาที`)} ส่วนเหงื่อสะสมได้ไม่จำกัด`,
  ],
};

/** For beginners; fitter players get less tired. */
const FATIGUE = fitnessFatigueCost(RULES.trainingFatigueCost).toFixed(1);

/**
 * Holds nothing about the player, which is why one copy can serve every render.
 */
const MENU = markup`
  <section class="training-menu" aria-label="เลือกวิธีออกกำลังกาย">
    <header class="keeper">
      <img src="${COACH.portrait}" width="192" height="192" alt="${COACH.name}" />
      <div><small class="eyebrow">ลานออกกำลังกาย · ประเวศ</small>
        <h2>${COACH.name}</h2>
        <p>ขยับร่างกายให้พร้อมก่อนออกไปสู้</p></div>
    </header>
    <p><b>${COACH.name}</b> “เลือกจังหวะที่ไหว เดี๋ยวครูดูท่าให้”</p>
    <dl class="figures">
      <div><dt>ต่อหนึ่งรอบ</dt><dd>${ROUND} วินาที</dd></div>
      <div><dt>เวลาบัฟต่อรอบ</dt><dd>+${minutes(trainingReward(0).duration)} นาที</dd></div>
      <div><dt>สะสมได้สูงสุด</dt><dd>${LONGEST} นาที</dd></div>
    </dl>
    <button type="button" class="button training-choice" data-train="once" data-enter><span>ฝึก 1 ครั้ง</span>
      <small>สุ่ม 1 ใน ${TRAINING_EXERCISES.length} ท่า · รับ XP และบัฟ HP</small></button>
    <button type="button" class="button training-choice" data-train="on" data-enter><span>ออกกำลังกายต่อเนื่อง</span>
      <small>ฝึกวนไปเรื่อย ๆ จนกดหยุด · บัฟเหลือสูงสุด ${LONGEST} นาที</small></button>
    <p class="muted">ฝึกครบแต่ละรอบ ความอิ่มลด ${RULES.trainingHungerCost} และความเหนื่อยเพิ่ม ${FATIGUE} · เดินหรือโจมตีเพื่อหยุด · ชุดเดิมกลับมาเมื่อเลิกฝึก</p>
    <button type="button" class="button-quiet" data-save>ตั้งจุดเซฟที่ลานออกกำลังกาย</button>
    <footer class="dialog-foot">
      <button type="button" class="button-quiet" data-explain>ฟังครูอธิบายอีกครั้ง</button>
      <button type="button" class="button-quiet" data-leave data-enter>ไว้คราวหน้า →</button></footer>
  </section>`;

export const COACH_COUNTER: Counter = {
  /** Drawn anew only for a new conversation. */
  signature: ({ self }) => `training ${self.interaction?.revision}`,
  leave: disposeNpcDialogue,
  render: function renderTrainingDialogue(desk) {
    const { root, customer, game, perform, again, leave } = desk;
    const topic = { id: 'training-coach', status: 'available' };
    // Asks for a new render before scrolling up, so a long conversation doesn't leave the menu
    // scrolled down.
    const choose = (): void => {
      again();
      toTop(root);
    };
    const voice = (cue?: VoiceCue): unknown => trainingVoice(game.widgets.audio?.mixer, cue);
    // A truthy result means the dialogue has the root to itself; going on would draw the menu over
    // it.
    if (renderNpcDialogue(root, customer, topic, undefined, choose, voice, COACH)) return;
    redraw(root, MENU);
    // Has to follow the redraw, as the buttons don't exist before it.
    const choices = root.querySelectorAll<HTMLButtonElement>('[data-train]');
    press(root, '[data-train]', async ({ dataset }) => {
      // Both choices are held while the answer is awaited, so neither can start a second training
      // meanwhile.
      for (const choice of choices) hold(choice, true);
      const result = await perform('train', { continuous: dataset.train === 'on' });
      for (const choice of choices) hold(choice, false);
      // A refusal or a missing result keeps the menu open, with its buttons released for another
      // try.
      if (result?.ok) leave();
    });
    press(root, '[data-save]', () => perform('save'));
    press(root, '[data-explain]', () => {
      // The old conversation is disposed of before the new render is asked for.
      disposeNpcDialogue(root);
      choose();
    });
    press(root, '[data-leave]', leave);
  },
};

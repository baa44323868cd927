/*
 * Draws the page of the shared crane campaign and sends the player's contributions to the server.
 * `renderCraneCampaign` builds the text and buttons from the campaign's phase, which selects the
 * heading, the marked step, the meters and the kind of help on offer. `showCrane` runs the picture
 * and the clock in a frame loop that can outlast a single render, because `shown` keeps one entry
 * per canvas. Between two states from the server, the loop works out the current time itself.
 */
import { DAY_MS } from '../../../../shared/economy/thai-day.ts';
import type { ActionOf } from '../../../../shared/types/commands.ts';
import { figure } from '../../../language/numbers.ts';
import { itemName } from '../../../../shared/items/item-name.ts';
import { craneGifts, MOST_AT_ONCE } from '../../../../shared/districts/crane-gifts.ts';
import {
  CRANE_CAMPAIGN,
  CRANE_NARRATIVE,
  type CraneCampaignView,
  type CranePhase,
} from '../../../../shared/districts/expansion-community.ts';
import { EXPANSION_ENTRY } from '../../../../shared/districts/expansion-route-gate.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { write } from '../../../kit/drawing/write.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { redraw } from '../../../kit/drawing/redraw.ts';
import { type Preview, startPreviewFrames } from '../../../renderer/pacing/preview-frames.ts';
import { cranePose } from '../../../scenes/districts/crane-animation.ts';
import { type CraneClip, drawCraneNative, loadCraneNative } from '../../../scenes/districts/crane-native-player.ts';
import { EXPANSION_SCENE_ART } from '../../../scenes/districts/expansion-scene-art.ts';
import type { Desk } from '../../common/counter.ts';
import { assign } from '../../../../shared/kit/assign.ts';
import { reasonOf } from '../../../core/toast.ts';

/** The joint effort of all players to open the blocked road by lifting a container. */

const { materials, maxWorkers, securePoints, workUnits, waveSize, waveCount } = CRANE_CAMPAIGN;
const { engineerId, guardId, closedArt } = EXPANSION_ENTRY;
/**
 * Minutes and, on the next line, days, as the player reads them. The settings are in milliseconds.
 */
const WORK = CRANE_CAMPAIGN.workMs / 60_000;
const OPEN = CRANE_CAMPAIGN.openMs / DAY_MS;

interface PhaseText {
  /** Index of the current step; -1 before the first. */
  step: number;
  heading: string;
  hint: string;
}

/**
 * `PHASES` counts these from 1, so step 0 marks none of them and step 6 marks the last.
 */
const STEPS = ['เคลียร์ลาน', 'รวบรวมวัสดุ', 'ซ่อมเครน', 'ป้องกันลาน', 'ยกคอนเทนเนอร์', 'เปิดเส้นทาง'];

/**
 * The last three phases share step 6: the first five steps stay ticked while the road opens,
 * closes and is closed.
 */
const PHASES: Readonly<Record<CranePhase, PhaseText>> = {
  waiting: { step: 0, heading: 'รอเริ่มภารกิจ', hint: 'คุยกับยามเดชเพื่อเริ่มภารกิจ' },
  secure: { step: 1, heading: 'เคลียร์ลาน', hint: 'กำจัดผู้ติดเชื้อที่ท่าเรือเพื่อให้ช่างเข้าพื้นที่ได้' },
  supplies: { step: 2, heading: 'รวบรวมวัสดุ', hint: 'ส่งวัสดุให้ช่างพราว วัสดุที่ส่งจะใช้ร่วมกันทั้งเซิร์ฟเวอร์' },
  repair: {
    step: 3,
    heading: 'ซ่อมเครน',
    hint: `อยู่ใกล้ช่างพราวให้ครบ ${WORK} นาทีต่อรอบ ระหว่างซ่อมคุยและเปิดกระเป๋าได้ เดินออกจะยกเลิกรอบนั้น`,
  },
  defend: {
    step: 4,
    heading: 'ป้องกันลาน',
    hint: `ป้องกันลาน ${CRANE_CAMPAIGN.waveCount} ระลอก จำนวน ${CRANE_CAMPAIGN.waveSize} ตัว กำจัดให้หมดก่อนยกตู้`,
  },
  lifting: { step: 5, heading: 'ยกคอนเทนเนอร์', hint: 'รอเครนย้ายตู้ติดเชื้อไปยังลานกักกัน' },
  open: {
    step: 6,
    heading: 'เปิดเส้นทาง',
    hint: `ผู้รอดชีวิตที่มีต่อสู้ Lv.${CRANE_CAMPAIGN.minimumEntryLevel} เดินทางสู่ลานคลองสานได้`,
  },
  closing: { step: 6, heading: 'วางตู้ปิดทาง', hint: 'ยามปิดทางเข้าระหว่างวางตู้ ผู้ที่อยู่ด้านในยังกลับท่าเรือได้' },
  closed: { step: 6, heading: 'ปิดทางเข้า', hint: `ครบเวลาเปิดถนน ${OPEN} วันแล้ว ผู้ที่อยู่ในเมืองใหม่ยังเดินทางกลับได้` },
};

/**
 * The values of the running campaign are filled in later. `showCrane` recognises its loop by the
 * canvas element, so a replaced canvas would start a new one.
 */
const FRAME = markup`
  <section class="crane-campaign">
    <header><small class="eyebrow">ท่าเรือคลองเตย · ภารกิจส่วนรวม</small><h2>ยกตู้ เปิดถนนสู่เมือง</h2>
      <p class="muted">ทุกคนช่วยกันเปิดเส้นทาง Lv.11–20</p></header>
    <canvas width="400" height="270"></canvas>
    <p class="crane-clock muted">เป้าหมายการร่วมแรงประมาณ ${CRANE_CAMPAIGN.targetDays} วัน · ทำสำเร็จเร็วได้เมื่อช่วยกันมาก</p>
    <div class="crane-now"></div>
    <details class="card"><summary></summary><div class="crane-story"></div></details>
    <p role="status"></p>
    <footer class="dialog-actions"></footer>
  </section>`;

/**
 * Serves two kinds of keeper. With the guard the page only informs and, until the road is open,
 * leads on to the engineer. With another keeper it also offers the buttons for giving materials
 * and for repairs.
 */
export function renderCraneCampaign({ root, customer, keeper, game, leave }: Desk, campaign: CraneCampaignView): void {
  redraw(root, FRAME);
  const part = (selector: string): HTMLElement => root.querySelector<HTMLElement>(selector)!;
  const guard = keeper.id === guardId;
  const open = campaign.phase === 'open';
  redraw(
    part('.crane-now'),
    markup`${steps(campaign)}${current(campaign)}${campaign.phase === 'supplies' && supplies(campaign, customer, guard)}`,
  );
  write(part('summary'), open ? 'เรื่องราวหลังเปิดถนน' : 'เกิดอะไรขึ้นที่ท่าเรือ');
  redraw(
    part('.crane-story'),
    markup`${CRANE_NARRATIVE[open ? 'after' : 'before'].map((line) => markup`<p>${line}</p>`)}`,
  );
  // Decides both the label of the leave button and whether leaving also starts a talk with the
  // engineer, so the two can't disagree.
  const walks = guard && !open;
  redraw(
    part('footer'),
    markup`${campaign.phase === 'repair' && !guard && repairButton(campaign)}
      <button type="button" class="button-quiet" data-crane-leave>${walks ? 'ไปหาช่างพราว' : 'กลับสู่แผนที่'}</button>`,
  );
  showCrane(root.querySelector('canvas')!, part('.crane-clock'), campaign);

  press(root, '[data-crane-help]', async ({ dataset }) => {
    // Collects only the buttons that are enabled now. Releasing all of them after the answer would
    // also enable those that were disabled for lack of materials. All are held and not just the
    // pressed one, so a second contribution can't start while the first is unanswered.
    const buttons = Array.from(root.querySelectorAll<HTMLButtonElement>('[data-crane-help]:enabled'));
    const { craneHelp, item: itemType, amount } = dataset;
    const action = craneHelp as ActionOf<'expansionCommunity'>;
    for (const button of buttons) hold(button, true);
    // The revision belongs to the state this page was drawn from, so a press on an older page can
    // be recognised. The repair button has no `data-item`, so its command goes without item and
    // amount.
    const fields = { revision: campaign.revision, action, ...(itemType && { itemType, amount: Number(amount) }) };
    const result = await game.send('expansionCommunity', fields);
    for (const button of buttons) hold(button, false);
    // Looked up after the wait, as the page may have been left by then. In that case there is no
    // line and the message is dropped.
    const line = root.querySelector('.crane-campaign > [role="status"]');
    if (line) write(line, result?.ok ? 'ส่งคำสั่งแล้ว รอความคืบหน้าจากเซิร์ฟเวอร์' : (reasonOf(result) ?? ''));
  });
  // The current talk is ended on the server and the page is left before the engineer is addressed,
  // so the two interactions don't overlap.
  press(root, '[data-crane-leave]', async () => {
    await game.send('closeInteraction');
    leave();
    if (walks) await game.send('interact', { target: engineerId });
  });
}

function steps({ phase }: CraneCampaignView): Markup {
  const { step } = PHASES[phase];
  // Names count from 0 and steps from 1. In the repair phase, step 3, the names at 0 and 1 are
  // ticked and the one at 2 is current.
  return markup`<ol class="crane-steps">${STEPS.map((name, i) => {
    const done = i + 1 < step;
    return markup`<li class="${done && 'done'}"${i + 1 === step && markup` aria-current="step"`}><i aria-hidden="true">${done ? '✓' : i + 1}</i> <span>${name}</span></li>`;
  })}</ol>`;
}

/**
 * The cap keeps the bar inside its frame when the goal is exceeded: 130 of 100 gives 100%, and 30
 * of 120 gives 25%. The goal must be above 0.
 */
const bar = (value: number, goal: number): Markup =>
  markup`<div class="bar"><span style="width: ${Math.min(100, (value / goal) * 100)}%"></span></div>`;

/**
 * A count missing from the campaign is shown as 0. Callers still have to pass it, because the goal
 * comes after it.
 */
const meter = (title: string, value = 0, goal: number): Markup =>
  markup`<div class="crane-meter"><p><span>${title}</span> <b>${figure(value)} / ${figure(goal)}</b></p>${bar(value, goal)}</div>`;

/**
 * Phases without a counter give nothing. Materials are counted in `supplies`, with a bar for each
 * kind.
 */
function meters({ phase, secure, work, workers, defend, waves }: CraneCampaignView): Markup | undefined {
  if (phase === 'secure') return meter('เคลียร์ผู้ติดเชื้อ', secure, securePoints);
  if (phase === 'repair')
    return markup`${meter('รอบซ่อมที่สำเร็จ', work, workUnits)}<p class="muted">จุดซ่อมใช้งาน ${workers} / ${maxWorkers} จุด</p>`;
  if (phase === 'defend')
    return markup`${meter('ผู้ติดเชื้อที่กำจัดแล้ว', defend, waveSize)}${meter('ระลอกที่เข้าพื้นที่', waves, waveCount)}`;
  return undefined;
}

function current(campaign: CraneCampaignView): Markup {
  const { heading, hint } = PHASES[campaign.phase];
  return markup`<section class="card"><small class="eyebrow">${campaign.phase === 'open' ? 'ทุกคนทำสำเร็จแล้ว' : 'ภารกิจขณะนี้'}</small>
    <h3>${heading}</h3><p>${hint}</p>${meters(campaign)}</section>`;
}

const supplies = ({ donated }: CraneCampaignView, self: SelfState, guard: boolean): Markup => markup`
  <section class="card"><h3>วัสดุสำหรับเครนและทีมช่าง</h3><ul class="crane-supplies">${Object.entries(materials).map(
    ([type, needed]) => {
      const given = donated[type] ?? 0;
      const held = craneGifts(self, type).length;
      const amount = Math.min(MOST_AT_ONCE, held, needed - given);
      const label = given >= needed ? 'ครบแล้ว' : held ? `ส่ง ${amount}` : 'ไม่มีวัสดุ';
      return markup`<li>${itemIcon(type)}<div><b>${itemName(type)}</b>
        <small class="muted">ส่งแล้ว ${figure(given)} / ${figure(needed)} · ในกระเป๋า ${figure(held)}</small>${bar(given, needed)}</div>
      ${
        !guard &&
        markup`<button type="button" class="button" data-key="give-${type}" data-crane-help="donate" data-item="${type}" data-amount="${amount}"${flag('disabled', amount < 1)}>${label}</button>`
      }</li>`;
    },
  )}</ul></section>`;

/**
 * A set `workUntil` disables the button and changes its label to say that repairs are under way.
 * When all places are taken it is only disabled.
 */
const repairButton = ({ workers, workUntil }: CraneCampaignView): Markup =>
  markup`<button type="button" class="button" data-crane-help="work"${flag('disabled', workUntil || workers >= maxWorkers)}>${
    workUntil ? 'กำลังซ่อมเครน…' : `ช่วยซ่อมเครน · ${WORK} นาที`
  }</button>`;

// The picture and the clock

interface Shown {
  /**
   * Replaced at each render while the loop goes on, so frames read it through the entry and not
   * from an argument.
   */
  campaign: CraneCampaignView;
  /** The page's time when the campaign's state arrived. */
  seenAt: number;
  preview?: Preview;
  /**
   * The motion for which the running loop was started. A different value means that its frame rate
   * no longer fits.
   */
  moving?: boolean;
}

const shown = new WeakMap<HTMLCanvasElement, Shown>();
/**
 * Shared by all canvases. Until it has loaded, the loops draw a still picture.
 */
let clip: CraneClip | undefined;

/** Animates the crane, one loop per canvas, at full speed only while it moves. */
function showCrane(canvas: HTMLCanvasElement, clock: HTMLElement, campaign: CraneCampaignView): void {
  let view = shown.get(canvas);
  // The entry is created once and then changed in place, because a running loop holds on to this
  // very object.
  if (!view) shown.set(canvas, (view = { campaign, seenAt: 0 }));
  assign(view, { campaign, seenAt: performance.now() });
  const { moving } = cranePose(campaign, campaign.serverTime);
  // The running loop picks up the new campaign from the entry and needs only a fresh frame. If the
  // motion has changed, it is stopped first, as two loops would otherwise draw on one canvas.
  if (view.preview && view.moving === moving) return view.preview.invalidate();
  view.preview?.stop();
  view.moving = moving;
  const mine = view;
  const ctx = canvas.getContext('2d')!;
  const blockade = new Image();
  const preview = startPreviewFrames(
    canvas,
    () => {
      // Adds the time since the state arrived to the server's time: a state of 1,000,000 seen
      // 2,500 ms ago is drawn as 1,002,500. Only a difference of the page's own time is used, so a
      // wrong clock on the device does no harm.
      const { position, remainingMs } = cranePose(
        mine.campaign,
        mine.campaign.serverTime + performance.now() - mine.seenAt,
      );
      if (clip) drawCraneNative(ctx, clip, position, canvas.width, canvas.height);
      else if (blockade.complete && blockade.naturalWidth) {
        ctx.clearRect(0, 0, canvas.width, canvas.height);
        ctx.imageSmoothingEnabled = false;
        ctx.drawImage(blockade, 72, 7, 256, 256);
      }
      write(clock, timeLine(mine.campaign.phase, position, remainingMs));
    },
    { fps: moving ? 30 : 1 },
  );
  mine.preview = preview;
  // With the clip at hand, the still picture isn't requested at all.
  if (clip) return;
  // At one frame per second the picture could appear up to a second late, so its arrival asks for
  // a frame.
  blockade.onload = preview.invalidate;
  blockade.src = EXPANSION_SCENE_ART[`building.${closedArt}`]!.path;
  loadCraneNative().then(
    (loaded) => {
      clip = loaded;
      preview.invalidate();
    },
    // Without the animation the still picture is enough.
    () => undefined,
  );
}

/**
 * Seconds are rounded up, so the count reaches 0 only when the time is really over. In the open
 * phase 93,784,000 ms become 93,784 seconds, shown as 1 day, 2 hours and 3 minutes. Phases before
 * the lifting have no countdown and get the general plan.
 */
function timeLine(phase: CranePhase, position: number, remainingMs: number): string {
  const s = Math.ceil(remainingMs / 1000);
  const minutes = Math.floor((s % 3600) / 60);
  if (phase === 'lifting') return `ยกตู้ขึ้น ${Math.floor(position * 100)}% · เหลือ ${minutes} นาที ${s % 60} วินาที`;
  if (phase === 'open')
    return `เปิดทางแล้ว · เหลือ ${Math.floor(s / 86_400)} วัน ${Math.floor((s % 86_400) / 3600)} ชม. ${minutes} นาที`;
  if (phase === 'closing' || phase === 'closed') return 'ปิดทางเข้า · ผู้ที่อยู่ในเมืองใหม่ยังเดินทางกลับได้';
  return `ร่วมแรงประมาณ ${CRANE_CAMPAIGN.targetDays} วัน · ยกตู้ ${CRANE_CAMPAIGN.liftMs / 60_000} นาที · เปิดทาง ${OPEN} วัน`;
}

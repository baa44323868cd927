/*
 * Lets the guard and the mechanic at the port, and the man on the roof, tell their story and then
 * draws a page of details into the same root. Each teller builds the options of a conversation
 * from the keeper and the current stage, and `converse` plays it before running the callback that
 * draws the page and binds its buttons. At the port, the counter decides on every render whether
 * the players' joint campaign or the customer's own quest record supplies the stage. The buttons
 * then close the interaction, walk on to the next person or start the same talk again.
 */
import { DAY_MS } from '../../../shared/economy/thai-day.ts';
import { CRANE_CAMPAIGN } from '../../../shared/districts/expansion-community.ts';
import type { CraneCampaignView } from '../../../shared/districts/expansion-community.ts';
import {
  EXPANSION_ENTRY,
  type RouteGateStage,
  routeGateState,
} from '../../../shared/districts/expansion-route-gate.ts';
import type { RouteGateRecord } from '../../../shared/types/quests.ts';
import { EXPANSION_CITY_NPC_ART } from '../../scenes/districts/expansion-city-npc-art.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { EXPANSION_SCENE_ART } from '../../scenes/districts/expansion-scene-art.ts';
import { type ConversationOptions, disposeNpcDialogue, renderNpcDialogue } from '../common/talk/medic-dialogue.ts';
import { voiceOf } from '../../audio/medic-voice.ts';
import type { Counter, Desk } from '../common/counter.ts';

/** People who tell about the road to Bang Phlat: guard and mechanic at the port, and the man on the roof. */

/** The panel about the joint effort of all players to open the road, shown after the conversation. */
export type CampaignPanel = (desk: Desk, campaign: CraneCampaignView) => void;

/**
 * `questId` serves twice: it is the topic id of the conversation about the road and the key of the
 * customer's record in `quest`.
 */
const { story, guardId, engineerId, questId, requiredThreats, closedArt, openArt } = EXPANSION_ENTRY;

/**
 * Built once when the module loads, so the level in it is the one `EXPANSION_ENTRY` holds at that
 * moment.
 */
const TOO_EARLY = `ถนนเส้นนี้ยังโหดเกินไปสำหรับคุณตอนนี้ กลับมาเมื่อชำนาญการต่อสู้ถึง Lv.${EXPANSION_ENTRY.minimumLevel} เถอะ`;

/** Shows a conversation and then calls `after`, whose content stays until the next visit. */
function converse(
  { root, game, customer }: Desk,
  topic: { id: string; status: string },
  options: ConversationOptions,
  after: () => void,
): void {
  // `after` goes to the dialogue as its callback. If the dialogue returns a falsy value, `after`
  // is run here instead, so the customer still reaches the page behind the conversation.
  if (!renderNpcDialogue(root, customer, topic, undefined, after, voiceOf(game), options)) after();
}

/** Ends the conversation and optionally walks to the next person. */
async function goOn({ game, leave }: Desk, target?: string): Promise<void> {
  // Awaited before anything else, so that the old interaction is closed before a new one is asked
  // for. If this request rejects, the panel is not left and nobody else is approached.
  await game.send('closeInteraction');
  // Leaving comes before the next `interact`, so the old panel is given up first and is not taken
  // for the one of the next person.
  leave();
  // Without a target the walk ends here and the player is back in the world.
  if (target) await game.send('interact', { target });
}

/**
 * The key must exist in `EXPANSION_SCENE_ART`: an unknown one throws on `.path` while the options
 * are still being built, before anything is drawn.
 */
const pictureOf = (key: string): string => EXPANSION_SCENE_ART[key]!.path;

/**
 * The talk on the roof depends on no quest or campaign, so its lines are the same at each visit.
 * The portrait is looked up by the keeper's id, which therefore needs an entry in
 * `EXPANSION_CITY_NPC_ART`.
 */
function tellOfRoof(desk: Desk): void {
  const { root, game, keeper } = desk;
  const options: ConversationOptions = {
    name: 'ลุงวิธาน',
    subtitle: 'ผู้เฝ้าวิทยุบนดาดฟ้า',
    header: 'ตึกจุดเซฟบางพลัด',
    location: 'ดาดฟ้าตึกจุดเซฟ · Safe Zone',
    portrait: EXPANSION_CITY_NPC_ART[keeper.id]!.path,
    lines: [
      'คืนที่ไฟดับทั้งเขต ลุงแบกวิทยุขึ้นมาบนนี้ กะจะฟังแค่คืนเดียว ผ่านมาจนถ่านหมดไปสามลังแล้ว',
      'มองลงไปสิ นั่นชุมชนบางพลัด โรงพยาบาลเก่ากับตึกแถวยังมีผู้ติดเชื้อเดินอยู่เต็มซอย',
      'อย่าสับสนล่ะ ดาดฟ้านี้กับดาดฟ้าโรงพยาบาลเป็นคนละที่ ทางขึ้นของโรงพยาบาลอยู่ในตึกเขาเอง',
      'เช็กยา อาหาร กับอาวุธก่อนลงบันไดหนีไฟ เหนื่อยก็กลับไปนอนชั้น 4 ลุงฟังวิทยุอยู่ตรงนี้ ไม่ไปไหน',
    ],
    detailLabel: 'ดูทางขึ้นลง',
    nextLabel: 'ดูทางขึ้นลง →',
  };
  // The topic's id and status are constants here, unlike at the port, where the status follows the
  // stage of the road.
  converse(desk, { id: 'bangphlat-roof-story', status: 'available' }, options, () => {
    redraw(
      root,
      markup`<section class="expansion-counter">
        <h2>ลุงวิธาน · ดาดฟ้าตึกจุดเซฟ</h2>
        <p>บันไดฝั่งนี้ลงไปชั้น 4 มีเตียงให้พัก ส่วนบันไดหนีไฟอีกฝั่งลงสู่ถนนชุมชนบางพลัด จะขึ้นดาดฟ้าโรงพยาบาลต้องเข้าทางตึกโรงพยาบาลเอง</p>
        <button type="button" class="button" data-travel data-enter>กลับไปเดินทาง</button>
        <button type="button" class="button-quiet" data-again>ฟังเรื่องอีกครั้ง</button>
      </section>`,
    );
    // No target is given, so this closes the interaction and leaves the panel.
    press(root, '[data-travel]', () => goOn(desk));
    // Closes the interaction and opens it again with the same keeper. `leave` is not called in
    // between, unlike in `goOn`.
    press(root, '[data-again]', async () => {
      await game.send('closeInteraction');
      await game.send('interact', { target: keeper.id });
    });
  });
}

/**
 * The first three lines are the same in both states; just the last one depends on whether the road
 * is open.
 */
const guardLines = (open: boolean): string[] => [
  'ผมเดช เฝ้าถนนเส้นนี้อยู่ คนเดียวกันไม่ไหวหรอก ต้องให้ทุกคนช่วยเคลียร์ท่าเรือ',
  'วิทยุบอกว่าผู้รอดชีวิตรวมตัวกันที่ศูนย์พักพิงในตึกบางพลัด มีที่นอน มีร้านเสบียง มีช่างครบ',
  'จากท่าเรือไปตึกบางพลัดต้องผ่านหกเขต เปิดแผนที่ดูเส้นทางไว้ก่อน อย่าไปถามทางซอมบี้',
  open
    ? `ตอนนี้ถนนเปิดแล้ว ใครชำนาญการต่อสู้ Lv.${EXPANSION_ENTRY.minimumLevel} ขึ้นไปผ่านได้ เตรียมอาหาร ยา กับอุปกรณ์ไปให้ครบ`
    : 'แต่ตู้คอนเทนเนอร์ยังขวางถนนอยู่ ไปคุยกับช่างเครน แล้วช่วยกันซ่อมเถอะ',
];

/**
 * The spans are divided into days and minutes without rounding, so they should be whole multiples:
 * a `liftMs` of 300,000 reads as 5, one of 90,000 would read as 1.5.
 */
const craneLines = (open: boolean): string[] => [
  'พราวค่ะ ดูแลเครนตัวนี้ ช่วยกันพวกติดเชื้อออกจากเครื่องจักรให้หน่อย มันชอบเคี้ยวสายไฟ',
  'ตอนตู้ตก ท่อไฮดรอลิกกับสายไฟขาดหมด ต้องเคลียร์ลาน ส่งวัสดุ ซ่อม แล้วกันพวกมันไว้ตอนทดสอบ',
  open
    ? `ตู้ยกขึ้นแล้ว ถนนเปิดให้ ${CRANE_CAMPAIGN.openMs / DAY_MS} วัน รีบใช้นะ ฉันไม่อยากวางมันลงเหมือนกัน`
    : `ครบทุกขั้นเมื่อไร เครนจะยกตู้ใน ${CRANE_CAMPAIGN.liftMs / 60_000} นาที แล้วถนนก็เปิด`,
];

/**
 * Endings of eight picture paths, `/talk/0.png` to `/talk/7.png`. The person's id is put in front
 * where they are used, so both people need all eight. At 180 ms a frame, one round takes 1440 ms.
 */
const TALKING = Array.from({ length: 8 }, (_, i) => `/talk/${i}.png`);

/**
 * Tells the story while there is a campaign. Its phase belongs to all players, so the customer's
 * own quest record and level play no part in the lines chosen here.
 */
function tellOfCampaign(desk: Desk, campaign: CraneCampaignView, panel: CampaignPanel): void {
  const { id, label } = desk.keeper;
  // Whoever is not the guard is treated as the mechanic, so a third keeper at this counter would
  // speak her lines under their own label.
  const guard = id === guardId;
  const open = campaign.phase === 'open';
  const options: ConversationOptions = {
    name: label,
    subtitle: guard ? 'ยามเฝ้าทาง · ข่าวผู้รอดชีวิต' : 'ช่างเครน · งานซ่อมส่วนรวม',
    header: 'ท่าเรือคลองเตย',
    location: 'ด่านขนส่ง',
    portrait: pictureOf(`expansion.npc.${id}`),
    frames: TALKING.map((frame) => `/assets/port-npc-native-v1/${id}${frame}`),
    frameMs: 180,
    lines: guard ? guardLines(open) : craneLines(open),
    detailLabel: guard ? 'ดูเส้นทางและความคืบหน้า' : 'ช่วยซ่อมเครน',
    nextLabel: 'ดูรายละเอียด →',
  };
  // The phase is the topic's status. The panel gets the campaign as it was when the conversation
  // began, not one read again at its end.
  converse(desk, { id: `port-story-${id}`, status: campaign.phase }, options, () => panel(desk, campaign));
}

/** Whether kills at the port count. */
const isClearing = (stage: RouteGateStage): boolean => stage === 'blocked' || stage === 'clear-threats';

/**
 * Picks the lines by stage, and the order of the checks matters: a level that is too low comes
 * first and silences both people's stories, then comes the clearing of the port, and what is left
 * counts as cleared. At `repair-crane`, for example, the guard says his first two lines and then
 * `story.ready`.
 */
function ownLines(guard: boolean, stage: RouteGateStage): readonly string[] {
  if (stage === 'level-locked') return [TOO_EARLY];
  const open = stage === 'open';
  if (isClearing(stage))
    return guard ? [...story.guard, story.briefing] : ['พวกมันยังเดินอยู่รอบตู้ควบคุม เคลียร์ให้ก่อนนะ แล้วฉันจะซ่อมเครนให้'];
  // The second half of the guard's story asks for what has been done by now.
  if (guard) return [...story.guard.slice(0, 2), open ? story.open : story.ready];
  // The mechanic has a single line here; once the road is open, both texts are joined in it.
  return [open ? `${story.ready} · ${story.open}` : story.ready];
}

/** Without a campaign each player opens the road for themselves. */
function tellOfRoad(desk: Desk): void {
  const { customer, keeper } = desk;
  const guard = keeper.id === guardId;
  // Worked out once and passed on to both the lines and the page, so the two cannot disagree even
  // if the customer's quest changes during the talk.
  const stage = routeGateState(customer.quest, customer.level);
  const options: ConversationOptions = {
    name: guard ? 'ยามเดช' : 'ช่างพราว',
    subtitle: guard ? 'ผู้เฝ้าด่านขนส่ง' : 'ช่างซ่อมเครน',
    header: 'ท่าเรือคลองเตย',
    location: 'ด่านขนส่ง · ทางเข้าสู่เมืองชั้นใน',
    portrait: pictureOf(`expansion.npc.${keeper.id}`),
    lines: ownLines(guard, stage),
    detailLabel: 'ดูทางเข้าและเป้าหมาย',
    nextLabel: 'ดูทางเข้าและเป้าหมาย →',
  };
  // Using the stage as status makes the topic differ from one step of the quest to the next.
  converse(desk, { id: questId, status: stage }, options, () => showRoad(desk, stage));
}

/**
 * Labels of the travel button. Stages without an entry get the text about going back to clear the
 * port, which `road` supplies as a fallback.
 */
const TRAVEL: Partial<Record<RouteGateStage, string>> = {
  open: 'กลับไปเดินทาง',
  'level-locked': 'กลับไปเดินทาง',
  'repair-crane': 'ไปให้ช่างพราวซ่อมเครน',
};

function showRoad(desk: Desk, stage: RouteGateStage): void {
  const { root, game, keeper } = desk;
  // A customer without a quest record, or without this quest in it, gets an empty record, which
  // `road` counts as zero kills.
  redraw(root, road(stage, desk.customer.quest?.[questId] ?? {}));
  // Just the repair stage sends the player on to a person, in line with the button's label; in the
  // other stages the button ends the visit.
  press(root, '[data-travel]', () => goOn(desk, stage === 'repair-crane' ? engineerId : undefined));
  press(root, '[data-again]', () => game.send('interact', { target: keeper.id }));
}

function road(stage: RouteGateStage, { threatsCleared = 0 }: RouteGateRecord): Markup {
  const open = stage === 'open';
  // Capped so that extra kills don't show: with 10 required and 14 cleared the page says 10 / 10.
  const cleared = Math.min(requiredThreats, threatsCleared);
  // The level is checked before the count, so a player whose level is too low sees the level
  // needed and not the kills.
  const standing = open
    ? 'ซ่อมเครนและยกตู้สินค้าเปิดทางแล้ว'
    : stage === 'level-locked'
      ? `ต้องมีความชำนาญต่อสู้ Lv.${EXPANSION_ENTRY.minimumLevel}`
      : `เคลียร์ซอมบี้ท่าเรือ ${cleared} / ${requiredThreats} ตัว`;
  // The paragraph on how kills count appears during the clearing stages; otherwise `false` is
  // handed to `markup` in its place.
  return markup`
    <section class="expansion-city-service">
      <h2>เส้นทางสู่ลานคลองสาน</h2>
      <p role="status">${standing}</p>
      <img class="blockade-picture" src="${pictureOf(`building.${open ? openArt : closedArt}`)}"
        alt="${open ? 'เครนยกตู้สินค้าออกจากเส้นทาง' : 'ตู้สินค้าถล่มปิดถนน'}" />
      ${isClearing(stage) && markup`<p>กำจัดซอมบี้ธรรมดาท่าเรือ ${requiredThreats} ตัว โดยต้องได้สิทธิ์จากการร่วมต่อสู้ แล้วกลับมาหาช่างพราว</p>`}
      <button type="button" class="button" data-travel data-enter>${TRAVEL[stage] ?? 'กลับไปเคลียร์ท่าเรือ'}</button>
      <button type="button" class="button-quiet" data-again>ฟังเรื่องอีกครั้ง</button>
    </section>`;
}

/**
 * Ties every counter made here to the disposal of the dialogue, so leaving in the middle of a talk
 * ends it too.
 */
const storyCounter = (render: Counter['render']): Counter => ({ render, leave: disposeNpcDialogue });

export const ROOF_WATCH = storyCounter(tellOfRoof);

/** The counter of both people at the port, with the campaign's panel if there is a campaign. */
export const portStory = (panel?: CampaignPanel): Counter =>
  storyCounter((desk) => {
    // Read at each render, so the counter changes over when a campaign appears or goes away.
    // Without a panel to show it, a campaign is ignored and the customer's own road is told.
    const campaign = desk.game.state!.expansionCommunity;
    if (campaign && panel) tellOfCampaign(desk, campaign, panel);
    else tellOfRoad(desk);
  });

/*
 * Draws the panel of a quest giver as a conversation with pictures, followed by the details of the
 * quest with a button to accept it or hand it in. Each container has one view record, which is
 * updated in place while the giver stays the same, so pictures, running downloads and button
 * handlers all share it. Drawing starts from that record: it shows the conversation, the details,
 * or a waiting message while the pictures load. If loading fails, the player can try again or read
 * the details without a conversation. Containers should be disposed when the panel goes, which
 * ends the dialogue and makes late downloads irrelevant.
 */
import { playerProgression } from '../../../shared/body/town.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { own } from '../../../shared/kit/own.ts';
import { dojoDialogue } from '../../../shared/story/dojo-dialogue.ts';
import { DOJO_GIVERS, DOJO_QUESTS, DOJO_STORY_NAME } from '../../../shared/story/dojo-quests.ts';
import { dojoStoryNpc } from '../../../shared/story/dojo-story-npcs.ts';
import { FACTORY_QUESTS } from '../../../shared/story/factory-story.ts';
import type { Send } from '../../../shared/types/commands.ts';
import type { QuestEntry } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { redrawSteadily, toTop } from '../../kit/drawing/focus.ts';
import { type ConversationArt, loadDojoConversationArt } from '../common/talk/giver-art.ts';
import { disposeNpcDialogue, renderNpcDialogue } from '../common/talk/medic-dialogue.ts';
import type { Voice } from '../../audio/medic-voice.ts';
import { rewards, sentences, steps } from './quest-markup.ts';
import { mapName, storyQuestDescription } from './story-description.ts';
import { goesOnWith, type Phase, PHASE_NAMES, phaseOf, storyTalk, storyWith } from './story-phases.ts';

export { dojoNames } from './story-phases.ts';

/** Givers of story quests: first a conversation, then the objectives and rewards. */

export interface StoryOptions {
  voice?: Voice;
}

/**
 * What is known about one container. The record is changed rather than replaced, so handlers and a
 * running fetchArt that hold it see the newest player and options.
 */
interface View {
  giver: string;
  player: SelfState;
  send: Send;
  options: StoryOptions;
  art?: ConversationArt;
  loading: boolean;
  /** The details are shown without a conversation, as its pictures are missing. */
  withoutTalk?: boolean;
}

/**
 * Besides storing the record, this map tells whether a record is still current: fetchArt compares
 * the entry with the one it started with. Weak keys let removed containers be collected.
 */
const views = new WeakMap<Element, View>();

export function renderDojoQuest(
  container: HTMLElement,
  player: SelfState,
  send: Send,
  giver: string,
  options: StoryOptions = {},
): void {
  let view = views.get(container);
  // With the same giver the art and the loading flag survive, so a new state of the player starts
  // no second download. Another giver ends the old dialogue and gets a fresh record.
  if (view?.giver === giver) {
    // A new interaction revision means that the player has come to talk again, so the choice to
    // see only details is dropped.
    if (view.player.interaction?.revision !== player.interaction?.revision) view.withoutTalk = false;
    assign(view, { player, send, options });
  } else {
    disposeNpcDialogue(container);
    views.set(container, (view = { giver, player, send, options, loading: false }));
    container.dataset.dojoConversation = giver;
  }
  draw(container, view);
}

/**
 * While pictures are loading and no details are wanted, none of the branches applies and the
 * waiting message simply stays.
 */
function draw(container: HTMLElement, view: View): void {
  if (view.withoutTalk) {
    showDetails(container, view);
    // The pictures are still fetched behind the details, so that going back to the conversation
    // can work later.
    if (!view.art && !view.loading) void fetchArt(container, view);
  } else if (view.art) talk(container, view, view.art);
  else if (!view.loading) {
    redraw(container, waiting(view.giver));
    void fetchArt(container, view);
  }
}

async function fetchArt(container: HTMLElement, view: View): Promise<void> {
  // Set before the first await, so that a redraw in the meantime doesn't start another download.
  view.loading = true;
  // A failed download becomes undefined here; the caller doesn't wait for this promise, so a
  // rejection would otherwise go unhandled.
  const art = await loadDojoConversationArt(view.giver).catch(() => undefined);
  view.loading = false;
  // While waiting, the container may have been given to another giver, disposed or taken out of
  // the page. The result then belongs to nobody and must not be drawn over newer content.
  if (views.get(container) !== view || !container.isConnected) return;
  view.art = art;
  // The player is reading the details. The art is kept for later, but neither a conversation nor a
  // failure message may replace them.
  if (view.withoutTalk) return;
  if (art) draw(container, view);
  else showFailure(container, view);
}

const nameOf = (giver: string): string => own(DOJO_GIVERS, giver)?.name ?? '';

const waiting = (giver: string): Markup => markup`
  <div class="story-wait" role="status"><strong>${nameOf(giver)}</strong><p>กำลังเตรียมบทสนทนา…</p></div>`;

function showFailure(container: HTMLElement, view: View): void {
  redraw(
    container,
    markup`<div class="story-wait" role="alert">
      <strong>${nameOf(view.giver)}</strong>
      <p>โหลดภาพไม่สำเร็จ</p>
      <button type="button" class="button" data-story="again" data-enter>ลองอีกครั้ง</button>
      <button type="button" class="button-quiet" data-story="details">ดูภารกิจ</button>
    </div>`,
  );
  // At this point there is no art and nothing is loading, so draw goes back to the waiting message
  // and fetches again.
  press(container, '[data-story="again"]', () => draw(container, view));
  press(container, '[data-story="details"]', () => {
    // This flag outlives the press: later redraws with new player states keep showing the details
    // until the player goes back to talk or the interaction gets a new revision.
    view.withoutTalk = true;
    draw(container, view);
  });
}

/**
 * Asked only when the giver has no role as a story NPC; givers missing here as well get the
 * general subtitle in talk.
 */
const ROLES: Readonly<Record<string, string>> = { medic: 'แพทย์ประจำศูนย์พักพิง' };

/**
 * Shows what storyTalk chose for this player and giver. The phase is passed on to the details, so
 * they quote the same stage of the story as the conversation that led there.
 */
function talk(container: HTMLElement, view: View, art: ConversationArt): void {
  const { giver, player, options } = view;
  const { phase, episode, lines } = storyTalk(player, giver);
  const after = (): void => showDetails(container, view, phase);
  const talking = renderNpcDialogue(
    container,
    player,
    { id: episode.id, status: phase },
    undefined,
    () => {
      // The scroll position is reset only here, when the player finishes the conversation. The
      // direct call at the end of talk leaves it alone, since that one also runs on plain redraws.
      after();
      toTop(container);
    },
    options.voice,
    {
      name: nameOf(giver),
      subtitle: dojoStoryNpc(giver)?.role ?? own(ROLES, giver) ?? 'ผู้รักษาผนึกสำนักดาบ',
      location: mapName(own(DOJO_GIVERS, giver)?.mapId ?? ''),
      header: `บทที่ ${episode.storyChapter ?? 1} · ตอน ${episode.chapter}/${episode.episodeCount ?? DOJO_QUESTS.length} · ${PHASE_NAMES[phase]}`,
      className: 'dojo-vn',
      lines,
      nextLabel: 'ดูเป้าหมายและรางวัล →',
      detailLabel: phase === 'before' ? 'กดรับเควส · ดูรายละเอียด →' : 'ดูภารกิจ · เป้าหมายและรางวัล',
      ...art,
      watchDetach: true,
    },
  );
  // A falsy result means that no conversation is on display, so the details have to fill the
  // container at once.
  if (!talking) after();
}

/**
 * The details with a way back. Without a phase, as after failed pictures, drawDetails works it out
 * itself.
 */
function showDetails(container: HTMLElement, view: View, phase?: Phase): void {
  drawDetails(
    container,
    view,
    phase,
    markup`
    <button type="button" class="button-quiet quest-back" data-story="talk">← กลับไปคุย</button>`,
  );
  press(container, '[data-story="talk"]', () => {
    // The dialogue is ended first, so that draw begins it anew. If the pictures are still loading,
    // draw leaves the container alone and fetchArt shows the conversation or the failure when it
    // finishes.
    disposeNpcDialogue(container);
    view.withoutTalk = false;
    draw(container, view);
    toTop(container);
  });
}

/**
 * The details alone, with no view record, no pictures and no button back to a conversation. The
 * caller may set the phase of the quoted line.
 */
export function renderDojoQuestDetails(
  container: HTMLElement,
  player: SelfState,
  send: Send,
  giver: string,
  { phase }: { phase?: Phase } = {},
): void {
  drawDetails(container, { player, send, giver }, phase);
}

function drawDetails(
  container: HTMLElement,
  { player, send, giver }: Pick<View, 'player' | 'send' | 'giver'>,
  phase: Phase | undefined,
  back?: Markup,
): void {
  // `current` may belong to somebody else, while `completed` is the last episode handed in to this
  // giver.
  const { current, completed, past } = storyWith(player, giver);
  // Only an episode of this giver can be accepted or handed in here. For any other, elsewhere
  // tells where the story goes on.
  const open = current?.giverId === giver ? current : undefined;
  const body = open
    ? task(open, phase ?? phaseOf(player, giver, open), playerProgression(player).level)
    : elsewhere(current, completed);
  // The receipt stands above the task while it is the newest in the whole story, and below once a
  // later episode is done. If this giver's episode 3 was the last one completed, its receipt comes
  // first; after somebody else's episode 4 it moves to the bottom.
  const done = completed && receipt(completed);
  redrawSteadily(
    container,
    markup`${back}<article class="quest-details">${!past && done}${body}${past && done}</article>`,
  );
  if (!open) return;
  // Any status but 'available' maps to handing in. An episode still under way doesn't get that
  // far, because task disables its button.
  const command = open.status === 'available' ? 'questAccept' : 'questTurnIn';
  press(container, '[data-episode]', (button) =>
    busy(button, async () => {
      const result = await send(command, { questId: open.id });
      // The panel may have been redrawn during the request. An answer to a button that is gone is
      // not written into the new content; a success clears an earlier error.
      const notice = button.isConnected && container.querySelector('[data-notice]');
      if (notice) notice.textContent = result?.error ?? '';
    }),
  );
}

const speech = ({ id, giver }: QuestEntry, phase: Phase): Markup => markup`
  <blockquote data-dojo-dialogue="${phase}" data-dojo-dialogue-quest="${id}">
    <strong>${giver}</strong><p>${dojoDialogue(id, phase)}</p>
  </blockquote>`;

const numbered = ({ chapter, episodeCount }: QuestEntry): string => `ตอน ${chapter}/${episodeCount}`;

const receipt = (episode: QuestEntry): Markup => markup`
  <section class="quest-receipt">
    <h4>ส่งสำเร็จแล้ว · ${numbered(episode)} · ${episode.name}</h4>
    ${speech(episode, 'completed')}
    <p class="quest-done">รับรางวัลแล้ว · ภารกิจนี้ส่งซ้ำไม่ได้</p>
  </section>`;

/**
 * What to show when this giver has no episode in hand: the next giver if the story continues, else
 * a closing text. The closing of the first chapter also serves givers without any completed
 * episode. The counts repeat the table's length on both sides, as nothing is left to do by then.
 */
function elsewhere(current: QuestEntry | undefined, completed: QuestEntry | undefined): Markup {
  if (current) return closing(`${current.storyName} · ${numbered(current)}`, goesOnWith(current));
  if (completed?.storyChapter === 2)
    return closing(
      `เสียงสุดท้ายจากโรงงาน · ${FACTORY_QUESTS.length}/${FACTORY_QUESTS.length}`,
      'ทีมช่วยเหลือพร้อมแล้ว · ดันเจี้ยนหัวใจเหล็กบางพลัดยังไม่เปิด',
    );
  return closing(
    `${DOJO_STORY_NAME} · ${DOJO_QUESTS.length}/${DOJO_QUESTS.length}`,
    'คุณปลดปล่อยอาคุมะแล้ว ครูเคนจะรักษาสำนักเป็นที่พักของผู้รอดชีวิตต่อไป · รับรางวัลครบแล้ว',
  );
}

const closing = (heading: string, text: string): Markup => markup`<h2>${heading}</h2><p>${text}</p>`;

function task(episode: QuestEntry, phase: Phase, level: number): Markup {
  const { id, status, giver, storyName } = episode;
  const minLevel = Number(episode.minLevel);
  // Leave out what the giver has just said.
  const said = dojoDialogue(id, phase);
  // Some descriptions can equal the spoken line word for word. The comparison is exact, so a text
  // that differs by one character is shown in addition.
  const explained = storyQuestDescription(episode).filter((text) => text !== said);
  // The level counts for handing in too. With a minimum of 5, a player at level 4 gets a disabled
  // button and the line naming the level, even if the episode is ready.
  const allowed = level >= minLevel && (status === 'available' || status === 'ready');
  return markup`
    <span class="eyebrow">${storyName as string} · ${numbered(episode)}</span>
    <h2>${episode.name}</h2>
    ${speech(episode, phase)}
    ${!!explained.length && sentences(explained)}
    <p class="muted">Lv.${minLevel} ขึ้นไป · ทำครั้งเดียว · รับรางวัลที่ ${giver}</p>
    ${steps(episode.objectives)}
    ${rewards('รางวัลเมื่อสำเร็จ', episode.rewards)}
    <p class="muted">ไอเท็มรางวัลส่งต่อได้ตามกติกาไอเท็ม · เป้าหมายกำจัด/ความชำนาญ/ผ่านดันเริ่มนับหลังรับ · วัสดุส่งจากสัมภาระและถูกใช้เมื่อรับรางวัล</p>
    ${level < minLevel && markup`<p class="quest-barred" role="status">ต้องมีระดับต่อสู้ ${minLevel} ก่อน</p>`}
    <button type="button" class="button" data-episode="${id}" data-enter${flag('disabled', !allowed)}>${
      status === 'available' ? 'กดรับเควส' : status === 'ready' ? 'ส่งภารกิจและรับรางวัล' : 'กำลังทำภารกิจ'
    }</button>
    <p class="error-line" role="status" data-notice></p>`;
}

export function disposeDojoConversations(root: HTMLElement): void {
  // The root is included because it can be a conversation's container itself, and querySelectorAll
  // finds only descendants.
  for (const element of [root, ...root.querySelectorAll<HTMLElement>('[data-dojo-conversation]')]) {
    disposeNpcDialogue(element);
    // With its record gone, a download still running for this element fails the check in fetchArt
    // and draws nothing.
    views.delete(element);
    delete element.dataset.dojoConversation;
  }
}

/** The panel of characters who only give story quests. */
export function renderDojoStoryNpc(
  container: HTMLElement,
  player: SelfState,
  send: Send,
  close: () => void,
  voice?: Voice,
): void {
  const npc = dojoStoryNpc(player.interaction?.id);
  // The giver is looked up by the player's current interaction, so without one, or with a
  // character outside the story, only this message appears.
  if (!npc) return void redraw(container, markup`<p>ไม่พบผู้ให้ภารกิจ</p>`);
  const outdoors = 'จุดเฝ้าภารกิจกลางแจ้ง · NPC ช่วยตีซอมบี้ที่เข้าใกล้ · ผู้เล่นยังอยู่ในพื้นที่ต่อสู้';
  // `renderDojoQuest` draws the slot; the markup around it changes only with the giver.
  const shell = markup`
    <div data-story-slot="${npc.id}"></div>
    <footer class="quest-foot">
      <p class="muted">${npc.outdoor ? outdoors : 'จุดพักภารกิจในอาคาร · ปลอดภัยจากซอมบี้'}</p>
      <button type="button" class="button-quiet" data-leave data-enter>ปิดหน้าต่าง</button>
    </footer>`;
  redraw(container, shell);
  press(container, '[data-leave]', () => {
    // The conversations are ended before the panel closes, while their elements can still be found
    // under the container.
    disposeDojoConversations(container);
    close();
  });
  // The slot exists only after the shell was drawn, so this call has to come last.
  renderDojoQuest(container.querySelector<HTMLElement>('[data-story-slot]')!, player, send, npc.id, { voice });
}

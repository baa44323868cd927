/*
 * Maps action names to the functions that carry them out. A handler gets the journal, the button's
 * data as strings and the region; it changes the shared view and redraws, sends a command through
 * dispatch, or does both. Small builders make the common kinds: set for changes of the view, and
 * command for requests, with role, progress and radio on top of it. Unsaved builds stay in
 * view.buildDrafts under their role's id until applyBuild succeeds or a preset is loaded.
 */
import type { ActionOf, CommandResult, Fields, Wish, Wishes } from '../../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { translate } from '../../../language/i18n.ts';
import type { BuildDraftConfig, JournalTab, JournalView } from './journal-view.ts';
import { radioHandoffRequest, radioStartRequest, radioWorkRequest } from '../radio/radio-requests.ts';
import type { Dispatch } from '../skills/skill-use.ts';
import { adjustRoleRankDraft, buildViewOf, roleConfigDraft, roleDraftError } from '../skills/role-build.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** Handlers for the journal's buttons, by `data-action`. */

export type Destination = { panel: string } | { mapId: string; x?: number; y?: number; channel?: number };

/** The functions of the journal that handlers use. */
export interface Journal {
  /**
   * Handlers change this record in place. Several also take functions out of the journal by
   * destructuring, so those must work without their this value.
   */
  readonly view: JournalView;
  state(): StateSnapshot | undefined;
  dispatch: Dispatch;
  say(text: string): void;
  /** Draws at once, after an action of the player. */
  redraw(): void;
  /** Draws as after a snapshot: waits while the player is using something there. */
  update(): void;
  toTop(): void;
  open(tab?: string): void;
  close(): void;
  confirm(): void;
  navigate(to: Destination): void;
  useAbility(): unknown;
  useSlot(index: number): unknown;
  useWeaponSkill(): unknown;
}

type Data = DOMStringMap;
type Action = (journal: Journal, data: Data, region: HTMLElement) => unknown;

/**
 * Only an explicit false is a failure; a result without the field counts as success.
 */
const succeeded = ({ ok }: CommandResult): boolean => ok !== false;

/** Changes the unsaved build that is shown. */
export function changeDraft(journal: Journal, change: (config: BuildDraftConfig) => void): void {
  // The callback edits the config it is given, and keepDraft then stores it. Without a draft
  // nothing is stored or drawn.
  const draft = roleConfigDraft(journal.state(), journal.view);
  if (!draft) return;
  change(draft.config);
  keepDraft(journal.view, draft.role.id, draft.config);
  journal.redraw();
}

/** Drafts are replaced, never modified, so that changes can be found by comparing records. */
function keepDraft(view: JournalView, role: string, config?: BuildDraftConfig): void {
  // Takes the role's entry out and puts one back only if a config is given. With drafts for a and
  // b, a call for a without a config leaves just b.
  const { [role]: _, ...others } = view.buildDrafts;
  view.buildDrafts = config ? { ...others, [role]: config } : others;
}

const set =
  (change: (view: JournalView, data: Data) => void, top = false): Action =>
  (journal, data) => {
    // The view changes before the redraw that reads it, and the scroll comes last, so that it acts
    // on the new content.
    change(journal.view, data);
    journal.redraw();
    if (top) journal.toTop();
  };

/**
 * Returns what dispatch returns, so that thenToTop can wait for the result and read it.
 */
const command =
  <Type extends Wish>(type: Type, bodyOf: (data: Data) => Wishes[Type]): Action =>
  (journal, data) =>
    journal.dispatch(type, bodyOf(data));

const role = (action: ActionOf<'survivorRole'>, more: (data: Data) => Fields<'survivorRole'> = () => ({})): Action =>
  command('survivorRole', (data) => ({ action, ...more(data) }));
const progress = (
  action: ActionOf<'survivorProgress'>,
  more: (data: Data) => Fields<'survivorProgress'> = () => ({}),
): Action => command('survivorProgress', (data) => ({ action, ...more(data) }));
const radio = (action: ActionOf<'radioRescue'>): Action => command('radioRescue', () => ({ action }));

/** Sends a radio request, or shows why that isn't possible now. */
const radioRequest =
  (bodyOf: (state: StateSnapshot, view: JournalView, data: Data) => Fields<'radioRescue'> | undefined): Action =>
  (journal, data) => {
    // Without a state or a body nothing is sent and the handler gives undefined, for which
    // thenToTop doesn't scroll.
    const state = journal.state();
    const body = state && bodyOf(state, journal.view, data);
    return body && journal.dispatch('radioRescue', body);
  };

/** Scrolls to the top after a successful request, where the mission's stage and time are shown. */
const thenToTop =
  (action: Action): Action =>
  async (journal, data, region) => {
    const result = (await action(journal, data, region)) as CommandResult | undefined;
    if (result && succeeded(result)) journal.toTop();
  };

/**
 * Tests the text, not the number: '0' is a non-empty string and becomes 0, while an absent or
 * empty attribute gives undefined instead of NaN or 0.
 */
const exact = (value?: string): number | undefined => (value ? Number(value) : undefined);

export const ACTIONS: Readonly<Record<string, Action>> = {
  close: (journal) => journal.close(),
  open: (journal) => journal.open('character'),
  openAppearance: (journal) => journal.open('appearance'),
  tab({ view, say, redraw, update, toTop }, { tab }) {
    // Compared before the assignment below, which would make them equal. Pressing the open tab
    // again clears the message and updates without a scroll; another tab is drawn at once and from
    // the top.
    const changed = tab !== view.tab;
    view.tab = tab as JournalTab;
    say('');
    if (!changed) return update();
    redraw();
    toTop();
  },
  previewRole: set((view, data) => assign(view, { rolePreview: data.role, selectedSkill: '' })),
  careerSection: set((view, { section }) => (view.careerSection = section!), true),
  inspectSkill: set((view, { skill }) => assign(view, { selectedSkill: skill, careerSection: 'skills' })),
  chooseRadioMission({ view, redraw }, { mission }, region) {
    view.missionId = mission!;
    redraw();
    // Runs after the redraw, so that it closes the catalogue in the current content of the region.
    region.querySelector('#su-radio-catalog')?.removeAttribute('open');
  },
  group: ({ close, navigate }) => {
    close();
    navigate({ panel: 'group' });
  },
  navigate({ close, navigate }, { map, x, y, channel }) {
    close();
    navigate({ mapId: map!, x: exact(x), y: exact(y), channel: exact(channel) });
  },

  ability: (journal) => journal.useAbility(),
  useSkillSlot: (journal, { slot }) => journal.useSlot(Number(slot)),
  useWeaponSkill: (journal) => journal.useWeaponSkill(),
  confirmRoleItems: (journal) => journal.confirm(),
  recoverRoleSupplies: role('recoverSupplies'),
  targetSurvey: command('target', ({ target }) => ({ target })),
  selectRole: role('select', (data) => ({ role: data.role })),

  draftSpec: (journal, { spec }) => changeDraft(journal, (config) => (config.specialization = spec)),
  draftTalent: (journal, { tier, talent }) => changeDraft(journal, ({ talents }) => (talents[tier!] = talent!)),
  adjustSkillRank(journal, { skill, delta }) {
    const change = adjustRoleRankDraft(journal.state(), journal.view, skill!, Number(delta));
    // An error leaves the stored draft as it was. Either way the player gets a message: the error,
    // or a reminder that the change must still be saved.
    if (change.error === undefined) keepDraft(journal.view, change.role, change.config);
    journal.say(change.error ?? 'ปรับขั้นในบิลด์แล้ว · กดบันทึกและใช้บิลด์เพื่อยืนยันแต้ม');
    journal.redraw();
  },
  // Sends the draft only if it has no error and the state allows configuring; a missing
  // canConfigure counts as a refusal. If the request fails, the draft stays, so the player's
  // choices aren't lost.
  async applyBuild(journal) {
    const { view } = journal;
    const state = journal.state();
    const draft = roleConfigDraft(state, view);
    if (!draft) return;
    const error = roleDraftError(draft);
    if (error || buildViewOf(state?.self)?.canConfigure !== true) {
      journal.say(error ?? 'กลับเขตปลอดภัยและจบงานก่อนแก้บิลด์');
      return journal.redraw();
    }
    const result = await journal.dispatch('survivorRole', { action: 'configure', ...draft.config });
    if (!succeeded(result)) return;
    // Without a config this drops the role's draft, which has now been applied.
    keepDraft(view, draft.role.id);
    view.rolePreview = draft.role.id;
    journal.redraw();
  },
  saveRolePreset(journal, data) {
    const index = Number(data.index) as 0 | 1 | 2;
    const saved = buildViewOf(journal.state()?.self)?.presets?.[index]?.name;
    // A typed name wins over the saved one. An emptied field is '' and not null, so it skips the
    // saved name and gets the default, which for index 0 carries the number 1.
    const name = (journal.view[`presetName${index}`] ?? saved) || translate(`บิลด์ ${index + 1}`);
    return journal.dispatch('survivorRole', { action: 'savePreset', index, name });
  },
  async loadRolePreset(journal, { index }) {
    const result = await journal.dispatch('survivorRole', { action: 'loadPreset', index: Number(index) });
    if (!succeeded(result)) return;
    // Drops the drafts of all roles, not just one, so that no unsaved build covers the loaded
    // preset.
    assign(journal.view, { rolePreview: '', buildDrafts: {} });
    journal.redraw();
  },

  startRadioMission: thenToTop(radioRequest((state, view, { mission }) => radioStartRequest(state, view, mission!))),
  radioHandoff: radioRequest((state, view) => radioHandoffRequest(state, view.radioCarrierId)),
  radioWork: radioRequest((state, view, { objective }) =>
    state.self.radioRescue?.run?.tasks ? radioWorkRequest(state, view, objective!) : { action: 'work', objective },
  ),
  startRadio: thenToTop(radio('start')),
  joinRadio: thenToTop(radio('join')),
  leaveRadio: radio('leave'),
  claimRadio: radio('claim'),

  fishOrder: progress('deliverFishOrder'),
  claimGroup: progress('claimGroupMission', ({ instance }) => ({ instanceId: instance })),
  startGroup: progress('startGroupMission', ({ mission }) => ({ missionId: mission })),
  equipTitle: progress('equipTitle', ({ title }) => ({ titleId: title })),
  removeTitle: progress('equipTitle', () => ({ titleId: null })),
};

import type { SurvivorRoleId } from '../../../../shared/types/careers.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Shortcuts } from '../../../core/game-shortcuts.ts';

export type JournalTab = 'character' | 'appearance' | 'roles' | 'mission' | 'collection';

/** One role's build while it is edited; the whole of it is sent when it is saved. */
export interface BuildDraftConfig {
  role: string;
  slots: string[];
  specialization?: string;
  talents: Record<string, string>;
  ranks: Record<string, number>;
}

/** What the player looks at and has chosen in the journal, for as long as they play this character. */
export interface JournalView {
  tab: JournalTab;
  /** Whom skills for friends are meant for; without one, whoever needs them most. */
  allyId: string;
  objectiveId: string;
  /** A role that is looked at and not in use. */
  rolePreview: string;
  careerSection: string;
  selectedSkill: string;
  missionId: string;
  radioTier: string;
  radioCarrierId: string;
  /** The unit that each task of a mission is to use up. */
  radioItemIds: Record<string, string>;
  buildDrafts: Partial<Record<SurvivorRoleId | string, BuildDraftConfig>>;
  quickItemId: string;
  salvageItemIds: string[];
  cacheItemIds: string[];
  materialType: string;
  /** As typed; unset, a preset shows the name that it was saved under. */
  presetName0: string | undefined;
  presetName1: string | undefined;
  presetName2: string | undefined;
  characterSlot: string;
  characterStatsOpen: boolean;
  characterGearOpen: boolean;
  collectionOpen: Record<string, boolean>;
}

/** As markup is made from it: with the keys that are bound just now. */
export type ShownView = JournalView & { bindings?: Shortcuts };

const beginning = (): JournalView => ({
  tab: 'character',
  allyId: '',
  objectiveId: '',
  rolePreview: '',
  careerSection: 'skills',
  selectedSkill: '',
  missionId: '',
  radioTier: 'scout',
  radioCarrierId: '',
  radioItemIds: {},
  buildDrafts: {},
  quickItemId: '',
  salvageItemIds: [],
  cacheItemIds: [],
  materialType: '',
  presetName0: undefined,
  presetName1: undefined,
  presetName2: undefined,
  characterSlot: 'weapon',
  characterStatsOpen: false,
  characterGearOpen: false,
  collectionOpen: {},
});

export interface SurvivorViewContext {
  readonly view: JournalView;
  /** Starts afresh for another character, or for none; says whether it did. */
  bind(state: StateSnapshot | undefined): boolean;
}

export function createSurvivorViewContext(): SurvivorViewContext {
  const view = beginning();
  let playerId: string | undefined;
  return {
    view,
    bind(state) {
      const id = state?.self?.id;
      if (id && id === playerId) return false;
      playerId = id;
      Object.assign(view, beginning());
      return true;
    },
  };
}

import type { SurvivorRoleId } from '../../../../shared/types/careers.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Shortcuts } from '../../../core/game-shortcuts.ts';
import { assign } from '../../../../shared/kit/assign.ts';

export type JournalTab = 'character' | 'appearance' | 'roles' | 'mission' | 'collection';

/** One role's unsaved build. Saving sends all of it. */
export interface BuildDraftConfig {
  role: string;
  slots: string[];
  specialization?: string;
  talents: Record<string, string>;
  ranks: Record<string, number>;
}

/** What the player has opened and chosen in the journal. It is kept until another character is played. */
export interface JournalView {
  tab: JournalTab;
  /** The target of skills for allies; without one the ally who needs it most. */
  allyId: string;
  objectiveId: string;
  /** The role that is shown without being the active one. */
  rolePreview: string;
  careerSection: string;
  selectedSkill: string;
  missionId: string;
  radioTier: string;
  radioCarrierId: string;
  /** The item chosen for each task of a radio mission. */
  radioItemIds: Record<string, string>;
  buildDrafts: Partial<Record<SurvivorRoleId | string, BuildDraftConfig>>;
  quickItemId: string;
  salvageItemIds: string[];
  cacheItemIds: string[];
  materialType: string;
  /** The typed name of a preset; undefined shows the saved one. */
  presetName0: string | undefined;
  presetName1: string | undefined;
  presetName2: string | undefined;
  characterSlot: string;
  characterStatsOpen: boolean;
  characterGearOpen: boolean;
  collectionOpen: Record<string, boolean>;
}

/** The view together with the current keyboard shortcuts. */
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
  /** Resets the view if another character is played, and returns whether it did. */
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
      assign(view, beginning());
      return true;
    },
  };
}

import type { SelfState } from '../../../shared/types/self.ts';

/** Whether the player has a build with slots for skills. Older servers give them one ability instead. */
export const hasSkillSlots = (self?: SelfState): boolean => !!self?.survivorRoles?.slots;

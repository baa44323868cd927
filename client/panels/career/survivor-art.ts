import { ROLE_SKILLS } from '../../../shared/careers/survivor-builds.ts';
import { SURVIVOR_ROLES } from '../../../shared/careers/survivor-roles.ts';
import { type Markup, markup, NOTHING } from '../../kit/markup.ts';

/** Pictures of the careers, their skills and the journal's own screens. */

export type SurvivorArtKind = 'skills' | 'roles' | 'systems';

const SLOTS: Readonly<Record<SurvivorArtKind, ReadonlySet<unknown>>> = {
  skills: new Set(Object.keys(ROLE_SKILLS)),
  roles: new Set(Object.keys(SURVIVOR_ROLES)),
  systems: new Set(['journal', 'training', 'radio', 'collection', 'shortcuts']),
};

export const survivorArtSource = (kind: SurvivorArtKind, id: unknown): string | undefined =>
  SLOTS[kind].has(id) ? `/assets/survivor-skills-v2/${id as string}.png` : undefined;

/** The name stands beside the picture, which therefore says nothing itself. */
export function survivorArt(kind: SurvivorArtKind, id: unknown): Markup {
  const source = survivorArtSource(kind, id);
  if (!source) return NOTHING;
  return markup`<img class="su-generated-art" src="${source}" alt="" width="64" height="64" decoding="async" />`;
}

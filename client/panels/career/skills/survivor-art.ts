import { ROLE_SKILLS } from '../../../../shared/careers/survivor-builds.ts';
import { SURVIVOR_ROLES } from '../../../../shared/careers/survivor-roles.ts';
import { own } from '../../../../shared/kit/own.ts';
import { type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';

/** Pictures of the careers, their skills and the journal's own screens. */

export type SurvivorArtKind = 'skills' | 'roles' | 'systems';

const SLOTS: Readonly<Record<SurvivorArtKind, ReadonlySet<unknown>>> = {
  skills: new Set(Object.keys(ROLE_SKILLS)),
  roles: new Set(Object.keys(SURVIVOR_ROLES)),
  systems: new Set(['journal', 'training', 'radio', 'collection', 'shortcuts']),
};

export const survivorArtSource = (kind: SurvivorArtKind, id: unknown): string | undefined =>
  SLOTS[kind].has(id) ? `/assets/survivor-skills-v2/${id as string}.png` : undefined;

/** The picture usually stands beside its name, so it has no text of its own. */
export function survivorArt(kind: SurvivorArtKind, id: unknown, { alt = '', className = '' } = {}): Markup {
  const source = survivorArtSource(kind, id);
  if (!source) return NOTHING;
  return markup`<img class="su-generated-art ${className}" src="${source}" alt="${alt}" width="64" height="64" decoding="async" />`;
}

/** Checks that the list of pictures is complete. */
export function validateSurvivorArtManifest(manifest: unknown): { valid: boolean; missing: string[] } {
  const { version, ...kinds } = (manifest ?? {}) as Record<string, Record<string, { src?: unknown }> | undefined>;
  const missing = Object.entries(SLOTS).flatMap(([kind, ids]) =>
    [...ids]
      .filter((id) => own(own(kinds, kind) ?? {}, id)?.src !== survivorArtSource(kind as SurvivorArtKind, id))
      .map((id) => `${kind}.${id as string}`),
  );
  return { valid: (version as unknown) === 2 && !missing.length, missing };
}

/*
 * Draws weapons, closed hands and hit effects, and writes the catalogues of their paths. The part
 * `weapons` puts the paths it gets from storing pictures straight into JSON, so no `bind` step is
 * needed; `impacts` writes a single atlas and stops there. `hands` serves both gripping hands and
 * fists, which differ in folder and kind.
 */
import { IMPACT_ATLAS } from '../../../client/rig-rework-v1/combat/impact-art.ts';
import type { GripArt, RigWeaponCatalog } from '../../../client/rig-rework-v1/held/generated-weapon.ts';
import { MEASURED_WEAPONS } from '../../../shared/items/held-things.ts';
import { family, type Output } from '../../kit/output.ts';
import { impactAtlas } from '../../people/cast/impacts.ts';
import { GENDERS } from '../../people/rig/rig-body.ts';
import { VIEWS } from '../../people/rig/rig-cells.ts';
import { closedHand } from '../../people/rig/rig-hands.ts';
import { endOnArt, weaponPicture } from '../../people/rig/rig-weapons.ts';

const ROOT = 'rig-weapons-v26';
const PUNCH = 'rig-punch-v30';

/**
 * Returns paths keyed by names such as `male-l`, then by view. The gender isn't passed to
 * `closedHand`; it just gives each body its own files.
 */
const hands = (out: Output, root: string, kind: 'grip' | 'fist'): GripArt =>
  Object.fromEntries(
    GENDERS.flatMap((gender) =>
      (['l', 'r'] as const).map((side) => {
        const name = `${gender}-${side}`;
        const views = VIEWS.map((view) => {
          const { path } = out.picture(`${root}/hands/${name}/${view}.png`, closedHand(side, view, kind));
          return [view, { path }] as const;
        });
        return [name, Object.fromEntries(views)];
      }),
    ),
  );

/** Weapons, gripping hands, fists and the effects of hits, for the live character rig. */
export default family({
  parts: ['weapons', 'impacts'],
  draw(part, out) {
    if (part === 'impacts') {
      // The client's path starts with `/assets/`, whereas output paths are given without it.
      out.picture(IMPACT_ATLAS.path.replace('/assets/', ''), impactAtlas());
      return;
    }
    // Both entries of a weapon are drawn by the same call and stored under two names.
    const items: RigWeaponCatalog['items'] = Object.fromEntries(
      Object.keys(MEASURED_WEAPONS).map((id) => [
        id,
        {
          face: { path: out.picture(`${ROOT}/${id}/face.png`, weaponPicture(id)).path },
          oblique: { path: out.picture(`${ROOT}/${id}/oblique.png`, weaponPicture(id)).path },
        },
      ]),
    );
    const grips = hands(out, ROOT, 'grip');
    out.json(`${ROOT}/catalog.json`, { items, grips, endOn: endOnArt(out, ROOT) } satisfies RigWeaponCatalog);
    out.json(`${PUNCH}/catalog.json`, { grips: hands(out, PUNCH, 'fist') });
  },
});

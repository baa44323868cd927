/*
 * Turns a group's banner into markup: its picture if safePicture returns an address, otherwise a
 * drawn shield.
 */
import { flagColor } from '../../../../shared/people/group-appearance.ts';
import type { Banner } from '../../../../shared/types/appearance.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { safePicture } from '../../../kit/safe-address.ts';

/** The group's picture, or a coat of arms in its colours. */
export function crest(banner?: Banner | null): Markup {
  // A missing banner is allowed; the shield then gets the colour flagColor gives for undefined,
  // and a star in place of the emblem.
  const picture = safePicture(banner?.image);
  if (picture) return markup`<img class="group-crest" src="${picture}" alt="รูปกลุ่ม" />`;
  return markup`<span class="group-crest" style="--flag: ${flagColor(banner?.color)}" aria-hidden="true">
    <svg viewBox="0 0 48 56"><path d="M4 5h40v26c0 12-9 19-20 23C13 50 4 43 4 31z" />
      <path class="star" d="m24 12 3 7.3 7.8.6-6 5.1 1.9 7.6-6.7-4.1-6.7 4.1 1.9-7.6-6-5.1 7.8-.6z" /></svg>
    <b translate="no">${banner?.emblem || '★'}</b></span>`;
}

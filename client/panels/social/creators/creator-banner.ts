import { type Markup, markup } from '../../../kit/drawing/markup.ts';

/** The picture of the programme for those who publish clips. */
export const bannerPreview = (alt = 'ภาพประกอบกิจกรรม Content Creator สีดำทองตัดแสงฟ้า'): Markup =>
  markup`<img class="creator-banner" src="/content-creator-banner.svg" width="720" height="210" alt="${alt}" />`;

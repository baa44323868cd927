import { type Markup, markup } from '../../../client/kit/drawing/markup.ts';

/** Size of a figure's square in pixels; the tallest boss fits. */
export const STAGE = 200;

/** A frame cut from its sheet, aligned by the feet so that animations don't shake. */
export function cutOut(address: string): Markup {
  const [, path = '', box = '', foot = ''] = /^(.+)#xywh=([\d.,]+)&foot=([\d.,]+)$/.exec(address) ?? [];
  const [left = 0, top = 0, width = 0, height = 0] = box.split(',').map(Number);
  const [footX = 0, footY = 0] = foot.split(',').map(Number);
  return markup`
    <svg x="${STAGE / 2 - footX + left}" y="${STAGE - 14 - footY + top}" width="${width}" height="${height}"
      viewBox="${left} ${top} ${width} ${height}"><image href="${path}" /></svg>`;
}

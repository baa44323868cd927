import { type Markup, markup } from '../../../client/kit/markup.ts';

/** Side of the square that a figure stands in, in pixels of the art: the tallest boss fits. */
export const STAGE = 200;

/** A frame on its sheet, put down where its feet are, so that a walk doesn't tremble. */
export function cutOut(address: string): Markup {
  const [, path = '', box = '', foot = ''] = /^(.+)#xywh=([\d.,]+)&foot=([\d.,]+)$/.exec(address) ?? [];
  const [left = 0, top = 0, width = 0, height = 0] = box.split(',').map(Number);
  const [footX = 0, footY = 0] = foot.split(',').map(Number);
  return markup`
    <svg x="${STAGE / 2 - footX + left}" y="${STAGE - 14 - footY + top}" width="${width}" height="${height}"
      viewBox="${left} ${top} ${width} ${height}"><image href="${path}" /></svg>`;
}

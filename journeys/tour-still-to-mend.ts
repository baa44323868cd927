/**
 * Faults of the game that the tour knows of, by a part of the line that tells of them in build/tour. Every other one fails
 * the tour; whoever has mended one of these takes its row out.
 */
export const STILL_TO_MEND: Readonly<Record<'english' | 'layout', readonly string[]>> = {
  english: [],
  layout: ['strong#player-name', 'header.supply-head', 'div > h2'],
};

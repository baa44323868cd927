import { type Markup, markup } from '../kit/drawing/markup.ts';

/** Tells why a player must sign in again; shown until they have. */
export const putOut = (reason: string): Markup => markup`<p class="put-out error-line" role="alert">${reason}</p>`;

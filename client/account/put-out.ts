import { type Markup, markup } from '../kit/markup.ts';

/** Why somebody who was playing is asked who they are. It stays until they are back. */
export const putOut = (reason: string): Markup => markup`<p class="put-out error-line" role="alert">${reason}</p>`;

import { asShown } from './as-shown.ts';

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/** What the browser says of a field, in the player's language; without a text the field is right. */
export const complain = (field: Field, text = ''): void => field.setCustomValidity(asShown(text));

import { asShown } from './as-shown.ts';

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/** Sets the browser's message for an invalid field; without a text the field is valid. */
export const complain = (field: Field, text = ''): void => field.setCustomValidity(asShown(text));

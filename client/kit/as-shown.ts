/** Translates a text as the page shows it. The language room, which this kit can't import, sets the function. */
let read = (text: string): string => text;

export const asShown = (text: string): string => read(text);

export function showTextsBy(translate: (text: string) => string): void {
  read = translate;
}

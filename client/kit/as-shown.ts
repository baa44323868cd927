/** How a text of the code reads on the page. The translation, which stands above this kit, says so itself. */
let read = (text: string): string => text;

export const asShown = (text: string): string => read(text);

export function showTextsBy(translate: (text: string) => string): void {
  read = translate;
}

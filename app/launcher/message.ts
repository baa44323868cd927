/** What Windows' own script host offers; it runs this where the program has no window to say something in. */
declare class ActiveXObject {
  constructor(name: 'WScript.Shell');
  Popup(text: string, seconds: number, title: string, style: number): void;
}
declare const WScript: { Arguments(index: number): string };

new ActiveXObject('WScript.Shell').Popup(
  // A command line is no place for line breaks and quotes.
  decodeURIComponent(WScript.Arguments(0)),
  0,
  'Vesperun',
  // A warning, in front of other windows.
  48 + 4096,
);

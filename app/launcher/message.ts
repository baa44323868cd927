/** Runs in the script host of Windows and shows a message while the program has no window. */
declare class ActiveXObject {
  constructor(name: 'WScript.Shell');
  Popup(text: string, seconds: number, title: string, style: number): void;
}
declare const WScript: { Arguments(index: number): string };

new ActiveXObject('WScript.Shell').Popup(
  // The text is encoded, as line breaks and quotes can't be passed on a command line.
  decodeURIComponent(WScript.Arguments(0)),
  0,
  'Vesperun',
  // Warning icon, in front of other windows.
  48 + 4096,
);

/** What Windows' own script host offers; it runs this where there is no browser to show the launcher in. */
declare class ActiveXObject {
  constructor(name: 'WScript.Shell');
  Popup(text: string, seconds: number, title: string, style: number): void;
}

new ActiveXObject('WScript.Shell').Popup(
  'เครื่องนี้ไม่มี Microsoft Edge หรือ Google Chrome ซึ่ง Vesperun ใช้แสดงเกม\n' +
    'ติดตั้งโปรแกรมใดโปรแกรมหนึ่ง แล้วเปิด Vesperun อีกครั้ง\n\n' +
    'This computer has neither Microsoft Edge nor Google Chrome, and Vesperun needs one of them to show the game.\n' +
    'Install either, then open Vesperun again.',
  0,
  'Vesperun',
  // A warning, in front of other windows.
  48 + 4096,
);

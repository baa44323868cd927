/*
 * Describes the window's menus as plain data, where an item carries either one of the caller's
 * actions or the name of an editing command. Clicks come back as the positions of menu and item,
 * so lines between items count as positions, too.
 */
import type { Menu } from '../../runtime/controls.ts';

interface MenuActions {
  play(): void;
  toggleFullScreen(): void;
  quit(): void;
}

export const menus = ({ play, toggleFullScreen, quit }: MenuActions): Menu[] => [
  {
    label: 'เกม',
    items: [
      { label: 'เริ่มเล่น', run: play },
      { label: 'เต็มหน้าจอ', shortcut: 'F11', run: toggleFullScreen },
      null,
      { label: 'ออก', run: quit },
    ],
  },
  {
    label: 'แก้ไข',
    items: [
      { label: 'เลิกทำ', edit: 'undo' },
      { label: 'ทำซ้ำ', edit: 'redo' },
      null,
      { label: 'ตัด', edit: 'cut' },
      { label: 'คัดลอก', edit: 'copy' },
      { label: 'วาง', edit: 'paste' },
      { label: 'เลือกทั้งหมด', edit: 'selectAll' },
    ],
  },
];

/*
 * Draws the lift's cabin for the floor where its keeper stands and sends the player's choice of
 * floor. A press locks the buttons and shows the moving text at once, before the answer arrives.
 * Success leaves them locked, while a refusal restores them with a message. The same per-floor
 * list of reachable floors decides which buttons work, both when drawn and after a refusal.
 */
import { BANGPHLAT_CITY, type HubFloor } from '../../../shared/districts/expansion-bangphlat-layout.ts';
import { LIFT_CABIN } from './lift-cabin.gen.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import type { Counter } from '../common/counter.ts';

/** The lift of the shelter in Bang Phlat, with animated doors. */

const MOVING = 'ประตูกำลังปิด · ลิฟต์กำลังเคลื่อนที่';

export const ELEVATOR: Counter = {
  // Covers only the map, the interaction and the lift's travel, so other changes to the player
  // leave the signature as it was.
  signature: ({ self }) => signatureOf([self.mapId, self.interaction, self.liftTravel]),
  render: function renderBangphlatElevator({ root, customer, keeper, perform, leave }) {
    const floor = BANGPHLAT_CITY.floors.find(({ id }) => id === keeper.floor);
    // A keeper on a floor missing from the layout draws nothing.
    if (!floor) return;
    // A render during a trip must also show locked buttons and the moving text, as the press that
    // started it may belong to an earlier drawing.
    redraw(root, cabin(floor, !!customer.liftTravel));
    const buttons = [...root.querySelectorAll<HTMLButtonElement>('[data-floor]')];
    const status = root.querySelector<HTMLElement>('[data-status]')!;
    press(root, '[data-leave]', leave);
    press(root, '[data-floor]', async (button) => {
      // Locks the whole panel, not just the pressed button, so no second floor can be chosen while
      // the request is open.
      for (const each of buttons) hold(each, true);
      status.textContent = MOVING;
      const result = await perform('floor', { floor: button.dataset.floor });
      // The status line may have been removed from the page during the wait; a message there would
      // be seen by nobody.
      if (result?.ok || !status.isConnected) return;
      status.textContent = result?.error || 'ลิฟต์ยังไม่พร้อม ลองเลือกชั้นอีกครั้ง';
      // Unlocks only the floors reachable from here. Releasing every button would also enable
      // those that `cabin` drew as disabled.
      for (const each of buttons) hold(each, !floor.elevator.includes(each.dataset.floor!));
    });
  },
};

/**
 * The roof gets no button, and the text points to the stairs from floor 4. A button is disabled
 * during a trip or when its floor is not in this floor's `elevator` list; `aria-current` marks the
 * present floor separately.
 */
const cabin = ({ id, name, elevator }: HubFloor, moving: boolean): Markup => markup`
  <h2>ลิฟต์ศูนย์พักพิงบางพลัด</h2>
  <p class="muted">ชั้น ${id} · ${name}</p>
  <div class="lift-cabin">
    <figure><img src="${LIFT_CABIN.path}?sha256=${LIFT_CABIN.sha256}" alt="" /><b class="lift-indicator" translate="no">${id}</b></figure>
    <div class="lift-panel">
      ${BANGPHLAT_CITY.floors
        .filter((floor) => floor.id !== 'roof')
        .map(
          (floor) => markup`
            <button type="button" data-floor="${floor.id}" aria-label="ไปชั้น ${floor.id} ${floor.name}"
              aria-current="${String(floor.id === id)}"${flag('disabled', moving || !elevator.includes(floor.id))}>${floor.id}</button>`,
        )}
    </div>
    <p role="status" data-status>${moving ? MOVING : markup`เลือกชั้นที่ต้องการ<br />ดาดฟ้าใช้บันไดจากชั้น 4`}</p>
  </div>
  <button type="button" class="button-quiet" data-leave>ออกจากลิฟต์</button>`;

import type { CommandResult } from '../../../shared/types/commands.ts';
import { dropSteering } from '../../core/commands.ts';
import type { Game } from '../../core/game.ts';
import type { Widgets } from '../../core/widgets.ts';
import { hold } from '../../kit/pressing/press.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';

/** The button that lets the server fight for the player. */

const STATUS = new Map([
  ['off', 'ปิด'],
  ['searching', 'หามอน'],
  ['moving', 'เข้าใกล้'],
  ['attacking', 'กำลังตี'],
  ['blocked', 'ติดขวาง'],
]);

/** Sends this device's Auto settings first; without them Auto isn't switched on. */
async function ask({ bring, send }: Game, enabled: boolean): Promise<CommandResult | undefined> {
  const settled = enabled ? await bring('autoSettings')?.sync() : undefined;
  return settled && !settled.ok ? settled : send('autoAttack', { enabled });
}

export function mountAutoAttack(game: Game): Widgets['autoAttack'] {
  const button = document.querySelector<HTMLButtonElement>('#auto-attack-button')!;
  const status = button.querySelector('small')!;
  let connected = false;
  let waiting = false;
  /** Snapshots before this server time don't know the new state yet and would flip the button back. */
  let knownFrom = Infinity;
  let era: string | undefined;
  /** Wakes the thumb that rests since Auto was switched on. */
  let steerAgain: (() => void) | undefined;

  function refresh(state = game.state): void {
    if (waiting && state && (state.time >= knownFrom || state.era !== era)) waiting = false;
    const on = state?.autoAttack?.enabled ?? false;
    const safe = state?.map?.zone === 'safe';
    hold(button, waiting || !state || !connected || !!state.self.dead || game.panel !== 'world' || (safe && !on));
    writeAttribute(button, 'aria-pressed', String(on));
    writeAttribute(button, 'aria-busy', String(waiting));
    write(status, waiting ? 'รอสักครู่' : (STATUS.get(state?.autoAttack?.status ?? 'off') ?? ''));
    writeAttribute(button, 'title', hint(safe, on));
    writeAttribute(button, 'aria-label', `Auto โจมตีมอนสเตอร์ใกล้ที่สุด · ${on ? 'เปิด' : 'ปิด'}`);
  }

  button.addEventListener('click', async () => {
    if (button.disabled) return;
    const { steering, widgets } = game;
    const on = !game.state?.autoAttack?.enabled;
    widgets.touchStick?.stop();
    steerAgain?.();
    if (on) {
      // The thumb that walked, and keys that are still held, would end Auto.
      steerAgain = widgets.touchStick?.rest();
      for (const code of steering.keys) steering.ignored.add(code);
    }
    dropSteering(game);
    waiting = true;
    knownFrom = Infinity;
    era = game.state?.era;
    refresh();
    const reply = await ask(game, on);
    if (!reply?.ok) steerAgain?.();
    if (!reply?.ok || !connected) waiting = false;
    // Without a time in the answer the next snapshot decides.
    else knownFrom = Number.isFinite(reply.serverTime) ? reply.serverTime! : (game.state?.time ?? 0) + 1;
    refresh();
  });

  return {
    update: refresh,
    waiting: () => waiting,
    connection(ok) {
      connected = ok;
      if (!ok) waiting = false;
      refresh();
    },
  };
}

function hint(safe: boolean, on: boolean): string {
  if (safe) return 'พื้นที่ปลอดภัย ไม่มีมอนสเตอร์';
  return on ? 'ปิด Auto โจมตี' : 'เปิด Auto เดินเข้าใกล้และโจมตีมอนสเตอร์ใกล้ที่สุด';
}

import type { Point } from '../../shared/types/world.ts';

/** A finger put down on the lower left of the world becomes a stick with eight directions. */

const DEAD_ZONE = 12;
const KNOB_REACH = 38;
const DEFAULT_RADIUS = 46;
/** A finger that stays longer rests on the stick, and doesn't tap. */
const TAP_MS = 500;
/** Two fingers that begin to move within this time pinch. */
const TOGETHER_MS = 300;
const SURFACE = `#world, #player-card, .touch-stick, .action-dock, .touch-tools, .right-column, .target-card, .topbar,
  .bottom-hud`;
const EDITABLE = 'input, textarea, select, [contenteditable]:not([contenteditable="false"])';

export function stickDirection(x: number, y: number, deadZone = DEAD_ZONE): Point {
  if (Math.hypot(x, y) < deadZone) return { x: 0, y: 0 };
  const angle = Math.round(Math.atan2(y, x) / (Math.PI / 4)) * (Math.PI / 4);
  // "+ 0" turns a negative zero into a plain one.
  return { x: Math.round(Math.cos(angle)) + 0, y: Math.round(Math.sin(angle)) + 0 };
}

export interface TouchControls {
  /** Stops the player; the next movement of the finger steers again. */
  stop(): void;
  /** Stops the player and gives the finger up, until it is put down anew. */
  letGo(): void;
  /** Stops the player. The finger stays and does nothing, until it is put down anew or the result is called. */
  rest(): () => void;
  /**
   * Stops the player until `work` is done. A finger that has moved meanwhile steers then; one for which it turns out to
   * have been in `vain` steers on at once, as it lies.
   */
  restDuring(work: Promise<unknown>, vain: Promise<boolean>): void;
  /** Lets the finger steer on, as it lies, as soon as the stick may be used, unless something stops it before. */
  goOn(): void;
  /** Checks again whether the stick may be used. */
  sync(): void;
  /** Whether a finger is on the stick, if only to rest. */
  readonly held: boolean;
  /** Whether this press puts a finger on the stick. */
  begins(event: PointerEvent): boolean;
  /** Whether the finger on the stick has steered for so long that it does nothing else. */
  steers(event: PointerEvent): boolean;
}

export interface TouchOptions {
  shell: HTMLElement;
  canUse(): boolean;
  /** Called only when the direction changes. */
  onDirection(x: number, y: number): void;
  /** Called when a finger has come and gone without steering. */
  onTap(event: PointerEvent): void;
}

export function mountTouchControls({ shell, canUse, onDirection, onTap }: TouchOptions): TouchControls {
  const coarse = matchMedia('(pointer: coarse)');
  const pad = document.createElement('div');
  pad.className = 'touch-stick';
  pad.setAttribute('aria-label', 'ลากจอยเพื่อเดิน ปล่อยเพื่อหยุด');
  // Few fonts have a sign for it, and the browser would look through all of them while the city appears.
  const plus = '<svg class="sign" aria-hidden="true"><use href="#sign-plus" /></svg>';
  pad.innerHTML = `${plus}<i class="stick-knob"></i><small>เดิน</small>`;
  shell.append(pad);
  const knob = pad.querySelector<HTMLElement>('.stick-knob')!;

  /** The finger on the stick. */
  let pointer: number | undefined;
  let centre: Point = { x: 0, y: 0 };
  /** Where the finger is, and where it was when something else stopped the player. */
  let at = centre;
  let stopped: Point | undefined;
  /** The finger steers no more. */
  let resting = false;
  /** The finger steers on as soon as the stick may be used. */
  let goesOn = false;
  /** How many things are under way during which nobody walks. */
  let pauses = 0;
  let last: Point = { x: 0, y: 0 };
  let began = 0;
  /** The page's width when the finger was put down. */
  let width = 0;
  /** When the finger first steered. */
  let steered: number | undefined;
  /** Where a finger was put down in vain, as while a map loads. It steers from its next move on. */
  let refused: PointerEvent | undefined;

  const usable = (): boolean => coarse.matches && canUse();

  function report(direction: Point): void {
    if (direction.x === last.x && direction.y === last.y) return;
    last = direction;
    onDirection(direction.x, direction.y);
  }

  function stop(): void {
    goesOn = false;
    standStill();
  }

  function standStill(): void {
    stopped = { ...at };
    if (knob.style.transform) knob.style.transform = '';
    report({ x: 0, y: 0 });
  }

  function rest(): () => void {
    stop();
    resting = true;
    return () => (resting = false);
  }

  function restDuring(work: Promise<unknown>, vain: Promise<boolean>): void {
    stop();
    const halt = stopped;
    let over = false;
    pauses++;
    const end = (inVain: boolean): void => {
      if (!over) pauses--;
      over = true;
      if (inVain && stopped === halt) stopped = undefined;
      if (pointer !== undefined) steer(performance.now());
    };
    void work.then(() => end(false));
    void vain.then((isVain) => isVain && end(true));
  }

  function letGo(): void {
    refused = undefined;
    if (pointer !== undefined) {
      const held = pointer;
      pointer = undefined;
      try {
        if (shell.hasPointerCapture(held)) shell.releasePointerCapture(held);
      } catch {
        // The pointer has been released already.
      }
      pad.classList.remove('stick-active');
      // Back to where the styles let it rest.
      pad.style.left = pad.style.top = '';
    }
    stop();
  }

  function sync(): void {
    const on = usable();
    if (shell.classList.contains('touch-playing') !== on) shell.classList.toggle('touch-playing', on);
    if (!on) standStill();
    else if (goesOn) {
      goesOn = false;
      stopped = undefined;
      steer(performance.now());
    }
  }

  function swallow(event: Event): void {
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  const begins = (event: PointerEvent): boolean => usable() && isAimed(event);

  function isAimed(event: PointerEvent): boolean {
    if (pointer !== undefined || event.pointerType === 'mouse') return false;
    if (!(event.target as Element).closest('#world')) return false;
    const { left, top, width, height } = shell.getBoundingClientRect();
    return event.clientX - left <= width * 0.4 && event.clientY - top >= height * 0.6;
  }

  function place(event: PointerEvent): void {
    const { left, top, width, height } = shell.getBoundingClientRect();
    const radius = pad.offsetWidth / 2 || DEFAULT_RADIUS;
    const x = Math.max(radius + 4, Math.min(event.clientX - left, width / 2 - radius - 4));
    const y = Math.max(50 + radius, Math.min(event.clientY - top, height - radius - 28));
    pad.style.left = `${x}px`;
    pad.style.top = `${y}px`;
  }

  function move(event: PointerEvent): void {
    at = { x: event.clientX, y: event.clientY };
    steer(event.timeStamp);
  }

  function steer(now: number): void {
    if (!canUse()) return standStill();
    if (pauses || resting) return;
    // No thumb holds quite still.
    if (stopped && Math.hypot(at.x - stopped.x, at.y - stopped.y) < DEAD_ZONE) return;
    stopped = undefined;
    const x = at.x - centre.x;
    const y = at.y - centre.y;
    const reach = Math.min(1, KNOB_REACH / (Math.hypot(x, y) || 1));
    knob.style.transform = `translate(${x * reach}px, ${y * reach}px)`;
    const direction = stickDirection(x, y);
    if (direction.x || direction.y) steered ??= now;
    report(direction);
  }

  function take(event: PointerEvent): void {
    refused = undefined;
    place(event);
    centre = { x: event.clientX, y: event.clientY };
    width = innerWidth;
    pointer = event.pointerId;
    began = event.timeStamp;
    steered = stopped = undefined;
    resting = false;
    pad.classList.add('stick-active');
    try {
      shell.setPointerCapture(event.pointerId);
    } catch {
      return letGo();
    }
    const selection = getSelection();
    if (selection && shell.contains(selection.anchorNode)) selection.removeAllRanges();
    move(event);
  }

  shell.addEventListener(
    'pointerdown',
    (event) => {
      if (begins(event)) {
        swallow(event);
        take(event);
      } else if (isAimed(event)) refused = event;
    },
    true,
  );
  shell.addEventListener(
    'pointermove',
    (event) => {
      if (event.pointerId === refused?.pointerId && usable()) take(refused);
      if (event.pointerId !== pointer) return;
      swallow(event);
      move(event);
    },
    true,
  );
  const release = (event: PointerEvent): void => {
    // One that lay still while a map loaded lay on the stick, too.
    if (event.pointerId === refused?.pointerId && usable()) take(refused);
    if (event.pointerId !== pointer) return;
    event.stopImmediatePropagation();
    const still = steered === undefined && !stopped;
    letGo();
    if (event.type === 'pointerup' && still && event.timeStamp - began < TAP_MS) onTap(event);
  };
  // The world loses a finger that is taken up late, to the shell.
  shell.addEventListener('lostpointercapture', (event) => event.target === shell && release(event), true);
  for (const name of ['pointerup', 'pointercancel'] as const) document.addEventListener(name, release, true);
  for (const name of ['touchend', 'touchcancel'] as const)
    document.addEventListener(name, (event) => !event.touches.length && letGo(), true);

  const playing = (event: Event): boolean => {
    const target = event.target instanceof Element ? event.target : (event.target as Node | null)?.parentElement;
    return !!target?.closest(SURFACE) && !target.closest(EDITABLE);
  };
  for (const name of ['selectstart', 'dragstart', 'dblclick', 'contextmenu'])
    shell.addEventListener(name, (event) => {
      if (!playing(event)) return;
      event.preventDefault();
      // A thumb that rests on the stick asks for the menu, too, and means to walk.
      if (name === 'contextmenu' && (event as PointerEvent).pointerType === 'mouse') letGo();
    });
  window.addEventListener('blur', letGo);
  // A phone that is turned moves everything under the finger; its keyboard comes and goes below.
  window.addEventListener('resize', () => innerWidth !== width && letGo());
  document.addEventListener('visibilitychange', () => document.hidden && letGo());
  coarse.addEventListener('change', sync);
  new MutationObserver(sync).observe(shell, {
    subtree: true,
    childList: true,
    attributes: true,
    attributeFilter: ['class', 'open'],
  });
  sync();
  return {
    stop,
    letGo,
    rest,
    restDuring,
    goOn: () => (goesOn = pointer !== undefined),
    sync,
    get held() {
      return pointer !== undefined;
    },
    begins,
    steers: ({ timeStamp }) => pointer !== undefined && timeStamp - (steered ?? timeStamp) > TOGETHER_MS,
  };
}

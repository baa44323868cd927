/** Things that browsers do on their own account, and that get in the way of whoever presses or scrolls. */

const FIELD = 'input, textarea, [contenteditable]:not([contenteditable="false"])';

/** Keeps pictures, links and selected words in their places: a hand that moves while it presses would carry them off. */
export function keepThingsInPlace(): void {
  document.addEventListener('dragstart', (event) => {
    const from = event.target as Node;
    const element = from instanceof Element ? from : from.parentElement;
    if (!element?.closest(FIELD)) event.preventDefault();
  });
}

/** Keeps the browser's menu away from fingers that rest on a picture or a button. Links keep theirs. */
export function keepMenuFromFingers(): void {
  document.addEventListener('contextmenu', (event) => {
    const target = event.target as Element;
    const { pointerType } = event as PointerEvent;
    if (pointerType === 'touch' && target.closest('img, canvas, button') && !target.closest('a[href]'))
      event.preventDefault();
  });
}

/**
 * Keeps the page at its size under two fingers on a touchpad, which arrive as a turn of the wheel with Ctrl, or in some
 * browsers as gestures. Whoever comes with an enlarged page may still make it smaller.
 */
export function keepPageFromZooming(): void {
  const isEnlarged = (): boolean => !!visualViewport && visualViewport.scale > 1.001;
  const keepWheel = (event: WheelEvent): void => {
    if (!event.ctrlKey) return;
    if (isEnlarged() && event.deltaY > 0) event.stopImmediatePropagation();
    else event.preventDefault();
  };
  window.addEventListener('wheel', keepWheel, { capture: true, passive: false });
  window.addEventListener('gesturestart', (event) => isEnlarged() || event.preventDefault());
}

/**
 * Lets a number be what was typed. The first press selects the one that stands there, or 3 typed into 1 would be 13, and
 * the wheel scrolls over it, where browsers would count it up and down.
 */
export function keepTypedNumbers(): void {
  let focused: Element | null;
  document.addEventListener('pointerdown', () => (focused = document.activeElement), true);
  // A press on the label clicks its field, too.
  document.addEventListener('click', ({ target }) => {
    const field = target as HTMLInputElement;
    const isPartChosen = !!String(getSelection());
    if (field.type === 'number' && field !== focused && !isPartChosen) field.select();
  });
  document.addEventListener(
    'wheel',
    ({ target }) => {
      const field = target as HTMLInputElement;
      if (field.type !== 'number' || field !== document.activeElement || field.readOnly) return;
      // What can't be written to doesn't count either, and keeps the focus.
      field.readOnly = true;
      setTimeout(() => (field.readOnly = false));
    },
    { capture: true, passive: true },
  );
}

/** Leaves a slider as it was when a finger scrolls from there. Browsers move it to where the finger was put down. */
export function keepSlidersFromScrolls(): void {
  const before = new WeakMap<EventTarget, string>();
  const isSlider = (target: EventTarget | null): target is HTMLInputElement =>
    target instanceof HTMLInputElement && target.type === 'range';
  document.addEventListener('pointerdown', ({ target }) => isSlider(target) && before.set(target, target.value), true);
  document.addEventListener('pointercancel', ({ target }) => {
    if (!isSlider(target) || before.get(target) === target.value) return;
    target.value = before.get(target)!;
    target.dispatchEvent(new Event('input', { bubbles: true }));
  });
}

/**
 * Hides a change of screens behind a modal dialog, which also keeps the page below from being used
 * until the second fade has ended.
 */
const FADE = { duration: 280, easing: 'ease-in-out', fill: 'forwards' } as const;

/** Covers the page with black while the game gives way to the list of characters. */
export async function withCharacterReturnFade(changeScreen: () => Promise<void>): Promise<void> {
  const cover = document.createElement('dialog');
  cover.className = 'return-fade';
  cover.setAttribute('aria-label', 'กำลังกลับไปหน้าเลือกตัวละคร');
  cover.style.opacity = '0';
  // Escape would otherwise close the cover halfway.
  cover.addEventListener('cancel', (event) => event.preventDefault());
  document.body.append(cover);
  try {
    cover.showModal();
    await fade(cover, 0, 1);
    await changeScreen();
    await fade(cover, 1, 0);
  } finally {
    cover.close();
    cover.remove();
  }
}

async function fade(cover: HTMLElement, from: number, to: number): Promise<void> {
  const animation = cover.animate?.([{ opacity: from }, { opacity: to }], FADE);
  await animation?.finished;
  // The end value must be set before `cancel`, which drops the opacity that the finished animation
  // was holding.
  cover.style.opacity = String(to);
  animation?.cancel();
}

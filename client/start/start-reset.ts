import { keepPageFromZooming } from '../kit/pressing/browser-habits.ts';

/** The interface scale is reset at every visit. */
try {
  localStorage.removeItem('vesperun:ui:ui-size');
  document.documentElement.removeAttribute('data-ui-size');
} catch {
  // Without storage there is nothing to reset.
}

// From the first moment on, as the game has nothing that brings an enlarged page back.
keepPageFromZooming();

/** The interface scale is reset at every visit. */
try {
  localStorage.removeItem('vesperun:ui:ui-size');
  document.documentElement.removeAttribute('data-ui-size');
} catch {
  // Without storage there is nothing to reset.
}

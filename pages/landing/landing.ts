/*
 * Shows one slide at a time and keeps the links, page number, progress bar and address in step
 * with it. Every way of turning ends in show, mostly through turn, which first stops the slideshow
 * and then scrolls to the top. Wheel and vertical touch gestures turn only at the edge of the page
 * and share a lock, so that one movement can't turn twice. The slideshow is off until its button
 * is clicked, and nearly any action by the visitor ends it.
 */
import { mountGameAudio } from '../../client/game-audio.ts';
import { mountLanguageUI } from '../../client/language/language-ui.ts';
import { twoDigits } from '../../shared/kit/numbers.ts';
import { WheelGesture, wrap } from './deck.ts';

/** The slides of the front page, turned by links, keys, wheel, swiping or automatically. */

const SLIDESHOW = 8_000;
/**
 * Tolerance in pixels, as scroll positions can be fractional and stop just short of the end.
 */
const EDGE = 2;
/**
 * Touches that begin on these don't turn a slide. Wheel and keys use the narrower list below, so
 * they still work over links and buttons.
 */
const CONTROL = 'a, button, input, textarea, select, [contenteditable]';
const FIELD = 'input, textarea, select, [contenteditable]';

const slides = Array.from(document.querySelectorAll<HTMLElement>('.slide'));
const links = document.querySelectorAll<HTMLElement>('.slide-nav [data-slide]');
const region = document.querySelector<HTMLElement>('#slides')!;
const autoplay = document.querySelector<HTMLElement>('#autoplay')!;
const progress = document.querySelector<HTMLElement>('.slide-progress span')!;
const wheel = new WheelGesture();

let current = 0;
/**
 * Undefined means that the slideshow is off.
 */
let timer: ReturnType<typeof setInterval> | undefined;

function show(index: number, { announce = true, address = true, toTop = false } = {}): void {
  // Wraps in both directions: with five slides, 5 becomes 0 and -1 becomes 4.
  current = wrap(index, slides.length);
  // Read before the slides are hidden, since hiding the focused element can take its focus away.
  const focused = document.activeElement;
  slides.forEach((slide, i) => (slide.hidden = i !== current));
  if (focused && slides.some((slide) => slide.hidden && slide.contains(focused))) region.focus({ preventScroll: true });
  links.forEach((link, i) => {
    if (i === current) link.setAttribute('aria-current', 'page');
    else link.removeAttribute('aria-current');
  });
  document.querySelector('#current-page')!.textContent = twoDigits(current + 1);
  // The percentage refers to the bar's own width, which is one slide's share of the track. With
  // five slides the bar is 20% wide, and index 2 moves it by 200% of that, or 40% of the track.
  progress.style.transform = `translateX(${current * 100}%)`;
  const slide = slides[current]!;
  // Replacing the state adds no history entry and fires no hashchange, so the listener below isn't
  // triggered by it.
  if (address) history.replaceState(history.state, '', `#${slide.id}`);
  if (announce) document.querySelector('#slide-announcement')!.textContent = slide.getAttribute('aria-label');
  if (toTop) scrollTo({ top: 0, behavior: 'instant' });
}

function turn(index: number): void {
  stopSlideshow();
  show(index, { toTop: true });
}

function describeAutoplay(on: boolean): void {
  autoplay.setAttribute('aria-pressed', String(on));
  autoplay.setAttribute('aria-label', on ? 'หยุดสไลด์อัตโนมัติ' : 'เล่นสไลด์อัตโนมัติ');
  autoplay.innerHTML = on
    ? '<i aria-hidden="true">Ⅱ</i> <span>หยุดสไลด์</span>'
    : '<i aria-hidden="true">▷</i> <span>เล่นสไลด์</span>';
}

function stopSlideshow(): void {
  if (timer === undefined) return;
  clearInterval(timer);
  timer = undefined;
  describeAutoplay(false);
}

autoplay.addEventListener('click', () => {
  if (timer !== undefined) return stopSlideshow();
  describeAutoplay(true);
  timer = setInterval(() => {
    // A tick is skipped while the focus is inside the slides, so nobody loses the element they are
    // using.
    if (!document.hidden && !region.contains(document.activeElement)) show(current + 1, { announce: false });
  }, SLIDESHOW);
});

const atTop = (): boolean => scrollY <= EDGE;
/**
 * With a page of 2000 pixels and a window of 800, the bottom counts from a scroll position of
 * 1198. A page that fits the window is at both edges at once.
 */
const atBottom = (): boolean => scrollY + innerHeight >= document.documentElement.scrollHeight - EDGE;
const atEdge = (direction: number): boolean => (direction > 0 ? atBottom() : atTop());

/** Turns a slide when scrolling reaches its end. It doesn't go from the last one to the first. */
function turnByScrolling(direction: number): void {
  const next = current + direction;
  if (next < 0 || next >= slides.length) return;
  turn(next);
  // Going back enters the previous slide at its end, as if scrolling on upwards. It has to follow
  // turn, which scrolls to the top.
  if (direction < 0) scrollTo({ top: document.documentElement.scrollHeight, behavior: 'instant' });
  // Starts the lock that both the wheel and the touch listener check.
  wheel.turned(performance.now());
}

addEventListener(
  'wheel',
  (event) => {
    const { deltaX, deltaY, deltaMode } = event;
    // Leaves zooming with a modifier key and mostly horizontal movement to the browser.
    if (event.ctrlKey || event.metaKey || !deltaY || Math.abs(deltaX) > Math.abs(deltaY)) return;
    if ((event.target as Element).closest(FIELD)) return;
    stopSlideshow();
    // This call also records the event's time, so it must see each event of the gesture. Blocking
    // the rest of a spent gesture keeps its momentum from scrolling the new slide.
    if (wheel.spent(event.timeStamp)) return event.preventDefault();
    const direction = Math.sign(deltaY);
    const next = current + direction;
    // Away from the edge the browser scrolls normally, and the distance collected so far is
    // forgotten.
    if (!atEdge(direction) || next < 0 || next >= slides.length) return wheel.rest();
    // Has an effect only because the listener is registered as not passive.
    event.preventDefault();
    // Converts lines and pages to pixels. Three lines give 48, which is just enough for one turn.
    const pixels = deltaY * (deltaMode === 1 ? 16 : deltaMode === 2 ? innerHeight : 1);
    if (wheel.add(pixels)) turnByScrolling(direction);
  },
  { passive: false },
);

interface TouchStart {
  x: number;
  y: number;
  /**
   * The edges as they were when the finger went down.
   */
  top: boolean;
  bottom: boolean;
}
let touch: TouchStart | undefined;

addEventListener('touchstart', (event) => {
  // Cleared first, so a second finger cancels the gesture.
  touch = undefined;
  const finger = event.touches[0];
  if (event.touches.length !== 1 || !finger || (event.target as Element).closest(CONTROL)) return;
  touch = { x: finger.clientX, y: finger.clientY, top: atTop(), bottom: atBottom() };
  stopSlideshow();
});
addEventListener('touchcancel', () => (touch = undefined));
addEventListener('touchend', ({ touches, changedTouches }) => {
  const start = touch;
  const finger = changedTouches[0];
  touch = undefined;
  if (!start || touches.length || !finger || wheel.locked(performance.now())) return;
  const across = Math.abs(finger.clientX - start.x);
  const along = finger.clientY - start.y;
  // Asks for at least 65 pixels, mostly vertical. With 90 along, 60 across still passes, but 61
  // doesn't, as 1.5 times that is 91.5.
  if (Math.abs(along) < 65 || Math.abs(along) < 1.5 * across) return;
  const direction = along < 0 ? 1 : -1;
  // The gesture must both begin and end at the edge; a swipe that merely scrolls there doesn't
  // turn.
  if ((direction > 0 ? start.bottom : start.top) && atEdge(direction)) turnByScrolling(direction);
});

let swipe: { id: number; x: number; y: number } | undefined;
region.addEventListener('pointerdown', (event) => {
  if (event.pointerType !== 'touch' || !event.isPrimary || (event.target as Element).closest('a, button')) return;
  swipe = { id: event.pointerId, x: event.clientX, y: event.clientY };
});
region.addEventListener('pointercancel', () => (swipe = undefined));
region.addEventListener('pointerup', (event) => {
  const start = swipe;
  swipe = undefined;
  if (start?.id !== event.pointerId) return;
  const across = event.clientX - start.x;
  // Can't match together with the vertical gesture, as each demands 1.5 times the other's
  // distance. Unlike that one, it wraps from the last slide to the first.
  if (Math.abs(across) > 60 && Math.abs(across) > 1.5 * Math.abs(event.clientY - start.y))
    turn(current + (across < 0 ? 1 : -1));
});

for (const link of document.querySelectorAll<HTMLElement>('[data-slide]'))
  link.addEventListener('click', (event) => {
    event.preventDefault();
    turn(Number(link.dataset.slide));
  });
document.querySelector('#previous')!.addEventListener('click', () => turn(current - 1));
document.querySelector('#next')!.addEventListener('click', () => turn(current + 1));
addEventListener('keydown', (event) => {
  const step = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
  if (!step || event.altKey || event.ctrlKey || event.metaKey || document.activeElement?.closest(FIELD)) return;
  turn(current + step);
});

const named = (): number => slides.findIndex((slide) => `#${slide.id}` === location.hash);
addEventListener('hashchange', () => {
  // Is -1 for an unknown hash, which is ignored here and becomes the first slide at the start.
  const index = named();
  if (index < 0) return;
  stopSlideshow();
  show(index, { address: false });
});
region.addEventListener('focusin', stopSlideshow);
document.addEventListener('visibilitychange', () => document.hidden && stopSlideshow());
matchMedia('(prefers-reduced-motion: reduce)').addEventListener('change', ({ matches }) => matches && stopSlideshow());

mountGameAudio();
mountLanguageUI();
document.querySelector('#total-pages')!.textContent = twoDigits(slides.length);
progress.style.width = `${100 / slides.length}%`;
describeAutoplay(false);
show(Math.max(0, named()), { announce: false, address: false });

/*
 * Runs the shop's page around one `Shop`, which the catalogue, the orders and the membership share
 * and which redraws them through `render`. At the start the catalogue, the price of Premium and
 * the account are loaded in turn; after that, failed or not, a timer calls `poll`. Signing in and
 * out goes through `shop.changeAccount`, so it can't overlap with another action of the shop.
 */
import { keepPageFromZooming, keepTypedNumbers } from '../../client/kit/pressing/browser-habits.ts';
import { drawBenefits } from './benefits.ts';
import { mountCatalogue } from './catalogue.ts';
import { mountMembership } from './membership.ts';
import { mountOrders } from './orders.ts';
import { api, message, part, Shop, tellError } from './shop.ts';

/** The diamond shop, a page of its own with the game's accounts. */

const WITH_ORDER = 5_000;
const WITHOUT_ORDER = 30_000;

const query = new URLSearchParams(location.search);
const shop = new Shop();
const catalogue = mountCatalogue(shop);
/**
 * `signIn` can be passed on here because functions are hoisted, but it reads `signInDialog`, which
 * is declared further down, so it must not be called during mounting.
 */
const orders = mountOrders(shop, catalogue, signIn);
const membership = mountMembership(shop, catalogue, orders, signIn);
let polledAt = Date.now();
/** The error of the last automatic update, until one succeeds. */
let trouble = '';

shop.render = () => {
  part<HTMLButtonElement>('account-button').disabled = shop.busy;
  membership.update();
  catalogue.update();
  orders.update();
};

async function loadCatalogue(): Promise<void> {
  shop.catalogue = await api('/api/payments/catalog');
  catalogue.draw();
}

function complain(error: unknown): void {
  trouble = (error as Error).message;
  message('notice', trouble);
}

async function start(): Promise<void> {
  drawBenefits();
  await loadCatalogue();
  shop.premiumPrice = (await api<{ price: number }>('/api/payments/premium/diamonds')).price;
  await shop.load();
  // Draw again, as promotions depend on the server's time.
  catalogue.draw();
  // An order from the address is shown only if it is among the loaded ones, so an unknown id has
  // no effect.
  const wanted = query.get('order');
  if (query.get('product') === 'premium') membership.openMonth();
  if (query.get('product') === 'premium365') membership.openYear();
  if (wanted && shop.orders.some(({ id }) => id === wanted)) orders.show(wanted);
}

/** Updates the page regularly, and often while there is an open order. */
async function poll(force = false): Promise<void> {
  // Applies to forced updates too: an action loads what it needs itself, and a hidden page is
  // updated when it is seen again.
  if (shop.busy || shop.isLoading || document.hidden) return;
  // The timer ticks every 5 seconds. Without an open order the ticks after 5 to 25 seconds end
  // here, and the one after about 30 gets through.
  if (!force && !shop.activeOrder && Date.now() - polledAt < WITHOUT_ORDER) return;
  // Set before the requests, so a failed update also counts towards the wait.
  polledAt = Date.now();
  try {
    if (!shop.catalogue) await loadCatalogue();
    await shop.load();
    // The notice is cleared only while it still shows the automatic update's error; a message from
    // an action stays.
    if (trouble && part('notice').textContent === trouble) message('notice');
    trouble = '';
  } catch (error) {
    complain(error);
  }
}

// The account

const signInDialog = part<HTMLDialogElement>('login-dialog');
const form = part<HTMLFormElement>('login-form');
const password = form.elements.namedItem('password') as HTMLInputElement;

function signIn(): void {
  message('login-error');
  if (!signInDialog.open) signInDialog.showModal();
}

form.addEventListener('submit', async (event) => {
  event.preventDefault();
  // While busy, `changeAccount` would return false at once, and the password just typed would be
  // emptied below.
  if (shop.busy) return;
  const button = form.querySelector('button:not([type])') as HTMLButtonElement;
  const { username } = Object.fromEntries(new FormData(form));
  button.disabled = true;
  button.textContent = 'กำลังเข้าสู่ระบบ…';
  const signedIn = await shop.changeAccount('login-error', '/api/auth/login', { username, password: password.value });
  button.disabled = false;
  button.textContent = 'เข้าสู่ระบบ';
  password.value = '';
  if (!signedIn) return;
  signInDialog.close();
  message('notice');
});
// Covers closing without signing in, for example with Escape.
signInDialog.addEventListener('close', () => (password.value = ''));

part('account-button').addEventListener('click', () => {
  if (shop.profile?.account) void shop.changeAccount('notice', '/api/auth/logout', {});
  else signIn();
});

part('reload-history').addEventListener('click', () => {
  message('notice');
  shop.load().catch((error: unknown) => tellError('notice', error));
});

for (const button of document.querySelectorAll<HTMLElement>('[data-close]'))
  button.addEventListener('click', () => part<HTMLDialogElement>(button.dataset.close!).close());

keepTypedNumbers();
// Within the game it would enlarge the game around it.
if (window !== window.parent) keepPageFromZooming();
document.body.classList.toggle('topup-embedded', query.has('embed'));
start()
  .catch(complain)
  .finally(() => setInterval(() => void poll(), WITH_ORDER));
// Both events can come together on a return to the page; the second call ends early if the first
// is already loading the account.
document.addEventListener('visibilitychange', () => void poll(true));
window.addEventListener('focus', () => void poll(true));

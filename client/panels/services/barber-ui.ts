/*
 * Lets a player choose a hairstyle and colour, see them on their own figure and pay for the cut.
 * The form holds the choice: every change runs the mirror function, which reads the form and
 * updates the colour code, the swatches and the canvas, and submitting sends the same two values.
 * Nothing is kept outside the form, so a choice that isn't confirmed is lost when the chair is
 * drawn afresh. Stories can be read beside it without touching the choice.
 */
import { spendableGold } from '../../../shared/economy/activity-gold.ts';
import { own } from '../../../shared/kit/own.ts';
import { BARBER_STORIES } from '../../../shared/town/barber-story.ts';
import { BARBER_PRICE, barberPrice, RIG_HAIR_STYLES } from '../../../shared/town/barber.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import type { Counter, Customer, Desk } from '../common/counter.ts';

/** The barber, with a preview of the new hair. */

// prettier-ignore
const COLORS: readonly (readonly [name: string, color: string])[] = [
  ['ดำ', '#24242a'], ['น้ำตาล', '#713a24'], ['ทอง', '#e4bd62'], ['เงิน', '#bfc4cd'],
  ['แดง', '#a53735'], ['ฟ้า', '#398ad6'], ['ม่วง', '#8556b5'], ['ชมพู', '#bf568d'],
];

/**
 * Covers what the chair is drawn from: the visit, the present look, whether the free cut is used
 * up, and both kinds of money that may decide if the button is enabled. The unconfirmed choice is
 * left out, as it lives in the form.
 */
const barberSignature = ({ self }: StateSnapshot): string =>
  signatureOf([self.interaction?.revision, self.appearance, self.barberFreeUsed, self.coins, self.activityGold]);

export const BARBER: Counter = {
  signature: barberSignature,
  render: function renderBarber(desk) {
    const { root, customer, perform } = desk;
    // Everything below looks up elements in this markup, so it must be drawn first.
    redraw(root, chair(customer));
    const form = root.querySelector<HTMLFormElement>('form')!;
    const mirror = mirrorOf(desk, form);
    // Assigned as properties, so drawing again replaces the handlers instead of adding a second
    // set that would order two cuts.
    form.oninput = mirror;
    form.onsubmit = (event) => {
      // Without this the browser would submit the form itself and load a new page.
      event.preventDefault();
      // Read at the moment of submitting, so the order matches the fields even if the preview is
      // still being drawn or has failed.
      const { rigHairId, hairColor } = choiceIn(form);
      void busy(form.querySelector<HTMLElement>('[type=submit]')!, () => perform('style', { rigHairId, hairColor }));
    };
    press(root, '[data-swatch]', (swatch) => {
      // Setting a value from a script fires no input event, so the mirror has to be called by
      // hand.
      form.querySelector<HTMLInputElement>('[name=hairColor]')!.value = swatch.dataset.swatch!;
      mirror();
    });
    press(root, '[data-story]', (button) => {
      // The buttons are made from the same list, so the story is there to be found.
      const { text } = BARBER_STORIES.find(({ id }) => id === button.dataset.story)!;
      root.querySelector('[data-told]')!.textContent = text;
      // Runs over all story buttons, so that exactly the pressed one is marked and the previous
      // mark goes away.
      for (const other of root.querySelectorAll('[data-story]'))
        other.setAttribute('aria-pressed', String(other === button));
    });
    // Fills the preview, the colour code and the swatch marks for the hair the player came with,
    // before any input.
    mirror();
  },
};

/**
 * The keys are both the names of the form fields and the fields of the request; renaming one means
 * renaming the other.
 */
const choiceIn = (form: HTMLFormElement): { rigHairId: string; hairColor: string } => {
  const data = new FormData(form);
  return { rigHairId: String(data.get('rigHairId')), hairColor: String(data.get('hairColor')) };
};

/** The preview of the chosen hair. */
const mirrorOf =
  ({ root, game, customer }: Desk, form: HTMLFormElement) =>
  (): void => {
    const choice = choiceIn(form);
    root.querySelector('[data-color-code]')!.textContent = choice.hairColor.toUpperCase();
    // A colour input reports lower-case hex, and this comparison is exact. A swatch written as
    // '#24242A' would never be marked for '#24242a', so the table has to stay in lower case.
    for (const swatch of root.querySelectorAll<HTMLElement>('[data-swatch]'))
      swatch.setAttribute('aria-pressed', String(swatch.dataset.swatch === choice.hairColor));
    const glass = root.querySelector<HTMLCanvasElement>('[data-mirror]')!;
    // Shown without headwear.
    const equipmentVisuals = { ...customer.equipmentVisuals, head: undefined };
    // The choice is spread last and so wins over the present hair. These are copies: the
    // customer's own appearance and equipment stay as they are until the cut is made.
    const figure = { ...customer, equipmentVisuals, appearance: { ...customer.appearance!, ...choice } };
    // The wrapping gives one promise to handle even if there is no avatar renderer; the optional
    // calls then yield undefined and the canvas stays empty without an error.
    Promise.resolve(game.renderer.avatar?.preview?.(glass, figure, 'south')).catch(() => {
      // The failure can arrive after the panel was closed or redrawn, when the status line may no
      // longer exist.
      const status = root.querySelector('[data-status]');
      if (status) status.textContent = 'โหลดตัวอย่างไม่สำเร็จ ลองเปิดเมนูใหม่';
    });
  };

/** Each visit starts with the player's current hair. */
function chair(customer: Customer): Markup {
  const { gender, rigHairId, hairColor } = customer.appearance ?? {};
  // Zero selects the wording for the free cut. The button is disabled when the spendable gold is
  // below the price: 49 against 50 bars it, while 0 against 0 doesn't.
  const price = barberPrice(customer);
  // An unknown or missing gender gets the male list. If the present style isn't in the chosen
  // list, no option is marked and the browser selects the first.
  const styles = own(RIG_HAIR_STYLES, gender) ?? RIG_HAIR_STYLES.male;
  return markup`
    <div class="counter"><div class="counter-keeper">
    <header class="keeper barber-head">
      <img src="/assets/barber-v1/barber.png" alt="ช่างเจม ช่างตัดผมประจำเมือง" />
      <div><small class="eyebrow" translate="no">REDIRA BARBER</small>
        <h2>ทรงใหม่ <br />พร้อมลุยต่อ</h2>
        <p>ช่างเจม · ร้านตัดผมประเวศ<br />“นั่งก่อนครับ เดี๋ยวจัดทรงให้”</p>
        <b class="badge">${price ? `ค่าบริการ ${price} ทอง / ครั้ง` : 'ครั้งแรกฟรี · 1 ครั้งต่อตัวละคร'}</b></div>
    </header></div>
    <div class="counter-side">
    <div class="barber-chair" data-visit="${customer.interaction?.revision}">
      <figure><canvas data-mirror width="200" height="220" role="img" aria-label="ตัวอย่างทรงผม"></canvas>
        <figcaption class="muted">ตัวอย่างก่อนตัด</figcaption></figure>
      <form>
        <label class="field">เลือกทรงผม<select name="rigHairId">${styles.map(
          ([id, label]) => markup`<option value="${id}"${flag('selected', id === rigHairId)}>${label}</option>`,
        )}</select></label>
        <label class="field">เลือกสีผม
          <span class="barber-color"><input type="color" name="hairColor" value="${hairColor ?? COLORS[0]![1]}" />
            <code data-color-code translate="no"></code></span></label>
        <div class="barber-swatches" role="group" aria-label="สีผมยอดนิยม">${COLORS.map(
          ([name, color]) =>
            markup`<button type="button" data-swatch="${color}" style="--swatch: ${color}" aria-label="สี${name}"></button>`,
        )}</div>
        <p class="muted" role="status" data-status>เปลี่ยนเฉพาะผม · ดูตัวอย่างได้ก่อนยืนยัน</p>
        <button class="button" type="submit"${flag('disabled', spendableGold(customer) < price)}>${
          price ? `ยืนยันทรงใหม่ · ${price} ทอง` : 'ตัดผมเลย · ฟรีครั้งแรก'
        }</button>
      </form>
    </div>
    <section class="card barber-stories">
      <small class="eyebrow">เรื่องเล่าจากคนประเวศ</small>
      <h3>คุยกับช่างเจม</h3>
      <div class="chips">${BARBER_STORIES.map(
        ({ id, title }) =>
          markup`<button type="button" class="button-quiet" data-story="${id}" aria-pressed="false">${title}</button>`,
      )}</div>
      <p data-told aria-live="polite">“นั่งพักได้ครับ จะตัดผมหรือคุยกันก่อนก็ได้”</p>
    </section>
    <p class="muted">ครั้งต่อไป ${BARBER_PRICE} ทอง · เสื้อผ้าและรูปลักษณ์ส่วนอื่นคงเดิม</p></div></div>`;
}

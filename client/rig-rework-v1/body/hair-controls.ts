/*
 * Builds one group of controls per gender for hairstyle and colour, and hands the caller a
 * function that reads the current choice. All groups share one `hair` object, filled from local
 * storage at the start. Each accepted input goes through `change`, which updates that object,
 * stores it, refreshes the controls and then notifies the caller.
 */
import { complain } from '../../kit/complain.ts';
import { flag, type Markup, markup } from '../../kit/drawing/markup.ts';
import { type Gender, GENDERS } from './anatomy.ts';
import { HAIR_COLOURS, NATURAL_HAIR, RIG_HAIR_STYLES, validHairColour, validRigHair } from './hair-catalog.ts';

/** Controls for trying out hair on a tool page. The choice is remembered between visits. */

const MEMORY = 'rig-base-hair-v1';
const TITLES: Record<Gender, string> = { male: 'ผมชาย', female: 'ผมหญิง' };
const WRONG_CODE = 'ใช้รหัสสี # และตัวเลขหรือตัวอักษร 6 หลัก เช่น #398ad6';

interface Hair {
  style: string;
  colour: string;
}

/**
 * Stored data may be absent, broken or outdated. Style and colour are checked separately, so a bad
 * style falls back to the first in the list while a valid colour survives.
 */
function remembered(): Record<Gender, Hair> {
  let saved: Partial<Record<Gender, Partial<Hair>>> = {};
  try {
    // The second fallback covers a stored `null`, which parses without an error.
    saved = JSON.parse(localStorage.getItem(MEMORY) ?? '{}') ?? {};
  } catch {
    /** Ignore what can't be read. */
  }
  const hair = (gender: Gender): Hair => {
    const { style, colour } = saved[gender] ?? {};
    return {
      style: validRigHair(gender, style) ? style! : RIG_HAIR_STYLES[gender][0]![0],
      colour: validHairColour(colour) ? colour : NATURAL_HAIR[gender],
    };
  };
  return { male: hair('male'), female: hair('female') };
}

function remember(hair: Record<Gender, Hair>): void {
  try {
    localStorage.setItem(MEMORY, JSON.stringify(hair));
  } catch {
    /** If storage is full or blocked, the choice is only forgotten. */
  }
}

const controls = (gender: Gender, { style, colour }: Hair): Markup => markup`
  <fieldset data-hair="${gender}">
    <legend>${TITLES[gender]}</legend>
    <select id="hair-${gender}">${RIG_HAIR_STYLES[gender].map(
      ([id, label]) => markup`<option value="${id}"${flag('selected', id === style)}>${label}</option>`,
    )}</select>
    <input type="color" id="hair-colour-${gender}" value="${colour}"
      aria-label="${gender === 'male' ? 'สีผมชาย' : 'สีผมหญิง'}" />
    <input id="hair-hex-${gender}" maxlength="7" value="${colour}" aria-label="รหัสสี${TITLES[gender]}" />
    ${HAIR_COLOURS.map(
      ([label, value]) => markup`
        <button type="button" data-colour="${value}" title="สี${label}"
          aria-label="${gender === 'male' ? `ผมชาย สี${label}` : `ผมหญิง สี${label}`}" style="background:${value}"></button>`,
    )}
  </fieldset>`;

/**
 * Replaces the content of `root`. `onChange` isn't called while mounting, so the caller has to
 * apply the remembered choice itself.
 */
export function mountHairControls(
  root: HTMLElement,
  onChange: () => void,
): (gender: Gender) => { rigHairId: string; hairColor: string } {
  const hair = remembered();
  root.innerHTML = markup`${GENDERS.map((gender) => controls(gender, hair[gender]))}`.text;
  for (const gender of GENDERS) {
    const group = root.querySelector<HTMLElement>(`[data-hair="${gender}"]`)!;
    const style = group.querySelector<HTMLSelectElement>('select')!;
    const picker = group.querySelector<HTMLInputElement>(`#hair-colour-${gender}`)!;
    const code = group.querySelector<HTMLInputElement>(`#hair-hex-${gender}`)!;
    const swatches = group.querySelectorAll<HTMLButtonElement>('[data-colour]');

    // Brings all colour controls in line with the state. Setting their values from code fires no
    // input events, so this can't call `change` again.
    const show = (): void => {
      const { colour } = hair[gender];
      picker.value = colour;
      code.value = colour;
      complain(code);
      for (const swatch of swatches) {
        // Typed codes may contain capitals, whereas the swatches are in lower case: `#398AD6`
        // still marks `#398ad6`.
        const isCurrent = swatch.dataset.colour === colour.toLowerCase();
        swatch.setAttribute('aria-pressed', String(isCurrent));
        swatch.style.outline = isCurrent ? '2px solid' : '';
      }
    };
    // The state is updated before `onChange`, so a caller that reads the choice there gets the new
    // one.
    const change = (next: Partial<Hair>): void => {
      Object.assign(hair[gender], next);
      remember(hair);
      show();
      onChange();
    };

    style.addEventListener('change', () => change({ style: style.value }));
    picker.addEventListener('input', () => change({ colour: picker.value }));
    for (const swatch of swatches) swatch.addEventListener('click', () => change({ colour: swatch.dataset.colour! }));
    // Unfinished codes such as `#398` never reach the state; the last valid colour stays in use
    // while typing.
    code.addEventListener('input', () => {
      const colour = code.value.trim();
      if (validHairColour(colour)) change({ colour });
      else {
        complain(code, WRONG_CODE);
        code.reportValidity();
      }
    });
    // Leaving the field replaces an unfinished code by the colour in use.
    code.addEventListener('blur', show);
    show();
  }
  // Looks up the state at each call, so the function can be kept and gives later choices too.
  return (gender) => ({ rigHairId: hair[gender].style, hairColor: hair[gender].colour });
}

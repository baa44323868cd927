/** Whole, or with as many decimals as are told. */
const PLAIN = /^-?\d+(\.\d{1,3})?$/;
const BETWEEN_THOUSANDS = /\B(?=(\d{3})+(?!\d))/g;

/**
 * 551500 as 551,500, and 3.402 as it is. Most are written here: a browser takes tens of milliseconds to write its first
 * number by the rules of a language.
 */
export function grouped(value: number): string {
  const text = String(value);
  return PLAIN.test(text) ? text.replace(BETWEEN_THOUSANDS, ',') : value.toLocaleString('th-TH');
}

/** A share of 1 in percent, with up to two decimals. */
export const percent = (share: number): string => `${Math.round(share * 10_000) / 100}%`;

/** 7 as 07. */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** 65 seconds as 1:05. */
export const minutesAndSeconds = (seconds: number): string => `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;

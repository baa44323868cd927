/** 551500 as 551,500; decimals are kept. */
export const grouped = (value: number): string => value.toLocaleString('th-TH');

/** A share of 1 in percent, with up to two decimals. */
export const percent = (share: number): string => `${Math.round(share * 10_000) / 100}%`;

/** 7 as 07. */
export const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** 65 seconds as 1:05. */
export const minutesAndSeconds = (seconds: number): string => `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`;

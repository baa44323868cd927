/** 551500 as 551,500, and 3.402 as it is. */
export const grouped = (value: number): string => value.toLocaleString('th-TH');

export const percent = (share: number): string => `${Math.round(share * 100)}%`;

/** Longest name of an account; characters' names have their own rules. */
export const USERNAME_MAX_LENGTH = 24;
const USERNAME_MIN_LENGTH = 3;
export const USERNAME_HELP = `ใช้ A–Z, a–z, 0–9, จุด (.), ขีดกลาง (-) และ _ ได้ ${USERNAME_MIN_LENGTH}–${USERNAME_MAX_LENGTH} ตัว`;

export const PASSWORD_LENGTH = Object.freeze({ least: 6, most: 128 });

/** How long a browser stays signed in if the user asked for it. */
export const REMEMBERED_DAYS = 30;

const USERNAME = new RegExp(`^[A-Za-z0-9_.-]{${USERNAME_MIN_LENGTH},${USERNAME_MAX_LENGTH}}$`);

export const validUsername = (value: unknown): boolean => typeof value === 'string' && USERNAME.test(value);

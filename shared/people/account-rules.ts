/** The name an account signs in with; a character's display name has rules of its own. */
export const USERNAME_MAX_LENGTH = 24;
export const USERNAME_HELP = 'ใช้ A–Z, a–z, 0–9, จุด (.), ขีดกลาง (-) และ _ ได้ 3–24 ตัว';

export const validUsername = (value: unknown): boolean =>
  typeof value === 'string' && /^[A-Za-z0-9_.-]{3,24}$/.test(value);

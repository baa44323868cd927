/** The format of English translations: exact pairs, and rules for texts with values. */

export type EnglishPattern = readonly [pattern: RegExp, replacement: string | ((...groups: string[]) => string)];

export interface ContentRule {
  pattern: RegExp;
  /** Texts that every match begins with, ends with and contains, checked before the slower pattern. */
  prefix: string;
  suffix: string;
  hint: string;
  /** The English text as a list of texts and group numbers. */
  parts: readonly (string | number)[];
  /** Groups whose content is translated as well. */
  localized: readonly number[];
}

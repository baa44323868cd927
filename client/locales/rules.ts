/** How English is looked up: exact pairs, and rules for texts with values in them. */

export type EnglishPattern = readonly [pattern: RegExp, replacement: string | ((...groups: string[]) => string)];

export interface ContentRule {
  pattern: RegExp;
  /** Literal texts with which every match begins and ends, and one that it contains: cheap tests before the pattern. */
  prefix: string;
  suffix: string;
  hint: string;
  /** Literal texts and group numbers that make up the English text. */
  parts: readonly (string | number)[];
  /** Groups whose captured text is itself translated. */
  localized: readonly number[];
}

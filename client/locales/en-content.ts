import type { ContentRule } from './rules.ts';

/** Loaded when English is chosen. The build fills it from the `.en.txt` files beside the modules. */
export const CONTENT_ENGLISH: ReadonlyMap<string, string> = new Map();
export const CONTENT_PATTERNS: readonly ContentRule[] = [];
export const LATEST_PATTERNS: readonly ContentRule[] = [];

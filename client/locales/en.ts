/*
 * Gathers the core English texts and patterns under one import.
 */
import { CORE_ENGLISH } from './en-core.ts';

export { ENGLISH_PATTERNS } from './en-patterns.ts';
export const ENGLISH = CORE_ENGLISH;

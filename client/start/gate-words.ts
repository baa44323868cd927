import { wantedLanguage } from '../language/resolve.ts';
import { CORE_ENGLISH } from '../locales/en-core.ts';

const english = wantedLanguage() === 'en';

/** Translates the gate's few texts itself, as the page's translation isn't loaded yet. */
export const words = (thai: string): string => (english && CORE_ENGLISH.get(thai)) || thai;

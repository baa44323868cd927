import { wantedLanguage } from '../language/resolve.ts';
import { CORE_ENGLISH } from '../locales/en-core.ts';

const english = wantedLanguage() === 'en';

/** The gate's few lines. It stands before everything that translates the page, so it looks them up itself. */
export const words = (thai: string): string => (english && CORE_ENGLISH.get(thai)) || thai;

/*
 * Mounts the shared language interface and does nothing else.
 */
import { mountLanguageUI } from '../../client/language/language-ui.ts';

mountLanguageUI();

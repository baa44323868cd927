import { mountLanguageUI } from '../../client/language/language-ui.ts';

// In a file of its own, as the page's main script must work even if everything else fails.
mountLanguageUI();

import { mountLanguageUI } from '../../client/language/language-ui.ts';

// Apart from the page's own script, which has to work also when nothing else of the game does.
mountLanguageUI();

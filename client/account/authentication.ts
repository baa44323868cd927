import { showAccountForm } from './account-form.ts';
import { api, UNREACHABLE } from '../core/api.ts';
import { beginAuthSurface } from './auth-surface.ts';
import { showCreation } from './character-creation.ts';
import { showEntrySelection } from './entry-selection.ts';
import type { PreviewPainter } from './player-base-picker.ts';
import { canResumeGame } from './resume-game.ts';
import { readAccount } from './who-plays.ts';

export interface AuthenticationOptions {
  /** The character that was being played: it goes on when the account still plays it. */
  resumePlayerId?: string;
  /** Why the player is asked again, in the server's words. */
  reason?: string;
  /** Shows the list of characters in any case. */
  forceSelection?: boolean;
}

/** The newest call for a screen; older ones fall silent at their next step. */
const newest = new WeakMap<HTMLElement, symbol>();

/** From a closed door to a character in the city. */
export async function authentication(
  root: HTMLElement,
  painter: PreviewPainter,
  onReady: () => Promise<void>,
  options: AuthenticationOptions = {},
): Promise<void> {
  const { resumePlayerId, reason, forceSelection = false } = options;
  const token = Symbol('entry');
  newest.set(root, token);
  const isActive = (): boolean => newest.get(root) === token;
  const surface = beginAuthSurface(root);
  surface.pending();

  async function ready(): Promise<void> {
    if (!isActive()) return;
    root.setAttribute('aria-busy', 'true');
    try {
      await onReady();
      if (!isActive()) return;
      surface.finish();
      newest.delete(root);
    } finally {
      if (isActive()) root.removeAttribute('aria-busy');
    }
  }

  /** A page that was played by one account doesn't go on with another one's character unless that one signs in here. */
  const select = (autoEnter = !forceSelection): Promise<void> =>
    showEntrySelection(root, {
      painter,
      api,
      onReady: ready,
      autoEnter,
      resumePlayerId,
      reason,
      isActive,
      onCreate: () => isActive() && showCreation(root, painter, api, () => isActive() && void select()),
    });

  const resumes = async (): Promise<boolean> => {
    if (forceSelection) return false;
    return canResumeGame(resumePlayerId).catch(() => {
      throw new Error(UNREACHABLE);
    });
  };

  try {
    const info = await readAccount();
    if (!isActive()) return;
    const resume = !!info.account && (await resumes());
    if (!isActive()) return;
    if (resume) return await ready();
    root.removeAttribute('aria-busy');
    if (info.account) return await select(!forceSelection && !resumePlayerId);
    showAccountForm(root, {
      info,
      reason,
      api,
      async onSuccess() {
        if (!isActive()) return;
        const goesOn = await resumes();
        if (!isActive()) return;
        await (goesOn ? ready() : select());
      },
    });
  } catch (error) {
    if (isActive()) surface.error(error, () => void authentication(root, painter, onReady, options));
  }
}

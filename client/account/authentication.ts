import { showAccountForm } from './account-form.ts';
import { api, UNREACHABLE } from '../core/api.ts';
import { beginAuthSurface } from './auth-surface.ts';
import { showCreation } from './character-creation.ts';
import { showEntrySelection } from './entry-selection.ts';
import type { PreviewPainter } from './player-base-picker.ts';
import { canResumeGame } from './resume-game.ts';
import { readAccount } from './who-plays.ts';

export interface AuthenticationOptions {
  /** The character that was being played. It continues if the account still has it. */
  resumePlayerId?: string;
  /** The server's reason for asking the player to sign in again. */
  reason?: string;
  /** Always shows the list of characters. */
  forceSelection?: boolean;
}

/** The newest call per element; older ones stop at their next step. */
const newest = new WeakMap<HTMLElement, symbol>();

/** Leads the player from signing in to entering the game with a character. */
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

  /** Never continues with another account's character, unless the player signs in here. */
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

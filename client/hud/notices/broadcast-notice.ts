/*
 * Shows one kind of announcement and hides it by a timer when its time is up. Each snapshot renews
 * the text, the end and the restart flag, then `render` decides visibility and replaces the former
 * timer.
 */
import type { Notice, StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Widget } from '../../core/widgets.ts';
import { noticeBox } from './notice-box.ts';
import { write } from '../../kit/drawing/write.ts';

/**
 * Browsers keep the delay of `setTimeout` in 32 signed bits; a longer one would fire at once.
 */
const LONGEST_TIMER = 2_147_483_647;

const SOURCES = {
  broadcastNotice: { title: 'ประกาศจากแอดมิน', className: '' },
  expansionCommunity: { title: 'ประกาศภารกิจทั้งเซิร์ฟเวอร์', className: 'community-notice' },
};

const noticeOf = (
  state: StateSnapshot,
  source: keyof typeof SOURCES,
): Pick<Notice, 'text' | 'expiresAt'> | null | undefined =>
  source === 'broadcastNotice' ? state.broadcastNotice : state.expansionCommunity?.notice;

/** Shows an announcement until it expires. A notice about a restart hides it. */
export function mountBroadcastNotice(source: keyof typeof SOURCES): Widget {
  const { title, className } = SOURCES[source];
  const { element, line } = noticeBox(title, className);
  let endsAt: number | undefined;
  let restarting = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function render(): void {
    clearTimeout(timer);
    const left = endsAt === undefined ? 0 : endsAt - performance.now();
    element.hidden = restarting || !(left > 0);
    // A notice of 30 days, 2,592,000,000 ms, exceeds the limit: the timer fires after about 24.8
    // days, and `render` sets another for the rest. A hidden page gets no timer, as
    // `visibilitychange` renders again.
    if (!element.hidden && !document.hidden) timer = setTimeout(render, Math.min(left, LONGEST_TIMER));
  }

  document.addEventListener('visibilitychange', render);
  return {
    update(state) {
      const notice = noticeOf(state, source);
      // Only the difference of two server times is used, so a wrongly set clock on the player's
      // device does not matter.
      endsAt = notice ? performance.now() + Math.max(0, notice.expiresAt - state.time) : undefined;
      restarting = !!state.restart;
      write(line, notice?.text ?? '');
      render();
    },
  };
}

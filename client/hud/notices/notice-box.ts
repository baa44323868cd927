import { markup } from '../../kit/drawing/markup.ts';

export interface NoticeBox {
  element: HTMLElement;
  line: HTMLElement;
}

/** A notice over the world: a title that stays, and one line that the owner writes. */
export function noticeBox(title: string, className = ''): NoticeBox {
  const element = document.createElement('section');
  element.className = `server-notice ${className}`;
  element.hidden = true;
  element.setAttribute('role', 'status');
  element.setAttribute('aria-live', 'polite');
  element.innerHTML = markup`<strong>${title}</strong><p></p>`.text;
  document.querySelector('.news-column')!.prepend(element);
  return { element, line: element.querySelector('p')! };
}

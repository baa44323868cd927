import { readFileSync } from 'node:fs';
import { dirname, join, posix, relative } from 'node:path';
import { NO_DIGEST } from './digests.ts';
import { PAGE_NAMES } from './entries.ts';
import { filesIn } from './files.ts';

export interface Page {
  /** Address of the document: `/play.html` for `pages/play/index.html`. */
  address: string;
  html: string;
  scripts: Record<string, string>;
  styles: Record<string, string>;
}

const REFERENCE = /\b(src|href)="([^"?#]+\.(?:ts|css|js))"/g;

/**
 * Reads the documents of all pages. Scripts and styles named by a relative path (`./wiki.ts`) are built for the page.
 * Their addresses, and those of shared files (`/play.css`), get digests.
 */
export function readPages(root: string): Page[] {
  return filesIn(root, 'pages')
    .filter((file) => file.endsWith('.html'))
    .map((file) => {
      const page: Page = { address: documentAddress(file), html: '', scripts: {}, styles: {} };
      page.html = readFileSync(join(root, file), 'utf8').replace(REFERENCE, (whole, attribute, path: string) => {
        if (path.startsWith('/')) return `${attribute}="${path}?v=${NO_DIGEST}"`;
        if (!path.startsWith('.')) return whole;
        const source = posix.join(dirname(file), path);
        const address = `/${source.replace(/\.ts$/, '.js')}`;
        (source.endsWith('.ts') ? page.scripts : page.styles)[address] = source;
        return `${attribute}="${address}?v=${NO_DIGEST}"`;
      });
      return page;
    });
}

function documentAddress(file: string): string {
  const path = relative('pages', file).replace(/(\/index)?\.html$/, '');
  return `/${PAGE_NAMES[path] ?? path}.html`;
}

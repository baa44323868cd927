import { readFileSync } from 'node:fs';
import { dirname, join, posix, relative } from 'node:path';
import { NO_DIGEST } from './digests.ts';
import { PAGE_NAMES } from './entries.ts';
import { filesIn } from './files.ts';

export interface Page {
  /** The document's address: `/play.html` for `pages/play/index.html`. */
  address: string;
  html: string;
  scripts: Record<string, string>;
  styles: Record<string, string>;
}

const REFERENCE = /\b(src|href)="([^"?#]+\.(?:ts|css|js))"/g;

/**
 * Reads the documents of all pages. A script or style sheet that one names by its own path (`./wiki.ts`) is built
 * for it. These and those of the site (`/play.css`) are asked for with the digest of what they lead to.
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

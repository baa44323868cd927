/*
 * Builds a rule that judges a download twice: first by its address, while the type is still
 * unknown, then by the type handed over with the file. The closure carries the types accepted for
 * that address into the second check, so only those reach the save dialog.
 */
import { join } from 'node:path';
import type { DownloadRule } from '../../runtime/downloads.ts';
import { safeImageDownload } from '../settings/policy.ts';

interface ImageDownloadOptions {
  origin: string;
  folder: string;
  /** Address of the current page. */
  source(): string;
  saveAs(file: string, title: string, proposed: string): Promise<unknown>;
}

const EXTENSIONS: ReadonlyMap<string, string> = new Map([
  ['image/png', '.png'],
  ['image/jpeg', '.jpg'],
  ['image/webp', '.webp'],
]);

/** Allows pages to save pictures of the game, and no other files. */
export function imageDownloads({ origin, folder, source, saveAs }: ImageDownloadOptions): DownloadRule {
  return (url) => {
    const page = source();
    // For each extension the page's address is checked as well; when no type passes, the download
    // is refused.
    const allowed = new Map([...EXTENSIONS].filter(([mime]) => safeImageDownload(url, mime, page, origin)));
    if (!allowed.size) return undefined;
    return async (file, mime) => {
      const extension = allowed.get(mime);
      if (extension) await saveAs(file, 'บันทึกภาพ Vesperun', join(folder, `Vesperun-image${extension}`));
    };
  };
}

import { readPreference, writePreference } from '../kit/local-preferences.ts';

/**
 * The files of the art that a start needs until the city is seen. They are nearly always the same as last time, so they
 * are on their way while the game's modules keep the page busy. The page's head and the game are bundled separately, so
 * they share this on the page.
 */
interface FirstFiles {
  /** Addresses that were asked for, until the city is seen. */
  asked?: { files: Set<string>; pictures: Set<string> };
  files: Map<string, Promise<Response | undefined>>;
  pictures: Map<string, HTMLImageElement>;
}

const FIRST_FILES = 'first-files';

const page = globalThis as { firstFiles?: FirstFiles };

const shared = (): FirstFiles =>
  (page.firstFiles ??= {
    asked: { files: new Set(), pictures: new Set() },
    files: new Map(),
    pictures: new Map(),
  });

function picture(address: string): HTMLImageElement {
  const image = new Image();
  image.src = address;
  return image;
}

export function beginFirstFiles(): void {
  const { files, pictures } = shared();
  const last = readPreference<{ files: string[]; pictures: string[] }>(FIRST_FILES);
  for (const address of last?.files ?? []) {
    // As a request, not as text: what nobody asks for this time isn't wanted next time.
    const reply = fetch(new Request(address));
    files.set(
      address,
      reply.catch(() => undefined),
    );
  }
  for (const address of last?.pictures ?? []) pictures.set(address, picture(address));
}

/** Takes the reply of a file that is on its way already, or else asks. */
export async function fetchFile(address: string, ask: () => Promise<Response>): Promise<Response> {
  const { asked, files } = shared();
  asked?.files.add(address);
  const early = files.get(address);
  files.delete(address);
  const reply = await early;
  return reply?.ok ? reply : ask();
}

/** The same for a picture that the browser loads as an element. */
export function loadPicture(address: string): HTMLImageElement {
  const { asked, pictures } = shared();
  asked?.pictures.add(address);
  const early = pictures.get(address);
  pictures.delete(address);
  return early ?? picture(address);
}

/** Call it when the city is seen. */
export function rememberFirstFiles(): void {
  const { asked, files, pictures } = shared();
  if (asked) writePreference(FIRST_FILES, { files: [...asked.files], pictures: [...asked.pictures] });
  page.firstFiles = { files, pictures };
  files.clear();
  pictures.clear();
}

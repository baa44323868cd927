import { existsSync } from 'node:fs';
import { join } from 'node:path';

const PAUSE_MS = 3000;

/** Reports progress now and then, but not for short work. */
function teller(): (work: string, share: number) => void {
  let saidAt = Date.now();
  return (work, share) => {
    if (Date.now() - saidAt < PAUSE_MS) return;
    saidAt = Date.now();
    console.log(`  ${work}: ${Math.floor(share * 100)} %`);
  };
}

/** Draws all pictures and sounds that changed. If one group fails, the others are still drawn. */
export async function buildArtwork(root: string): Promise<boolean> {
  if (!existsSync(join(root, 'art/families'))) {
    console.log('  The art is left out: there is no art/families yet.');
    return true;
  }
  try {
    const { buildArt } = await import('../../art/build.ts');
    const { drawn, files, seconds } = await buildArt(join(root, 'build/site/assets'), teller());
    if (drawn.length) console.log(`Drew ${drawn.join(', ')} in ${seconds.toFixed(1)} s; the art has ${files} files.`);
    return true;
  } catch (error) {
    console.log('The art could not be drawn:', error);
    return false;
  }
}

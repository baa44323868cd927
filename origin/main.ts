/** The game's server on this machine. PORT chooses its port, ADMINS names administrators (by username, with commas); the state of the city lies in state/. */
import { startOrigin, type Origin } from './server.ts';

const FIRST_PORT = 8140;

const admins = (process.env.ADMINS ?? '').split(',').filter(Boolean);
const wanted = Number(process.env.PORT ?? 0);
let origin = await openOn(wanted || FIRST_PORT);
console.log(`Vesperun runs at ${origin.url}/play`);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void origin.close().then(() => process.exit(0)));
}

async function openOn(port: number): Promise<Origin> {
  try {
    const restart = (): void => void reopen();
    return await startOrigin({ site: 'build/site', state: 'state/city.json', port, admins, restart });
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    if (wanted) {
      console.error(`Port ${wanted} is taken; set PORT to a free one.`);
      process.exit(1);
    }
    return openOn(port + 1);
  }
}

/** What an administrator has scheduled: the city is saved, closed, and opens again at the same address. */
async function reopen(): Promise<void> {
  await origin.close();
  origin = await openOn(Number(new URL(origin.url).port));
  console.log('The city has restarted.');
}

import { firstReload } from './first-reload.ts';

const ACTIVATION_MS = 60_000;
/** Busy browsers sometimes don't activate a waiting worker, so remind them at this interval. */
const REMIND_MS = 1000;
/** After this many reminders the waiting page itself holds the old worker, so it must be reloaded. */
const REMINDERS = 5;

/** Resolves when the worker is active. */
export function activated(worker: ServiceWorker): Promise<void> {
  return new Promise((resolve, reject) => {
    const settle = (failure?: Error): void => {
      clearTimeout(timer);
      clearInterval(reminder);
      worker.removeEventListener('statechange', look);
      if (failure) reject(failure);
      else resolve();
    };
    const look = (): void => {
      if (worker.state === 'activated') settle();
      if (worker.state === 'redundant') settle(new Error('Patch worker replaced during startup'));
    };
    const timer = setTimeout(() => settle(new Error('Patch worker activation timeout')), ACTIVATION_MS);
    let reminded = 0;
    const remind = (): void => {
      if (worker.state !== 'installed') return;
      worker.postMessage({ action: 'takeOver' });
      reminded += 1;
      if (reminded === REMINDERS && firstReload(worker.scriptURL)) location.reload();
    };
    const reminder = setInterval(remind, REMIND_MS);
    worker.addEventListener('statechange', look);
    look();
  });
}

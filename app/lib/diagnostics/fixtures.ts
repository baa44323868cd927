/*
 * Adapts a run to its fixture and logs what goes wrong with its artwork. fixtureRules wraps the
 * request rules so that the game page can come from a local file, and probeAssets listens to
 * workers and network traffic. Both leave things as they are when the run doesn't ask for them.
 */
import { appendFile, readFile } from 'node:fs/promises';
import type { Page } from '../../runtime/page.ts';
import type { RequestRules } from '../../runtime/requests.ts';
import type { Session } from '../../runtime/session.ts';
import type { RunRecord } from '../settings/settings.ts';

const FIXTURE_PAGE = 'vsp-fixture:';

/** Request rules for a run with a fixture, which may have its own game page. */
export function fixtureRules(rules: RequestRules, run?: RunRecord): RequestRules {
  // Both settings are needed; a file without renderer changes nothing.
  const file = run?.renderer && run.fixtureHtml;
  if (!file) return rules;
  const serve = async (): Promise<Response> =>
    new Response(await readFile(file), { headers: { 'Content-Type': 'text/html;charset=utf-8' } });
  // The map is copied with one entry added, so the rules passed in stay unchanged.
  return {
    ...rules,
    schemes: new Map([...rules.schemes, [FIXTURE_PAGE, serve]]),
    // Only the path is compared, so /play?renderer=canvas is redirected too. Frames inside the
    // page and other paths are judged by the original rules.
    judge: (request) =>
      request.mainFrame && new URL(request.url).pathname === '/play'
        ? { to: `${FIXTURE_PAGE}//play` }
        : rules.judge(request),
  };
}

/** Logs artwork that failed to load, and messages of the page's workers. */
export async function probeAssets(session: Session, page: Page, origin: string, run: RunRecord): Promise<void> {
  if (!run.assetProbe) return;
  const log = (kind: string, record: object): void => {
    // A log that can't be written is ignored, so logging never fails the run.
    appendFile(`${run.result}.${kind}.log`, `${JSON.stringify(record)}\n`).catch(() => {});
  };
  session.workerMessages.listen((message) => log('worker', message));
  // A failure event carries the request's id but not its address, which has to be remembered from
  // the event that announced the request.
  const asked = new Map<string, string>();
  page.network.listen(({ method, params }) => {
    if (method === 'Network.requestWillBeSent') asked.set(params.requestId, params.request.url);
    if (method !== 'Network.loadingFailed') return;
    const url = asked.get(params.requestId) ?? '';
    if (url.startsWith(`${origin}/assets/`)) log('network', { url, error: params.errorText, type: params.type });
  });
  // Network events start with this command, so the listener is already in place for the first of
  // them.
  await page.send('Network.enable');
}

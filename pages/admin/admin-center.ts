/*
 * Starts the administrators' page and keeps its overview current. The tools are mounted first,
 * then start asks for the profile and reveals the workspace only to an administrator before it
 * loads the data. One dashboard answer feeds the online list, the audit list, the warehouse form,
 * the own tools and the bans, and is then passed on as a document event. Tools ask for a new
 * reading through loadDashboard or through an event of their own.
 */
import { adminApi } from '../../client/admin/admin-ui.ts';
import { keepTypedNumbers } from '../../client/kit/pressing/browser-habits.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { redraw } from '../../client/kit/drawing/redraw.ts';
import { ready } from '../../client/language/i18n.ts';
import { mountLanguageUI } from '../../client/language/language-ui.ts';
import { mountAccountDirectory } from './account-directory.ts';
import { installAdminBroadcast } from './admin-broadcast.ts';
import { installAdminPopups } from './admin-popups.ts';
import { installWarehouseGrant } from './admin-warehouse.ts';
import { mountBans } from './bans.ts';
import { refreshCreators } from './content-creator-admin.ts';
import { mountNewsDesk } from './news-desk.ts';
import { mountOwnTools } from './own-tools.ts';
import { type AdminDashboard, onClick, part, report, say, thaiTime } from './page.ts';
import { mountRestart } from './restart.ts';

/** The administrators' workspace. The server checks every request. */

const tell = (event: string, detail?: unknown): boolean => document.dispatchEvent(new CustomEvent(event, { detail }));

let loading: Promise<void> | undefined;
/**
 * Callers that come while a reading is under way share it, along with its failure. The variable is
 * cleared once it settles, so the next call reads afresh.
 */
const loadDashboard = (): Promise<void> => (loading ??= readDashboard().finally(() => (loading = undefined)));

async function readDashboard(): Promise<void> {
  const dashboard = await adminApi<AdminDashboard>('/api/admin/dashboard');
  installWarehouseGrant(dashboard);
  redraw(part('online-list'), onlineList(dashboard));
  ownTools.show(dashboard);
  bans.show(dashboard);
  redraw(part('admin-audit'), auditList(dashboard));
  const time = new Date().toLocaleTimeString('th-TH', { timeZone: 'Asia/Bangkok' });
  say('owner-notice', `ผู้เล่นออนไลน์ ${dashboard.onlinePlayers.length} คน · อัปเดต ${time}`);
  tell('admin-dashboard', dashboard);
}

const onlineList = ({ onlinePlayers }: AdminDashboard): Markup =>
  onlinePlayers.length
    ? markup`${onlinePlayers.map(
        ({ name, username, mapId }) =>
          markup`<li translate="no">${name} · ${username}<small class="muted">${mapId}</small></li>`,
      )}`
    : markup`<li class="muted">ไม่มีผู้เล่นออนไลน์</li>`;

const auditList = ({ audit }: AdminDashboard): Markup =>
  markup`${audit.map(
    ({ at, action, detail }) => markup`<li translate="no">${thaiTime(at)} · ${action} · ${JSON.stringify(detail)}</li>`,
  )}`;

/**
 * The button stays disabled until the dashboard has settled, and is enabled again after a failure
 * too. The refresh event goes out only if the dashboard was read.
 */
async function refreshOnline(): Promise<void> {
  const button = part<HTMLButtonElement>('online-refresh');
  button.disabled = true;
  try {
    await loadDashboard();
    tell('admin-player-refresh');
  } catch (error) {
    report(error);
  } finally {
    button.disabled = false;
  }
}

// Nothing below is mounted until the language module is ready.
await ready;
mountLanguageUI();
keepTypedNumbers();
/**
 * readDashboard uses ownTools and bans to show its answer, so both must be set before the first
 * dashboard arrives.
 */
const ownTools = mountOwnTools(loadDashboard);
const bans = mountBans(loadDashboard);
const news = mountNewsDesk();
const restart = mountRestart();
mountAccountDirectory();
onClick('online-refresh', refreshOnline);
onClick('creator-refresh', () => refreshCreators().catch(report));
// Lets other code ask for a new dashboard without importing this module.
document.addEventListener('admin-data-refreshed', () => void loadDashboard().catch(report));

async function start(): Promise<void> {
  const { admin } = await adminApi<{ admin?: boolean }>('/api/admin/profile');
  // Anyone else gets no further: the workspace and its navigation aren't revealed, and no
  // dashboard is requested from here.
  if (admin !== true) return;
  part('owner-workspace').hidden = false;
  installAdminPopups();
  installAdminBroadcast();
  part('admin-nav').hidden = false;
  tell('admin-statistics-visibility');
  // The four loads run side by side. The first failure is reported by the call at the end, while
  // the others still run on and fill their parts.
  await Promise.all([loadDashboard(), news.load(), refreshCreators(), restart.load()]);
}

void start().catch(report);

import { own } from '../kit/own.ts';

export type ClientPlatform = 'browser' | 'pc' | 'android' | 'ios' | 'mobile';

const LABELS: Readonly<Record<ClientPlatform, string>> = {
  browser: 'Browser',
  pc: 'PC Client · My Computer',
  android: 'Android Client',
  ios: 'iOS Client',
  mobile: 'Mobile Client',
};

export const CLIENT_PLATFORMS: readonly ClientPlatform[] = Object.freeze(Object.keys(LABELS) as ClientPlatform[]);

export const normalizeClientPlatform = (value: unknown): ClientPlatform | undefined =>
  CLIENT_PLATFORMS.find((platform) => platform === value);

export const clientPlatformLabel = (value: unknown): string => own(LABELS, value) ?? '';

/** A user agent's own word for a program, with a version of three numbers. */
const program = (name: string): RegExp => new RegExp(`(?:^|\\s)${name}/\\d+\\.\\d+\\.\\d+(?=\\s|$)`, 'i');

const DESKTOP = program('VesperunPC');
const ANDROID = program('VesperunAndroid');
const IOS = program('ZuravadizOZ');
/** The first installers sent the game's plain name; the runtime's word beside it tells them from a web page. */
const FIRST_DESKTOP = program('Vesperun(?:-PC)?');
const DESKTOP_RUNTIME = /\bVesperunRuntime\/\d/i;

/** Only for show: anybody can send any user agent, and it gives no rights. */
export function clientPlatformFromUserAgent(value: unknown): ClientPlatform {
  const agent = typeof value === 'string' ? value.slice(0, 2048) : '';
  if (DESKTOP.test(agent)) return 'pc';
  if (FIRST_DESKTOP.test(agent) && DESKTOP_RUNTIME.test(agent)) return 'pc';
  if (ANDROID.test(agent)) return 'android';
  return IOS.test(agent) ? 'ios' : 'browser';
}

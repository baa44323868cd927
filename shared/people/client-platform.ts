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

/** Matches a program's name in a user agent, followed by a version of three numbers. */
const program = (name: string): RegExp => new RegExp(`(?:^|\\s)${name}/\\d+\\.\\d+\\.\\d+(?=\\s|$)`, 'i');

const DESKTOP = program('VesperunPC');
const ANDROID = program('VesperunAndroid');
const IOS = program('ZuravadizOZ');
/** Names that the first desktop programs sent; they count only together with the runtime's name. */
const FIRST_DESKTOP = program('Vesperun(?:-PC)?');
const DESKTOP_RUNTIME = /\bVesperunRuntime\/\d/i;

/** For display only: anybody can send any user agent, so no rights may depend on it. */
export function clientPlatformFromUserAgent(value: unknown): ClientPlatform {
  const agent = typeof value === 'string' ? value.slice(0, 2048) : '';
  if (DESKTOP.test(agent)) return 'pc';
  if (FIRST_DESKTOP.test(agent) && DESKTOP_RUNTIME.test(agent)) return 'pc';
  if (ANDROID.test(agent)) return 'android';
  return IOS.test(agent) ? 'ios' : 'browser';
}

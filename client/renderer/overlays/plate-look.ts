/*
 * Gathers what a nameplate shows into one flat `Plate` record, so that painting needs neither the
 * character nor the rules for choosing texts. `describePlate` fills in the defaults, and the small
 * functions below it pick the second line, the suffix and the platform. The city event and the
 * reporter are recognised first, because their fixed texts replace the usual ones.
 */
import { own } from '../../../shared/kit/own.ts';
import type { Banner } from '../../../shared/types/appearance.ts';
import { translate as t } from '../../language/i18n.ts';
import { rowsOf } from '../painters.ts';
import type { CharacterView } from '../surface.ts';
import { CITY_EVENT } from './nameplate-layout.ts';
import type { PlateTheme } from './nameplate-layout.ts';

export interface PlateOptions {
  self?: boolean;
  selected?: boolean;
  npc?: boolean;
  /** The second line. */
  detail?: string;
  /**
   * Limits how wide a player's name may run before it is wrapped.
   */
  viewportWidth?: number;
  dpr?: number;
}

/** Everything that the look of a plate depends on. */
export interface Plate extends Required<PlateOptions> {
  event: boolean;
  name: string;
  title: string;
  groupName: string | undefined;
  suffix: string;
  banner: Banner | null | undefined;
  /**
   * Set only if the banner's image fits `GROUP_IMAGE`; otherwise the plate falls back to the
   * emblem, if there is one.
   */
  groupImageUrl: string | undefined;
  theme: PlateTheme | undefined;
  developer: boolean;
  premium: boolean;
  supporter: boolean;
  platform: string | undefined;
}

/**
 * Anchored at both ends: only a path on the own server whose file name is 64 hex digits fits, not
 * a full URL or one with a query.
 */
const GROUP_IMAGE = /^\/api\/group-image\/[^/]+\/[0-9a-f]{64}\.png$/;
const REPORTER = 'town-news';
const SUPPLY = 'supply-delivery';

const THEMES: Readonly<Record<string, PlateTheme>> = { 'Content Creator': 'creator', 'Diamond Supporter': 'diamond' };

export function describePlate(entity: CharacterView, options: PlateOptions): Plate {
  const { self = false, selected = false, npc = false, detail = '', viewportWidth = 390, dpr = 1 } = options;
  const event = entity.id === CITY_EVENT.id;
  const reporter = entity.kind === REPORTER;
  const { banner } = entity;
  const called = entity.label ?? entity.name ?? '';
  // Players are called by their names in every language, monsters are not.
  const name = entity.kind ? t(called) : called;
  // A missing image becomes '', which can't match, so the non-null assertions further down hold.
  const groupImage = banner?.pattern !== 'contentCreator' && GROUP_IMAGE.test(banner?.image ?? '');
  // Only `name` is cut to 80 characters; NPC plates are lettered from `title` instead.
  return {
    self,
    selected,
    npc,
    viewportWidth,
    dpr,
    event,
    name: (event ? CITY_EVENT.title : name).slice(0, 80),
    title: reporter ? 'พี่ต้น คนข่าว' : called,
    groupName: entity.groupName,
    detail: t((npc && npcDetail(entity, event, reporter)) || detail),
    suffix: t(suffixOf(entity, npc, event, reporter)),
    banner,
    groupImageUrl: groupImage ? banner!.image! : undefined,
    theme: own(THEMES, entity.creatorTitle),
    developer: !npc && entity.developer === true,
    premium: !npc && entity.premiumName === true,
    supporter: !npc && entity.supporterName === true,
    platform: platformOf(entity, npc, self),
  };
}

/**
 * With undefined the caller's `detail` is used, so a fixed line wins over the one passed in.
 */
function npcDetail({ id }: CharacterView, event: boolean, reporter: boolean): string | undefined {
  if (id === SUPPLY) return 'Daily login';
  if (reporter) return 'อ่านข่าวรับไอเทมฟรี';
  return event ? 'ช่างชัย · ส่งวัสดุ / รับรางวัล' : undefined;
}

/**
 * The event is checked before `npc`, so it has no suffix either way. A missing level or level 0
 * gives none as well.
 */
function suffixOf({ level, trainingRole }: CharacterView, npc: boolean, event: boolean, reporter: boolean): string {
  if (event) return '';
  if (!npc) return level ? `Lv.${level}` : '';
  if (reporter) return 'ข่าวล่าสุด';
  return trainingRole === 'trainee' ? 'วิดพื้น' : 'พูดคุย';
}

/**
 * The first registered row decides, even if it answers undefined.
 */
function platformOf(entity: CharacterView, npc: boolean, self: boolean): string | undefined {
  for (const platform of rowsOf('platform')) return platform(entity, { npc, self });
  return undefined;
}

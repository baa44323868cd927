import type { QuestProgress, RouteGateRecord } from '../types/quests.ts';

/** The fallen containers on the port's west road, the only way to the districts beyond. */
export const EXPANSION_ENTRY = Object.freeze({
  id: 'port-latkrabang-blockade',
  from: 'port',
  to: 'latkrabang',
  edge: 'west',
  portAt: { x: 0.8, y: 30 },
  inspectAt: { x: 2.4, y: 30 },
  arrival: { x: 53.5, y: 30 },
  closedCollision: { x: 0, y: 27, w: 1.5, h: 4 },
  closedArt: 'port-latkrabang-blockade-closed',
  openArt: 'port-latkrabang-blockade-open',
  reviewWidth: 350,
  guardId: 'npc-port-guard',
  guardAt: { x: 7, y: 27.5 },
  engineerId: 'npc-port-prou',
  engineerAt: { x: 5.5, y: 27.3 },
  minimumLevel: 10,
  requiredThreats: 5,
  normalCredit: 1,
  questId: 'road-to-latkrabang',
  story: {
    inspect: 'ตู้คอนเทนเนอร์สองตู้ร่วงลงมาขวางถนนยกระดับ ใต้ซากมีวิทยุเครื่องหนึ่งยังเปิดอยู่ และมีเสียงขบวนผู้รอดชีวิตที่ลานคลองสานดังแทรกคลื่นซ่า',
    guard: [
      'ผมเดช เฝ้าด่านขนส่งนี้มาตั้งแต่ถนนยังเปิด ตอนนี้ทั้งกะเหลือผมคนเดียว',
      'คืนนั้นคนงานที่ติดเชื้อปล่อยตู้ลงมาทับเพื่อนผม แล้วทึ้งท่อไฮดรอลิกกับสายไฟของเครนขาดหมด',
      'เครนยังซ่อมได้ แต่พวกมันเดินวนอยู่รอบตู้ควบคุม ช่างเข้าไปตอนนี้ก็ไม่ได้กลับออกมา',
      'ช่วยเคลียร์ตรงนั้นให้ก่อน แล้วผมจะพาไปหาช่างพราวเอง',
    ],
    briefing: 'กำจัดซอมบี้รอบตู้ควบคุมเครนให้ปลอดภัย แล้วยามเดชจะพาไปหาช่างพราว',
    ready: 'รอบเครนปลอดภัยแล้ว ช่างพราวจะต่อสายไฟ ซ่อมไฮดรอลิก แล้วยกตู้ออกจากถนน',
    open: 'วิทยุแจ้งข่าว: ถนนขนส่งไปลานคลองสานเปิดแล้ว',
  },
});

/** The ground that the containers cover as drawn; one of them stays there when the road is open. The light lies beside. */
export const CONTAINERS = Object.freeze({ x: 0, y: 24.7, w: 1.5, h: 4.9 });

/** The maps along the road; each connection works in both directions. */
export const EXPANSION_ROUTE: readonly (readonly [from: string, to: string])[] = Object.freeze([
  ['port', 'latkrabang'],
  ['latkrabang', 'bangkhen'],
  ['bangkhen', 'donmueang'],
  ['donmueang', 'rangsit'],
  ['rangsit', 'pathumthani'],
  ['pathumthani', 'nonthaburi'],
  ['nonthaburi', 'bangphlat-haven'],
  ['bangphlat-haven', 'bangkoknoi'],
]);

export type RouteGateStage = 'open' | 'level-locked' | 'blocked' | 'clear-threats' | 'repair-crane';

const entryOf = (quest: QuestProgress | null | undefined): RouteGateRecord => quest?.[EXPANSION_ENTRY.questId] ?? {};

export function routeGateState(quest?: QuestProgress | null, level?: number | null): RouteGateStage {
  const entry = entryOf(quest);
  if (entry.opened === true) return 'open';
  if ((level ?? 1) < EXPANSION_ENTRY.minimumLevel) return 'level-locked';
  if (!entry.inspected) return 'blocked';
  return (entry.threatsCleared ?? 0) < EXPANSION_ENTRY.requiredThreats ? 'clear-threats' : 'repair-crane';
}

/** The quest record after the event; the same object if nothing changes. */
export function advanceRouteGate(quest: QuestProgress, level: number, event: string): QuestProgress {
  const entry = entryOf(quest);
  const change = gateChange(entry, routeGateState(quest, level), event);
  return change ? { ...quest, [EXPANSION_ENTRY.questId]: { ...entry, ...change } } : quest;
}

function gateChange(entry: RouteGateRecord, stage: RouteGateStage, event: string): RouteGateRecord | undefined {
  if (stage === 'blocked' && (event === 'inspect' || event === 'talk-guard'))
    return { inspected: true, threatsCleared: 0 };
  if (stage === 'clear-threats' && event === 'port-zombie-defeated') {
    const cleared = (entry.threatsCleared ?? 0) + EXPANSION_ENTRY.normalCredit;
    return { threatsCleared: Math.min(EXPANSION_ENTRY.requiredThreats, cleared) };
  }
  if (stage === 'repair-crane' && event === 'repair-crane') return { opened: true };
  return undefined;
}

export const canEnterExpansion = (quest: QuestProgress | null | undefined, level: number): boolean =>
  level >= EXPANSION_ENTRY.minimumLevel && routeGateState(quest, level) === 'open';

interface Seen {
  self?: { quest?: QuestProgress | null };
  /** The campaign in which all players open the road together, if there is one. */
  expansionCommunity?: { phase: string };
}

/** Whether the containers are out of this player's way. */
export const isRoadOpen = ({ self, expansionCommunity: campaign }: Seen): boolean =>
  campaign ? campaign.phase === 'open' : routeGateState(self?.quest) === 'open';

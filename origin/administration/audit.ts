/*
 * Keeps the log in the city's own state, newest entry first: audit puts each entry in front and
 * drops the oldest beyond the limit, while auditOf creates a missing log.
 */
import type { Game, Player } from '../simulation/game.ts';

/** What administrators did lately, for each other to read. */

export interface AuditEntry {
  at: number;
  action: string;
  detail: Readonly<Record<string, unknown>>;
}

const KEPT = 50;

export const auditOf = ({ city }: Game): readonly AuditEntry[] => (city.audit ??= []);

export function audit(game: Game, { self }: Player, action: string, detail: AuditEntry['detail'] = {}): void {
  const entry = { at: game.clock(), action, detail: { by: self.name, ...detail } };
  game.city.audit = [entry, ...auditOf(game)].slice(0, KEPT);
}

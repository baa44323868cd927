import type { Game, Player } from '../simulation/game.ts';

/** What administrators did lately, for each other to read. */

interface Entry {
  at: number;
  action: string;
  detail: Readonly<Record<string, unknown>>;
}

const KEPT = 50;

export const auditOf = ({ city }: Game): readonly Entry[] => (city.audit ??= []) as readonly Entry[];

export function audit(game: Game, { self }: Player, action: string, detail: Entry['detail'] = {}): void {
  const entry = { at: game.clock(), action, detail: { by: self.name, ...detail } };
  game.city.audit = [entry, ...auditOf(game)].slice(0, KEPT);
}

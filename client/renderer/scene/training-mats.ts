/*
 * Thins out the list of players so that each training mat shows one person. The result is kept
 * until another list arrives, compared by identity, so a list changed in place isn't noticed.
 */
import type { PlayerActor } from '../../../shared/types/actors.ts';

/** If several players train on one mat, only the last to come is drawn. */
export class TrainingMatVisibility {
  private list: readonly PlayerActor[] | undefined;
  private visible: readonly PlayerActor[] = [];

  players(players: readonly PlayerActor[] = []): readonly PlayerActor[] {
    if (players !== this.list) {
      this.list = players;
      this.visible = oneOnEachMat(players);
    }
    return this.visible;
  }
}

function oneOnEachMat(players: readonly PlayerActor[]): readonly PlayerActor[] {
  const onMat = new Map<string, PlayerActor>();
  for (const player of players) {
    const mat = matOf(player);
    const other = mat && onMat.get(mat);
    // With equal arrival times the later in the list wins, because of `>=`.
    if (mat && (!other || arrival(player) >= arrival(other))) onMat.set(mat, player);
  }
  // Nobody is on a mat, so the list itself is returned without a copy.
  if (!onMat.size) return players;
  return players.filter((player) => {
    const mat = matOf(player);
    return !mat || onMat.get(mat) === player;
  });
}

/**
 * Players share a mat only if map, slot and exact position all agree.
 */
function matOf({ training, mapId, x, y }: PlayerActor): string | undefined {
  const slot = training?.phase === 'exercising' ? training.slot : undefined;
  if (!Number.isInteger(slot) || slot! < 0 || !Number.isFinite(x) || !Number.isFinite(y)) return undefined;
  return JSON.stringify([mapId, slot, x, y]);
}

const arrival = ({ training }: PlayerActor): number =>
  Number(training?.arrivedAt ?? training?.['reservedAt'] ?? training?.startedAt ?? 0);

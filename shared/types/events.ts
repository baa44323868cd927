/** Something that just happened. Events are in several successive snapshots, so readers must remember the ids. */
export interface WorldEvent {
  id: string;
  type: string;
  at: number;
  mapId?: string;
  channel?: number;
  x?: number;
  y?: number;
  fromX?: number;
  fromY?: number;
  actor?: string;
  target?: string;
  targetKind?: string;
  source?: string;
  damage?: number;
  critical?: boolean;
  skill?: string;
  skillId?: string;
  /** "<enemy id>:<action.at>" for an ordinary strike; hits of boss skills have ":<pulse>" added. */
  attackId?: string;
  weaponType?: string;
  boss?: boolean | string;
  cue?: string;
  audience?: string;
  fishType?: string;
}

/** Something that just happened. Events repeat in successive snapshots: whoever reacts remembers the id. */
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
  /** An ordinary enemy strike is "<enemy id>:<action.at>", a boss special's hit adds ":<pulse>". */
  attackId?: string;
  weaponType?: string;
  boss?: boolean | string;
  cue?: string;
  audience?: string;
  fishType?: string;
}

/** Caches for hit effects, which are drawn for every character in every frame. */

export interface VisibleHit {
  target: string;
  /** When its effect begins to show. */
  visualAt: number;
}

export class TargetHitIndex<Hit extends VisibleHit> {
  private hits: readonly Hit[] | undefined;
  private length = 0;
  private last: Hit | undefined;
  private readonly byTarget = new Map<string, Hit[]>();

  /** The newest hit on the target that has begun and is younger than `maxAge`. */
  latest(hits: readonly Hit[], target: string, now: number, maxAge: number): Hit | undefined {
    if (hits !== this.hits || hits.length !== this.length || hits.at(-1) !== this.last) this.index(hits);
    return this.byTarget.get(target)?.findLast(({ visualAt }) => now >= visualAt && now - visualAt < maxAge);
  }

  private index(hits: readonly Hit[]): void {
    this.hits = hits;
    this.length = hits.length;
    this.last = hits.at(-1);
    this.byTarget.clear();
    for (const hit of hits) {
      const known = this.byTarget.get(hit.target);
      if (known) known.push(hit);
      else this.byTarget.set(hit.target, [hit]);
    }
  }
}

export interface StainEllipse {
  x: number;
  y: number;
  rx: number;
  ry: number;
}

/** The five drops of a stain, relative to its point on screen. */
export class StainGeometryCache {
  private readonly known = new WeakMap<object, { seed: number; zoom: number; drops: StainEllipse[] }>();

  get(stain: { seed: number }, zoom: number): StainEllipse[] {
    const { seed } = stain;
    let geometry = this.known.get(stain);
    if (geometry?.seed !== seed || geometry.zoom !== zoom) {
      geometry = { seed, zoom, drops: Array.from({ length: 5 }, (_, i) => drop(seed, i, zoom)) };
      this.known.set(stain, geometry);
    }
    return geometry.drops;
  }
}

function drop(seed: number, i: number, zoom: number): StainEllipse {
  const angle = ((17 * seed + 137 * i) * Math.PI) / 180;
  return {
    x: Math.cos(angle) * 2 * i * zoom,
    y: Math.sin(angle) * i * zoom,
    rx: (2 + (i % 3)) * zoom,
    ry: 1.1 * zoom,
  };
}

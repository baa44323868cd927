import type { MapRecord, Point } from '../../../shared/types/world.ts';
import type { Mark } from './plan.ts';
import { postsOf } from './posts.ts';
import type { Survey } from './survey.ts';

/** Minimum distance in tiles from the centre of a large thing to lamps. */
const FROM_POSTS = 1.9;
const FROM_THINGS = 3.4;
const FROM_YARDS = 2.5;

/** Finds places for large things, away from lamps, fences and buildings. */
export class Room {
  private readonly survey: Survey;
  private readonly posts: readonly Point[];

  constructor(survey: Survey) {
    this.survey = survey;
    this.posts = [...postsOf(survey.map), ...fencesOf(survey.map)];
  }

  isClear(at: Point): boolean {
    return isFar(at, this.posts, FROM_POSTS);
  }

  /** The marks that have enough room, also between each other. */
  apart(marks: readonly Mark[]): Mark[] {
    const { props } = this.survey.map;
    const kept: Mark[] = [];
    for (const mark of marks)
      if (this.isClear(mark) && this.isOpen(mark) && isFar(mark, [...props, ...kept], FROM_THINGS)) kept.push(mark);
    return kept;
  }

  private isOpen({ x, y }: Point): boolean {
    const steps = [-FROM_YARDS, 0, FROM_YARDS];
    return steps.every((dx) =>
      steps.every((dy) => {
        const kind = this.survey.kind(Math.floor(x + dx), Math.floor(y + dy));
        return kind === 'open' || kind === 'road';
      }),
    );
  }
}

const isFar = ({ x, y }: Point, things: readonly Point[], distance: number): boolean =>
  things.every((thing) => Math.hypot(thing.x - x, thing.y - y) > distance);

/** A point on each tile of the fences in open ground. */
const fencesOf = ({ buildings }: MapRecord): Point[] =>
  buildings.flatMap(({ x, y, w, h }) =>
    Math.min(w, h) < 1
      ? Array.from({ length: Math.ceil(Math.max(w, h)) }, (_, i) => (w > h ? { x: x + i, y } : { x, y: y + i }))
      : [],
  );

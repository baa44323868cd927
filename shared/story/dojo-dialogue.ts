/*
 * Gathers the dojo's lines by episode id and looks up what a giver says in a given phase.
 */
import { own } from '../kit/own.ts';
import { DOJO_LINES } from './dojo-lines.ts';
import { FACTORY_DIALOGUES } from './factory-story.ts';
import { episodeId } from './story-episode.ts';
import { spoken, type StoryDialogue } from './story-dialogue.ts';

/**
 * Episodes are numbered from 1 while the array starts at 0, so the position of the lines decides
 * which episode they belong to.
 */
export const DOJO_DIALOGUES: Readonly<Record<string, StoryDialogue>> = Object.freeze(
  Object.fromEntries(DOJO_LINES.map((lines, i) => [episodeId('dojo-story', i + 1), spoken(lines)])),
);

/** The giver's lines for an episode and phase; empty for unknown ones. */
export function dojoDialogue(id: string, phase: string): string {
  const dialogue = own(DOJO_DIALOGUES, id) ?? own(FACTORY_DIALOGUES, id);
  return (dialogue && own(dialogue, phase)) ?? '';
}

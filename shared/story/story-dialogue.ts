type Phase = 'before' | 'accepted' | 'progress' | 'ready' | 'completed';

/** The giver's lines by phase of the episode. */
export type StoryDialogue = Readonly<Record<Phase, string>>;

/** The same as a list: request, start, visit in between, work done, thanks. */
export type Lines = readonly [before: string, accepted: string, progress: string, ready: string, completed: string];

export const spoken = ([before, accepted, progress, ready, completed]: Lines): StoryDialogue =>
  Object.freeze({ before, accepted, progress, ready, completed });

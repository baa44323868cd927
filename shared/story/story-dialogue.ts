type Phase = 'before' | 'accepted' | 'progress' | 'ready' | 'completed';

/** What the giver says about an episode, by the moment of it. */
export type StoryDialogue = Readonly<Record<Phase, string>>;

/** The same in order: the request, the start, a visit on the way, the work done, the thanks. */
export type Lines = readonly [before: string, accepted: string, progress: string, ready: string, completed: string];

export const spoken = ([before, accepted, progress, ready, completed]: Lines): StoryDialogue =>
  Object.freeze({ before, accepted, progress, ready, completed });

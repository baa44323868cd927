import { asWritten } from '../../../shared/kit/as-written.ts';
import { grouped } from '../../../shared/kit/numbers.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import { type CreatorSubmission, creatorView, type CreatorView } from '../../../shared/progress/content-creator.ts';
import { newId, refuse, type Game, type Player } from '../game.ts';
import { entitled, titlesOf } from './titles.ts';

/** Clips that players made of the game, and the reviewers' answers. */

export const NOTE_LENGTH = 1000;

export const clipsOf = ({ city }: Game): readonly CreatorSubmission[] => (city.clips ??= []);

export const creatorOf = (game: Game, player: Player): CreatorView =>
  creatorView({ now: game.time, state: { creatorSubmissions: clipsOf(game) } }, entitled(player));

interface Review {
  id?: unknown;
  decision?: unknown;
  note?: unknown;
}

/** Records a reviewer's decision, once for each clip. The maker gets a letter, even if away. */
export function reviewClip(game: Game, reviewerId: string, { id, decision, note }: Review): CommandResult | undefined {
  const clips = clipsOf(game);
  const clip = clips.find((one) => one.id === id);
  const reviewNote = String(note ?? '').trim();
  if (!clip) return refuse('ไม่พบผลงานนี้');
  if (clip.status !== 'pending') return refuse('ผลงานนี้ตรวจแล้ว');
  if (decision !== 'approved' && decision !== 'rejected') return refuse('ผลการตรวจไม่ถูกต้อง');
  if (decision === 'rejected' && !reviewNote) return refuse('กรุณาระบุเหตุผลที่ไม่ผ่าน');
  if (reviewNote.length > NOTE_LENGTH) return refuse(`ข้อความถึงผู้เล่นยาวได้ไม่เกิน ${grouped(NOTE_LENGTH)} ตัวอักษร`);
  game.city.clips = clips.map((one) => (one === clip ? { ...clip, status: decision, reviewNote, reviewerId } : one));
  if (decision === 'approved') writeTo(game, clip, reviewNote);
  return undefined;
}

function writeTo(game: Game, { playerId, title }: CreatorSubmission, reviewNote: string): void {
  const player = game.everybody[playerId];
  if (!player) return;
  const titles = titlesOf(player);
  const letter = {
    id: newId(game),
    subject: 'คลิปของคุณผ่านแล้ว',
    body: reviewNote || `ผมดู “${asWritten(title)}” จบแล้ว ดูซ้ำด้วย ฉายาแนบมาในซองนี้`,
    sentAt: game.clock(),
  };
  titles.creatorMail = [...(titles.creatorMail ?? []), letter];
}

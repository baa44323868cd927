/*
 * Brings the renderer from nothing to a running frame loop while reporting each step to the
 * loading screen and to the caller's `progress`. The three sets of painters load at the same time,
 * and the loop starts only after all have settled successfully. If one fails, the promise rejects
 * before the painters are replaced or an earlier loop is stopped.
 */
import { loadingProgress } from '../../start/loading-progress.ts';
import { startBackgroundFrames } from '../pacing/background-frames.ts';
import { characterLoaders } from '../painters.ts';
import { PLAIN_PLAYERS } from '../people/plain-figure.ts';
import type { Renderer } from '../renderer.ts';
import { withRetries } from './retries.ts';

export type Progress = (message: string, detail: string) => void;

/** Loads the painters of all people, then starts the frames. */
export async function loadRenderer(stage: Renderer, progress: Progress = () => {}): Promise<void> {
  const tell = (stageText: string, text: string, detail: string): void => {
    loadingProgress.stage(stageText, detail);
    progress(text, detail);
  };
  loadingProgress.begin();
  loadingProgress.stage('กำลังอ่านรายการไฟล์เกม…', 'อ่านข้อมูลชุดภาพที่ใช้ในเกม');
  progress('กำลังตรวจสอบชุดภาพเกม…', 'อ่านรายการภาพที่ใช้ในเกม');
  stage.manifest = { images: {} };

  let ready = 0;
  const count = (): void => tell('กำลังเตรียมชุดตัวละคร…', 'กำลังเตรียมตัวละคร…', `ชุดภาพพร้อมแล้ว ${ready} / 3`);
  // A set without a loader passes `undefined`, which is awaited at once and still counts as ready,
  // so the count reaches 3 / 3 either way.
  const counted = async <T>(set: string, load: Promise<T> | undefined): Promise<T | undefined> => {
    loadingProgress.queue(set);
    const painter = await load;
    ready++;
    loadingProgress.complete(set);
    count();
    return painter;
  };
  count();
  const [avatar, zombieAvatar, npcAvatar] = await Promise.all([
    counted('players', characterLoaders.player?.({ lazy: true })),
    counted('enemies', characterLoaders.enemy?.({ lazy: true, defer: true })),
    counted('people', characterLoaders.npc?.({ lazy: true, defer: true })),
  ]);
  // Only players have a plain figure to fall back on; the other two may stay undefined.
  Object.assign(stage, { avatar: avatar ?? PLAIN_PLAYERS, zombieAvatar, npcAvatar });

  progress('กำลังเปิดโลกเกม…', 'ชุดภาพตัวละครพร้อมแล้ว');
  loadingProgress.stage('กำลังเริ่มระบบแสดงภาพ…', 'เตรียมตัวละครครบแล้ว');
  // Stop the previous loop, or every frame would be drawn twice.
  stage.stopFrames?.();
  stage.sceneLoads.clear();
  stage.entry.readyScenes.clear();
  stage.stopFrames = startBackgroundFrames((timestamp) => stage.animate(timestamp));
  loadingProgress.finish();
}

/**
 * Goes through `stage.load` rather than calling `loadRenderer` itself, and reports repeated
 * attempts to both listeners.
 */
export const loadWithRetry = (stage: Renderer, progress: Progress = () => {}): Promise<void> =>
  withRetries(
    () => stage.load(progress),
    (detail) => {
      loadingProgress.stage('กำลังลองโหลดชุดภาพอีกครั้ง…', detail);
      progress('กำลังลองโหลดชุดภาพอีกครั้ง…', detail);
    },
  );

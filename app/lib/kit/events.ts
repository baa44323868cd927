/** A message from the program to the launcher's page. */
export interface LauncherEvent {
  type:
    | 'version'
    | 'launch-progress'
    | 'launch-ready'
    | 'launch-error'
    | 'connection-error'
    | 'game-opened'
    | 'game-closed'
    | 'update-progress'
    | 'update-ready'
    | 'update-differential'
    | 'update-differential-fallback'
    | 'cache'
    | 'cache-unavailable'
    | 'asset-error'
    | 'pack-progress'
    | 'pack-complete'
    | 'pack-paused'
    | 'pack-error';
  [field: string]: unknown;
}

export type Report = (event: LauncherEvent) => void;

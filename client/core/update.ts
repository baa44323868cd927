import type { PlayerMessage } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { dropSteering } from './commands.ts';
import type { Drawer } from './drawer.ts';
import { type Game, isUnderWay } from './game.ts';
import {
  showArrival,
  writeClock,
  writeDeath,
  writeNearby,
  writePlayerCard,
  writeProgress,
  writeTarget,
  writeZone,
  zoneOf,
} from './hud-texts.ts';
import { updateHudBadge } from './hud-work.ts';
import type { Input } from './input.ts';
import { readPreference, writePreference } from '../kit/local-preferences.ts';
import { isOlder } from '../kit/older.ts';
import { nearestThing } from './nearby.ts';
import { guarded, informAll, informOfConnection, type WidgetName, tellPresent } from './widgets.ts';

const MESSAGE_AGE = 15_000;
const TOASTED_AT_ONCE = 2;
/** Screens that cover the city: sign-in and loading. */
const IN_FRONT = '#welcome:not(.hidden), #loading:not(.hidden), [data-map-loading]';

/** The preference that names the map on which this device played last. */
export const LAST_PLACE = 'last-place';

export interface Updates {
  /** Applies one snapshot to the whole page. */
  state(state: StateSnapshot): void;
  connection(ok: boolean): void;
}

export function createUpdates(game: Game, drawer: Drawer, input: Input): Updates {
  const { widgets } = game;
  const seen = new Set<string>();
  /** Messages that wait until no loading screen covers them. */
  let unread: { message: PlayerMessage; old: boolean }[] = [];
  let restored = false;
  let introStartedFor: string | undefined;
  /** The connection is back, but the first state since hasn't arrived yet. */
  let recovering = false;
  let arriving = false;

  /** Widgets that `apply` updates explicitly, in a fixed order. */
  const placed = new Set<WidgetName>();
  function inform(state: StateSnapshot, ...names: readonly WidgetName[]): void {
    for (const name of names) placed.add(name);
    informAll(game, state, names);
  }

  /** Applies a snapshot step by step; a step that fails doesn't stop the others. */
  function apply(state: StateSnapshot): void {
    const before = game.state;
    if (game.choosingCharacter || isOlder(state, before)) return;
    const { self } = state;
    inform(state, 'restartNotice', 'broadcastNotice', 'communityNotice', 'craftAnnouncements', 'audio');
    const movedMap = !!before && before.self.mapId !== self.mapId;
    const movedChannel = !!before && before.self.channel !== self.channel;
    const isAnother = !!before && before.self.id !== self.id;
    inform(state, 'chat');
    guarded('badges', () => writeBadges(state));
    inform(state, 'friendRequests', 'autoAttack');
    const walking = isUnderWay(game.steering);
    if (movedChannel) {
      dropSteering(game);
      tellPresent(game, 'mapTravel', (travel) => travel.cancel());
      guarded('drawer', () => drawer.open('world'));
    }
    const first = !restored;
    game.state = state;
    inform(state, 'worldClock', 'sprint');
    guarded('renderer', () => game.renderer.setState(state));
    // What the last player had open, or typed, is nobody else's business.
    if (isAnother) guarded('drawer', () => drawer.open('world', { keepInteraction: true }));
    if (isAnother) tellPresent(game, 'survivorSheet', (sheet) => sheet.close());
    if (self.opening && game.renderer.sceneReady) sayArrived();
    inform(state, 'groundTargeting', 'survivorSheet', 'channelPicker');
    guarded('cutscene', () => followIntroduction(state));
    if (first) {
      restored = true;
      guarded('zoom', restoreZoom);
    }
    if (first || movedMap) {
      guarded('zoom', input.fitZoom);
      writePreference(LAST_PLACE, self.mapId);
    }
    const zone = zoneOf(self);
    inform(state, 'wallet');
    if (movedMap) {
      const held = [...game.steering.keys];
      dropSteering(game);
      guarded('drawer', () => drawer.open('world'));
      guarded('arrival', () => showArrival(game, self, zone));
      // Keyboards repeat only the last key, and roads are walked with two.
      for (const key of held) game.steering.keys.add(key);
      // A thumb says nothing more while it lies still.
      if (walking) tellPresent(game, 'touchStick', (stick) => stick.goOn());
    }
    // The held direction was dropped above, so tell the server, or the character walks on.
    if (walking && (movedMap || movedChannel)) void game.send('keys', { x: 0, y: 0 }, true);
    inform(state, 'creatorReward', 'restWindow', 'consumables', 'mapTravel');
    guarded('player card', () => writePlayerCard(game, state));
    guarded('zone', () => writeZone(game, self, zone));
    writeClock(game);
    inform(state, 'quickUse', 'effectRail', 'minimap', 'portrait', 'questTracker', 'playerEquipment', 'petCollection');
    inform(state, 'lootWindow', 'dungeonParty', 'bossBoard');
    guarded('target', () => writeTarget(game, state));
    guarded('progress', () => writeProgress(game, state));
    guarded('death', () => writeDeath(game, self));
    guarded('messages', () => tellMessages(state));
    guarded('interaction', () => drawer.follow());
    guarded('nearby', () => {
      const thing = nearestThing(state);
      tellPresent(game, 'touchStick', (stick) => stick.sync());
      inform(state, 'emotes', 'vehicleShortcut');
      writeNearby(game, thing);
    });
    const others = (Object.keys(widgets) as WidgetName[]).filter((name) => !placed.has(name));
    informAll(game, state, others);
    if (first && !self.interaction && !state.trade) guarded('drawer', () => drawer.restore());
    guarded(game.panel, () => drawer.refresh());
    if (recovering) {
      recovering = false;
      recover(state);
    }
  }

  /** Tells the server that the map is visible. Until then the player can't be attacked. */
  function sayArrived(): void {
    if (arriving) return;
    arriving = true;
    void game.sendCommand('arrived', {}, true).finally(() => (arriving = false));
  }

  /** Repeats what was sent while offline, for the character that is played now. */
  function recover({ self }: StateSnapshot): void {
    if (self.introEscort || self.introQuestLock) void game.send('introRecover', {}, true);
    if (game.steering.releasedOffline) {
      game.steering.releasedOffline = false;
      void game.send('keys', { x: 0, y: 0 }, true);
    }
    input.movement(true);
  }

  function writeBadges({ self }: StateSnapshot): void {
    const unread = Number(self.friendChatUnread) || 0;
    const requests = self.friendRequests?.length ?? 0;
    const mail = (self.creator?.mail as { claimedAt?: number }[] | undefined)?.filter(({ claimedAt }) => !claimedAt);
    for (const button of document.querySelectorAll<HTMLElement>('[data-panel="friends"]'))
      updateHudBadge(button, 'friends', unread + requests, `เพื่อน · ข้อความใหม่ ${unread} · คำขอ ${requests}`);
    for (const button of document.querySelectorAll<HTMLElement>('[data-panel="mail"]'))
      updateHudBadge(button, 'mail', mail?.length ?? 0);
  }

  function followIntroduction({ self }: StateSnapshot): void {
    if (!self.introPending) {
      if (widgets.cutscene?.active) widgets.cutscene.dispose();
    } else if (introStartedFor !== self.id) {
      introStartedFor = self.id;
      // The cutscene waits behind the loading screen, which then opens on it and not on the city.
      game.bring('cutscene')?.show();
      const speak = (): void => {
        const now = game.state?.self;
        if (now?.id !== self.id || !now.introPending) return;
        if (document.querySelector(IN_FRONT)) setTimeout(speak, 200);
        else widgets.cutscene?.speak();
      };
      setTimeout(speak);
    }
  }

  function restoreZoom(): void {
    const zoom = readPreference<number>('world-zoom');
    if (Number.isFinite(zoom)) game.renderer.zoom = zoom!;
  }

  function tellMessages({ self, time }: StateSnapshot): void {
    const fresh = (self.messages ?? []).filter(({ id }) => !seen.has(id));
    for (const { id } of fresh) seen.add(id);
    unread = [...unread, ...fresh.map((message) => ({ message, old: time - message.at >= MESSAGE_AGE }))];
    if (!unread.length || document.querySelector(IN_FRONT)) return;
    const told = unread;
    unread = [];
    told.forEach(({ message, old }, i) => {
      if (message.pickups || old) return;
      if (game.bring('craftResult')?.show(message)) return;
      if (i >= told.length - TOASTED_AT_ONCE) game.toast(message.text, message.kind);
    });
  }

  function connection(ok: boolean): void {
    const changed = ok !== game.connected;
    recovering = ok && (changed || recovering);
    game.connected = ok;
    guarded(game.panel, () => drawer.connection(changed));
    informOfConnection(game, ok);
    game.hud.element('#connection-dot')?.classList.toggle('online', ok);
    game.ping.updateConnection(ok);
  }

  return { state: apply, connection };
}

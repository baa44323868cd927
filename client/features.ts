/*
 * Assembles the client from its parts: importing it fills the shared `characterLoaders` and builds
 * `FEATURES`, a table of panels, windows, widgets and painters. `COUNTERS` goes into the service
 * panel and `LOOKS` into the survivor sheet, so both must be built before the table. Widget rows
 * are functions of the game that `createWidgets` calls later, at most once each. Their order
 * counts: widgets that `client/core/update.ts` doesn't name hear each snapshot in it, and `others`
 * mounts the latecomers in it. Where tables are spread into one another, a later row with the same
 * key replaces an earlier one.
 */
import { ITEMS } from '../shared/items/rules.ts';
import { MAPS } from '../shared/world/world.ts';
import { mountGameAudio } from './game-audio.ts';
import { AURAS_AROUND } from './characters/auras/auras.ts';
import { NpcPainter } from './characters/npc-avatar.ts';
import { PlayerBasePainter } from './characters/player-base-avatar.ts';
import { BED_REST } from './characters/rest-pajamas.ts';
import { DINERS } from './characters/seated/restaurant-eating.ts';
import { SITTING } from './characters/sitting-rest.ts';
import { ZombiePainter } from './characters/zombie-avatar.ts';
import type { Features } from './boot.ts';
import type { Game } from './core/game.ts';
import { HANDBOOK } from './core/handbook.ts';
import { tell } from './core/widgets.ts';
import { mountPortrait } from './hud/player-card/portrait.ts';
import { arrangeHud } from './hud/arrangement.ts';
import { mountAutoAttack } from './hud/actions/auto-combat.ts';
import { mountAutoSettings } from './hud/actions/auto-settings.ts';
import { mountBossCountdown } from './hud/notices/boss-countdown.ts';
import { mountBroadcastNotice } from './hud/notices/broadcast-notice.ts';
import { mountChannelPicker } from './hud/notices/channel-ui.ts';
import { mountConsumableProgress } from './hud/actions/consumable-progress.ts';
import { mountEffectRail } from './hud/notices/effect-rail.ts';
import { mountEmotes } from './hud/actions/emote-ui.ts';
import { mountFirstVisitCutscene } from './panels/quests/first-visit-cutscene.ts';
import { paintHudPortrait } from './hud/player-card/hud-portrait.ts';
import { mountLootWindow } from './hud/actions/loot-window.ts';
import { PICKUPS } from './hud/actions/pickup-feedback.ts';
import { mountQuickUse } from './hud/actions/quick-medicine.ts';
import { mountRestartNotice } from './hud/notices/server-restart.ts';
import { mountSprintControl } from './hud/actions/sprint-control.ts';
import { mountWorldClock } from './hud/notices/world-clock.ts';
import { ATLAS } from './map/atlas.ts';
import { travelWith } from './map/map-travel.ts';
import { mountMinimap } from './map/minimap.ts';
import { survivorSheet } from './panels/career/career-widgets.ts';
import { RESCUE_TARGETS } from './panels/career/radio/rescue-targets.ts';
import { mountGroundTargeting, SURVIVOR_AIM } from './panels/career/skills/ground-targeting.ts';
import { createAutoCraft } from './panels/economy/workshop/auto-craft.ts';
import { mountCraftAnnouncements } from './panels/economy/workshop/craft-announcements.ts';
import { CRAFT_COUNTERS } from './panels/economy/workshop/craft-counters.ts';
import { mountCraftResult } from './panels/economy/workshop/craft-result.ts';
import { ECONOMY_PANELS } from './panels/economy/economy-panels.ts';
import { sendMarketCommand } from './panels/economy/market/market-transport.ts';
import { mountPlayerEquipment } from './panels/common/items/player-equipment-ui.ts';
import { FISHING } from './panels/fishing/fishing-ui.ts';
import { PET_SHOP } from './panels/pets/pet-cards.ts';
import { mountPetCollection } from './panels/pets/pet-collection.ts';
import { QUEST_MARKS, QUEST_PANELS, questTracker } from './panels/quests/quest-panels.ts';
import { mountRestWindow } from './panels/services/rest-ui.ts';
import { mountSamuraiDungeon } from './panels/services/samurai-dungeon.ts';
import { SERVICE_PANELS, serviceCounters } from './panels/services/service-panels.ts';
import { auraTab } from './panels/social/creators/aura-chooser.ts';
import { PLATFORM_BADGES } from './panels/social/chat/client-platform-badge.ts';
import { titlesTab } from './panels/social/creators/creator-titles.ts';
import { renderCraneCampaign } from './panels/social/news/expansion-community-ui.ts';
import { SOCIAL_PANELS } from './panels/social/social-panels.ts';
import { mountHeaderWallet } from './panels/shop/header-wallet.ts';
import { mountTopupOverlay } from './panels/shop/topup-overlay.ts';
import { chat, creatorReward, friendRequests } from './panels/social/social-widgets.ts';
import { TOWN_REPORTER } from './panels/social/news/town-reporter.ts';
import { mountAvatarStudio } from './panels/player/avatar-studio.ts';
import { BAG } from './panels/player/bag-ui.ts';
import { appearanceTab } from './panels/player/character-studio.ts';
import { characterPanel } from './panels/player/character-ui.ts';
import { COMMUNITY_STORE } from './panels/services/shops/community-store.ts';
import { diamondCounter } from './panels/services/shops/diamond-counter.ts';
import { INN } from './panels/services/inn-counter.ts';
import { renameTab } from './panels/player/rename-tab.ts';
import { RESTAURANT } from './panels/services/restaurant-counter.ts';
import { type CounterTable, servicePanel } from './panels/services/service-panel.ts';
import { SUPPLIER } from './panels/services/shops/supplier-counter.ts';
import { TOWN_DIRECTORY } from './panels/services/town-directory.ts';
import { MOTORBIKE_TAXI } from './panels/vehicles/motorbike-taxi-ui.ts';
import { mountVehicleShortcut } from './panels/vehicles/vehicle-shortcut.ts';
import { VEHICLES } from './panels/vehicles/vehicle-ui.ts';
import { type CharacterLoaders, characterLoaders } from './renderer/painters.ts';
import { livePainter } from './rig-rework-v1/live-painter.ts';
import { RIG_ANGLERS } from './rig-rework-v1/angler.ts';
import { RigSittingRest } from './rig-rework-v1/sitting.ts';
import { BARBER_SHOP } from './scenes/town/barber-scene.ts';
import { BUILDING_VARIANTS } from './scenes/districts/building-variants.ts';
import { CANAL_VERGES } from './scenes/town/canal-verges.ts';
import { CANAL_QUARTER } from './scenes/town/canal77-scene.ts';
import { COURAGE_YARD } from './scenes/town/courage-yard.ts';
import { DUKE_MERCHANT } from './scenes/town/duke-merchant.ts';
import { BOSS_BLOWS } from './scenes/effects/expansion-enemy-effects.ts';
import { EXPANSION } from './scenes/districts/expansion-scene.ts';
import { FISHING_POND } from './scenes/town/fishing-scene.ts';
import { FORTUNE_STALL } from './scenes/town/fortune-scene.ts';
import { FURNISHED_ROOMS } from './scenes/rooms/furnishings.ts';
import { GROUND_MARKS } from './scenes/ground/ground-marks.ts';
import { SUNLIGHT } from './scenes/ground/sunlight.ts';
import { COMBAT_RANGES } from './scenes/effects/gun-range.ts';
import { INN_HALL } from './scenes/rooms/inn-scene.ts';
import { KHLONGTOEI_CAMP } from './scenes/districts/khlongtoei-scene.ts';
import { ENEMY_ART } from './scenes/districts/map-enemy-art.ts';
import { MARKET } from './scenes/town/market-scene.ts';
import { TAXI_RANK } from './scenes/vehicles/motorbike-taxi-scene.ts';
import { NEIGHBORS } from './scenes/neighbors/neighbor-map-preview.ts';
import { PETS_AND_SHOP } from './scenes/rooms/pet-scene.ts';
import { PHARMACY_MAY } from './scenes/rooms/pharmacy-may.ts';
import { CLINIC } from './scenes/rooms/pharmacy-scene.ts';
import { QUEST_ROOMS } from './scenes/rooms/quest-room-scene.ts';
import { WOK_SMOKE } from './scenes/town/restaurant-smoke.ts';
import { ROAD_MARKS } from './scenes/districts/road-marks.ts';
import { SAKURA } from './scenes/districts/sakura-scene.ts';
import { SALVAGE_MECHANIC } from './scenes/town/salvage-mechanic.ts';
import { SHOP_KEEPER } from './scenes/town/shop-keeper.ts';
import { SKILL_EFFECTS } from './scenes/effects/survivor-skill-effects.ts';
import { SUPPLY_SCENE } from './scenes/town/supply-delivery-scene.ts';
import { STREET_LAMPS } from './scenes/town/street-lamps.ts';
import { TAXI_PASSENGERS } from './scenes/vehicles/taxi-passenger-scene.ts';
import { TRAINING } from './scenes/town/training-yard.ts';
import { VEHICLES_ON_THE_ROAD } from './scenes/vehicles/vehicle-scene.ts';
import { WEAPON_TECHNIQUE_EFFECTS } from './scenes/effects/weapon-technique-effects.ts';
import { WORKSHOP } from './scenes/rooms/workshop-scene.ts';
import { WORKSHOP_SUPPLIER } from './scenes/rooms/workshop-supplier.ts';
import { WRECKS } from './scenes/districts/wrecks.ts';

// Changes the imported object in place, so whoever holds `characterLoaders` sees these entries,
// but only after this module has run. `Object.assign` alone would accept a misspelt key;
// `satisfies` makes the compiler check the keys and signatures.
Object.assign(characterLoaders, {
  // Only players pass through `livePainter`, which takes whatever `load` returns, without waiting
  // for it here. The other two kinds hand out their painter's `load` result as it is.
  player: (options) => livePainter(PlayerBasePainter.load(options)),
  // The arrow calls `load` on its class, so `this` is the class inside a static method. A bare
  // reference to `load` would lose that.
  npc: (options) => NpcPainter.load(options),
  enemy: (options) => ZombiePainter.load(options),
} satisfies CharacterLoaders);

/** Who serves behind the counters, by the keeper's id or by their trade. */
const COUNTERS: CounterTable = {
  inn: INN,
  restaurant: RESTAURANT,
  shop: COMMUNITY_STORE,
  cashShop: diamondCounter(auraTab),
  workshopSupply: SUPPLIER,
  ...CRAFT_COUNTERS,
  petShop: PET_SHOP,
  ...serviceCounters(renderCraneCampaign),
};

/** What players change about themselves; it stands in their journal. */
const LOOKS = characterPanel({
  appearance: appearanceTab,
  identity: renameTab,
  fashion: mountAvatarStudio,
  titles: titlesTab,
  banner: auraTab,
});

/**
 * Shared by two window rows, and neither fixes a tab: whoever opens the window passes it. `tell`
 * mounts the sheet first if it has yet to come, and lets it catch up on the connection and the
 * state, so `open` doesn't run on a sheet that has missed the current snapshot. If no sheet can be
 * had, nothing happens.
 */
const openJournal = (game: Game, tab: string): void => tell(game, 'survivorSheet', (sheet) => sheet.open(tab));

/** What the game is made of: a panel, a widget or a painter is part of it once it has a row here. */
export const FEATURES: Features = {
  panels: {
    help: HANDBOOK,
    map: ATLAS,
    ...QUEST_PANELS,
    bag: BAG,
    town: TOWN_DIRECTORY,
    service: servicePanel(COUNTERS),
    ...ECONOMY_PANELS,
    ...SERVICE_PANELS,
    ...SOCIAL_PANELS,
    vehicles: VEHICLES,
    'motorbike-taxi': MOTORBIKE_TAXI,
    fishing: FISHING,
  },
  windows: {
    stats: openJournal,
    character: openJournal,
    // A window row needs no panel of its own; this one works through two widgets. Each has its own
    // `tell`, so when the sound fails, that is logged and the top-up still opens.
    payments(game) {
      tell(game, 'audio', (audio) => audio.panel('payments'));
      // No product is named, so `open` gets undefined and the choice of what to show first is left
      // to the overlay. Callers who want diamonds or premium call the widget themselves with that
      // argument.
      tell(game, 'topup', (topup) => topup.open());
    },
  },
  widgets: {
    autoCraft: createAutoCraft,
    // `game.renderer` is read once, at mounting, and the sound keeps that renderer. It must
    // therefore be set on the game before anyone brings this widget, and the first press or key
    // anywhere on the page does so if nobody has before.
    audio: (game) =>
      mountGameAudio({
        maps: MAPS,
        items: ITEMS,
        renderer: game.renderer,
        // Looked up on the game when it is called, not when the sound is mounted, and called as
        // its method. Passing `game.returnToCharacters` itself would lose `this`.
        onReturnToCharacters: () => game.returnToCharacters(),
      }),
    // The mixer is handed over once, at mounting, so the sound is brought first; a cutscene
    // mounted before it would stay without a mixer for good. Bringing one widget while another is
    // being mounted works because `createWidgets` takes a row off its waiting list before it calls
    // the mount. If the sound can't be mounted, the mixer is undefined and the scene is mounted
    // all the same.
    cutscene: (game) =>
      mountFirstVisitCutscene({ mixer: game.bring('audio')?.mixer, complete: () => game.send('introComplete') }),
    questTracker,
    arrangement: arrangeHud,
    // `createWidgets` calls a row with the game alone, so a mount that needs a second argument
    // gets it through an arrow like this one.
    portrait: (game) => mountPortrait(game, paintHudPortrait),
    effectRail: mountEffectRail,
    bossBoard: mountBossCountdown,
    restartNotice: mountRestartNotice,
    // One mount serves two rows, and its argument tells the two notices apart. The row's key is
    // the name by which `client/core/update.ts` informs the widget, this one before
    // `communityNotice`.
    broadcastNotice: () => mountBroadcastNotice('broadcastNotice'),
    // Here the key and the argument differ, and they are not interchangeable: the key must stay a
    // name from `Widgets`, while the argument is only for `mountBroadcastNotice`.
    communityNotice: () => mountBroadcastNotice('expansionCommunity'),
    worldClock: mountWorldClock,
    channelPicker: mountChannelPicker,
    autoSettings: mountAutoSettings,
    autoAttack: mountAutoAttack,
    sprint: mountSprintControl,
    groundTargeting: mountGroundTargeting,
    survivorSheet: survivorSheet(LOOKS),
    emotes: mountEmotes,
    quickUse: mountQuickUse,
    consumables: mountConsumableProgress,
    lootWindow: mountLootWindow,
    playerEquipment: mountPlayerEquipment,
    petCollection: mountPetCollection,
    vehicleShortcut: mountVehicleShortcut,
    // Has neither `update` nor `connection`, so snapshots and connection changes pass it by; it
    // acts only when someone calls `send`. It needs no game either, since the caller supplies the
    // player, the map and the function that posts the command.
    market: () => ({ send: sendMarketCommand }),
    // Unlike the cutscene, this looks for the sound at each cue and doesn't bring it. `widgets` is
    // the same object that `createWidgets` fills, so a sound that comes later is found from then
    // on; until then `?.` ends the whole call and the cue is skipped.
    craftResult: ({ widgets }) => mountCraftResult({ play: (cue, options) => widgets.audio?.mixer.play(cue, options) }),
    // The arrow drops the game that each row is called with, so the mount runs without arguments.
    craftAnnouncements: () => mountCraftAnnouncements(),
    restWindow: mountRestWindow,
    dungeonParty: mountSamuraiDungeon,
    chat,
    friendRequests,
    creatorReward,
    minimap: mountMinimap,
    mapTravel: travelWith,
    wallet: mountHeaderWallet,
    // The overlay gets this callback instead of the game. `standStill` is looked up at the time of
    // the call, so mounting the overlay ahead of time, in an idle moment, doesn't stop the player.
    topup: (game) => mountTopupOverlay({ beforeOpen: () => game.standStill() }),
  },
  seenFirst: ['arrangement', 'chat', 'audio', 'worldClock', 'wallet', 'sprint', 'channelPicker', 'vehicleShortcut'],
  painters: [
    BUILDING_VARIANTS,
    MARKET,
    SUPPLY_SCENE,
    SALVAGE_MECHANIC,
    WORKSHOP_SUPPLIER,
    PHARMACY_MAY,
    DUKE_MERCHANT,
    COURAGE_YARD,
    SHOP_KEEPER,
    EXPANSION,
    NEIGHBORS,
    INN_HALL,
    PETS_AND_SHOP,
    WORKSHOP,
    CLINIC,
    FURNISHED_ROOMS,
    QUEST_ROOMS,
    CANAL_QUARTER,
    CANAL_VERGES,
    ROAD_MARKS,
    GROUND_MARKS,
    SUNLIGHT,
    STREET_LAMPS,
    WRECKS,
    SAKURA,
    KHLONGTOEI_CAMP,
    BARBER_SHOP,
    FORTUNE_STALL,
    WOK_SMOKE,
    TRAINING,
    AURAS_AROUND,
    BED_REST,
    DINERS,
    RIG_ANGLERS,
    new RigSittingRest(),
    SITTING,
    COMBAT_RANGES,
    BOSS_BLOWS,
    SKILL_EFFECTS,
    WEAPON_TECHNIQUE_EFFECTS,
    FISHING_POND,
    TAXI_RANK,
    TAXI_PASSENGERS,
    VEHICLES_ON_THE_ROAD,
    ENEMY_ART,
    PICKUPS,
    QUEST_MARKS,
    TOWN_REPORTER,
    PLATFORM_BADGES,
    SURVIVOR_AIM,
    RESCUE_TARGETS,
  ],
};

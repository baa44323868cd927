import { ITEMS } from '../shared/items/rules.ts';
import { MAPS } from '../shared/world/world.ts';
import { mountGameAudio } from './audio/game-audio.ts';
import { AURAS_AROUND } from './characters/auras/auras.ts';
import { NpcPainter } from './characters/npc-avatar.ts';
import { PlayerBasePainter } from './characters/player-base-avatar.ts';
import { BED_REST } from './characters/rest-pajamas.ts';
import { DINERS } from './characters/seated/restaurant-eating.ts';
import { SITTING } from './characters/sitting-rest.ts';
import { ZombiePainter } from './characters/zombie-avatar.ts';
import type { Features } from './core/boot.ts';
import { HANDBOOK } from './core/handbook.ts';
import { mountPortrait } from './core/portrait.ts';
import { arrangeHud } from './hud/arrangement.ts';
import { mountAutoAttack } from './hud/auto-combat.ts';
import { mountAutoSettings } from './hud/auto-settings.ts';
import { mountBossCountdown } from './hud/boss-countdown.ts';
import { mountBroadcastNotice } from './hud/broadcast-notice.ts';
import { mountChannelPicker } from './hud/channel-ui.ts';
import { mountConsumableProgress } from './hud/consumable-progress.ts';
import { mountEffectRail } from './hud/effect-rail.ts';
import { mountEmotes } from './hud/emote-ui.ts';
import { mountFirstVisitCutscene } from './hud/first-visit-cutscene.ts';
import { paintHudPortrait } from './hud/hud-portrait.ts';
import { mountLootWindow } from './hud/loot-window.ts';
import { PICKUPS } from './hud/pickup-feedback.ts';
import { mountQuickUse } from './hud/quick-medicine.ts';
import { mountRestartNotice } from './hud/server-restart.ts';
import { mountSprintControl } from './hud/sprint-control.ts';
import { mountWorldClock } from './hud/world-clock.ts';
import { ATLAS } from './map/atlas.ts';
import { travelWith } from './map/map-travel.ts';
import { mountMinimap } from './map/minimap.ts';
import { survivorSheet } from './panels/career/career-services.ts';
import { mountGroundTargeting, SURVIVOR_AIM } from './panels/career/ground-targeting.ts';
import { createAutoCraft } from './panels/economy/auto-craft.ts';
import { mountCraftAnnouncements } from './panels/economy/craft-announcements.ts';
import { CRAFT_COUNTERS } from './panels/economy/craft-counters.ts';
import { mountCraftResult } from './panels/economy/craft-result.ts';
import { ECONOMY_PANELS } from './panels/economy/economy-panels.ts';
import { sendMarketCommand } from './panels/economy/market-transport.ts';
import { mountPlayerEquipment } from './panels/economy/player-equipment-ui.ts';
import { FISHING } from './panels/fishing/fishing-ui.ts';
import { PET_SHOP } from './panels/pets/pet-cards.ts';
import { mountPetCollection } from './panels/pets/pet-collection.ts';
import { QUEST_MARKS, QUEST_PANELS, questTracker } from './panels/quests/quest-panels.ts';
import { mountRestWindow } from './panels/services/rest-ui.ts';
import { mountSamuraiDungeon } from './panels/services/samurai-dungeon.ts';
import { SERVICE_PANELS, serviceCounters } from './panels/services/service-panels.ts';
import { auraTab } from './panels/social/aura-chooser.ts';
import { PLATFORM_BADGES } from './panels/social/client-platform-badge.ts';
import { titlesTab } from './panels/social/creator-titles.ts';
import { renderCraneCampaign } from './panels/social/expansion-community-ui.ts';
import { SOCIAL_PANELS } from './panels/social/social-panels.ts';
import { mountHeaderWallet } from './panels/shop/header-wallet.ts';
import { mountTopupOverlay } from './panels/shop/topup-overlay.ts';
import { chat, creatorReward, friendRequests } from './panels/social/social-services.ts';
import { TOWN_REPORTER } from './panels/social/town-reporter.ts';
import { mountAvatarStudio } from './panels/systems/avatar-studio.ts';
import { BAG } from './panels/systems/bag-ui.ts';
import { appearanceTab } from './panels/systems/character-studio.ts';
import { characterPanel } from './panels/systems/character-ui.ts';
import { COMMUNITY_STORE } from './panels/systems/community-store.ts';
import { diamondCounter } from './panels/systems/diamond-counter.ts';
import { INN } from './panels/systems/inn-counter.ts';
import { renameTab } from './panels/systems/rename-tab.ts';
import { RESTAURANT } from './panels/systems/restaurant-counter.ts';
import { type CounterTable, servicePanel } from './panels/systems/service-panel.ts';
import { SUPPLIER } from './panels/systems/supplier-counter.ts';
import { TOWN_DIRECTORY } from './panels/systems/town-directory.ts';
import { MOTORBIKE_TAXI } from './panels/vehicles/motorbike-taxi-ui.ts';
import { mountVehicleShortcut } from './panels/vehicles/vehicle-shortcut.ts';
import { VEHICLES } from './panels/vehicles/vehicle-ui.ts';
import { type CharacterLoaders, characterLoaders } from './renderer/painters.ts';
import { livePainter } from './rig-rework-v1/live-painter.ts';
import { RigSittingRest } from './rig-rework-v1/sitting.ts';
import { BARBER_SHOP } from './scenes/barber-scene.ts';
import { BUILDING_VARIANTS } from './scenes/building-variants.ts';
import { CANAL_VERGES } from './scenes/canal-verges.ts';
import { CANAL_QUARTER } from './scenes/canal77-scene.ts';
import { COURAGE_YARD } from './scenes/courage-yard.ts';
import { DUKE_MERCHANT } from './scenes/duke-merchant.ts';
import { BOSS_BLOWS } from './scenes/expansion-enemy-effects.ts';
import { EXPANSION } from './scenes/expansion-scene.ts';
import { FISHING_POND } from './scenes/fishing-scene.ts';
import { FORTUNE_STALL } from './scenes/fortune-scene.ts';
import { FURNISHED_ROOMS } from './scenes/furnishings.ts';
import { GROUND_MARKS } from './scenes/ground/ground-marks.ts';
import { COMBAT_RANGES } from './scenes/gun-range.ts';
import { INN_HALL } from './scenes/inn-scene.ts';
import { KHLONGTOEI_CAMP } from './scenes/khlongtoei-scene.ts';
import { ENEMY_ART } from './scenes/map-enemy-art.ts';
import { MARKET } from './scenes/market-scene.ts';
import { TAXI_RANK } from './scenes/motorbike-taxi-scene.ts';
import { NEIGHBORS } from './scenes/neighbor-map-preview.ts';
import { PETS_AND_SHOP } from './scenes/pet-scene.ts';
import { PHARMACY_MAY } from './scenes/pharmacy-may.ts';
import { CLINIC } from './scenes/pharmacy-scene.ts';
import { QUEST_ROOMS } from './scenes/quest-room-scene.ts';
import { WOK_SMOKE } from './scenes/restaurant-smoke.ts';
import { ROAD_MARKS } from './scenes/road-marks.ts';
import { SAKURA } from './scenes/sakura-scene.ts';
import { SALVAGE_MECHANIC } from './scenes/salvage-mechanic.ts';
import { SHOP_KEEPER } from './scenes/shop-keeper.ts';
import { SKILL_EFFECTS } from './scenes/survivor-skill-effects.ts';
import { SUPPLY_SCENE } from './scenes/supply-delivery-scene.ts';
import { STREET_LAMPS } from './scenes/street-lamps.ts';
import { TAXI_PASSENGERS } from './scenes/taxi-passenger-scene.ts';
import { TRAINING } from './scenes/training-yard.ts';
import { VEHICLES_ON_THE_ROAD } from './scenes/vehicle-scene.ts';
import { WEAPON_TECHNIQUE_EFFECTS } from './scenes/weapon-technique-effects.ts';
import { WORKSHOP } from './scenes/workshop-scene.ts';
import { WORKSHOP_SUPPLIER } from './scenes/workshop-supplier.ts';
import { WRECKS } from './scenes/wrecks.ts';

Object.assign(characterLoaders, {
  player: async (options) => livePainter(await PlayerBasePainter.load(options)),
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
  services: {
    autoCraft: createAutoCraft,
    audio: (game) =>
      mountGameAudio({
        maps: MAPS,
        items: ITEMS,
        renderer: game.renderer,
        onReturnToCharacters: () => game.returnToCharacters(),
      }),
    cutscene: (game) =>
      mountFirstVisitCutscene({ mixer: game.services.audio?.mixer, complete: () => game.send('introComplete') }),
    questTracker,
    arrangement: arrangeHud,
    portrait: (game) => mountPortrait(game, paintHudPortrait),
    effectRail: mountEffectRail,
    bossBoard: mountBossCountdown,
    restartNotice: mountRestartNotice,
    broadcastNotice: () => mountBroadcastNotice('broadcastNotice'),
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
    market: () => ({ send: sendMarketCommand }),
    craftResult: ({ services }) =>
      mountCraftResult({ play: (cue, options) => services.audio?.mixer.play(cue, options) }),
    craftAnnouncements: () => mountCraftAnnouncements(),
    restWindow: mountRestWindow,
    dungeonParty: mountSamuraiDungeon,
    chat,
    friendRequests,
    creatorReward,
    minimap: mountMinimap,
    mapTravel: travelWith,
    wallet: mountHeaderWallet,
    topup: (game) => mountTopupOverlay({ beforeOpen: () => game.standStill() }),
  },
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
  ],
};

import { mountAudioControls } from './audio/audio-controls.ts';
import { NpcPainter } from './characters/npc-avatar.ts';
import { PlayerBasePainter } from './characters/player-base-avatar.ts';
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
import { mountCraftAnnouncements } from './panels/economy/craft-announcements.ts';
import { CRAFT_COUNTERS } from './panels/economy/craft-counters.ts';
import { mountCraftResult } from './panels/economy/craft-result.ts';
import { ECONOMY_PANELS } from './panels/economy/economy-panels.ts';
import { sendMarketCommand } from './panels/economy/market-transport.ts';
import { mountPlayerEquipment } from './panels/economy/player-equipment-ui.ts';
import { FISHING } from './panels/fishing/fishing-ui.ts';
import { PET_SHOP } from './panels/pets/pet-cards.ts';
import { mountPetCollection } from './panels/pets/pet-collection.ts';
import { medicVoice } from './panels/quests/medic-dialogue.ts';
import { QUEST_MARKS, QUEST_PANELS, questTracker } from './panels/quests/quest-panels.ts';
import { mountRestWindow } from './panels/services/rest-ui.ts';
import { mountSamuraiDungeon } from './panels/services/samurai-dungeon.ts';
import { SERVICE_PANELS, serviceCounters } from './panels/services/service-panels.ts';
import { BAG } from './panels/systems/bag-ui.ts';
import { characterPanel } from './panels/systems/character-ui.ts';
import { COMMUNITY_STORE } from './panels/systems/community-store.ts';
import { diamondCounter } from './panels/systems/diamond-counter.ts';
import { INN } from './panels/systems/inn-counter.ts';
import { renameTab } from './panels/systems/rename-tab.ts';
import { RESTAURANT } from './panels/systems/restaurant-counter.ts';
import { type CounterTable, servicePanel } from './panels/systems/service-panel.ts';
import { SUPPLIER } from './panels/systems/supplier-counter.ts';
import { TOWN_DIRECTORY } from './panels/systems/town-directory.ts';
import { wornGearTab } from './panels/systems/worn-gear.ts';
import { MOTORBIKE_TAXI } from './panels/vehicles/motorbike-taxi-ui.ts';
import { mountVehicleShortcut } from './panels/vehicles/vehicle-shortcut.ts';
import { VEHICLES } from './panels/vehicles/vehicle-ui.ts';
import { type CharacterLoaders, characterLoaders } from './renderer/painters.ts';
import { BUILDING_VARIANTS } from './scenes/building-variants.ts';
import { COURAGE_YARD } from './scenes/courage-yard.ts';
import { DUKE_MERCHANT } from './scenes/duke-merchant.ts';
import { EXPANSION } from './scenes/expansion-scene.ts';
import { FISHING_POND } from './scenes/fishing-scene.ts';
import { ENEMY_ART } from './scenes/map-enemy-art.ts';
import { MARKET } from './scenes/market-scene.ts';
import { TAXI_RANK } from './scenes/motorbike-taxi-scene.ts';
import { PHARMACY_MAY } from './scenes/pharmacy-may.ts';
import { SALVAGE_MECHANIC } from './scenes/salvage-mechanic.ts';
import { SHOP_KEEPER } from './scenes/shop-keeper.ts';
import { SUPPLY_SCENE } from './scenes/supply-delivery-scene.ts';
import { TAXI_PASSENGERS } from './scenes/taxi-passenger-scene.ts';
import { VEHICLES_ON_THE_ROAD } from './scenes/vehicle-scene.ts';
import { WORKSHOP_SUPPLIER } from './scenes/workshop-supplier.ts';

Object.assign(characterLoaders, {
  player: (options) => PlayerBasePainter.load(options),
  npc: (options) => NpcPainter.load(options),
  enemy: (options) => ZombiePainter.load(options),
} satisfies CharacterLoaders);

/** Who serves behind the counters, by the keeper's id or by their trade. */
const COUNTERS: CounterTable = {
  inn: INN,
  restaurant: RESTAURANT,
  shop: COMMUNITY_STORE,
  cashShop: diamondCounter(),
  workshopSupply: SUPPLIER,
  ...CRAFT_COUNTERS,
  petShop: PET_SHOP,
  ...serviceCounters(),
};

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
    vehicles: VEHICLES,
    'motorbike-taxi': MOTORBIKE_TAXI,
    fishing: FISHING,
    character: characterPanel({ identity: renameTab, fashion: wornGearTab }),
  },
  services: {
    settings: (game) => {
      const settings = mountAudioControls({
        renderer: game.renderer,
        onReturnToCharacters: () => game.returnToCharacters(),
      });
      return { update: () => settings.render() };
    },
    cutscene: (game) =>
      mountFirstVisitCutscene({
        complete: () => game.send('introComplete'),
        unlock: () => void medicVoice(game.services.audio?.mixer, 'unlock'),
        voice: (letter) => medicVoice(game.services.audio?.mixer, letter),
        hush: () => medicVoice(game.services.audio?.mixer),
      }),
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
    emotes: mountEmotes,
    quickUse: mountQuickUse,
    consumables: mountConsumableProgress,
    lootWindow: mountLootWindow,
    playerEquipment: mountPlayerEquipment,
    petCollection: mountPetCollection,
    vehicleShortcut: mountVehicleShortcut,
    market: () => ({ send: sendMarketCommand }),
    craftResult: ({ services }) =>
      mountCraftResult({ play: (cue, options) => services.audio?.mixer?.play?.(cue, options) }),
    craftAnnouncements: () => mountCraftAnnouncements(),
    restWindow: mountRestWindow,
    dungeonParty: mountSamuraiDungeon,
    minimap: mountMinimap,
    mapTravel: travelWith,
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
    FISHING_POND,
    TAXI_RANK,
    TAXI_PASSENGERS,
    VEHICLES_ON_THE_ROAD,
    ENEMY_ART,
    PICKUPS,
    QUEST_MARKS,
  ],
};

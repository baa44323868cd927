/*
 * Says how each item looks, as tables from an item's id to a shape name and two tones. `draw` in
 * `draw.ts` finds the shape's function and calls it with the two ramps, so no geometry is kept
 * here. Shapes and tones are checked by the compiler, while most tables accept any string as an
 * id. The drops of the workers are the exception to plain tables: `trade` computes their ids from
 * `TRADES` while the module loads, so both must stay above `OUTER_FINDS`. `REPAIRED` holds ids
 * alone, and `BLOSSOM` puts a folder before the shape, which must be taken off before drawing.
 */
import type { Tone } from '../kit/palette.ts';
import type { ShapeName } from './shapes.ts';

/** What an item looks like: its shape, the tone of its main material and of the second one. */
export type Make = readonly [shape: ShapeName, main: Tone, second: Tone];

/** Things found, made and worn in the home districts. */
export const HOME: Record<string, Make> = {
  serum2: ['vial', 'sky', 'violet'],
  food: ['can', 'coral', 'amber'],
  bandage: ['bandage', 'paper', 'coral'],
  scrap: ['oddments', 'steel', 'coral'],
  supplies: ['medkit', 'jade', 'paper'],
  medkit: ['medkit', 'paper', 'coral'],
  cloth: ['cloth', 'sand', 'rose'],
  rope: ['rope', 'sand', 'khaki'],
  alcohol: ['bottle', 'sky', 'denim'],
  cash: ['coins', 'amber', 'lemon'],
  crafted9mm: ['shells', 'ochre', 'rust'],
  enhanceShard: ['shard', 'leaf', 'jade'],
  temperedAlloy: ['plate', 'violet', 'lemon'],
  mutationCrystal: ['crystal', 'violet', 'rose'],
  bossCore: ['core', 'coral', 'amber'],
  bossHeart: ['heart', 'brick', 'leaf'],
  crashSteel: ['beam', 'steel', 'coral'],
  nightKey: ['key', 'navy', 'amber'],
  signalCode: ['circuit', 'jade', 'amber'],

  'material-4v54m4': ['scraps', 'iron', 'rust'],
  'material-bfuaej': ['tape', 'ochre', 'bone'],
  'material-sd2kvo': ['sheet', 'coal', 'slate'],
  'material-1eqwgj9': ['satchel', 'wood', 'rust'],
  'material-1vlgwr6': ['cloth', 'denim', 'navy'],
  'material-1na2qbr': ['needle', 'silver', 'coral'],
  'material-1fb3424': ['rod', 'iron', 'rust'],
  'material-1yjdvmr': ['glasses', 'coal', 'sky'],
  'material-im2iyy': ['band', 'coral', 'amber'],
  'material-14x400m': ['lens', 'silver', 'ochre'],
  'material-al49jr': ['key', 'ochre', 'wood'],
  'material-x3umdv': ['card', 'coral', 'paper'],
  'material-10d1wox': ['strap', 'sky', 'steel'],
  'material-10seqrj': ['keys', 'steel', 'coral'],
  'material-1cfi4yj': ['coat', 'olive', 'umber'],
  'material-1q2ms35': ['plate', 'iron', 'silver'],
  'material-1timb8o': ['nails', 'steel', 'rust'],
  'material-tuvg2i': ['sheet', 'silver', 'steel'],
  'material-aatffu': ['bracers', 'bone', 'coral'],
  'material-15b755z': ['strap', 'wood', 'amber'],
  'material-1glkqr2': ['boots', 'wood', 'umber'],
  'material-15odsgr': ['tire', 'coal', 'steel'],
  'material-yslx39': ['strap', 'umber', 'silver'],
  'material-1f13xyg': ['clamp', 'steel', 'iron'],
  'material-1lcudsm': ['latch', 'iron', 'ochre'],
  'material-17lbros': ['mask', 'paper', 'sky'],
  'material-wtvyj2': ['hose', 'coral', 'steel'],
  'material-oy6oft': ['film', 'sky', 'slate'],
  'material-no47s8': ['satchel', 'plum', 'rose'],
  'material-yg9blj': ['cloth', 'paper', 'sky'],
  'material-dkjzbl': ['medkit', 'bone', 'jade'],
  'material-c3t7sb': ['latch', 'teal', 'silver'],
  'material-1w65p02': ['herb', 'leaf', 'moss'],
  'material-ruvdhq': ['herb', 'khaki', 'umber'],
  'material-15i9xmn': ['syringe', 'sky', 'steel'],
  'material-1s19r8k': ['box', 'sky', 'paper'],
  'material-1hp5mrn': ['syringe', 'paper', 'jade'],
  'material-17njfsw': ['gloves', 'lemon', 'ochre'],
  'material-1duj3m1': ['pile', 'paper', 'bone'],
  'material-qmo7dr': ['gloves', 'umber', 'amber'],
  'material-vfxh3d': ['book', 'teal', 'coral'],
  'material-1t809of': ['paper', 'bone', 'coral'],
  'material-xabvqc': ['film', 'rose', 'plum'],
  'material-1tw3vb6': ['paper', 'lemon', 'jade'],
  'material-6emyyu': ['belt', 'wood', 'silver'],
  'material-lqd8ug': ['wrench', 'steel', 'iron'],
  'material-9acbcb': ['pouch', 'sand', 'wood'],
  'material-1qrhxyp': ['buckle', 'amber', 'ochre'],
  'material-dusq6c': ['wire', 'coral', 'ochre'],
  'material-1inv6pq': ['hose', 'slate', 'amber'],
  'material-1798j37': ['welding', 'rust', 'coal'],
  'material-ny81du': ['lens', 'coal', 'steel'],
  'material-1vbd06n': ['strap', 'slate', 'coral'],
  'material-1aknpgw': ['lens', 'jade', 'slate'],
  'material-wrnivu': ['battery', 'coal', 'rust'],
  'material-qtwok2': ['plug', 'coral', 'ochre'],
  'material-1m3ephy': ['circuit', 'jade', 'silver'],
  'material-11moxso': ['radio', 'umber', 'ochre'],
  'material-9nqond': ['core', 'sky', 'jade'],
  'material-o9vqag': ['shoes', 'denim', 'paper'],
  'material-fx842f': ['sole', 'coral', 'paper'],
  'material-893qjm': ['hood', 'brick', 'coal'],
  'material-yqpfgh': ['cloth', 'coal', 'slate'],
  'material-d7fjth': ['canvas', 'coal', 'violet'],
  'material-12ass1f': ['pack', 'rust', 'wood'],
  'material-12pvuxl': ['foam', 'lemon', 'ochre'],
  'material-19rdf91': ['foam', 'slate', 'coal'],
  'material-l5ze2q': ['chart', 'sand', 'brick'],
  'material-ybba6s': ['pen', 'sky', 'silver'],
  'material-1lrm2ab': ['map', 'bone', 'leaf'],
  'material-1ck5me7': ['horn', 'paper', 'coral'],
  'material-gl3hh1': ['can', 'silver', 'steel'],
  'material-1tskkdf': ['whistle', 'silver', 'coral'],
  'material-brcao3': ['filter', 'paper', 'sky'],
  'material-1otd9id': ['filter', 'leaf', 'moss'],
  'material-k0xfy9': ['coat', 'sky', 'teal'],
  'material-qrqfxs': ['film', 'paper', 'sky'],
  'material-dq4g88': ['canvas', 'teal', 'coral'],
  'material-1u87mzh': ['bottle', 'sky', 'coral'],
  'material-gjrlqe': ['pile', 'coal', 'steel'],
  'material-1fgpulr': ['cell', 'bone', 'jade'],
  'material-fzt4yb': ['rope', 'paper', 'bone'],
  'material-178my0y': ['charm', 'ochre', 'coral'],
  'material-mregqq': ['candle', 'lemon', 'ochre'],
  'material-1pcmzre': ['vial', 'sky', 'wood'],
  'material-38ubae': ['vial', 'violet', 'leaf'],
  'material-riy335': ['plank', 'wood', 'sand'],
  'material-hgysjp': ['ash', 'slate', 'ochre'],
  'material-14aybnh': ['canvas', 'paper', 'amber'],
  'material-16skqln': ['baton', 'coal', 'rust'],
  'material-1y4ajjw': ['knife', 'rust', 'wood'],
  'material-slmewm': ['blade', 'silver', 'steel'],
  'material-1a7cmpc': ['pistol', 'rust', 'coal'],
  'material-zom9sa': ['bolts', 'silver', 'ochre'],
  'material-5czjnp': ['toolbox', 'coral', 'brick'],
  'material-1wl8m76': ['vest', 'olive', 'rust'],
  'material-dxjf24': ['pile', 'slate', 'orange'],
  'material-1lvmmwk': ['gear', 'rust', 'ochre'],
  'material-1g07df4': ['fuse', 'sky', 'silver'],
  'material-14qcznb': ['vial', 'leaf', 'coral'],
  'material-j11k9n': ['bottle', 'olive', 'umber'],
  'material-yjy55t': ['slime', 'leaf', 'lemon'],
  'material-eb91a8': ['scales', 'teal', 'violet'],
  'material-15xtrdq': ['plank', 'coal', 'rust'],
  'material-dj2xb': ['toolbox', 'orange', 'slate'],
  'material-1cfu3yl': ['motor', 'coral', 'amber'],
  'material-1809djz': ['blueprint', 'denim', 'paper'],
  'material-18dh7i8': ['radio', 'teal', 'jade'],
  'material-16onijp': ['sack', 'bone', 'wood'],
  'material-mucvck': ['pot', 'coral', 'amber'],
  'material-7b3ia4': ['flag', 'coral', 'steel'],
  'material-1iniht6': ['box', 'olive', 'amber'],
  'material-pmph75': ['medal', 'amber', 'coral'],
};

/** Icons that were drawn anew, by the name of their file. */
export const REDRAWN: Record<string, Make> = {
  serum1: ['vial', 'sky', 'coral'],
  'material-a6a1pb': ['needle', 'amber', 'jade'],
  'material-u1rbp9': ['crowbar', 'amber', 'umber'],
  'material-11faiop': ['sheet', 'sky', 'paper'],
  'material-19sn03b': ['sole', 'coal', 'amber'],
  'material-1a47pa2': ['shells', 'ochre', 'ochre'],
  'material-1q8f2om': ['sign', 'jade', 'paper'],
};

/** Items that only bosses drop. */
export const TROPHIES: Record<string, Make> = {
  vendorClasp: ['strap', 'coral', 'amber'],
  houseMasterKey: ['key', 'amber', 'coral'],
  surgeryCase: ['case', 'paper', 'coral'],
  mascotFabric: ['cloth', 'rose', 'lemon'],
  coachWhistle: ['whistle', 'amber', 'coral'],
  templeAsh: ['ash', 'bone', 'amber'],
  drainSample: ['vial', 'moss', 'amber'],
  riotPlate: ['riotShield', 'navy', 'silver'],
  weldingMotor: ['motor', 'slate', 'orange'],
  sewerCore: ['core', 'moss', 'lemon'],
  portSample: ['vials', 'violet', 'amber'],
};

/**
 * Common and rare differ in tone alone, because each pair shares one shape. Both rare ones are
 * violet and rose, so there the shape tells a fragment from a stone. The common ones use teal and
 * sky in opposite order, and the order counts: the first tone goes to the main material, the
 * second to the details. `enhanceShard` in `HOME` and `sakuraKeyFragment` in `BLOSSOM` are drawn
 * with the `shard` shape too, in leaf with jade and in rose with coral. A further shard therefore
 * needs a pair of tones that none of these four has.
 */
export const ENHANCEMENT: Record<string, Make> = {
  enhanceFragment: ['shard', 'sky', 'teal'],
  rareEnhanceFragment: ['shard', 'violet', 'rose'],
  enhanceStone: ['stone', 'teal', 'sky'],
  rareEnhanceStone: ['stone', 'violet', 'rose'],
  enhanceWard: ['charm', 'coral', 'amber'],
};

/**
 * Reuses the `stone` and `charm` shapes of `ENHANCEMENT`, so the tones carry the whole difference.
 * The stones are now teal with sky, violet with rose, and orange with lemon; the wards are coral
 * with amber and violet with sky. No id occurs in both tables, so they can be spread into one
 * object without loss. If an id were repeated, the table spread last would replace the other entry
 * without any error.
 */
export const ADVANCED_ENHANCEMENT: Record<string, Make> = {
  advancedEnhanceStone: ['stone', 'orange', 'lemon'],
  advancedEnhanceWard: ['charm', 'violet', 'sky'],
};

/**
 * Both tickets have the same outline and are told apart by colour: rose with plum for the
 * appearance, lemon with coral for the name. An id that is not in the table gives `undefined`, and
 * `draw` then throws as soon as it takes the entry apart into shape and tones. Callers that get
 * ids from elsewhere should test for the entry first.
 */
export const TICKETS: Record<string, Make> = {
  groupAppearanceTicket: ['ticket', 'rose', 'plum'],
  nameChangeTicket: ['ticket', 'lemon', 'coral'],
};

/** Weapons and tools of the outer districts. */
export const OUTER_ARMS: Record<string, Make> = {
  'gear-freightMace': ['mace', 'iron', 'orange'],
  'gear-cargoHook': ['hook', 'steel', 'orange'],
  'gear-campusBlade': ['knife', 'silver', 'jade'],
  'gear-sportsBaton': ['baton', 'sky', 'paper'],
  'gear-runwaySpear': ['spear', 'amber', 'slate'],
  'gear-aircraftAxe': ['fireAxe', 'steel', 'coral'],
  'gear-terminalPistol': ['pistol', 'slate', 'coal'],
  'gear-mallHammer': ['hammer', 'steel', 'coral'],
  'gear-canalCrossbow': ['crossbow', 'steel', 'wood'],
  'gear-factoryRifle': ['rifle', 'iron', 'wood'],
  'gear-railCutter': ['cutter', 'steel', 'orange'],
  'weapon-freightCutter': ['knife', 'steel', 'orange'],
  'weapon-campusKnuckle': ['knuckle', 'amber', 'jade'],
  'weapon-runwayKnife': ['knife', 'silver', 'amber'],
  'weapon-canalSickle': ['sickle', 'steel', 'wood'],
  'weapon-civicShortBlade': ['sword', 'silver', 'violet'],
  'weapon-cargoPike': ['spear', 'steel', 'rust'],
  'weapon-campusPole': ['pole', 'wood', 'jade'],
  'weapon-hangarLance': ['spear', 'silver', 'sky'],
  'weapon-riverGlaive': ['glaive', 'silver', 'teal'],
  'weapon-railHalberd': ['halberd', 'steel', 'violet'],
  'weapon-terminalCompact': ['pistol', 'coral', 'silver'],
  'weapon-civicServicePistol': ['pistol', 'denim', 'violet'],
};

/**
 * These ids begin with `gear-` like many in `OUTER_ARMS`, so the prefix does not tell which table
 * holds an item. `gear-civicShield` is also listed in `REPAIRED`, while the other two are not;
 * code that treats those items differently has to check that set as well. The shield differs from
 * `mat-civicBulwark` in its second tone alone, silver instead of amber, so a change to silver
 * there would make the two pictures the same.
 */
export const OUTER_EXTRAS: Record<string, Make> = {
  'gear-civicShield': ['shield', 'violet', 'silver'],
  'gear-riverCharm': ['charm', 'teal', 'amber'],
  'gear-metroManual': ['book', 'violet', 'amber'],
};

/** The four equipment sets of the outer districts, by slot. */
export const SETS: Record<string, Record<string, Make>> = {
  freight: {
    head: ['dockerHat', 'orange', 'slate'],
    armor: ['dockerVest', 'orange', 'slate'],
    hands: ['workGloves', 'ochre', 'ochre'],
    arms: ['forearmGuards', 'orange', 'slate'],
    belt: ['pouchBelt', 'umber', 'umber'],
    pants: ['kneeTrousers', 'slate', 'orange'],
    feet: ['boots', 'umber', 'ochre'],
    bag: ['crate', 'orange', 'slate'],
  },
  campus: {
    head: ['playerHelmet', 'jade', 'bone'],
    armor: ['teamJacket', 'jade', 'bone'],
    hands: ['battingGloves', 'jade', 'bone'],
    arms: ['elbowPads', 'jade', 'bone'],
    belt: ['hipBag', 'jade', 'bone'],
    pants: ['teamTrousers', 'bone', 'jade'],
    feet: ['shoes', 'coal', 'bone'],
    bag: ['roundPack', 'jade', 'bone'],
  },
  airport: {
    head: ['goggleCap', 'sky', 'amber'],
    armor: ['longCoat', 'sky', 'amber'],
    hands: ['leatherGloves', 'umber', 'wood'],
    arms: ['cuffs', 'navy', 'amber'],
    belt: ['belt', 'navy', 'amber'],
    pants: ['coatTail', 'sky', 'navy'],
    feet: ['tallBoots', 'umber', 'wood'],
    bag: ['packFrame', 'sky', 'amber'],
  },
  civic: {
    head: ['visorHelmet', 'violet', 'silver'],
    armor: ['breastplate', 'violet', 'silver'],
    hands: ['ironGloves', 'coal', 'silver'],
    arms: ['vambraces', 'violet', 'silver'],
    belt: ['dutyBelt', 'coal', 'silver'],
    pants: ['platedTrousers', 'coal', 'violet'],
    feet: ['greaves', 'violet', 'silver'],
    bag: ['shellPack', 'violet', 'silver'],
  },
};

/** A common and a rare drop of each infected worker in the outer districts. */
const TRADES: Record<string, readonly [common: Make, rare: Make]> = {
  freightDriver: [
    ['sign', 'orange', 'paper'],
    ['strap', 'orange', 'steel'],
  ],
  warehousePicker: [
    ['gloves', 'sand', 'orange'],
    ['remote', 'orange', 'sky'],
  ],
  forkliftOperator: [
    ['key', 'orange', 'coal'],
    ['hose', 'coal', 'ochre'],
  ],
  runwayCourier: [
    ['sling', 'sky', 'amber'],
    ['medal', 'sky', 'denim'],
  ],
  canalMechanic: [
    ['propeller', 'teal', 'ochre'],
    ['band', 'coal', 'teal'],
  ],
  tollCollector: [
    ['tape', 'coral', 'paper'],
    ['coin', 'ochre', 'wood'],
  ],
  containerHauler: [
    ['hook', 'iron', 'coral'],
    ['wire', 'steel', 'iron'],
  ],
  campusGuard: [
    ['whistle', 'jade', 'paper'],
    ['wire', 'coal', 'jade'],
  ],
  labAssistant: [
    ['vial', 'lemon', 'jade'],
    ['filter', 'sky', 'jade'],
  ],
  dormCaretaker: [
    ['keys', 'amber', 'jade'],
    ['knob', 'amber', 'wood'],
  ],
  stadiumRunner: [
    ['sole', 'jade', 'paper'],
    ['band', 'jade', 'paper'],
  ],
  canteenCook: [
    ['grate', 'steel', 'wood'],
    ['apron', 'umber', 'sand'],
  ],
  libraryClerk: [
    ['card', 'bone', 'wood'],
    ['book', 'brick', 'amber'],
  ],
  campusElectrician: [
    ['plug', 'jade', 'silver'],
    ['hose', 'coral', 'amber'],
  ],
  groundCrew: [
    ['lever', 'coral', 'slate'],
    ['vest2', 'lemon', 'silver'],
  ],
  baggageHandler: [
    ['tire', 'slate', 'silver'],
    ['handle', 'umber', 'amber'],
  ],
  aircraftMechanic: [
    ['bolts', 'sky', 'silver'],
    ['plate', 'silver', 'sky'],
  ],
  terminalCleaner: [
    ['brush', 'sky', 'bone'],
    ['bucket', 'sky', 'silver'],
  ],
  securityScreener: [
    ['panel', 'slate', 'sky'],
    ['gloves', 'slate', 'lemon'],
  ],
  hangarWelder: [
    ['welding', 'amber', 'coal'],
    ['rod', 'amber', 'silver'],
  ],
  fuelTechnician: [
    ['valve', 'coral', 'steel'],
    ['tire', 'brick', 'amber'],
  ],
  mallEscalatorTech: [
    ['gear', 'silver', 'coral'],
    ['strap', 'coal', 'coral'],
  ],
  mallCashier: [
    ['drawer', 'rose', 'paper'],
    ['card', 'rose', 'sky'],
  ],
  bridgeVendor: [
    ['clamp', 'amber', 'steel'],
    ['canvas', 'coral', 'paper'],
  ],
  canalBoatman: [
    ['rope', 'wood', 'teal'],
    ['propeller', 'amber', 'steel'],
  ],
  busDispatcher: [
    ['sign', 'rose', 'lemon'],
    ['radio', 'rose', 'coal'],
  ],
  floodVolunteer: [
    ['buckle', 'orange', 'coal'],
    ['canvas', 'navy', 'orange'],
  ],
  parkingMarshal: [
    ['torch', 'coral', 'slate'],
    ['beam', 'coal', 'lemon'],
  ],
  factoryAssembler: [
    ['arm', 'orange', 'steel'],
    ['plate', 'ochre', 'coal'],
  ],
  riverDockhand: [
    ['hook', 'rust', 'teal'],
    ['rope', 'umber', 'amber'],
  ],
  chemicalInspector: [
    ['cell', 'lemon', 'coal'],
    ['flask', 'leaf', 'coral'],
  ],
  leveePatrol: [
    ['latch', 'olive', 'steel'],
    ['canvas', 'olive', 'khaki'],
  ],
  machineSupervisor: [
    ['panel', 'olive', 'amber'],
    ['bearing', 'steel', 'silver'],
  ],
  coldStoreWorker: [
    ['foam', 'sky', 'paper'],
    ['latch', 'silver', 'sky'],
  ],
  civicOfficer: [
    ['card', 'violet', 'amber'],
    ['film', 'violet', 'silver'],
  ],
  railTechnician: [
    ['plug', 'violet', 'ochre'],
    ['wire', 'violet', 'amber'],
  ],
  courtGuard: [
    ['plate', 'navy', 'amber'],
    ['buckle', 'silver', 'violet'],
  ],
  skywalkCleaner: [
    ['sheet', 'teal', 'paper'],
    ['pole', 'silver', 'coral'],
  ],
  metroCommuter: [
    ['satchel', 'umber', 'amber'],
    ['chip', 'slate', 'amber'],
  ],
  emergencyOperator: [
    ['mic', 'coral', 'slate'],
    ['cell', 'violet', 'lemon'],
  ],
};

/**
 * The number serves twice: as the index into the pair and as the choice of the suffix. With 0,
 * `freightDriver` gives `mat-freightDriver-common` with the sign in orange and paper; with 1 it
 * gives `mat-freightDriver-rare` with the strap in orange and steel. This depends on the common
 * drop being first in each pair. Two entries in the wrong order would still compile, as both are a
 * `Make`, and would show each picture under the other's id. The type `0 | 1` keeps the index
 * inside the pair. Each call returns a new object, but the entries in it are those of `TRADES`,
 * not copies.
 */
const trade = (rare: 0 | 1): Record<string, Make> =>
  Object.fromEntries(
    Object.entries(TRADES).map(([id, makes]) => [`mat-${id}-${rare ? 'rare' : 'common'}`, makes[rare]]),
  );

/**
 * The 40 workers in `TRADES` give 80 entries here, one common and one rare for each; the rest are
 * written out. Where keys are equal, the later one wins, so an entry below the two spreads would
 * replace a computed one. None does so now, since the written ids do not end in `-common` or
 * `-rare`. A new worker belongs in `TRADES`, and both of its ids then appear here without further
 * work. In `mat-overpassCrawler` the first `bone` is the name of a shape and the other two are
 * tones, so the same word is looked up in two different places.
 */
export const OUTER_FINDS: Record<string, Make> = {
  ...trade(0),
  ...trade(1),
  'mat-region-1': ['bolts', 'orange', 'coral'],
  'mat-region-2': ['scraps', 'concrete', 'asphalt'],
  'mat-region-3': ['canvas', 'jade', 'paper'],
  'mat-region-4': ['circuit', 'moss', 'lemon'],
  'mat-region-5': ['sign', 'amber', 'coal'],
  'mat-region-6': ['wire', 'sky', 'amber'],
  'mat-region-7': ['beam', 'rose', 'steel'],
  'mat-region-8': ['plank', 'umber', 'teal'],
  'mat-region-9': ['beam', 'teal', 'amber'],
  'mat-region-10': ['rod', 'violet', 'amber'],
  'mat-freightKing': ['motor', 'orange', 'coral'],
  'mat-overpassCrawler': ['bone', 'bone', 'bone'],
  'mat-campusChampion': ['medal', 'jade', 'amber'],
  'mat-hangarWarden': ['core', 'silver', 'sky'],
  'mat-terminalHowler': ['horn', 'sky', 'brick'],
  'mat-mallTitan': ['gear', 'rose', 'amber'],
  'mat-canalMatriarch': ['coin', 'teal', 'amber'],
  'mat-chemicalForeman': ['cell', 'leaf', 'violet'],
  'mat-civicBulwark': ['shield', 'violet', 'amber'],
  'mat-railConductor': ['heart', 'violet', 'amber'],
  'expansion-bolt': ['crossbolt', 'wood', 'coral'],
  'expansion-rifle556': ['shells', 'ochre', 'coral'],
};

/** Items whose pictures were replaced later, in another folder. */
export const REPAIRED = new Set(
  `gear-freightMace gear-cargoHook gear-terminalPistol gear-mallHammer gear-civicShield gear-railCutter mat-freightDriver-common
  mat-warehousePicker-rare mat-forkliftOperator-common mat-runwayCourier-common mat-runwayCourier-rare mat-labAssistant-rare
  mat-stadiumRunner-common mat-canteenCook-rare mat-libraryClerk-rare mat-groundCrew-common mat-groundCrew-rare mat-baggageHandler-rare
  mat-aircraftMechanic-rare mat-hangarWelder-rare mat-fuelTechnician-common mat-mallEscalatorTech-common mat-mallEscalatorTech-rare
  mat-mallCashier-common mat-mallCashier-rare mat-bridgeVendor-rare mat-canalBoatman-common mat-busDispatcher-common
  mat-busDispatcher-rare mat-floodVolunteer-common mat-floodVolunteer-rare mat-leveePatrol-rare mat-machineSupervisor-common
  mat-coldStoreWorker-common mat-coldStoreWorker-rare mat-civicOfficer-common mat-railTechnician-common mat-courtGuard-rare
  mat-skywalkCleaner-common mat-metroCommuter-common mat-region-1 mat-region-5 mat-region-8 mat-region-9 mat-region-10
  mat-campusChampion mat-mallTitan mat-civicBulwark`.split(/\s+/),
);

/** Keys and equipment of the cherry blossom dojo, with the folders of their icons. */
export const BLOSSOM: Record<string, readonly [folder: string, ...Make]> = {
  sakuraBossHeart: ['akuma-heart-v1', 'heart', 'violet', 'rose'],
  sakuraKey: ['sakura-dojo-hd-v3', 'key', 'rose', 'coral'],
  sakuraKeyFragment: ['sakura-dojo-hd-v3', 'shard', 'rose', 'coral'],
  sakuraKatana: ['sakura-equipment-v1/icon-r2', 'sword', 'silver', 'rose'],
  sakuraPants: ['sakura-equipment-v1/icon-r2', 'trousers', 'plum', 'rose'],
  sakuraBag: ['sakura-equipment-v1/icon-r2', 'bannerPack', 'navy', 'rose'],
  sakuraAccessory: ['sakura-equipment-v1/icon-r2', 'medal', 'rose', 'navy'],
  sakuraCharm: ['sakura-equipment-v1/icon-r2', 'amulet', 'rose', 'amber'],
  sakuraArmor: ['sakura-equipment-v1/icons', 'lacquerArmour', 'navy', 'rose'],
  sakuraHead: ['sakura-equipment-v1/icons', 'kabuto', 'navy', 'amber'],
  sakuraFeet: ['sakura-equipment-v1/icons', 'boots', 'navy', 'rose'],
  sakuraHands: ['sakura-equipment-v1/icons', 'gloves', 'rose', 'navy'],
  sakuraArms: ['sakura-equipment-v1/icons', 'bracers', 'navy', 'rose'],
  sakuraBelt: ['sakura-equipment-v1/icons', 'belt', 'rose', 'navy'],
  sakuraTool: ['sakura-equipment-v1/icons', 'careKit', 'navy', 'rose'],
  sakuraBook: ['sakura-equipment-v1/icons', 'book', 'rose', 'navy'],
};

/**
 * One shape in four pairs of tones, so colour is all that shows the grade. The common and the
 * divine battery share paper as their second tone and differ in the main one, slate against amber.
 * `material-wrnivu` in `HOME` has the same shape in coal and rust, so a further grade should keep
 * away from that pair too. The epic one has the violet and rose of the rare stone and fragment in
 * `ENHANCEMENT`; changing those does not change it, because the tones are written out in each
 * table.
 */
export const BATTERIES: Record<string, Make> = {
  scooterBatteryCommon: ['battery', 'slate', 'paper'],
  scooterBatteryRare: ['battery', 'denim', 'sky'],
  scooterBatteryEpic: ['battery', 'violet', 'rose'],
  scooterBatteryDivine: ['battery', 'amber', 'paper'],
};

/**
 * Small and large are drawn with the same shape. The shape's function receives the bench and two
 * ramps but not the id, so it cannot make a large drink bigger; the tones have to show the
 * difference. The second tone is not enough for this, as `energySmall` and `enduranceLarge` both
 * have amber there, and it is umber against teal that separates them. To show the size in the
 * outline, an entry would need another shape name, not another tone.
 */
export const DRINKS: Record<string, Make> = {
  energySmall: ['drink', 'umber', 'amber'],
  energyLarge: ['drink', 'brick', 'lemon'],
  enduranceSmall: ['drink', 'moss', 'paper'],
  enduranceLarge: ['drink', 'teal', 'amber'],
};

/** Things whose picture has a place of its own. */
export const OTHERS = {
  horsePill: ['capsule', 'coral', 'paper'],
  fishingRod: ['rod2', 'wood', 'umber'],
  fishingBait: ['worms', 'rose', 'steel'],
  masteryPotionBasic: ['flask', 'violet', 'amber'],
} satisfies Record<string, Make>;

/**
 * Thirty fish share nine shapes, and no two have the same shape with the same tones; keep it so,
 * or two catches will look alike. Some are close: `pondGlassfish` and `pondWhiteMinnow` are one
 * shape with sky and paper swapped, and the two koi differ in the second tone alone. The shape,
 * not the entry, decides how large a fish looks, and the finished icon is limited to 32 pixels
 * before it is doubled. `pondGiantCatfish` is therefore drawn from the same `catfish` shape as
 * `pondCatfish`, without any added size.
 */
export const FISH: Record<string, Make> = {
  pondMinnow: ['smallfish', 'steel', 'silver'],
  pondTilapia: ['fish', 'iron', 'steel'],
  pondGoby: ['longfish', 'khaki', 'wood'],
  pondSilverBarb: ['fish', 'silver', 'paper'],
  pondClimbingPerch: ['fish', 'olive', 'khaki'],
  pondGourami: ['fish', 'sky', 'silver'],
  pondGuppy: ['fanfish', 'steel', 'orange'],
  pondRicefish: ['smallfish', 'amber', 'lemon'],
  pondGlassfish: ['smallfish', 'sky', 'paper'],
  pondWhiteMinnow: ['smallfish', 'paper', 'sky'],
  pondSnakehead: ['longfish', 'slate', 'khaki'],
  pondCatfish: ['catfish', 'slate', 'iron'],
  pondStripedCatfish: ['catfish', 'steel', 'paper'],
  pondFeatherback: ['knifefish', 'silver', 'slate'],
  pondEel: ['eel', 'olive', 'ochre'],
  pondGiantGourami: ['bigfish', 'khaki', 'rose'],
  pondRedTilapia: ['fish', 'coral', 'rose'],
  pondSiameseCarp: ['bigfish', 'sand', 'paper'],
  pondRohu: ['bigfish', 'steel', 'rose'],
  pondKoi: ['koi', 'paper', 'orange'],
  pondSilverArowana: ['knifefish', 'paper', 'sky'],
  pondGoldenArowana: ['knifefish', 'amber', 'orange'],
  pondGiantCatfish: ['catfish', 'denim', 'silver'],
  pondRedtailCatfish: ['catfish', 'coal', 'coral'],
  pondPeacockBass: ['bigfish', 'leaf', 'amber'],
  pondArapaima: ['longfish', 'teal', 'coral'],
  pondTigerFish: ['bigfish', 'lemon', 'coal'],
  pondAlbinoSnakehead: ['longfish', 'paper', 'rose'],
  pondPlatinumKoi: ['koi', 'paper', 'silver'],
  pondRoyalBetta: ['fanfish', 'violet', 'coral'],
};

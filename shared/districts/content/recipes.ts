/*
 * Builds the recipe table for the gear of levels 11 to 20 and for two kinds of ammunition. Each
 * gear row comes in with its position in the equipment list: the district gives the source map and
 * the pool of materials, the level scales amounts, fee, time and chance, and the position picks
 * within the pool. These materials then pass through mixedCityMaterials before they enter the
 * recipe. Ammunition skips those steps and lists its materials by hand. As the position counts, a
 * new or moved row in the equipment list can change the recipes of the rows after it.
 */
import { mixedCityMaterials } from '../../crafting/expansion-mixed-materials.ts';
import { COSMIC_CRAFT_GRADES } from '../../items/cosmic-progression.ts';
import { ECONOMY_BALANCE } from '../../items/economy-balance.ts';
import type { CraftRecipe } from '../../types/item.ts';
import { EXPANSION_ALL_EQUIPMENT } from '../expansion-11-20.ts';
import type { DistrictId, ExpansionGear } from '../expansion-11-20.ts';
import { EXPANSION_AMMUNITION } from './gear.ts';
import { EXPANSION_MATERIAL_DEFINITIONS, isBoss } from './materials.ts';

type Materials = Record<string, number>;

const SET_DISTRICTS: Readonly<Record<string, DistrictId>> = {
  freight: 'latkrabang',
  campus: 'bangkhen',
  airport: 'donmueang',
  civic: 'nonthaburi',
};

/** The district of a piece without a set, by its id; the first match counts. */
const ID_DISTRICTS: readonly (readonly [RegExp, DistrictId])[] = [
  [/freight|cargo/i, 'latkrabang'],
  [/campus|sports/i, 'bangkhen'],
  [/runway|aircraft|terminal|hangar/i, 'donmueang'],
  [/mall|canal/i, 'rangsit'],
  [/factory|river/i, 'pathumthani'],
];

/**
 * A set id decides alone, so a new set needs its entry in SET_DISTRICTS; without one the result is
 * undefined despite the type. Without a set, an id such as gear-railCutter matches no pattern and
 * falls to nonthaburi.
 */
const sourceDistrict = ({ id, setId }: ExpansionGear): DistrictId =>
  setId ? SET_DISTRICTS[setId]! : (ID_DISTRICTS.find(([pattern]) => pattern.test(id))?.[1] ?? 'nonthaburi');

/** Boss parts that a weapon needs. */
const BOSS_INPUTS: Readonly<Record<string, readonly string[]>> = {
  'gear-campusBlade': ['freightKing'],
  'gear-sportsBaton': ['overpassCrawler'],
  'gear-runwaySpear': ['campusChampion'],
  'gear-mallHammer': ['hangarWarden', 'terminalHowler'],
  'gear-canalCrossbow': ['mallTitan', 'canalMatriarch'],
  'gear-factoryRifle': ['chemicalForeman'],
  'gear-railCutter': ['civicBulwark', 'railConductor'],
};

/** Enemies whose materials a piece needs in addition to those of its district. */
const SPECIALISTS: Readonly<Record<string, readonly string[]>> = {
  'gear-cargoHook': ['forkliftOperator'],
  'weapon-cargoPike': ['canalMechanic'],
  'gear-sportsBaton': ['tollCollector', 'canteenCook'],
  'gear-campusBlade': ['containerHauler'],
  'weapon-campusPole': ['stadiumRunner'],
  'gear-metroManual': ['libraryClerk', 'metroCommuter'],
  'weapon-runwayKnife': ['campusElectrician'],
  'gear-mallHammer': ['hangarWelder', 'mallEscalatorTech'],
  'gear-factoryRifle': ['fuelTechnician', 'chemicalInspector', 'machineSupervisor'],
  'weapon-canalSickle': ['bridgeVendor'],
  'gear-canalCrossbow': ['busDispatcher'],
  'gear-civicShield': ['parkingMarshal', 'leveePatrol'],
  'weapon-riverGlaive': ['riverDockhand'],
  'gear-railCutter': ['courtGuard'],
  'weapon-civicServicePistol': ['emergencyOperator'],
};

const EXTRA_REGIONAL: Readonly<Record<string, Materials>> = {
  'gear-sportsBaton': { 'mat-region-2': 4 },
  'gear-mallHammer': { 'mat-region-6': 4 },
};

/** Materials from the gear's district at its level; the piece's index picks among them. */
function gearMaterials(row: ExpansionGear, index: number): Materials {
  // Levels above 11: 0 at level 11 and 9 at level 20.
  const over = row.level - 11;
  const district = sourceDistrict(row);
  // Boss parts are kept out of the pool because they are added by name further down.
  const local = Object.values(EXPANSION_MATERIAL_DEFINITIONS).filter(
    ({ minLevel, mapId, source }) => minLevel <= row.level && mapId === district && !isBoss(source),
  );
  const commons = local.filter(({ rarity }) => rarity === 'Common');
  const rares = local.filter(({ rarity }) => rarity === 'Rare');
  const regional = local.filter(({ id }) => id.startsWith('mat-region-'));

  // At level 20 this gives 14 + 18 = 32 commons and 2 + 3 = 5 rares. Both lists need at least one
  // entry: with an empty one the remainder is NaN, the lookup finds nothing and the module fails
  // to load.
  const materials: Materials = {
    [commons[index % commons.length]!.id]: 14 + 2 * over,
    [rares[index % rares.length]!.id]: 2 + Math.floor(over / 3),
  };
  // Unlike the two above, a regional material may be absent at this level.
  if (regional.length) materials[regional[index % regional.length]!.id] = 4 + Math.floor(over / 2);
  for (const boss of BOSS_INPUTS[row.id] ?? []) materials[`mat-${boss}`] = 1;
  // These amounts don't grow with the level. An id that is already in the list has its amount
  // replaced, not raised.
  for (const zombie of SPECIALISTS[row.id] ?? []) {
    materials[`mat-${zombie}-common`] = 4;
    materials[`mat-${zombie}-rare`] = 2;
  }
  // Spread last, so the fixed amount replaces one computed above for the same id. A piece without
  // an entry adds nothing.
  return { ...materials, ...EXTRA_REGIONAL[row.id] };
}

function gearRecipe(row: ExpansionGear, index: number): CraftRecipe {
  // Before the balance factor the fee runs from 1200 at level 11 to 8400 at level 20, and the
  // duration from 6000 to 10500. The chance falls by 0.03 every third level: 0.9 for 11 to 13,
  // then 0.87, 0.84 and at last 0.81 at level 20.
  const over = row.level - 11;
  return {
    name: row.name,
    output: row.id,
    minLevel: row.level,
    materials: mixedCityMaterials(row, index, gearMaterials(row, index)),
    gradeRolls: COSMIC_CRAFT_GRADES,
    fee: (1200 + 800 * over) * ECONOMY_BALANCE.crafting,
    duration: 6000 + 500 * over,
    successChance: (90 - 3 * Math.floor(over / 3)) / 100,
    sourceMap: sourceDistrict(row),
    shop: 'bangphlat-crafting',
    status: 'draft-balanced-unverified',
  };
}

function ammunitionRecipe(
  output: keyof typeof EXPANSION_AMMUNITION,
  fee: number,
  duration: number,
  materials: Materials,
): CraftRecipe {
  // Name, count per craft and level come from the ammunition's definition, so they are changed
  // there and not here.
  const { name, outputCount, minLevel } = EXPANSION_AMMUNITION[output];
  return {
    name,
    output,
    outputCount,
    minLevel,
    materials,
    fee: fee * ECONOMY_BALANCE.crafting,
    duration,
    successChance: 1,
  };
}

/**
 * Keyed by the id of the output. The freeze covers the table but not the recipes in it, so code
 * that alters a recipe has to copy it first.
 */
export const EXPANSION_RECIPES = Object.freeze<Record<string, CraftRecipe>>({
  ...Object.fromEntries(EXPANSION_ALL_EQUIPMENT.map((row, index) => [row.id, gearRecipe(row, index)])),
  'expansion-bolt': ammunitionRecipe('expansion-bolt', 80, 2500, {
    rope: 1,
    'mat-canalBoatman-common': 2,
    'mat-region-8': 2,
  }),
  'expansion-rifle556': ammunitionRecipe('expansion-rifle556', 120, 3000, {
    'material-dxjf24': 1,
    'mat-factoryAssembler-common': 3,
    'mat-machineSupervisor-rare': 1,
  }),
});

/*
 * Holds fixed tables that give each infected enemy and boss, by its string id, a gait and a dress.
 * The tables are built once, when the module loads: the wardrobe calls inside `worn` run at that
 * moment, so a lookup gets the same finished entry each time and no piece is made per enemy.
 * Colours come in two forms: plain dress fields name them as strings, such as `top: 'khaki'`,
 * while the wardrobe calls take palette values, such as `badge(of.coral)`. The tables are typed by
 * `string`, so a misspelt id still compiles and yields undefined at run time. The last table adds
 * an attack to the later bosses under the same ids.
 */
import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Dress } from './dress.ts';
import type { GaitName, SignatureName } from './pose.ts';
import { apron, badge, belt, braces, buttons, collar, hiVis, lapels, plate, pouches, sash, stained, strap, stripes, tie, vest } from './wardrobe.ts';

/** An enemy of human shape: how it moves and what is left of its clothes. */
export type Infected = readonly [gait: GaitName, dress: Dress];

/**
 * Made once and passed to the `stained` calls of the first two tables, so changing this one value
 * recolours all of those stains together. Entries stained with something else pass a palette
 * colour instead, as 'zombie-drowned' does with `of.moss`, and do not follow a change here. It has
 * to stay above the tables: they call `stained(blood)` while the module loads, and reading a
 * `const` before its line has run throws.
 */
const blood = glow(0x7c2430);

/** The streets and districts of level 1 to 10. */
export const INFECTED: Record<string, Infected> = {
  'zombie-walker': ['shamble', { skin: 'ashen', hair: ['crop', 'black'], top: 'khaki', bottom: 'slate', worn: [stained(blood)] }],
  'zombie-nurse': ['shamble', { build: 'woman', skin: 'bruised', hair: ['bun', 'black'], top: 'paper', hem: [0.55, 1.1], trousers: 0.2, shoes: 'silver', hat: ['nurse', 'paper', 'coral'], worn: [badge(of.coral), stained(blood, 3)] }],
  'zombie-runner': ['rush', { build: 'slim', skin: 'sickly', hair: ['spike', 'black'], top: 'coral', sleeves: 0, bottom: 'coal', trousers: 0.5, shoes: 'lemon', worn: [stripes(of.paper, 3)] }],
  'zombie-brute': ['brute', { build: 'huge', skin: 'feverish', hair: ['none', 'black'], top: 'umber', sleeves: 0, bottom: 'coal', trousers: 0.75, worn: [stained(blood, 2)], face: ['scar'] }],
  'zombie-worker': ['drag', { build: 'broad', skin: 'ashen', hat: ['hardhat', 'amber'], top: 'denim', bottom: 'denim', worn: [hiVis(of.orange)], right: ['wrench', 'steel'] }],
  'zombie-police': ['shamble', { build: 'broad', skin: 'bruised', hat: ['peaked', 'khaki', 'brick'], top: 'khaki', bottom: 'umber', worn: [belt(of.coal, of.amber), badge(light.warm), stained(blood, 4)], right: ['baton', 'coal'] }],
  'zombie-hazmat': ['drag', { build: 'broad', skin: 'sickly', hair: ['none', 'black'], hat: ['hood', 'lemon'], face: ['respirator'], top: 'lemon', sleeves: 1, bottom: 'lemon', gloves: 'jade', shoes: 'jade', back: ['tank', 'steel'], worn: [strap(of.coal)] }],
  'zombie-commuter': ['shamble', { skin: 'ashen', hair: ['part', 'black'], top: 'paper', sleeves: 1, bottom: 'coal', worn: [tie(of.coral), stained(blood, 1)], left: ['bag', 'umber'], face: ['glasses'] }],
  'zombie-gigi': ['rush', { build: 'woman', skin: 'bruised', hair: ['ponytail', 'red'], hat: ['cap', 'rose', 'plum'], top: 'rose', sleeves: 0.42, bottom: 'navy', trousers: 0.45, shoes: 'paper', back: ['box', 'rose'], worn: [strap(of.plum)] }],
  'zombie-driver': ['shamble', { build: 'stout', skin: 'ashen', hair: ['ring', 'grey'], top: 'sky', bottom: 'navy', worn: [buttons(of.paper), belt(of.umber, of.amber)], face: ['moustache'] }],
  'zombie-courier': ['rush', { build: 'slim', skin: 'sickly', hat: ['helmet', 'jade', 'paper'], top: 'jade', sleeves: 1, bottom: 'coal', back: ['box', 'jade'], worn: [strap(of.coal)] }],
  'zombie-vendor': ['shamble', { build: 'matron', skin: 'feverish', hair: ['bun', 'grey'], hat: ['straw', 'sand', 'brick'], top: 'plum', bottom: 'violet', hem: [0.75, 1, 'violet'], worn: [apron(of.bone)] }],
  'zombie-porter': ['brute', { build: 'broad', skin: 'ashen', hat: ['bandana', 'brick'], top: 'olive', sleeves: 0, bottom: 'umber', trousers: 0.6, back: ['sack', 'sand'], worn: [strap(of.umber)] }],
  'zombie-resident': ['drag', { build: 'old', skin: 'bruised', hair: ['ring', 'white'], top: 'paper', sleeves: 0, bottom: 'denim', trousers: 0.45, worn: [stained(blood, 2)], right: ['cane', 'wood'] }],
  'zombie-housekeeper': ['shamble', { build: 'woman', skin: 'ashen', hair: ['bob', 'black'], top: 'teal', bottom: 'teal', hem: [0.5, 0.9], worn: [apron(of.paper)], right: ['broom', 'sand'], trousers: 0.3 }],
  'zombie-student': ['rush', { build: 'teen', skin: 'sickly', hair: ['crop', 'black'], top: 'paper', bottom: 'denim', trousers: 0.46, shoes: 'coal', worn: [badge(of.navy), belt(of.umber)], back: ['pack', 'navy'] }],
  'zombie-patient': ['drag', { build: 'old', skin: 'bruised', hair: ['ring', 'white'], top: 'sky', hem: [0.75, 1, 'sky'], trousers: 0, shoes: 'bruised', worn: [stripes(of.paper, 9)], face: ['wrinkles'] }],
  'zombie-surgeon': ['shamble', { build: 'woman', skin: 'ashen', hair: ['bun', 'black'], hat: ['hairnet', 'jade'], face: ['mask'], top: 'jade', sleeves: 0.5, bottom: 'jade', hem: [0.42, 0.6], gloves: 'paper', worn: [stained(blood, 1), apron(of.jade)], right: ['knife', 'silver'] }],
  'zombie-clerk': ['shamble', { build: 'woman', skin: 'feverish', hair: ['long', 'chestnut'], top: 'coral', bottom: 'coal', worn: [vest(of.brick), badge(of.paper)] }],
  'zombie-guard': ['shamble', { build: 'plain', skin: 'ashen', hat: ['peaked', 'navy', 'amber'], top: 'sky', bottom: 'navy', worn: [belt(of.coal, of.amber), tie(of.navy)], right: ['torch', 'coal'] }],
  'zombie-teacher': ['shamble', { build: 'woman', skin: 'bruised', hair: ['bob', 'grey'], face: ['glasses'], top: 'violet', sleeves: 1, bottom: 'coal', hem: [0.62, 0.9, 'coal'], trousers: 0, left: ['book', 'brick'], worn: [collar(of.paper)] }],
  'zombie-caretaker': ['drag', { build: 'old', skin: 'ashen', hair: ['crop', 'grey'], hat: ['bucket', 'olive'], top: 'olive', sleeves: 1, bottom: 'umber', right: ['broom', 'sand'] }],
  'zombie-drowned': ['drag', { build: 'woman', skin: 'drowned', hair: ['long', 'black'], top: 'teal', sleeves: 0.6, bottom: 'navy', hem: [0.7, 1.1, 'teal'], shoes: 'drowned', trousers: 0, worn: [stained(of.moss, 3)] }],
  'zombie-prisoner': ['brute', { build: 'broad', skin: 'feverish', hair: ['none', 'black'], top: 'orange', sleeves: 0.3, bottom: 'orange', worn: [badge(of.paper)], face: ['scar'] }],
  'zombie-signaler': ['shamble', { build: 'woman', skin: 'ashen', hair: ['pixie', 'black'], hat: ['headset', 'coal'], top: 'slate', sleeves: 1, bottom: 'khaki', back: ['radio', 'olive'], worn: [vest(of.amber, 0.2), strap(of.coal)] }],
  'zombie-monk': ['drag', { build: 'old', skin: 'ashen', hair: ['none', 'black'], top: 'orange', sleeves: 0, hem: [0.95, 0.7, 'orange'], trousers: 0, shoes: 'ashen', worn: [sash(of.rust)] }],
};

/** The field bosses of the same districts. */
export const BOSSES: Record<string, Infected> = {
  'boss-crash': ['drag', { build: 'broad', skin: 'ashen', hair: ['crop', 'grey'], top: 'sky', bottom: 'navy', worn: [plate(of.steel, of.rust), stained(blood, 1)], right: ['pipe', 'rust'], left: ['shield', 'coral'] }],
  'boss-market': ['brute', { build: 'stout', skin: 'feverish', hair: ['ring', 'white'], hat: ['straw', 'sand', 'coral'], top: 'paper', sleeves: 0, bottom: 'denim', trousers: 0.5, back: ['basket', 'ochre'], right: ['pan', 'coal'], worn: [apron(of.coral)] }],
  'boss-door': ['brute', { build: 'stout', skin: 'bruised', hair: ['ring', 'black'], top: 'umber', bottom: 'slate', left: ['shield', 'wood'], right: ['hammer', 'steel'], worn: [plate(of.wood, of.umber)] }],
  'boss-surgeon': ['rush', { build: 'long', skin: 'ashen', hair: ['crop', 'grey'], hat: ['hairnet', 'jade'], face: ['mask', 'goggles'], top: 'paper', sleeves: 1, hem: [0.8, 0.9, 'paper'], gloves: 'coral', right: ['knife', 'silver'], left: ['syringe', 'jade'], worn: [stained(blood, 1)] }],
  'boss-mascot': ['brute', { build: 'stout', skin: 'rose', hair: ['none', 'black'], hat: ['rabbit', 'rose', 'paper'], top: 'rose', sleeves: 1, bottom: 'rose', gloves: 'paper', shoes: 'rose', worn: [apron(of.paper)] }],
  'boss-coach': ['rush', { build: 'broad', skin: 'feverish', hair: ['crop', 'white'], hat: ['cap', 'coral', 'paper'], top: 'navy', sleeves: 1, bottom: 'navy', shoes: 'paper', worn: [buttons(of.paper), strap(light.warm)], right: ['baton', 'wood'] }],
  'boss-cremator': ['drag', { build: 'old', skin: 'bruised', hair: ['long', 'white'], top: 'coal', sleeves: 1, hem: [0.9, 1.1, 'coal'], worn: [sash(of.rust)], right: ['staff', 'umber'], left: ['torch', 'brick'] }],
  'boss-drain': ['brute', { build: 'huge', skin: 'drowned', hair: ['none', 'black'], hat: ['hardhat', 'orange', 'paper'], top: 'moss', bottom: 'teal', gloves: 'orange', shoes: 'coal', worn: [braces(of.teal), stained(of.leaf, 2)], right: ['pipe', 'iron'] }],
  'boss-riot': ['brute', { build: 'huge', skin: 'bruised', hat: ['riot', 'coal', 'sky'], top: 'coal', sleeves: 1, bottom: 'coal', gloves: 'slate', left: ['shield', 'steel'], right: ['baton', 'coal'], worn: [plate(of.slate, of.navy)] }],
  'boss-welder': ['brute', { build: 'broad', skin: 'feverish', hair: ['ponytail', 'black'], hat: ['welder', 'slate', 'amber'], top: 'rust', sleeves: 1, bottom: 'umber', gloves: 'ochre', back: ['tank', 'coral'], right: ['torch', 'steel'], worn: [apron(of.umber)] }],
  'boss-night': ['rush', { build: 'slim', skin: 'ashen', hair: ['wave', 'bleached'], top: 'jade', bottom: 'coal', worn: [vest(of.orange, 0.16), badge(of.paper)], right: ['bottle', 'coral'] }],
  'boss-signal': ['drag', { build: 'old', skin: 'bruised', hair: ['ring', 'white'], hat: ['headset', 'coral'], top: 'olive', sleeves: 1, bottom: 'slate', back: ['frame', 'steel'], right: ['staff', 'steel'], worn: [vest(of.coal, 0.2), pouches(light.jade)] }],
  'boss-port': ['brute', { build: 'huge', skin: 'drowned', hair: ['curls', 'white'], top: 'lemon', sleeves: 1, hem: [0.45, 0.8, 'lemon'], bottom: 'teal', gloves: 'coal', face: ['respirator'], back: ['tank', 'jade'], right: ['hook', 'rust'], worn: [strap(of.coal)] }],
};

/** The districts of level 11 to 20. */
export const INFECTED_WEST: Record<string, Infected> = {
  'zombie-freightDriver': ['shamble', { skin: 'ashen', hat: ['cap', 'iron', 'coal'], top: 'steel', bottom: 'slate', worn: [collar(of.coal), badge(of.amber)] }],
  'zombie-warehousePicker': ['shamble', { build: 'woman', skin: 'bruised', hair: ['ponytail', 'black'], top: 'coal', bottom: 'slate', gloves: 'coal', worn: [vest(of.orange, 0.2)], left: ['box', 'sand'] }],
  'zombie-forkliftOperator': ['brute', { build: 'broad', skin: 'ashen', hat: ['hardhat', 'ochre'], top: 'moss', sleeves: 1, bottom: 'moss', worn: [braces(of.olive)] }],
  'zombie-runwayCourier': ['rush', { build: 'woman', skin: 'sickly', hair: ['bob', 'black'], top: 'denim', sleeves: 1, bottom: 'coal', worn: [strap(of.umber)], left: ['bag', 'amber'] }],
  'zombie-canalMechanic': ['drag', { skin: 'drowned', hair: ['crop', 'black'], top: 'bone', bottom: 'teal', worn: [braces(of.teal), stained(of.moss, 2)], right: ['wrench', 'rust'] }],
  'zombie-tollCollector': ['shamble', { build: 'matron', skin: 'bruised', hair: ['bun', 'grey'], top: 'navy', sleeves: 1, bottom: 'navy', worn: [hiVis(of.navy, light.warm)] }],
  'zombie-containerHauler': ['brute', { build: 'huge', skin: 'feverish', hair: ['none', 'black'], top: 'brick', bottom: 'coal', right: ['hook', 'steel'], worn: [strap(of.iron), strap(of.iron, true)] }],
  'zombie-campusGuard': ['shamble', { skin: 'ashen', hat: ['peaked', 'moss', 'amber'], face: ['moustache'], top: 'moss', bottom: 'moss', worn: [belt(of.coal, of.amber)], right: ['baton', 'coal'] }],
  'zombie-labAssistant': ['shamble', { build: 'woman', skin: 'sickly', hair: ['long', 'black'], face: ['glasses'], top: 'paper', sleeves: 1, hem: [0.35, 0.7], bottom: 'slate', worn: [lapels(of.sky)], right: ['bottle', 'jade'] }],
  'zombie-dormCaretaker': ['drag', { build: 'matron', skin: 'bruised', hair: ['curls', 'grey'], top: 'plum', bottom: 'umber', hem: [0.7, 1, 'umber'], worn: [belt(of.amber)] }],
  'zombie-stadiumRunner': ['rush', { build: 'slim', skin: 'feverish', hair: ['undercut', 'black'], top: 'coral', sleeves: 0, bottom: 'coal', trousers: 0.35, shoes: 'coral', worn: [stripes(of.coal, 2)] }],
  'zombie-canteenCook': ['shamble', { build: 'matron', skin: 'ashen', hat: ['hairnet', 'paper'], top: 'leaf', bottom: 'slate', worn: [apron(of.wood)], right: ['ladle', 'steel'] }],
  'zombie-libraryClerk': ['drag', { build: 'slim', skin: 'bruised', hair: ['part', 'black'], face: ['glasses'], top: 'bone', sleeves: 1, bottom: 'umber', left: ['book', 'teal'] }],
  'zombie-campusElectrician': ['shamble', { build: 'woman', skin: 'ashen', hair: ['pixie', 'brown'], top: 'denim', sleeves: 1, bottom: 'denim', worn: [belt(of.amber), pouches(of.umber)], right: ['wrench', 'amber'] }],
  'zombie-groundCrew': ['shamble', { skin: 'sickly', hat: ['headset', 'coral'], top: 'slate', sleeves: 1, bottom: 'slate', worn: [hiVis(of.lemon, of.steel)], right: ['torch', 'coral'] }],
  'zombie-baggageHandler': ['brute', { build: 'broad', skin: 'ashen', hair: ['bun', 'black'], top: 'sky', bottom: 'navy', left: ['bag', 'brick'], gloves: 'coal' }],
  'zombie-aircraftMechanic': ['drag', { build: 'old', skin: 'bruised', hair: ['crop', 'white'], top: 'slate', sleeves: 1, bottom: 'slate', worn: [belt(of.umber), stained(of.coal, 3)], right: ['wrench', 'silver'] }],
  'zombie-terminalCleaner': ['shamble', { build: 'woman', skin: 'feverish', hair: ['ponytail', 'brown'], top: 'violet', bottom: 'iron', worn: [collar(of.steel)], right: ['broom', 'jade'], gloves: 'lemon' }],
  'zombie-securityScreener': ['shamble', { build: 'slim', skin: 'ashen', hair: ['crop', 'black'], face: ['goggles'], top: 'coal', sleeves: 1, bottom: 'coal', worn: [belt(of.steel), badge(light.warm)], right: ['baton', 'lemon'] }],
  'zombie-hangarWelder': ['brute', { build: 'broad', skin: 'feverish', hair: ['ponytail', 'black'], hat: ['welder', 'iron', 'coral'], top: 'denim', sleeves: 1, bottom: 'navy', gloves: 'wood', worn: [apron(of.umber)], right: ['torch', 'steel'] }],
  'zombie-fuelTechnician': ['drag', { build: 'stout', skin: 'sickly', hat: ['hood', 'leaf'], face: ['goggles'], top: 'leaf', sleeves: 1, bottom: 'leaf', gloves: 'coal', worn: [belt(of.coal)], back: ['tank', 'coral'] }],
  'zombie-mallEscalatorTech': ['brute', { build: 'broad', skin: 'bruised', hair: ['ring', 'white'], top: 'iron', sleeves: 1, bottom: 'slate', worn: [belt(of.wood), strap(of.wood)], right: ['pipe', 'silver'] }],
  'zombie-mallCashier': ['shamble', { build: 'woman', skin: 'ashen', hair: ['bob', 'chestnut'], top: 'brick', bottom: 'coal', hem: [0.4, 0.5, 'coal'], trousers: 0, worn: [badge(of.paper), collar(of.paper)], face: ['lips'] }],
  'zombie-bridgeVendor': ['shamble', { build: 'slim', skin: 'feverish', hat: ['bucket', 'sand'], top: 'wood', bottom: 'umber', worn: [apron(of.jade)], left: ['tray', 'wood'] }],
  'zombie-canalBoatman': ['drag', { skin: 'drowned', hat: ['straw', 'sand', 'navy'], top: 'sky', sleeves: 1, bottom: 'umber', trousers: 0.6, right: ['staff', 'wood'] }],
  'zombie-busDispatcher': ['shamble', { build: 'matron', skin: 'bruised', hair: ['bob', 'black'], top: 'paper', sleeves: 1, bottom: 'coal', worn: [vest(of.coal, 0.26)], right: ['sign', 'amber'] }],
  'zombie-floodVolunteer': ['rush', { build: 'teen', skin: 'drowned', hair: ['wave', 'black'], top: 'teal', bottom: 'navy', trousers: 0.5, worn: [vest(of.orange, 0.12), belt(of.coal)] }],
  'zombie-parkingMarshal': ['shamble', { build: 'woman', skin: 'ashen', hair: ['pixie', 'black'], hat: ['cap', 'coal', 'orange'], top: 'coal', sleeves: 1, bottom: 'coal', worn: [hiVis(of.orange, of.coal)], right: ['torch', 'coral'] }],
  'zombie-factoryAssembler': ['shamble', { build: 'woman', skin: 'sickly', hat: ['hairnet', 'sky'], top: 'teal', sleeves: 1, bottom: 'teal', worn: [pouches(of.steel)], right: ['hammer', 'steel'] }],
  'zombie-riverDockhand': ['brute', { build: 'huge', skin: 'drowned', hair: ['undercut', 'black'], face: ['beard'], top: 'coal', sleeves: 0.3, bottom: 'olive', shoes: 'coal', right: ['hook', 'silver'], worn: [strap(of.sand)] }],
  'zombie-chemicalInspector': ['drag', { build: 'woman', skin: 'sickly', hat: ['hood', 'ochre'], face: ['respirator'], top: 'ochre', sleeves: 1, bottom: 'ochre', gloves: 'jade', left: ['clipboard', 'paper'] }],
  'zombie-leveePatrol': ['shamble', { build: 'long', skin: 'ashen', hat: ['hood', 'moss'], top: 'moss', sleeves: 1, hem: [0.65, 1.2, 'moss'], bottom: 'coal', right: ['staff', 'iron'] }],
  'zombie-machineSupervisor': ['brute', { build: 'broad', skin: 'bruised', hair: ['ring', 'grey'], hat: ['hardhat', 'paper', 'coral'], top: 'denim', sleeves: 1, bottom: 'navy', worn: [tie(of.coral), badge(of.amber)], right: ['pipe', 'amber'] }],
  'zombie-coldStoreWorker': ['drag', { build: 'woman', skin: 'bruised', hat: ['beanie', 'sky', 'paper'], top: 'steel', sleeves: 1, hem: [0.3, 0.9, 'steel'], bottom: 'slate', gloves: 'sky', worn: [stripes(of.iron, 5)] }],
  'zombie-civicOfficer': ['shamble', { skin: 'ashen', hair: ['part', 'black'], top: 'navy', bottom: 'coal', worn: [strap(of.sky), badge(of.paper)], left: ['clipboard', 'sand'] }],
  'zombie-railTechnician': ['shamble', { build: 'woman', skin: 'sickly', hat: ['hardhat', 'paper', 'sky'], top: 'teal', sleeves: 1, bottom: 'navy', worn: [hiVis(of.teal, light.warm)], right: ['wrench', 'silver'] }],
  'zombie-courtGuard': ['brute', { build: 'huge', skin: 'feverish', hat: ['peaked', 'umber', 'amber'], top: 'umber', sleeves: 1, bottom: 'umber', worn: [plate(of.wood, of.amber)], left: ['shield', 'umber'], right: ['baton', 'coal'] }],
  'zombie-skywalkCleaner': ['drag', { build: 'slim', skin: 'ashen', hair: ['bun', 'grey'], top: 'olive', sleeves: 1, bottom: 'iron', shoes: 'lemon', right: ['broom', 'sky'], gloves: 'lemon' }],
  'zombie-metroCommuter': ['rush', { build: 'slim', skin: 'bruised', hair: ['undercut', 'black'], top: 'iron', sleeves: 1, bottom: 'iron', worn: [lapels(of.paper, of.navy)], left: ['bag', 'umber'] }],
  'zombie-emergencyOperator': ['shamble', { build: 'woman', skin: 'feverish', hair: ['pixie', 'black'], hat: ['headset', 'coal'], top: 'brick', sleeves: 1, bottom: 'brick', worn: [hiVis(of.brick, of.silver)], right: ['radio', 'coal'] }],
};

/**
 * The bosses that go with the table above. Each id here has a partner in `BOSS_SIGNATURES`, and
 * both tables are keyed by plain `string`, so the compiler does not notice when one is renamed or
 * added without the other; change them together. The gait does not decide the attack:
 * 'boss-canalMatriarch' moves as 'brute' and 'boss-terminalHowler' as 'drag', yet both have the
 * signature 'howl', while 'boss-mallTitan', also 'brute', has 'slam'. Dress fields may be left
 * out, as with 'boss-canalMatriarch', which has a `hem` but no `bottom`. Both hands are free for
 * any item, so 'boss-civicBulwark' carries a shield in each.
 */
export const BOSSES_WEST: Record<string, Infected> = {
  'boss-freightKing': ['brute', { build: 'huge', skin: 'feverish', hair: ['none', 'black'], face: ['beard'], top: 'slate', sleeves: 1, hem: [0.6, 1.2, 'slate'], bottom: 'coal', back: ['frame', 'rust'], right: ['hook', 'silver'], worn: [plate(of.rust, of.amber)] }],
  'boss-overpassCrawler': ['rush', { build: 'long', skin: 'sickly', hair: ['long', 'black'], top: 'coal', sleeves: 0.3, bottom: 'coal', trousers: 0.4, shoes: 'sickly', worn: [hiVis(of.lemon, of.silver)] }],
  'boss-campusChampion': ['rush', { build: 'huge', skin: 'feverish', hair: ['spike', 'bleached'], top: 'brick', sleeves: 0, bottom: 'paper', trousers: 0.4, shoes: 'brick', worn: [stripes(of.paper, 2), badge(light.warm)] }],
  'boss-hangarWarden': ['brute', { build: 'broad', skin: 'bruised', hair: ['ponytail', 'black'], hat: ['welder', 'silver', 'coral'], top: 'navy', sleeves: 1, bottom: 'navy', worn: [plate(of.silver, of.steel)], right: ['axe', 'silver'], left: ['shield', 'silver'] }],
  'boss-terminalHowler': ['drag', { build: 'long', skin: 'bruised', hair: ['part', 'black'], top: 'sky', sleeves: 1, bottom: 'navy', worn: [lapels(of.paper, of.coral), badge(light.warm)], right: ['microphone', 'coral'] }],
  'boss-mallTitan': ['brute', { build: 'huge', skin: 'ashen', hair: ['none', 'black'], hat: ['hardhat', 'coral', 'paper'], top: 'iron', sleeves: 1, bottom: 'slate', worn: [plate(of.coral, of.amber)], left: ['sign', 'amber'], right: ['pipe', 'silver'] }],
  'boss-canalMatriarch': ['brute', { build: 'matron', skin: 'drowned', hair: ['bun', 'white'], top: 'moss', sleeves: 1, hem: [0.9, 1.4, 'teal'], worn: [vest(of.orange, 0.1), stained(of.umber, 4)], right: ['staff', 'wood'] }],
  'boss-chemicalForeman': ['brute', { build: 'huge', skin: 'sickly', hat: ['hood', 'lemon'], face: ['respirator'], top: 'lemon', sleeves: 1, bottom: 'lemon', gloves: 'jade', back: ['tank', 'jade'], right: ['pipe', 'jade'], worn: [belt(of.coal), strap(of.coal)] }],
  'boss-civicBulwark': ['brute', { build: 'huge', skin: 'bruised', hat: ['riot', 'navy', 'sky'], top: 'navy', sleeves: 1, bottom: 'coal', left: ['shield', 'sky'], right: ['shield', 'steel'], worn: [plate(of.slate, of.sky)] }],
  'boss-railConductor': ['drag', { build: 'long', skin: 'bruised', hair: ['bob', 'grey'], hat: ['peaked', 'plum', 'amber'], top: 'plum', sleeves: 1, hem: [0.5, 0.9, 'plum'], bottom: 'coal', gloves: 'silver', worn: [buttons(of.amber), belt(of.amber)], right: ['staff', 'silver'], back: ['frame', 'iron'] }],
};

/** How each of them uses its great attack. */
export const BOSS_SIGNATURES: Record<string, SignatureName> = {
  'boss-freightKing': 'slam',
  'boss-overpassCrawler': 'leap',
  'boss-campusChampion': 'charge',
  'boss-hangarWarden': 'throw',
  'boss-terminalHowler': 'howl',
  'boss-mallTitan': 'slam',
  'boss-canalMatriarch': 'howl',
  'boss-chemicalForeman': 'throw',
  'boss-civicBulwark': 'charge',
  'boss-railConductor': 'howl',
};

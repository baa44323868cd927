/** Pictures for the list of enemies in the Auto settings, taken from the enemies' own art. */

const words = (text: string): string[] => text.trim().split(/\s+/);

/**
 * Each entry pairs enemy ids with the folder layout their art uses. The ids go into the path
 * unchanged, including capitals as in "zombie-groundCrew", so they must match both the snapshot's
 * `skinId` and the folder name. The entry for "zombie-gigi" ignores the id because its folder
 * isn't divided by enemy. Keep each id in one entry only: when the table is built, a later entry
 * would silently replace an earlier one.
 */
const FOLDERS: readonly [ids: string[], path: (id: string) => string][] = [
  [
    words(
      'zombie-walker zombie-nurse zombie-runner zombie-brute zombie-worker zombie-police zombie-hazmat zombie-commuter',
    ),
    (id) => `full-skins-v4/${id}/idle`,
  ],
  [
    words(`zombie-driver zombie-courier zombie-vendor zombie-porter zombie-resident zombie-housekeeper zombie-student
      zombie-dog zombie-rat zombie-patient zombie-surgeon zombie-clerk zombie-guard zombie-teacher zombie-caretaker
      zombie-drowned zombie-prisoner zombie-signaler zombie-monk zombie-slime boss-crash boss-market boss-door
      boss-surgeon boss-mascot boss-coach boss-cremator boss-drain boss-riot boss-welder boss-night boss-sewer
      boss-signal boss-port`),
    (id) => `zombies-v5/${id}/idle`,
  ],
  [['zombie-gigi'], () => 'zombie-gigi-v1/idle'],
  [
    words(`zombie-groundCrew zombie-canalBoatman zombie-factoryAssembler zombie-railTechnician boss-freightKing
      boss-overpassCrawler boss-hangarWarden boss-terminalHowler boss-mallTitan boss-canalMatriarch
      boss-chemicalForeman boss-civicBulwark boss-railConductor zombie-warehousePicker zombie-forkliftOperator
      zombie-runwayCourier zombie-canalMechanic zombie-tollCollector zombie-containerHauler zombie-campusGuard
      zombie-dormCaretaker zombie-stadiumRunner zombie-canteenCook zombie-libraryClerk zombie-campusElectrician
      zombie-baggageHandler zombie-aircraftMechanic zombie-terminalCleaner zombie-securityScreener
      zombie-hangarWelder zombie-fuelTechnician zombie-mallEscalatorTech zombie-mallCashier zombie-bridgeVendor
      zombie-busDispatcher zombie-floodVolunteer zombie-parkingMarshal zombie-riverDockhand zombie-chemicalInspector
      zombie-leveePatrol zombie-machineSupervisor zombie-coldStoreWorker zombie-civicOfficer zombie-courtGuard
      zombie-skywalkCleaner zombie-metroCommuter zombie-emergencyOperator`),
    (id) => `expansion-enemy-motion-v1/${id}/rotation`,
  ],
  [words('zombie-freightDriver zombie-labAssistant boss-campusChampion'), (id) => `expansion-11-20-draft/${id}/idle`],
];

/**
 * Flattens the entries into one lookup from id to picture, using the view to the south.
 * "zombie-dog" becomes "/assets/zombies-v5/zombie-dog/idle/south.png", and "zombie-gigi" becomes
 * "/assets/zombie-gigi-v1/idle/south.png". An enemy that isn't listed here gets a letter badge in
 * the settings instead.
 */
export const AUTO_TARGET_PORTRAITS: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(FOLDERS.flatMap(([ids, path]) => ids.map((id) => [id, `/assets/${path(id)}/south.png`]))),
);

/** A piece of one of the sets, with the set's name. */
export const SET_PIECE = /^gear-(freight|campus|airport|civic)-/;

const SINGLE = new Set(
  `gear-freightMace gear-cargoHook gear-campusBlade gear-sportsBaton gear-runwaySpear gear-aircraftAxe gear-terminalPistol
  gear-mallHammer gear-canalCrossbow gear-factoryRifle gear-railCutter gear-civicShield gear-riverCharm gear-metroManual
  weapon-freightCutter weapon-campusKnuckle weapon-runwayKnife weapon-canalSickle weapon-civicShortBlade weapon-cargoPike
  weapon-campusPole weapon-hangarLance weapon-riverGlaive weapon-railHalberd weapon-terminalCompact
  weapon-civicServicePistol`.split(/\s+/),
);

/** Whether an item belongs to the equipment of the outer districts, told by its id alone. */
export const expansionItem = (id: string | undefined = ''): boolean => SET_PIECE.test(id) || SINGLE.has(id);

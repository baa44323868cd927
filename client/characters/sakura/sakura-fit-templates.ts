/** The ordinary item whose shape, in every pose, each samurai piece borrows. */
export const SAKURA_FIT_TEMPLATES: Readonly<Record<string, string>> = Object.freeze({
  sakuraHead: 'cap',
  sakuraArmor: 'jacket',
  sakuraPants: 'appearance-pants-cargo',
  sakuraFeet: 'boots',
  sakuraBag: 'backpack',
  sakuraHands: 'scavengerGloves',
  sakuraArms: 'nailBracers',
  sakuraBelt: 'toolBelt',
  sakuraTool: 'sterileCase',
  sakuraAccessory: 'weaponSling',
  sakuraCharm: 'panicAmulet',
  sakuraBook: 'medicalManual',
});

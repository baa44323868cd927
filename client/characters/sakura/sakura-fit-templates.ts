/** The ordinary item whose shape each samurai piece takes in every pose. */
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

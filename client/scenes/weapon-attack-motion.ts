/** How a base weapon is swung. Fractions are of the attack's duration, or of the fighter's height. */
export interface WeaponMotion {
  family: string;
  /** When the wind-up ends and the strike begins, and when it lands. */
  windup: number;
  impact: number;
  reach: number;
  lean: number;
  lift: number;
}

const motion = (
  family: string,
  windup: number,
  impact: number,
  reach: number,
  lean: number,
  lift: number,
): WeaponMotion => Object.freeze({ family, windup, impact, reach, lean, lift });

// prettier-ignore
export const WEAPON_MOTIONS: Readonly<Record<string, WeaponMotion>> = Object.freeze({
  crowbar:           motion('hook',        0.34, 0.48,  0.075,  0.035, 0.018),
  reinforcedCrowbar: motion('hook',        0.38, 0.54,  0.085,  0.045, 0.023),
  nailedBat:         motion('heavy-sweep', 0.42, 0.58,  0.11,   0.065, 0.035),
  restoredBaton:     motion('snap',        0.22, 0.38,  0.055,  0.025, 0.008),
  kitchenKnife:      motion('short-slash', 0.25, 0.43,  0.08,   0.04,  0.014),
  surgicalKnife:     motion('thrust',      0.18, 0.34,  0.12,   0.018, 0),
  khomFaek:          motion('wood-sweep',  0.30, 0.47,  0.095,  0.052, 0.02),
  restoredPistol:    motion('recoil',      0.12, 0.22, -0.035, -0.016, 0),
  sakuraKatana:      motion('long-slash',  0.35, 0.51,  0.105,  0.055, 0.018),
});

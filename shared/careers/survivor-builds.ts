/** How a role is played: its skills, specializations, talents and certificates, and the build in force. */
export * from './builds/config.ts';
export * from './builds/rules.ts';
export * from './builds/skill-config.ts';
export * from './builds/skills.ts';
export * from './builds/specializations.ts';
export * from './builds/talents.ts';
export * from './builds/training.ts';

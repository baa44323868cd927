export * from './content/current-systems.ts';
export * from './content/gear.ts';
export * from './content/materials.ts';
export * from './content/recipes.ts';

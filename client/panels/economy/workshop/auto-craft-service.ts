import { BANGPHLAT_NPCS } from '../../../../shared/districts/expansion-bangphlat-city.ts';
import type { Interaction } from '../../../../shared/types/self.ts';

/** The recipe that is crafted automatically at the moment, if there is one. */
export let autoCraftRecipe: string | undefined;

export function setAutoCraftRecipe(recipe: string | undefined): void {
  autoCraftRecipe = recipe;
}

const CRAFTERS = new Set(['workshop', 'pharmacy-crafter']);
for (const npc of BANGPHLAT_NPCS) if (npc.service === 'crafting') CRAFTERS.add(npc.id);

export const supportsAutoCraft = (interaction: Interaction | null | undefined): boolean =>
  !!interaction && (CRAFTERS.has(interaction.id) || interaction.service === 'bangphlat-crafting');

import { planCraft } from '../../../../shared/crafting/craft-check.ts';
import { RECIPES } from '../../../../shared/items/customization.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { CommandResult } from '../../../../shared/types/commands.ts';
import { autoCraftRecipe, setAutoCraftRecipe, supportsAutoCraft } from './auto-craft-service.ts';
import { updateCraftStatus } from './craft-status.ts';
import type { Game } from '../../../core/game.ts';
import { type Widgets, tell } from '../../../core/widgets.ts';

const SOONEST = 100;
/** Extra milliseconds, so that the worker is free on the server too. */
const MARGIN = 80;

export type AutoCraft = Widgets['autoCraft'];

/** The handler of a counter's button for automatic crafting. */
export const autoCraftWith =
  (game: Game) =>
  (recipe: string): void =>
    tell(game, 'autoCraft', (crafting) => crafting.toggle(recipe));

/** A lost connection says that it is trying again, which isn't true of the crafting. */
const reasonIn = ({ error, unanswered, code }: CommandResult = { ok: false }): string =>
  error && !unanswered && code !== 'NO_PAGE' ? error : 'การเชื่อมต่อขัดข้อง';

/** Repeats a recipe while the player stays at the counter and has what it takes. */
export function createAutoCraft(game: Game): AutoCraft {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let busy = false;

  function stop(reason?: string): void {
    clearTimeout(timer);
    timer = undefined;
    if (!autoCraftRecipe) return;
    setAutoCraftRecipe(undefined);
    if (reason) game.toast(reason, 'info');
    if (game.state) updateCraftStatus(document.querySelector('#drawer-content'), game.state.self, game.state.time);
  }

  function later(wait: number): void {
    timer = setTimeout(() => void step(), Math.max(SOONEST, wait + MARGIN));
  }

  /** Milliseconds until the counter's worker is free, by the newest state. */
  function waiting(): number {
    const { self, time } = game.state!;
    return (self.craftReadyAt ?? 0) - (self.serverTime ?? time);
  }

  async function step(): Promise<void> {
    timer = undefined;
    const recipe = autoCraftRecipe;
    if (!recipe || busy) return;
    const { self, warehouse } = game.state!;
    if (!game.connected || game.panel !== 'service' || !supportsAutoCraft(self.interaction)) return stop();
    const wait = waiting();
    if (wait > 0) return later(wait);
    const plan = planCraft({ ...self, warehouse }, own(RECIPES, recipe), self);
    if ('error' in plan) return stop(`คราฟต่อเนื่องหยุด: ${plan.error}`);
    busy = true;
    const result = await game
      .send('service', { target: self.interaction!.id, action: 'craft', recipe })
      .finally(() => (busy = false));
    if (autoCraftRecipe !== recipe) return void (autoCraftRecipe && step());
    if (!result?.ok) return stop(`คราฟต่อเนื่องหยุด: ${reasonIn(result)}`);
    later(waiting());
  }

  return {
    toggle(recipe) {
      if (autoCraftRecipe === recipe) return stop('หยุดคราฟต่อเนื่องแล้ว');
      stop();
      setAutoCraftRecipe(recipe);
      void step();
    },
    stop,
    resume() {
      if (autoCraftRecipe && !busy && timer === undefined) void step();
    },
  };
}

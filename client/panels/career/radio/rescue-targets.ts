import type { Painter } from '../../../renderer/painters.ts';

const AMBER = '#ffd18d';

/** Marks the enemies that the player's radio rescue asks for, since others of their kind stand around. */
export const RESCUE_TARGETS: Painter = {
  under(stage, { entity, point: { x, y } }) {
    const { state, zoom } = stage;
    if (!state?.self.radioRescue?.run?.targets?.includes(entity.id)) return;
    stage.ring(x, y, 24 * zoom, AMBER, 2);
    stage.text('เป้าหมาย', x, y + 28 * zoom, AMBER, 11);
  },
};

/*
 * Paints the rooms that carry dojoStoryRoom, and the pieces of furniture styled 'quest-room', in
 * the colours of a design looked up by map id. The room goes through showSketch, which runs the
 * callback only when it has no sketch at the current resolution; later frames reuse that canvas.
 * Inside the callback the order is the layering: floor, carpet, walls with their light on the
 * floor, then threshold.
 */
import { type QuestRoomDesign, questRoomDesign } from '../../../shared/story/quest-room-design.ts';
import type { MapBuilding, MapRecord } from '../../../shared/types/world.ts';
import type { Painter } from '../../renderer/painters.ts';
import type { Stage } from '../../renderer/surface.ts';
import { drawQuestPiece } from './quest-room-furniture.ts';
import { showSketch, type Sketch } from './quest-room-sketch.ts';

/** Draws the rooms of quest givers: the same layout in different colours. */

const SIDE = 14;
const WALL = 116;
const GLINT = '#ffffff0c';

function drawFloor(sketch: Sketch, { floor, material }: QuestRoomDesign): void {
  const wood = material === 'wood';
  // Length and width are the step from one board or tile to the next, the shown sizes what is
  // painted of it. The difference leaves the dark base visible as a joint, 0.04 by 0.05 units for
  // wood.
  const [length, width] = wood ? [2, 0.45] : [1, 1];
  const [shownLength, shownWidth] = wood ? [1.96, 0.4] : [0.95, 0.95];
  sketch.plane(0, 0, SIDE, SIDE, 0, '#292f2b');
  for (let y = 0; y < SIDE; y += width)
    for (let x = 0; x < SIDE; x += length) {
      const [left, top] = [x + 0.025, y + 0.025];
      // The steps needn't divide the side evenly: the last row of boards starts near y = 13.95, so
      // its width is cut from 0.4 to about 0.025 instead of reaching past the floor.
      sketch.plane(left, top, Math.min(shownLength, SIDE - left), Math.min(shownWidth, SIDE - top), 0, floor);
      // The glint depends only on the position, so a repaint gives the same pattern: x = 0, y = 0
      // gives 0 and gets one, x = 1, y = 0 gives 7 % 4 = 3 and doesn't.
      if (Math.floor(7 * x + 11 * y) % 4 === 0) sketch.plane(x + 0.1, y + 0.07, 0.6, 0.025, 0, GLINT);
    }
}

function drawCarpet(sketch: Sketch, { accent }: QuestRoomDesign): void {
  sketch.plane(5.1, 4.1, 3.8, 6.8, 0, '#333c35');
  sketch.plane(5.25, 4.25, 3.5, 6.5, 0, `${accent}65`);
  sketch.plane(5.4, 4.4, 3.2, 6.2, 0, '#414b40');
}

type Panel = readonly [from: number, to: number, bottom: number, top: number, colour: string];

/**
 * Later panels cover earlier ones, so the plain wall must come first and frames before what lies
 * in them.
 */
const wallPanels = ({ wall, accent }: QuestRoomDesign): Panel[] => [
  [0, SIDE, 0, WALL, wall],
  [0, SIDE, 0, 17, '#303d35'],
  [0, SIDE, 17, 20, accent],
  [0, SIDE, 108, WALL, '#242f2b'],
  ...[0, 2, 4, 6, 8, 10, 12].map((t): Panel => [t, t + 0.09, 20, 108, '#ffffff0b']),
  // The window
  [6, 9, 40, 97, '#222f2a'],
  [6.12, 8.88, 44, 93, '#86aa9a'],
  [6.2, 8.8, 46, 89, '#45675d'],
  [7.43, 7.53, 44, 93, accent],
  [6.12, 8.88, 66, 69, accent],
  [5.9, 9.1, 36, 41, accent],
  // The notice board
  [10.3, 12, 52, 92, '#b1a47b'],
  [10.4, 11.9, 55, 89, '#3a4a3f'],
  ...[60, 66, 72, 78].map((up): Panel => [10.55, 11.65, up, up + 1, '#a3ad8a']),
];

const LIGHT = '#c9dbb112';

function drawWalls(sketch: Sketch, design: QuestRoomDesign): void {
  const panels = wallPanels(design);
  for (const [from, to, bottom, top, colour] of panels) sketch.front(from, 0, to - from, bottom, top, colour);
  for (let i = 0; i < 4; i++) sketch.plane(6.2 + 0.65 * i, 0.2, 0.58, 2.3, 0, LIGHT);
  // The same panels serve the second wall, with their span running along y instead of x, so both
  // walls get a window and a board.
  for (const [from, to, bottom, top, colour] of panels) sketch.side(0, from, to - from, bottom, top, colour);
  for (let i = 0; i < 4; i++) sketch.plane(0.2, 6.2 + 0.65 * i, 2.3, 0.58, 0, LIGHT);
}

function drawThreshold(sketch: Sketch): void {
  sketch.plane(5.8, 11.6, 2.4, 1.1, 0, '#93815a');
  for (let i = 0; i < 5; i++) sketch.plane(6 + 0.4 * i, 11.7, 0.04, 0.9, 0, '#403f32');
}

type Room = Pick<Stage, 'ctx' | 'zoom' | 'width' | 'project' | 'world'>;

export function drawQuestRoom(stage: Room): boolean {
  const { world } = stage;
  const design = isQuestRoom(world) && questRoomDesign(world.id);
  if (!design) return false;
  showSketch(stage, world, { x: 0, y: 0, w: SIDE, h: SIDE }, WALL, (sketch) => {
    drawFloor(sketch, design);
    drawCarpet(sketch, design);
    drawWalls(sketch, design);
    drawThreshold(sketch);
  });
  return true;
}

export function drawQuestFurniture(stage: Room, building: MapBuilding): boolean {
  if (building.style !== 'quest-room') return false;
  drawQuestPiece(stage, building, questRoomDesign(stage.world.id)?.accent ?? '#bdc2a2');
  return true;
}

/**
 * Has to be defined above QUEST_ROOMS, which reads it while the module loads.
 */
const isQuestRoom = ({ dojoStoryRoom }: MapRecord): boolean => !!dojoStoryRoom;

export const QUEST_ROOMS: Painter = {
  room: { when: isQuestRoom, draw: drawQuestRoom },
  building: drawQuestFurniture,
};

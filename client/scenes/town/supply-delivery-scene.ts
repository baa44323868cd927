/*
 * Draws the supply truck on the map 'shelter' and loads it together with its driver. The driver
 * goes through the shared keeper code, whose painter is extended here with a record for the truck.
 * Both come from one catalogue and fill one slot, so the truck isn't drawn until the whole load
 * has succeeded.
 */
import { SUPPLY_TRUCK } from '../../../shared/town/supply-delivery.ts';
import { drawFrame } from '../../characters/draw-frame.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { scenePointVisible } from '../../renderer/scene/culling.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture, Stage } from '../../renderer/surface.ts';
import { type KeeperCatalog, keeperOn, loadKeeper } from '../keeper-skin.ts';

/** The truck that brings supplies to the town, and its driver. */

interface SupplyCatalog extends KeeperCatalog {
  truck: FrameRecord;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    supplyDelivery?: SupplyCatalog & { truckImage: Picture };
  }
}

/**
 * Margins for culling by the truck's single point, wide enough that its body doesn't disappear
 * when that point leaves the screen.
 */
const REACH = { left: 512, right: 512, above: 768, below: 256 };

export async function loadSupplyDelivery(stage: Stage): Promise<NonNullable<Stage['supplyDelivery']>> {
  const catalog = await loadKeeper<SupplyCatalog>(stage, {
    path: '/assets/supply-delivery-v1/catalog.json',
    field: 'driver',
    gestures: 40,
    missing: 'โหลดหน่วยส่งเสบียงไม่สำเร็จ',
    refused: 'ภาพส่งเสบียงยังไม่ผ่านตรวจ',
    alongside: ({ truck }) => loadSprite(truck),
  });
  // The decoded picture goes into the slot beside the catalogue, because drawing is synchronous
  // and can't wait for it.
  return { ...catalog, truckImage: await loadSprite(catalog.truck) };
}

export function drawSupplyTruck({ ctx, zoom, project, supplyDelivery }: Stage): void {
  if (!supplyDelivery) return;
  const { truck, truckImage } = supplyDelivery;
  // The truck's frame must have bounds. Their width, not that of the whole picture, is fitted to
  // the truck's width: 400 visible pixels for a width of 200 give a factor of 0.5 at zoom 1.
  const [left, , right] = truck.bounds!;
  const { x, y } = project(SUPPLY_TRUCK.x, SUPPLY_TRUCK.y);
  drawFrame(ctx, truck, truckImage, x, y, (SUPPLY_TRUCK.width * zoom) / (right - left));
}

export const SUPPLY_SCENE: Painter = {
  ...keeperOn('shelter', 'supplyDelivery', loadSupplyDelivery),
  // Comes after the spread, so it would replace a `standing` of the keeper's painter.
  standing: (stage, { id }) =>
    id === 'shelter'
      ? [
          {
            depth: SUPPLY_TRUCK.depth,
            occluder: SUPPLY_TRUCK.bounds,
            visible: () => scenePointVisible(stage, SUPPLY_TRUCK, REACH),
            draw: () => drawSupplyTruck(stage),
          },
        ]
      : [],
};

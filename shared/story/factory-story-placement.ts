import { own } from '../kit/own.ts';
import type { MapBuilding, Point } from '../types/world.ts';

/** Position of the front door in a building's picture, in its own pixels. */
export interface DoorArt {
  sprite: string;
  /** Left, top, width and height of the part that is drawn. */
  crop: readonly [number, number, number, number];
  /** Position of the threshold. */
  door: readonly [number, number];
  /** Height at which the picture is drawn. */
  drawHeight: number;
  sha256: string;
}

export const FACTORY_DOOR_ART = Object.freeze<Record<string, Readonly<DoorArt>>>({
  'factory-ruji': {
    sprite: 'building.latkrabang-cargo-office',
    crop: [40, 6, 180, 239],
    door: [80, 216],
    drawHeight: 190,
    sha256: 'ba9c0700eb80a11e1977ae03e01edbdff7c87b289a36f4fd75f9c42ff8363c0d',
  },
  'factory-praemai': {
    sprite: 'building.bangkhen-canteen',
    crop: [26, 36, 202, 187],
    door: [84, 177],
    drawHeight: 100,
    sha256: 'e19ab60b41f407dd351d6e4ea62db4b7cfb40749dc44908c9ab18406d3e3217d',
  },
  'factory-namfon': {
    sprite: 'building.donmueang-ground-ops',
    crop: [27, 25, 199, 203],
    door: [79, 185],
    drawHeight: 145,
    sha256: '12642fc31add6ae655ef6484de65c4ac78d7225000084d10921def7d65d08f79',
  },
  'factory-kamin': {
    sprite: 'building.rangsit-canal-shophouse',
    crop: [37, 4, 181, 247],
    door: [90, 225],
    drawHeight: 190,
    sha256: 'd66a72d2d65095f19941e45bf9e6313bcaca1179f460af29cebd98e61fe54ce2',
  },
  'factory-rasa': {
    sprite: 'building.pathumthani-industrial-office',
    crop: [35, 13, 215, 227],
    door: [79, 205],
    drawHeight: 190,
    sha256: 'dd202d0cc4f61c64bc057050d82ca9f24b5880f79f4e612da29376b46a7483a6',
  },
});

/** Buildings are drawn to the scale of people: 94 pixels for a height of 66. */
const PIXELS_PER_HEIGHT = 94 / 66;

/** The tile position of the painted door; the picture's bottom centre is at the building's centre. */
export function factoryDoorPosition(id: string, building: MapBuilding): Point {
  const art = own(FACTORY_DOOR_ART, id);
  if (!art || building.sprite !== art.sprite) throw new Error(`Factory doorway artwork changed: ${id}`);
  const [left, top, width, height] = art.crop;
  const scale = (art.drawHeight * PIXELS_PER_HEIGHT) / height;
  const dx = (art.door[0] - left - width / 2) * scale;
  const dy = (art.door[1] - top - height) * scale;
  return {
    x: building.x + building.w / 2 + dx / 72 + dy / 36,
    y: building.y + building.h / 2 - dx / 72 + dy / 36,
  };
}

import { glow, type Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { crate } from './fittings.ts';
import { Panel } from './panel.ts';
import { Site, write } from './site.ts';

const GLASS = glow(0x253652);

const wheel = (panel: Panel, u: number, r = 8): Panel =>
  panel
    .rect(u - r, 0, r * 2, r, of.coal, -1)
    .rect(u - r + 2, 0, r * 2 - 4, r - 2, of.slate, -1)
    .rect(u - 2, 2, 4, 3, of.silver);

const shine = (panel: Panel, u: number, v: number, h: number): void => {
  for (let i = 0; i < h; i++) panel.dot(u + i, v + h - i, of.sky).dot(u + i + 3, v + h - i, of.sky);
};

/** A truck with a high body; it points to the lower left. */
export function truck(tone: Ramp, text: string): Site {
  const site = new Site(64, 156, 96);
  const body = new Panel(104, 64, of.paper);
  body.rect(0, 8, 104, 8, tone).rect(0, 58, 104, 6, tone).frame(0, 0, 104, 64, of.steel);
  write(body, text, 4, 18, 96, 38, tone, 27);
  const back = new Panel(56, 64, of.paper);
  site.box(4, 4, 16, 56, 104, 64, { right: body, left: back, top: of.paper });
  const chassis = new Panel(150, 16, of.coal);
  for (const u of [22, 96, 122]) wheel(chassis, u, 9);
  site.box(6, 4, 0, 52, 148, 16, { right: chassis, left: of.coal, top: of.coal });
  const side = new Panel(40, 50, tone);
  side.rect(6, 24, 22, 20, GLASS).rect(30, 10, 1, 34, tone, -1).rect(24, 16, 4, 2, of.silver);
  shine(side, 9, 25, 14);
  const nose = new Panel(56, 50, tone);
  nose
    .rect(5, 24, 46, 20, GLASS)
    .rect(8, 5, 9, 7, light.lamp)
    .rect(39, 5, 9, 7, light.lamp)
    .rect(20, 5, 16, 8, of.coal)
    .rect(0, 0, 56, 3, of.silver);
  shine(nose, 14, 25, 14);
  site.box(4, 110, 12, 56, 40, 50, { right: side, left: nose, top: tone });
  crate(site, 12, 118, 62, 20);
  return site;
}

/** The reporter's van, with its dish. It is small in source and drawn large. */
export function newsVan(): Site {
  const site = new Site(38, 74, 52);
  const side = new Panel(70, 30, of.paper);
  side.rect(0, 10, 70, 4, light.coral).rect(4, 16, 12, 10, GLASS).rect(20, 16, 12, 10, GLASS);
  write(side, 'ข่าว', 36, 13, 32, 17, light.coral, 13);
  wheel(side, 14, 6);
  wheel(side, 56, 6);
  const nose = new Panel(34, 30, of.paper);
  nose
    .rect(3, 14, 28, 12, GLASS)
    .rect(0, 10, 34, 3, light.coral)
    .rect(3, 4, 6, 4, light.lamp)
    .rect(25, 4, 6, 4, light.lamp)
    .rect(0, 0, 34, 3, of.coal);
  shine(nose, 8, 14, 8);
  site.box(2, 2, 3, 34, 70, 30, { right: side, left: nose, top: of.paper });
  site.pole([18, 22, 33], [18, 22, 40], 1.2, of.iron);
  site.stage.ball([18, 22, 43], [6, -6, 0], [2, 2, 0], [0, 0, 7], { ramp: of.silver, part: 70 });
  site.box(10, 46, 33, 16, 12, 4, of.coral);
  return site;
}

export const SUPPLY_TRUCK = (): Site => truck(of.jade, 'เสบียง');

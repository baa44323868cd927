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

/** The reporters' van with its dish, on the area that it blocks. */
export function newsVan(): Site {
  const [w, d] = [84, 130];
  const site = new Site(w, d, 140);
  const side = new Panel(d - 6, 62, of.paper);
  side.rect(0, 20, d - 6, 5, light.coral).rect(0, 27, d - 6, 2, of.navy);
  for (const u of [26, 98]) wheel(side, u, 12);
  side
    .rect(88, 34, 26, 20, GLASS)
    .rect(84, 6, 1, 48, of.steel, -1)
    .rect(58, 6, 1, 48, of.steel, -1)
    .rect(78, 30, 5, 2, of.steel);
  shine(side, 92, 35, 14);
  write(side, 'ข่าว', 8, 32, 48, 26, light.coral, 24);
  const nose = new Panel(w - 10, 62, of.paper);
  nose
    .rect(6, 32, w - 22, 23, GLASS)
    .rect(0, 20, w - 10, 5, light.coral)
    .rect(5, 9, 12, 8, light.lamp)
    .rect(w - 27, 9, 12, 8, light.lamp)
    .rect(24, 8, w - 58, 9, of.coal)
    .rect(0, 0, w - 10, 5, of.iron);
  shine(nose, 14, 34, 16);
  site.box(5, 3, 5, w - 10, d - 6, 62, { right: side, left: nose, top: of.paper });
  site.box(18, 76, 67, 46, 30, 5, { left: of.coral, right: of.brick, top: of.coral });
  site.pole([42, 36, 67], [42, 36, 82], 2, of.iron);
  site.stage.ball([42, 36, 92], [15, -15, 0], [3, 3, 0], [0, 0, 16], { ramp: of.silver, part: 70 });
  site.pole([46, 40, 92], [58, 52, 96], 1, of.iron);
  site.ball([58, 52, 96], 2.4, light.coral);
  return site;
}

export const SUPPLY_TRUCK = (): Site => truck(of.jade, 'เสบียง');

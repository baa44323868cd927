import type { DistrictId } from './catalogue/areas.ts';

/** Art key and position of each district's props, which block nobody. */
export const EXPANSION_PROP_PLACEMENTS: Readonly<
  Record<DistrictId, readonly (readonly [artKey: string, x: number, y: number])[]>
> = Object.freeze({
  latkrabang: [
    ['latkrabang-cargo-stack', 38, 21],
    ['latkrabang-overpass-pier', 51, 20],
    ['latkrabang-cargo-stack', 34, 24],
    ['latkrabang-cargo-stack', 48, 24],
    ['latkrabang-cargo-stack', 23, 26.3],
  ],
  bangkhen: [
    ['bangkhen-stadium-bleachers', 21, 22],
    ['bangkhen-campus-board', 38, 25],
    ['bangkhen-campus-board', 29, 9.5],
    ['bangkhen-stadium-bleachers', 39, 28],
  ],
  donmueang: [
    ['donmueang-runway-beacon', 24, 21],
    ['donmueang-baggage-cart', 39, 25],
    ['donmueang-runway-beacon', 18, 28],
    ['donmueang-runway-beacon', 39, 28],
    ['donmueang-baggage-cart', 26, 35],
  ],
  rangsit: [
    ['rangsit-canal-footbridge', 60.5, 32.5],
    ['rangsit-bus-shelter', 22, 23],
    ['rangsit-bus-shelter', 31, 30],
    ['rangsit-bus-shelter', 41, 37],
  ],
  pathumthani: [
    ['pathumthani-levee-pump', 57.4, 33],
    ['pathumthani-chemical-tank', 29, 25],
    ['pathumthani-chemical-tank', 39, 28],
    ['pathumthani-levee-pump', 55.5, 39],
  ],
  nonthaburi: [
    ['nonthaburi-metro-skywalk', 25, 30],
    ['nonthaburi-civic-fountain', 29, 24],
    ['bangkhen-campus-board', 29, 9.5],
  ],
});

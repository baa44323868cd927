/** Position of a place on the painted map, as fractions of its size, and the short name shown there. */
export interface AtlasPin {
  /**
   * Multiply by the width at which the map is drawn: 0.69 on a picture 1000 pixels wide is pixel
   * 690.
   */
  x: number;
  y: number;
  title: string;
}

/**
 * Each pin is frozen by itself because the freeze around the table is shallow and would leave the
 * fields of its pins writable.
 */
const pin = (x: number, y: number, title: string): AtlasPin => Object.freeze({ x, y, title });

export type AtlasArea = keyof typeof USER_ATLAS_LAYOUT;

/**
 * Has no `Record<string, AtlasPin>` annotation, as that would widen `AtlasArea` from these exact
 * keys to any string. A title can name another place than its key, as `rangsit` does with
 * 'ตลาดบางกอกน้อย', so a label can't be derived from the key.
 */
export const USER_ATLAS_LAYOUT = Object.freeze({
  flowerGarden: pin(0.6895833333333333, 0.7400500000000001, 'สวนดอกไม้ริมคลอง'),
  canal77: pin(0.6895833333333333, 0.6419250000000001, 'ชุมชนริมคลอง'),
  shelter: pin(0.6904453032485093, 0.5703055748916593, 'เมืองประเวศ'),
  street: pin(0.7922773483757454, 0.5690126200188954, 'ถนนประเวศ'),
  hospital: pin(0.7927083333333333, 0.3868, 'โรงพยาบาล'),
  market: pin(0.7927083333333333, 0.6419250000000001, 'ตลาดดอกไม้'),
  quarantine: pin(0.8579066570655932, 0.5709520523280412, 'ดอกไม้'),
  suanluang: pin(0.6328980396858976, 0.5664272923658322, 'สวนหลวง'),
  onnut: pin(0.6143656865096154, 0.6122793086898476, 'อ่อนนุช'),
  phrakhanong: pin(0.5332209193466013, 0.6109863538170838, 'พระโขนง'),
  khlongtoei: pin(0.4968985877727346, 0.6756340974552774, 'คลองเตย'),
  port: pin(0.4016509121457962, 0.6751704152683355, 'ท่าเรือคลองเตย'),
  latkrabang: pin(0.295700709582947, 0.6722894638579493, 'ลานคลองสาน'),
  bangkhen: pin(0.2994018878617831, 0.6152962915408147, 'หอพักธนบุรี'),
  donmueang: pin(0.28514237326498326, 0.5381601298357025, 'อู่ธนบุรี'),
  rangsit: pin(0.3000781613258666, 0.4882706836353014, 'ตลาดบางกอกน้อย'),
  pathumthani: pin(0.30294032068800403, 0.4286282761794598, 'โรงงานบางพลัด'),
  nonthaburi: pin(0.18709269380725768, 0.37248771255990365, 'ตึกบางพลัด'),
  bangkoknoi: pin(0.18505311255851986, 0.28230137185313475, 'ชุมชนบางพลัด'),
});

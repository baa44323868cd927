/*
 * Shows the inn's offer of a free rest, with its length and the number of beds worked out once at
 * loading, and lets `bindRequests` connect the button.
 */
import { MAPS } from '../../../shared/world/world.ts';
import { TOWN } from '../../../shared/body/town.ts';
import { flag, markup } from '../../kit/drawing/markup.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { bindRequests, plainCounter } from '../common/counter.ts';

/**
 * The duration is split into whole minutes and the seconds left over: 90,000 ms gives 1 and 30.
 */
const minutes = Math.floor(TOWN.restDuration / 60_000);
const seconds = (TOWN.restDuration % 60_000) / 1000;

/**
 * Counted from the map itself, so the text follows when beds are added there. The map must exist,
 * or loading this module fails.
 */
const beds = MAPS['inn-inside']!.buildings.filter(({ sprite }) => sprite === 'bed').length;

/** The inn, where players rest. */
export const INN = plainCounter((offers, desk) => {
  redraw(
    offers,
    markup`
      <img class="counter-picture" src="/assets/inn-renovation-v1/bed.png" alt="เตียงไม้สักบ้านพักแสงอรุณ" />
      <h3>บ้านพักไม้สัก · เตียงพัก ${beds} เตียง</h3>
      <p>พักฟรี ${minutes} นาที ${seconds} วินาทีเพื่อฟื้น HP เต็มและหายเหนื่อย การพักไม่ลดเชื้อ · ตั้งจุดเซฟที่ลานออกกำลังกาย</p>
      <p id="rest-status" role="status"></p>
      <button type="button" class="button" data-action="rest"${flag('disabled', desk.customer.resting)}>เข้าพัก · ฟรี</button>
      <p class="muted">พักฟรี ฟื้น HP เต็มเมื่อครบ ${minutes} นาที ${seconds} วินาที กดยกเลิกก่อนครบเวลาได้โดยไม่ได้รับ HP · ปิดหน้าต่างหรือกลับเข้าเกมแล้วพักต่อได้</p>`,
  );
  // Comes after `redraw`, because the button it binds has to be in the page first.
  bindRequests(offers, desk);
});

/*
 * Shows the supply driver's story page by page, then gives the panel over to the login rewards.
 * The page number comes from the player's interaction in the game state, so the button only asks
 * the server to advance and does not turn the page itself.
 */
import { LOGIN_REWARDS, MOST_DAILY_GOLD } from '../../../shared/progress/login-rewards.ts';
import { SUPPLY_DELIVERY, SUPPLY_STORY } from '../../../shared/town/supply-delivery.ts';
import type { Panel } from '../../core/panels.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { renderLoginRewards } from './login-rewards-ui.ts';

/** The driver of the supply truck tells his story before showing the rewards. */
export const SUPPLY: Panel = {
  talk: { with: ['supply-delivery'] },
  casual: true,
  sheet: 'supply-drawer',
  render: function renderSupplyDelivery(root, game) {
    const { interaction } = game.state!.self;
    // Without an open talk with the driver there is no page or revision to use, so only a hint on
    // where to find him is drawn.
    if (interaction?.id !== SUPPLY_DELIVERY.id) return void redraw(root, markup`<p>เดินมาคุยกับพี่ภพข้างร้านสัตว์เลี้ยงพี่แก้ว</p>`);
    const { page = 0, revision } = interaction;
    // Pages count from 0. With a story of two entries, pages 0 and 1 show text and page 2 already
    // leads to the rewards.
    if (page >= SUPPLY_STORY.length) return renderLoginRewards(root, game);
    redraw(
      root,
      markup`
        <section class="supply-story">
          <small class="eyebrow">หน่วยส่งเสบียง · ประเวศ</small>
          <h2>กลับมาให้เห็นหน้าอีกนะ</h2>
          <p class="muted">เสบียงเล็ก ๆ จากคนที่ยังรอคุณกลับมา</p>
          <div class="supply-letter">
            <figure><img src="/assets/supply-delivery-v1/source.png" width="192" height="192" alt="พี่ภพถือกล่องเสบียง" />
              <figcaption><strong>พี่ภพ</strong> <small>คนขับรถเสบียง</small></figcaption></figure>
            <p>${SUPPLY_STORY[page]}</p>
          </div>
          <p><span class="badge">เริ่มรับที่ ${LOGIN_REWARDS[0]!.minutes} นาที</span> <span class="badge">ทองสูงสุด ${MOST_DAILY_GOLD} / วัน</span></p>
          <div class="in-reach"><button type="button" class="button" data-open>เปิดรับเสบียง →</button></div>
          <p class="muted">ออนไลน์สะสมได้ · เริ่มวันใหม่เวลา 00:00 น. ไทย</p>
        </section>`,
    );
    // Page and revision are those this drawing was made from, telling the server which step the
    // press refers to. The request runs inside busy, which receives the button.
    press(root, '[data-open]', (button) =>
      busy(button, () => game.send('supplyDelivery', { action: 'next', page, revision })),
    );
  },
};

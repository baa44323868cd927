import { RECIPES } from '../../shared/items/customization.ts';
import { ITEMS, RULES } from '../../shared/items/rules.ts';
import { percent } from '../../shared/kit/numbers.ts';
import { MAPS } from '../../shared/world/world.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { redraw } from '../kit/drawing/redraw.ts';
import type { Panel } from './panels.ts';

/** The survivor's handbook: how the city works, in a few minutes. */

/** An array is one line of several texts, each translated on its own. */
type Line = string | readonly string[];
type Section = readonly [heading: string, ...lines: Line[]];

/** A recipe whose materials the first evening brings. */
function firstRecipe(): string[] {
  const { name, materials } = RECIPES.scavengerGloves!;
  const needs = Object.entries(materials).map(([type, count]) => `${ITEMS[type]!.name} ×${count}`);
  return ['สูตรแรกที่คุ้ม:', name, ...needs];
}

/** What starving takes from a fighter, as people say it. */
function weakened(): string {
  const share = percent(1 - RULES.starvationMultiplier);
  return share === '50%' ? 'ลดลงครึ่งหนึ่ง' : `ลดลง ${share}`;
}

function sections(): Section[] {
  const maps = Object.values(MAPS);
  const outside = maps.filter((map) => !map.indoor).length;
  const inside = maps.filter((map) => map.indoor && !map.legacy).length;
  return [
    [
      'เรื่องราวและก้าวแรก',
      'กรุงเทพฯ เงียบลงในคืนเดียว คนที่เหลือรวมตัวกันที่เมืองประเวศ และยังรอคนอย่างคุณ',
      'ลุงมั่นที่ลานข้างร้านช่างรอสอนหมัดแรกให้ ฟังแกก่อนออกนอกกำแพง',
    ],
    [
      'เริ่มอย่างไร',
      'รับภารกิจจากคนในเมือง ทำตามป้ายสีเขียว แล้วกลับมารับรางวัล',
      'ออกไปที่ถนนใกล้เมืองก่อน ตีทีละตัว เก็บวัสดุ แล้วกลับมาซ่อมและคราฟ',
    ],
    [
      'การเดินและต่อสู้',
      'คอมพิวเตอร์: W A S D เพื่อเดิน หรือคลิกบนพื้น คลิกศัตรูเพื่อเลือกเป้าหมาย แล้วกด Space เพื่อโจมตี',
      'มือถือ: ลากนิ้วที่มุมล่างซ้ายเพื่อเดิน แตะศัตรูเพื่อเลือก แล้วกดปุ่มโจมตี',
      'ไม่ได้เลือกเป้าหมายไว้ ปุ่มโจมตีจะเลือกศัตรูที่ใกล้ที่สุดให้',
    ],
    [
      'โจมตีอัตโนมัติ',
      'ปุ่ม Auto ให้ตัวละครเดินหาและตีศัตรูเอง ตั้งค่ายาและชนิดศัตรูได้ที่ตั้งค่า Auto',
      'Auto ไม่ได้เก่งกว่าคุณ เจอบอสเมื่อไรจับพวงมาลัยเอง',
    ],
    ['เตรียมตัวในเมือง', 'กินให้อิ่ม นอนให้หาย ซ่อมของที่แตก แล้วค่อยออกจากประตู', 'ของที่ยังไม่ใช้ฝากคลังไว้ ตายแล้วของในคลังไม่หาย'],
    [
      'ยา เซรุ่ม และอาหาร',
      'ผ้าพันแผลและชุดปฐมพยาบาลฟื้น HP เซรุ่มลดเชื้อ อาหารเติมความอิ่ม เครื่องดื่มชูกำลังลดความเหนื่อย',
      `หิวจนเป็นศูนย์ พลังโจมตี HP สูงสุด และความเร็วจะ${weakened()}`,
    ],
    [
      'แผนที่และประตู',
      `เมืองมี ${outside} พื้นที่กลางแจ้ง และ ${inside} พื้นที่ในอาคาร เชื่อมกันด้วยประตูวงแหวน`,
      'เปิดแผนที่แล้วเลือกปลายทาง ตัวละครจะเดินผ่านประตูต่อกันไปเอง',
    ],
    ['ฟาร์มอะไร คราฟอะไร', 'ซอมบี้แต่ละชนิดดรอปวัสดุต่างกัน ช่างเอกบอกได้ว่าวัสดุไหนอยู่ที่ไหน', firstRecipe()],
    ['ตายแล้วเสียอะไร', 'ทองติดตัวและอุปกรณ์ที่สวมบางชิ้นตกอยู่ที่ศพ กลับไปเก็บก่อนหมดเวลา ของในกระเป๋ายังอยู่ ของในคลังปลอดภัยเสมอ'],
    ['การติดเชื้อ', 'โดนกัดแล้วเชื้อเพิ่ม ครบ 100% คุณจะกลายร่าง และของของคุณไปอยู่กับบอสตัวนั้น'],
    ['ปุ่มลัดและการตั้งค่า', 'เปลี่ยนปุ่ม ภาพ เสียง และภาษาได้ในหน้าตั้งค่าเกม ปุ่มที่ใช้อยู่เขียนไว้บนปุ่มแต่ละปุ่ม'],
  ];
}

const section = ([heading, ...lines]: Section): Markup => markup`
  <section><h3>${heading}</h3><ul>${lines.map((line) => markup`<li>${typeof line === 'string' ? line : pieces(line)}</li>`)}</ul></section>`;

const pieces = ([label = '', ...rest]: readonly string[]): Markup => markup`
  <span>${label}</span> ${rest.map((piece, i) => markup`${i > 0 && ' · '}<span>${piece}</span>`)}`;

export const HANDBOOK: Panel = {
  remembered: true,
  render(root) {
    redraw(
      root,
      markup`<article class="handbook">
        <a href="/wiki.html" target="_blank" rel="noopener">เปิด Wiki — ไอเทม แผนที่ มอนสเตอร์ และสูตรคราฟ ↗</a>
        <span class="eyebrow" translate="no">SURVIVOR HANDBOOK</span>
        <h2>คู่มือผู้รอดชีวิต</h2>
        ${sections().map(section)}
      </article>`,
    );
  },
  signature: () => 'help',
};

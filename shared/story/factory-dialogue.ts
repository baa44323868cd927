/*
 * Words the dialogue of a chapter two episode by setting its description, task and outcome into
 * fixed Thai sentences. The task phrase is built from the objective's kind with the help of the
 * lookup tables, and the five finished lines go to `spoken` in a fixed order. The last line leads
 * to the next episode or, when there is none, closes the story.
 */
import { FACTORY_STORY_NPCS } from './factory-story-npcs.ts';
import { spoken, type StoryDialogue } from './story-dialogue.ts';
import type { EpisodeObjective, StoryEpisode } from './story-episode.ts';

type Words = Readonly<Record<string, string>>;

/**
 * An id missing here would show up in the text as "undefined", so each giver and visit target of
 * these episodes needs a name.
 */
const SPEAKERS: Words = {
  medic: 'หมอนิด',
  'sakura-keeper': 'ครูเคน',
  ...Object.fromEntries(FACTORY_STORY_NPCS.map(({ id, name }) => [id, name])),
};

const MATERIALS: Words = { cloth: 'ผ้า', rope: 'เชือก', scrap: 'เศษโลหะ', food: 'อาหาร', alcohol: 'แอลกอฮอล์' };

const SKILLS: Words = { medical: 'การแพทย์', fitness: 'ความแข็งแรง', crafting: 'คราฟ' };

const DISTRICTS: Words = {
  port: 'ท่าเรือ',
  latkrabang: 'ลานคลองสาน',
  bangkhen: 'หอพักธนบุรี',
  donmueang: 'อู่ธนบุรี',
  rangsit: 'ตลาดบางกอกน้อย',
  pathumthani: 'โรงงานบางพลัด',
};

const CLOSING =
  'ทีมช่วยเหลือกับทางอพยพพร้อมแล้ว ขอบใจที่มาถึงโรงงานบางพลัดด้วยกัน ประตูหัวใจเหล็กยังปิดอยู่ เราจะรอเสียงยืนยันจากข้างในก่อน แล้วค่อยเข้าไปช่วยคนที่ยังอยู่ในนั้น เมื่อกี้เข็มเคาะสามที เราเคาะตอบไปว่ามาถึงแล้ว';

/**
 * The phrase is set into the middle of longer sentences and therefore has no closing punctuation.
 * A dungeon objective adds no words.
 */
function instruction(objective: EpisodeObjective): string {
  const { total } = objective;
  switch (objective.kind) {
    case 'collect':
      return `เตรียม${MATERIALS[objective.type]} ${total} ชิ้นที่ส่งได้จากสัมภาระ`;
    case 'kills':
      return `จัดการผู้ติดเชื้อใน${DISTRICTS[objective.mapId]} ${total} ตัวหลังรับงาน`;
    case 'visit':
      return `ไปคุยกับ${SPEAKERS[objective.target]}แล้วกลับมารายงาน`;
    case 'skill':
      return `ฝึก${SKILLS[objective.skill]}เพิ่ม ${total} หลังรับงาน`;
    case 'dungeon':
      return '';
  }
}

/** Lines of chapter two: always the same frame, with the episode's own story and outcome. */
export function factoryDialogue(episode: StoryEpisode, next?: StoryEpisode): StoryDialogue {
  const { name, description, outcome } = episode;
  // Only the first objective is put into words, and the episode must have at least one.
  const task = instruction(episode.objectives[0]!);
  return spoken([
    description,
    `ตกลง เราจะเริ่มงาน ${name} ด้วยกัน ${task} ฉันจะรอที่จุดนี้ อย่าลืมเตรียมทางกลับ`,
    `งาน ${name} ยังไม่ครบ ${task} เราต้องเตรียมขั้นนี้ให้พร้อม: ${outcome}`,
    `งาน ${name} พร้อมแล้ว มารายงานและส่งของให้เรียบร้อย ${outcome} เว้นที่รับรางวัลด้วยนะ`,
    next ? `${outcome} ขอบใจที่ทำหน้าที่นี้สำเร็จ ขั้นต่อไปคือ ${next.name} ไปพบ ${SPEAKERS[next.giver]} เพื่อรับหน้าที่ต่อ` : CLOSING,
  ]);
}

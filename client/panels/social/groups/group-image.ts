/*
 * Checks an image file, scales it to fit the group's picture size, and returns it as a PNG data
 * URL. Each refusal is thrown as an error whose message is written for the player.
 */
import { GROUP_PICTURE } from '../../../../shared/people/group-appearance.ts';

/** Scales an image file down for the group's picture, without cropping it. */

const MEGABYTE = 1024 * 1024;
/**
 * 5 MB is 5,242,880 bytes; a file of exactly that size still passes.
 */
const MOST_BYTES = 5 * MEGABYTE;
const { width: WIDTH, height: HEIGHT } = GROUP_PICTURE;

/** The hint beside the button. */
export const IMAGE_HELP = `PNG / WebP / JPG ไม่เกิน ${MOST_BYTES / MEGABYTE} MB · รูปแนวนอน · ย่อสูงสุด ${WIDTH} × ${HEIGHT} px โดยไม่ตัดภาพ · PNG/WebP คงพื้นหลังโปร่งใส`;
const TYPES = ['image/png', 'image/webp', 'image/jpeg'];

export async function prepareGroupImage(file: File): Promise<string> {
  if (!TYPES.includes(file.type)) throw new Error('ใช้ไฟล์ PNG, WebP หรือ JPG');
  if (file.size > MOST_BYTES) throw new Error(`รูปต้องมีขนาดไม่เกิน ${MOST_BYTES / MEGABYTE} MB`);
  // The type above is just what the browser reports, so a damaged or mislabelled file is caught
  // here when decoding fails.
  const picture = await createImageBitmap(file).catch(() => undefined);
  if (!picture) throw new Error('เปิดไฟล์รูปนี้ไม่ได้');
  try {
    const { width, height } = picture;
    if (height > width) throw new Error('ใช้รูปแนวนอน');
    // The tighter side decides, and 1 prevents enlarging: limits met at 0.5 and 0.8 give 0.5.
    const scale = Math.min(1, WIDTH / width, HEIGHT / height);
    const canvas = document.createElement('canvas');
    // A very flat picture could round to 0, as 1 pixel at scale 0.2 does, and a canvas without
    // area yields no image.
    canvas.width = Math.max(1, Math.round(width * scale));
    canvas.height = Math.max(1, Math.round(height * scale));
    const ctx = canvas.getContext('2d')!;
    ctx.imageSmoothingQuality = 'high';
    ctx.drawImage(picture, 0, 0, canvas.width, canvas.height);
    // PNG keeps transparency.
    return canvas.toDataURL('image/png');
  } finally {
    picture.close();
  }
}

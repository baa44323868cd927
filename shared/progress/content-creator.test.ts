/*
 * Checks the link forms, the name style and the player's view of the clip campaign. Known sites
 * must give one canonical address for every accepted form, while unrecognised paths keep what the
 * URL parser returns.
 */
import { expect, test } from 'vitest';
import { activeNameStyle, creatorView, normalizeClipLink } from './content-creator.ts';

const YOUTUBE = 'https://www.youtube.com/watch?v=abcDEF_1-23';
const TIKTOK = 'https://www.tiktok.com/@some.one/video/1234567890';

// A YouTube id needs exactly 11 characters and a TikTok video number at least 10 digits; shorter
// ones fall through unchanged. The port stays part of the host, so port 8080 does not match the
// known site.
test.each([
  ['https://youtu.be/abcDEF_1-23?t=4', YOUTUBE],
  ['  http://m.youtube.com/watch?list=x&v=abcDEF_1-23 ', YOUTUBE],
  ['https://WWW.YouTube.com/shorts/abcDEF_1-23/', YOUTUBE],
  ['https://youtube.com/live/abcDEF_1-23', YOUTUBE],
  ['https://youtu.be/abcDEF_1-2', 'https://youtu.be/abcDEF_1-2'],
  [`${TIKTOK}?share=1#x`, TIKTOK],
  ['https://m.tiktok.com/@some.one/video/123456789', 'https://m.tiktok.com/@some.one/video/123456789'],
  ['https://web.facebook.com/some.one/videos/77/', 'https://www.facebook.com/some.one/videos/77'],
  ['https://facebook.com/watch/?v=77&x=1', 'https://www.facebook.com/watch?v=77'],
  ['https://facebook.com/watch?v=7a', 'https://facebook.com/watch?v=7a'],
  ['https://youtube.com:8080/watch?v=abcDEF_1-23', 'https://youtube.com:8080/watch?v=abcDEF_1-23'],
  ['https://clips.example/Über', 'https://clips.example/%C3%9Cber'],
])('%s is kept as %s', (given, kept) => expect(normalizeClipLink(given)).toBe(kept));

// The 1001 spaces fail on length because that is tested before trimming; trimmed first, they would
// get the second message.
test.each([
  [undefined, 'ใส่ลิงก์คลิปไม่เกิน 1,000 ตัวอักษร'],
  [' '.repeat(1001), 'ใส่ลิงก์คลิปไม่เกิน 1,000 ตัวอักษร'],
  ['my clip', 'ลิงก์คลิปไม่ถูกต้อง'],
  ['ftp://clips.example/1', 'ใช้ลิงก์เว็บ HTTP หรือ HTTPS เท่านั้น'],
  ['javascript:alert(1)', 'ใช้ลิงก์เว็บ HTTP หรือ HTTPS เท่านั้น'],
  ['https://me@clips.example/1', 'ใช้ลิงก์เว็บ HTTP หรือ HTTPS เท่านั้น'],
])('%s is refused', (given, reason) => expect(() => normalizeClipLink(given)).toThrow(reason));

const creator = { creatorBannerOwned: true, creatorBannerEquipped: true };
const members = { premiumUntil: 20, supporterUntil: 20 };

// The clock stands at 10. A membership that ends at 10 has already lapsed, since its end must be
// later than now. A payment hold takes away the membership styles but not the creator style.
test.each([
  [{}, undefined],
  [{ ...creator, ...members, paymentHold: true }, 'creator'],
  [{ ...members, creatorBannerEquipped: true }, 'diamond'],
  [{ ...members, diamondTitleEquipped: false }, 'premium'],
  [{ premiumUntil: 20, premiumTitleEquipped: false }, undefined],
  [{ ...members, paymentHold: true }, undefined],
  [{ supporterUntil: 20 }, undefined],
  [{ premiumUntil: 10 }, undefined],
])('%o wears %s', (player, style) => expect(activeNameStyle(player, 10)).toBe(style));

test('players see their own clips, and never who judged them', () => {
  const clip = { id: 'a', playerId: 'p', playerName: 'P', title: 't', url: 'u', submittedAt: 1 };
  const creatorSubmissions = [
    { ...clip, status: 'approved' as const, reviewerId: 'boss' },
    { ...clip, id: 'b', playerId: 'q', status: 'pending' as const },
  ];
  // This player has a reward notice but does not own the banner, so the notice is withheld. The
  // unset diamond aura counts as on.
  const view = creatorView({ now: 1, state: { creatorSubmissions } }, { id: 'p', creatorRewardNotice: { id: 'n' } });
  expect(view.submissions).toEqual([{ ...clip, status: 'approved' }]);
  expect(view).toMatchObject({ mail: [], owned: false, diamondAuraEquipped: true });
  expect(view.notice).toBeUndefined();
});

/*
 * Checks translating, switching and settling the language, with small tables in place of the two
 * mocked ones. The module under test is imported once, so its chosen language and cached results
 * carry over from test to test; those that translate therefore choose a language first.
 */
import { describe, expect, it, vi } from 'vitest';
import { asWritten } from '../../shared/kit/as-written.ts';

vi.mock('../locales/en-core.ts', () => ({
  CORE_ENGLISH: new Map([
    ['บันทึกไม่สำเร็จ', 'Could not save'],
    ['ทอง', 'Gold'],
    ['โจมตี', 'Attack'],
    ['กลุ่ม', 'Group'],
    ['สัปดาห์นี้', 'This week'],
  ]),
}));
// Numbers in `parts` are capture groups, so a rule can reorder a text: in the first one, groups 1,
// 2 and 3 come out as 2, 1, 3.
vi.mock('../locales/en-content.ts', () => ({
  CONTENT_ENGLISH: new Map([['คุย', 'Talk']]),
  LATEST_PATTERNS: [
    {
      pattern: /^([^]*?) ([^]*?) อันดับแรก · ([^]*?)$/,
      prefix: '',
      suffix: '',
      hint: 'อันดับแรก',
      parts: ['Top ', 2, ' · ', 1, ' · ', 3],
      localized: [1, 2, 3],
    },
    { pattern: /^ฝึก ([^]*?)$/, prefix: 'ฝึก ', suffix: '', hint: 'ฝึก', parts: ['Train: ', 1, ''], localized: [1] },
  ],
  CONTENT_PATTERNS: [],
}));

const { getLocale, matchesLocalizedText, resolveLanguage, setLanguage, translate } = await import('./i18n.ts');

describe('English over Thai', () => {
  it.each([
    ['  บันทึกไม่สำเร็จ\n', '  Could not save\n'],
    ['Space โจมตี', 'Space Attack'],
    ['3 คุย', '3 Talk'],
    ['โจมตี −12%', 'Attack −12%'],
    ['5 ทอง', '5 gold'],
    ['1,200 ทอง', '1,200 gold'],
    ['คุย · โจมตี', 'Talk · Attack'],
    ['คุย · ไม่รู้จัก', 'Talk · ไม่รู้จัก'],
    ['กลุ่ม 10 อันดับแรก · สัปดาห์นี้', 'Top 10 · Group · This week'],
    ['constructor', 'constructor'],
    ['ไม่มีในตาราง', 'ไม่มีในตาราง'],
  ])('%j reads %j', async (thai, english) => {
    expect(await setLanguage('en')).toBe(true);
    expect(translate(thai)).toBe(english);
    expect(getLocale()).toBe('en-GB');
  });

  it('ends a text that holds itself, and reads each of its pieces whole when they stand alone', async () => {
    await setLanguage('en');
    // Depths 0 to 4 each yield one "Train: ", and the last leaves its capture alone. At depth 4
    // the text is the very one of the next line, cut short, so that line also shows that deeper
    // results aren't cached.
    expect(translate('ฝึก '.repeat(6) + 'คุย')).toBe('Train: '.repeat(5) + 'ฝึก คุย');
    expect(translate('ฝึก ฝึก คุย')).toBe('Train: Train: Talk');
  });

  it('leaves Thai and everything else alone when Thai is chosen', async () => {
    await setLanguage('th');
    expect(translate('คุย')).toBe('คุย');
    expect(translate(`คุย ${asWritten('เอก')}`)).toBe('คุย เอก');
    expect(translate(5)).toBe(5);
    expect(matchesLocalizedText(' ', 'x')).toBe(true);
  });

  it('lets the last choice win', async () => {
    // Not awaited, so that the Thai request overtakes it: after its wait it finds a newer request
    // number and gives up.
    const slow = setLanguage('en');
    expect(await setLanguage('th')).toBe(true);
    expect(await slow).toBe(false);
    expect(translate('คุย')).toBe('คุย');
  });

  it('settles the language of a page', () => {
    expect(resolveLanguage({ search: '?lang=fr', stored: 'en' })).toBe('en');
    expect(resolveLanguage({ browser: 'en-US' })).toBe('en');
    // A tag that merely begins with "en" doesn't count as English.
    expect(resolveLanguage({ browser: 'english' })).toBe('th');
  });
});

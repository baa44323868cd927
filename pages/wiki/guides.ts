/*
 * Defines the wiki pages whose text lives in shared guide documents. The function guide lays out a
 * document as a heading, an optional extra block and its sections in order, and each exported
 * function picks the document. Pets are the exception, with a ready-made block in place of a
 * document.
 */
import { markup, type MarkupValue } from '../../client/kit/drawing/markup.ts';
import { fishingCatalog } from '../../client/panels/fishing/fishing-catalog.ts';
import { petWiki } from '../../client/panels/pets/pet-guide.ts';
import { TRADE_RULES } from '../../shared/economy/trade.ts';
import { FISHING_GUIDE } from '../../shared/encyclopedia/fishing-guide.ts';
import { GROUP_GUIDE } from '../../shared/encyclopedia/group-guide.ts';
import { MARKET_GUIDE } from '../../shared/encyclopedia/market-guide.ts';
import { MASTERY_GUIDE } from '../../shared/encyclopedia/mastery-guide.ts';
import { MEDICAL_GUIDE } from '../../shared/encyclopedia/medical-guide.ts';
import type { GuideDocument } from '../../shared/types/guide.ts';
import { guideBody } from './guide-body.ts';
import { heading, type Page } from './page.ts';

/** Long guides, some of which the game shows as well. */

const tax = (bps: number): string => `${bps / 100}%`;

/**
 * The extra block goes between the heading and the first section; only the fishing and market
 * pages pass one.
 */
const guide = ({ title, intro, sections }: GuideDocument, before?: MarkupValue): Page => ({
  content: markup`${heading(title, intro)}${before}
    ${sections.map((section) => markup`<section><h2>${section.title}</h2>${guideBody(section)}</section>`)}`,
});

export const masteryPage = (): Page => guide(MASTERY_GUIDE);
export const medicalPage = (): Page => guide(MEDICAL_GUIDE);
export const groupsPage = (): Page => guide(GROUP_GUIDE);
export const fishingPage = (): Page => guide(FISHING_GUIDE, fishingCatalog({ links: true }));
/**
 * Puts a summary of fees ahead of the guide. Rates are in basis points, so 250 reads as 2.5%. The
 * premium rate must be set, as undefined would be printed as NaN%.
 */
export const marketPage = (): Page =>
  guide(
    MARKET_GUIDE,
    markup`<p class="note">${`สรุป: ฝากขายฟรี · ผู้ซื้อจ่ายตามประกาศ · ผู้ขายเสียภาษี ${tax(TRADE_RULES.taxBps)} / Premium ${tax(TRADE_RULES.premiumTaxBps!)} · เงินขายรับได้ภายหลัง`}</p>`,
  );

export const petsPage = (): Page => ({ content: markup`${heading('สัตว์เลี้ยง')}${petWiki()}` });

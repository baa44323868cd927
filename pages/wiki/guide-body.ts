/*
 * Turns one guide section into markup, skipping lists and tables that the section doesn't have.
 */
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import type { GuideSection } from '../../shared/types/guide.ts';
import { table } from './page.ts';

/**
 * The default lets guideBody pass optional text without checking it first.
 */
const paragraphs = (texts: readonly string[] = []): Markup => markup`${texts.map((text) => markup`<p>${text}</p>`)}`;

/**
 * Has no default: guideBody checks the list beforehand, so no empty ol or ul is drawn for an
 * absent one.
 */
const entries = (texts: readonly string[]): Markup => markup`${texts.map((text) => markup`<li>${text}</li>`)}`;

/** The parts of a section, in the same order in all guides. */
export const guideBody = ({ steps, paragraphs: texts, bullets, table: rows, after }: GuideSection): Markup => markup`
  ${steps && markup`<ol>${entries(steps)}</ol>`}${paragraphs(texts)}
  ${bullets && markup`<ul>${entries(bullets)}</ul>`}${rows && table(rows.heads, rows.rows)}${paragraphs(after)}`;

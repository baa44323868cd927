/** A long guide of the encyclopedia. Its parts are always shown in this order. */
export interface GuideSection {
  title: string;
  steps?: readonly string[];
  paragraphs?: readonly string[];
  bullets?: readonly string[];
  table?: { heads: readonly string[]; rows: readonly (readonly string[])[] };
  /** Paragraphs after the table. */
  after?: readonly string[];
}

export interface GuideDocument {
  title: string;
  intro: string;
  sections: readonly GuideSection[];
}

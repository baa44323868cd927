/** A long Thai guide, as the encyclopedia shows and searches it. Blocks always stand in this order. */
export interface GuideSection {
  title: string;
  steps?: readonly string[];
  paragraphs?: readonly string[];
  bullets?: readonly string[];
  table?: { heads: readonly string[]; rows: readonly (readonly string[])[] };
  /** Texts after the table. */
  after?: readonly string[];
}

export interface GuideDocument {
  title: string;
  intro: string;
  sections: readonly GuideSection[];
}

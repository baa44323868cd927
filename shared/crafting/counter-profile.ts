/** How a service counter presents itself: which kind it is, who keeps it, what it sells and crafts. */
export interface CounterProfile {
  key?: string;
  service?: string;
  /** The small line above the counter's heading. */
  title?: string;
  keeperName?: string;
  medical?: boolean;
  stock?: readonly string[];
  recipeIds: readonly string[];
  /** Shows its patterns without selling them. */
  craftOnlyCatalog?: boolean;
}

/** How a service counter looks: its kind, its keeper, its goods and recipes. */
export interface CounterProfile {
  key?: string;
  service?: string;
  /** The small line above the counter's heading. */
  title?: string;
  keeperName?: string;
  medical?: boolean;
  stock?: readonly string[];
  recipeIds: readonly string[];
  /** Whether it shows its patterns without selling them. */
  craftOnlyCatalog?: boolean;
}

/** `Object.assign` that knows the record's fields: a misspelt one doesn't compile. */
export const assign = <Row extends object>(row: Row, ...changes: Partial<NoInfer<Row>>[]): Row =>
  Object.assign(row, ...changes);

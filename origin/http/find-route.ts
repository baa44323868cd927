import { own } from '../../shared/kit/own.ts';

export interface Found<Route> {
  route: Route;
  /** The parts of the address that match the stars of its route. */
  parts: readonly string[];
}

/** Finds the route of a request. A star in a route's address matches any one part of the path. */
export function routeFinder<Route>(
  table: Readonly<Record<string, Route>>,
): (address: string) => Found<Route> | undefined {
  const open = Object.entries(table)
    .filter(([address]) => address.includes('*'))
    .map(([address, route]) => ({ route, pattern: new RegExp(`^${address.replaceAll('*', '([^/]+)')}$`) }));
  return (address) => {
    const route = own(table, address);
    if (route) return { route, parts: [] };
    for (const { route: taker, pattern } of open) {
      const [whole, ...parts] = pattern.exec(address) ?? [];
      if (whole) return { route: taker, parts };
    }
    return undefined;
  };
}

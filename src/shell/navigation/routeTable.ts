import type { RouteName } from '../../start/routes';
import type { Route, Routes } from './Route';

let table: Partial<Routes> = {};

/** The table names the screens of all rooms, so it stands above this one, which is handed it at the start. */
export function registerRoutes(routes: Routes): void {
  table = routes;
}

/** What the table says of a route; nothing of one that an earlier version of the app had. */
export function routeRecord(name: RouteName | ''): Route | undefined {
  return name ? table[name] : undefined;
}

/** Where a signed-out user may stay. */
export function isForSignedOut(name: RouteName | ''): boolean {
  return !!routeRecord(name)?.signedOut;
}

import type { Route } from './route.ts';

export const pages: Route[] = [];

import type { Route } from './route.ts';

export const control: Route[] = [];

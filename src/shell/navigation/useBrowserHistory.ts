import type { NavigationStore } from './NavigationStore';

/** Phones have a back button and a back gesture instead. */
export function useBrowserHistory(_store: Pick<NavigationStore, 'navigationState' | 'dispatch'>): void {}

import { LOAD_STATES, type LoadState } from './appConstants';

/** It is on its way, for the first time or anew. */
export function isLoading(state: LoadState): boolean {
  return state === LOAD_STATES.LOADING || state === LOAD_STATES.LOADING_MORE;
}

/** It is there, also while more of it comes. */
export function isLoaded(state: LoadState): boolean {
  return state === LOAD_STATES.LOADED || state === LOAD_STATES.LOADING_MORE;
}

import { LOAD_STATES, type LoadState } from './appConstants';

/** What the state becomes when a download begins: for the first time, or anew. */
export function beginLoading(state: LoadState): LoadState {
  return state === LOAD_STATES.NOT_LOADED ? LOAD_STATES.LOADING : LOAD_STATES.LOADING_MORE;
}

/** It is on its way, for the first time or anew. */
export function isLoading(state: LoadState): boolean {
  return state === LOAD_STATES.LOADING || state === LOAD_STATES.LOADING_MORE;
}

/** It is there, also while more of it comes. */
export function isLoaded(state: LoadState): boolean {
  return state === LOAD_STATES.LOADED || state === LOAD_STATES.LOADING_MORE;
}

import { PersistedStore } from '../app/stores/PersistedStore';

export class CallsStore extends PersistedStore {
  init(): void {}
}

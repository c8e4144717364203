import { PersistedStore } from '../stores/PersistedStore';

export class LocationStore extends PersistedStore {
  init(): void {}
}

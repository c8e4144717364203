import { PersistedStore } from '../../app/stores/PersistedStore';

export class NavigationStore extends PersistedStore {
  init(): void {}
}

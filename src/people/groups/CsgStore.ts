import { PersistedStore } from '../../app/stores/PersistedStore';

export class CsgStore extends PersistedStore {
  init(): void {}
}

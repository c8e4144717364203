import { PersistedStore } from '../../app/stores/PersistedStore';

export class ImagesStore extends PersistedStore {
  init(): void {}
}

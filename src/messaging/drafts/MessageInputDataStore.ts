import { PersistedStore } from '../../app/stores/PersistedStore';

export class MessageInputDataStore extends PersistedStore {
  init(): void {}
}

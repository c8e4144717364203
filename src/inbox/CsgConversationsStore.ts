import { PersistedStore } from '../app/stores/PersistedStore';

export class CsgConversationsStore extends PersistedStore {
  init(): void {}
}

import { PersistedStore } from '../app/stores/PersistedStore';

export class ConversationsStore extends PersistedStore {
  init(): void {}
}

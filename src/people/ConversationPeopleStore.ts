import { PersistedStore } from '../app/stores/PersistedStore';

export class ConversationPeopleStore extends PersistedStore {
  init(): void {}
}

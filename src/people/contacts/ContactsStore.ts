import { PersistedStore } from '../../app/stores/PersistedStore';

export class ContactsStore extends PersistedStore {
  init(): void {}
}

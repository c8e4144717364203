import { PersistedStore } from '../app/stores/PersistedStore';

export class NotificationsStore extends PersistedStore {
  init(): void {}
}

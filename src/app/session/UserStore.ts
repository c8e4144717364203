import { PersistedStore } from '../stores/PersistedStore';

export class UserStore extends PersistedStore {
  init(): void {}
}

import { PersistedStore } from '../stores/PersistedStore';

export class AccountStore extends PersistedStore {
  init(): void {}
}

import { PersistedStore } from '../stores/PersistedStore';

export class AppViewSettingsStore extends PersistedStore {
  init(): void {}
}

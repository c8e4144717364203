import { PersistedStore } from '../../app/stores/PersistedStore';

export class PeopleStore extends PersistedStore {
  init(): void {}
}

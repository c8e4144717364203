import { PersistedStore } from '../../app/stores/PersistedStore';

export class ParticipantsStore extends PersistedStore {
  init(): void {}
}

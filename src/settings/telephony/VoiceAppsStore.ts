/*
 * Loads the account's voice apps and offers them, and the people of the people store, as label and
 * value pairs. `getVoiceAppsList` replaces the whole list, from which the computed list follows.
 */
import type { Id } from 'core-client';
import { compareStructural, computed } from 'mobx';
import { readRecords } from '../../app/records/readRecords';
import { observed } from '../../app/state/model';
import { Store } from '../../app/stores/Store';

/** What calls can be forwarded to beside phones: the account's voice apps, and the team. */
export class VoiceAppsStore extends Store {
  @observed accessor allVoiceApps: readonly { app_id: Id; name: string }[] = [];

  /**
   * Mapping builds new objects each time; the structural comparison keeps observers quiet when a
   * reload brings equal apps.
   */
  @computed({ equals: compareStructural })
  get parsedVoiceAppsList() {
    return this.allVoiceApps.map(({ app_id, name }) => ({ label: name, value: app_id }));
  }

  @computed
  get getVoiceAppUsersList() {
    return this.stores.peopleStore.people.map(({ id, name }) => ({ label: name, value: id ?? '' }));
  }

  resetState(): void {
    this.allVoiceApps = [];
  }

  async getVoiceAppsList(): Promise<void> {
    const apps = await this.stores.userStore.ask(({ VoiceApp }) => VoiceApp.getVoiceApps());
    // Only these two fields of an app are kept.
    this.allVoiceApps = readRecords(apps, ({ app_id, name }) => ({ app_id, name }));
  }
}

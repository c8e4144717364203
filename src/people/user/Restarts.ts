import { when } from 'mobx';
import { APP_LANGUAGE } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { whenInFront } from '../../app/events/whenInFront';
import { getStoredAppLanguage, UNKNOWN_LANGUAGE } from '../../app/language/getStoredAppLanguage';
import { LoginStatus } from '../../app/session/LoginStatus';
import { StorePart } from '../../app/stores/StorePart';
import { appRestart } from '../../platform/lifecycle/appRestart';
import { storage } from '../../platform/storage/storage';
import { settingsSaved } from './SettingSaver';
import { sessionSaved } from './sessionSaved';
import type { UserStore } from './UserStore';

const LANGUAGE_RESTART_DELAY_MS = 100;

/** Starts the app anew, since its language and time zone can't change while it runs. */
export class Restarts extends StorePart<
  UserStore,
  'language' | 'loginStatus' | 'throwIfOtherUser' | 'uniqueLocalId' | 'userIsGuest'
> {
  /** `language`: three letters. Leaves the time to close the screen on which it was chosen. */
  async restartInLanguage(language: string): Promise<void> {
    await storage.write(APP_LANGUAGE, language);
    setTimeout(() => this.restart(), LANGUAGE_RESTART_DELAY_MS);
  }

  /** The app speaks the language of the user's account, also when it was changed elsewhere. Never fails. */
  async followAccountLanguage(): Promise<void> {
    if (this.store.userIsGuest || !this.store.language) {
      return;
    }
    const session = this.store.uniqueLocalId;
    try {
      const remembered = await getStoredAppLanguage();
      this.store.throwIfOtherUser(session);
      if (!remembered || remembered === this.store.language) {
        return;
      }
      if (remembered === UNKNOWN_LANGUAGE) {
        await storage.write(APP_LANGUAGE, this.store.language);
      } else {
        await this.restartInLanguage(this.store.language);
      }
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  /**
   * Restarts the app, in another language or time zone. Waits for what the restart would interrupt: a sign-in by a link
   * that works only once, the navigation to a link's target, a call and its feedback, and the save of a setting.
   */
  async restart(): Promise<void> {
    const { callsStore, navigationStore } = this.stores;
    const isFree = () =>
      (this.store.loginStatus !== LoginStatus.LOGGED_IN || navigationStore.hasArrived) &&
      !callsStore.isCallHere &&
      !navigationStore.isOneOfCallsView;
    do {
      await when(isFree);
      // Android can't restart an app in the background.
      await whenInFront();
      await settingsSaved();
      await sessionSaved();
    } while (!isFree());
    await appRestart.restart();
  }

  resetState(): void {}
}

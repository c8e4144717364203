/*
 * Lets the user turn chats and calls on or off for the one group named in the navigation
 * parameters. The model keeps no copy of the switches: it reads them from the user's global
 * presence, loaded when the screen is shown. A tap hands the saver a changed pair of channels, and
 * the saver is given the ways to read, store and send that pair.
 */
import { runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import type { Csg } from '../../people/groups/Csg';
import type { GlobalPresenceCsg } from '../../people/presence/GlobalPresenceCsg';
import { SettingSaver } from '../../people/user/SettingSaver';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

type Channel = 'calls' | 'chat';

/** Whether the user gets the chats and the calls of one customer-service group. */
export class CsgOptionsScreenModel extends NavigatingScreenModel<'csg'> {
  private readonly saver = new SettingSaver<Record<Channel, boolean>>({
    get: () => {
      const { calls, chat } = this.myCsgOptions;
      return { calls, chat };
    },
    set: (channels) =>
      runInAction(() => {
        // Object.assign changes the presence object in place and returns that same object. Setting
        // it in the map makes activeCsgs hold it under this group's key, whether or not it did
        // before.
        const options = Object.assign(this.myCsgOptions, channels);
        this.stores.userStore.person.globalPresence.activeCsgs.set(this.partialCsgJid, options);
      }),
    send: () => this.stores.userStore.person.updateGlobalPresence(),
  });

  protected override onShown(): void {
    this.loadUntilDone(() => this.stores.userStore.person.loadGlobalPresence());
  }

  /** Until then both switches would say "off". */
  get isLoaded(): boolean {
    return this.stores.userStore.person.globalPresence.loadState === LOAD_STATES.LOADED;
  }

  get csg(): Csg {
    return this.navigation.params.csg;
  }

  private get partialCsgJid(): string {
    return this.csg.partialCsgJid;
  }

  get myCsgOptions(): GlobalPresenceCsg {
    return this.stores.userStore.person.globalPresence.getPresenceByPartialCsgJid(this.partialCsgJid);
  }

  setCsgChat = (): Promise<void> => this.turn('chat');

  setCsgCalls = (): Promise<void> => this.turn('calls');

  private async turn(channel: Channel): Promise<void> {
    // With chat on and calls off, turn('chat') asks for chat off and passes calls on unchanged.
    const isOn = !this.myCsgOptions[channel];
    await this.saver.edit((channels) => ({ ...channels, [channel]: isOn }));
  }
}

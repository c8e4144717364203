import { runInAction } from 'mobx';
import { ScreenModel } from '../../app/ScreenModel';
import type { Csg } from '../../people/groups/Csg';
import type { GlobalPresenceCsg } from '../../people/presence/GlobalPresenceCsg';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

type Channel = 'calls' | 'chat';

/** Whether the user takes the chats and the calls of one customer-service group. */
export class CsgOptionsScreenModel extends ScreenModel {
  private readonly navigation: ScreenNavigation;
  /** Of each switch how often it was turned: a change that fails late says nothing about a newer one. */
  private readonly turns = { calls: 0, chat: 0 };

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  protected override onShown(): void {
    if (!this.csg) {
      // A restart of the app has forgotten the group.
      this.goBack();
    }
  }

  get csg(): Csg | undefined {
    return this.navigation.params.csg;
  }

  private get partialCsgJid(): string {
    return this.csg?.partialCsgJid ?? '';
  }

  get myCsgOptions(): GlobalPresenceCsg {
    return this.stores.userStore.person.globalPresence.getPresenceByPartialCsgJid(this.partialCsgJid);
  }

  setCsgChat = (): Promise<void> => this.turn('chat');

  setCsgCalls = (): Promise<void> => this.turn('calls');

  /** The switch shows at once what the user wants; when the service doesn't hear of it, it goes back. */
  private async turn(channel: Channel): Promise<void> {
    const { person } = this.stores.userStore;
    const turn = ++this.turns[channel];
    const isOn = !this.myCsgOptions[channel];
    this.set(channel, isOn);
    try {
      await person.updateGlobalPresence();
    } catch {
      if (turn === this.turns[channel]) {
        this.set(channel, !isOn);
      }
    }
  }

  private set(channel: Channel, isOn: boolean): void {
    runInAction(() => {
      const options = this.myCsgOptions;
      options[channel] = isOn;
      this.stores.userStore.person.globalPresence.activeCsgs.set(this.partialCsgJid, options);
    });
  }

  goBack = (): void => this.navigation.goBack();
}

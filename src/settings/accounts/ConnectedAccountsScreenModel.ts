/*
 * Loads the user's social accounts and connects or removes them. Facebook and Google go through
 * connectAt, which first asks the provider for an identity; LinkedIn goes through a dialog that
 * yields a code. Both ways end in connectSocialAccount, which updates the list. Whatever changes
 * accounts runs inside submit, which raises submitInProgress for that time and reports failures.
 * The provider names for labels and error texts come from nameOf.
 */
import type { Provider } from 'core-client';
import { runInAction } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { upperFirst } from '../../app/language/upperFirst';
import { ScreenModel } from '../../app/ScreenModel';
import type { SocialAccount } from '../../app/session/SocialAccount';
import {
  FACEBOOK,
  FACEBOOK_DEFAULT_SCOPES,
  GOOGLE,
  GOOGLE_CONFIGURATION,
  LINKEDIN,
} from '../../app/session/socialProviders';
import { observed } from '../../app/state/model';
import { type SocialIdentity, socialSignIn } from '../../platform/links/socialSignIn';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { connectedAccountsMessages as texts } from './texts';

/**
 * The handlers are arrow properties because the screen and the action sheets receive them detached
 * from the model; ordinary methods would lose their this.
 */
export class ConnectedAccountsScreenModel extends ScreenModel {
  @observed accessor loadState: LoadState = LOAD_STATES.NOT_LOADED;
  @observed accessor connectedAccounts: readonly SocialAccount[] = [];
  /** An account is being connected or removed. */
  @observed accessor submitInProgress = false;
  @observed accessor linkedInDialogVisible = false;

  protected override async onShown(): Promise<void> {
    try {
      this.connectedAccounts = await this.stores.userStore.getSocialAccounts();
    } catch (error) {
      handleApiError({ error });
    }
    // Set after a failure too: the error has been reported, and the page must leave its loading
    // state so that an account can still be connected.
    this.loadState = LOAD_STATES.LOADED;
  }

  onConnectedAccountPress = (account: SocialAccount): void =>
    showActionSheet([
      {
        text: intl.formatMessage(texts.removeAccount),
        callback: () => this.removeConnectedAccount(account),
      },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);

  /**
   * Facebook is offered only if the view settings don't hide it. LinkedIn's entry merely opens the
   * dialog, while the other two start the sign-in directly.
   */
  onConnectNewAccountPress = (): void => {
    const facebook = { text: nameOf(FACEBOOK), callback: () => void this.onConnectFacebookPress() };
    showActionSheet(
      [
        ...(this.stores.appViewSettingsStore.integrationFacebookHidden ? [] : [facebook]),
        { text: nameOf(GOOGLE), callback: () => void this.onConnectGooglePress() },
        { text: nameOf(LINKEDIN), callback: this.onConnectLinkedinPress },
        { text: intl.formatMessage(commonMessages.cancel), cancel: true },
      ],
      intl.formatMessage(texts.connectAccountHeader),
    );
  };

  onConnectFacebookPress = (): Promise<void> =>
    this.connectAt(FACEBOOK, () => socialSignIn.facebook(FACEBOOK_DEFAULT_SCOPES));

  onConnectGooglePress = (): Promise<void> =>
    this.connectAt(GOOGLE, () => socialSignIn.google(GOOGLE_CONFIGURATION));

  onConnectLinkedinPress = (): void => {
    this.linkedInDialogVisible = true;
  };

  onLinkedInDialogClose = (): void => {
    this.linkedInDialogVisible = false;
  };

  onLinkedInDialogError = (): void => {
    this.linkedInDialogVisible = false;
    handleApiError({ message: notConnected(LINKEDIN) });
  };

  /**
   * The code is first exchanged for a profile and token, then the account is connected with them.
   * Both calls run inside submit, so a failure of either gives the same message.
   */
  onLinkedInDialogSuccess = (code: string): Promise<void> => {
    this.linkedInDialogVisible = false;
    return this.submit(notConnected(LINKEDIN), async () => {
      const { profile, token } = await this.stores.notAuthorizedUserStore.getLinkedinUserProfile(code);
      await this.connectSocialAccount(LINKEDIN, token, profile.userId ?? '');
    });
  };

  /** The service disconnects all accounts at the provider, so it also says what is left. */
  removeConnectedAccount = (account: SocialAccount): Promise<void> => {
    const { userStore } = this.stores;
    const type = account.type ?? '';
    const failed = intl.formatMessage(texts.errorDisconnect, { accountType: nameOf(type) });
    return this.submit(failed, async () => {
      await userStore.disconnectSocialAccount(type);
      // The inner catch keeps a failed refresh from being reported as a failed removal. By then
      // the provider is disconnected, so the pressed account is just taken out of the list at
      // hand.
      this.connectedAccounts = await userStore
        .getSocialAccounts()
        .catch(() => this.connectedAccounts.filter((other) => other !== account));
    });
  };

  /**
   * Asking the provider happens outside submit, so the page shows no progress while the user is
   * still signing in there. Only the call to our own service counts as a submit.
   */
  private async connectAt(
    type: Provider,
    askProvider: () => Promise<SocialIdentity | undefined>,
  ): Promise<void> {
    let identity: SocialIdentity | undefined;
    try {
      identity = await askProvider();
    } catch {
      // What a provider's own kit says is meant for developers.
      handleApiError({ message: notConnected(type) });
    }
    // Empty when asking failed, which has been reported above, or when the provider gave no
    // identity; either way nothing is sent.
    if (identity) {
      const { accessToken, userId } = identity;
      await this.submit(notConnected(type), () => this.connectSocialAccount(type, accessToken, userId));
    }
  }

  /**
   * Adds the account, or replaces the entry with the same type and userId at its place. Connecting
   * 'alex' as Alex and then as Alexander leaves one entry, Alexander. The comparison uses the
   * account the service returned, not the arguments.
   */
  private async connectSocialAccount(type: Provider, token: string, userId: string): Promise<void> {
    const account = await this.stores.userStore.connectSocialAccount(type, token, userId);
    const isSame = (other: SocialAccount) => other.type === account.type && other.userId === account.userId;
    this.connectedAccounts = this.connectedAccounts.some(isSame)
      ? this.connectedAccounts.map((other) => (isSame(other) ? account : other))
      : [...this.connectedAccounts, account];
  }

  /**
   * Errors from change end here, so callers can drop the promise, and the flag is lowered after
   * success and failure alike. It is a plain boolean, so changes are meant to run one at a time.
   */
  private async submit(failureMessage: string, change: () => Promise<void>): Promise<void> {
    this.submitInProgress = true;
    try {
      await change();
    } catch (error) {
      handleApiError({ error, message: failureMessage });
    }
    runInAction(() => {
      this.submitInProgress = false;
    });
  }
}

const { facebook, google, linkedin, apple, twitter, instagram, weebly } = commonMessages;
/**
 * The property names become the keys that nameOf looks up, so each must equal the type string of
 * its provider.
 */
const providerNames = new Map(
  Object.entries({ facebook, google, linkedin, apple, twitter, instagram, weebly }),
);

/** A provider's name as people know it. */
export function nameOf(type: string): string {
  // A type outside the map still gets a label, made from the type itself by upperFirst.
  const name = providerNames.get(type);
  return name ? intl.formatMessage(name) : upperFirst(type);
}

function notConnected(type: Provider): string {
  return intl.formatMessage(texts.errorConnect, { accountType: nameOf(type) });
}

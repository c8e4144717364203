import { reaction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { askBeforeLosingUnsent } from '../../messaging/unsent/askBeforeLosingUnsent';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { CONVERSATION_MODE } from './conversationMode';
import { conversationsMessages } from './texts';

/** The conversations tab: the first screen after the sign-in. */
export class ConversationsScreenModel extends NavigatingScreenModel {
  /**
   * The value from when the screen was opened: after a sign-out the guest's screen is still visible while it closes.
   */
  readonly isGuest = this.stores.userStore.userIsGuest;

  protected override onShown(): void {
    const { navigationStore } = this.stores;
    this.untilGone(
      reaction(
        () => navigationStore.isRouteActive('Conversations'),
        (isActive) => isActive && this.askAgain(),
      ),
    );
  }

  /** Retry: the first download has failed for good, so that the list is empty. */
  private askAgain(): void {
    const { conversationsStore } = this.stores;
    if (!conversationsStore.initiallyLoaded && conversationsStore.state === LOAD_STATES.ERROR) {
      conversationsStore.getConversations();
    }
  }

  onSearchPress = (): void => this.navigation.navigate('GlobalSearch');

  showOptions = (): void =>
    showActionSheet([
      {
        text: intl.formatMessage(conversationsMessages.actionSheetNewChatOption),
        callback: this.newChatOptionPress,
      },
      {
        text: intl.formatMessage(conversationsMessages.actionSheetNewCallOption),
        callback: this.newCallOptionPress,
      },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);

  newChatOptionPress = (): void =>
    this.navigation.navigate('CreateConversation', {
      conversationMode: CONVERSATION_MODE.NEW_CHAT,
      transition: 'modal',
    });

  newCallOptionPress = (): void => this.navigation.navigate('CreateCall', { transition: 'modal' });

  /** Opens the sign-up for a guest, with their details filled in. */
  onSignButtonPress = (): void =>
    askBeforeLosingUnsent(() => {
      const { userStore } = this.stores;
      // Read before the sign-out, which resets them.
      const { guestUserInvitationParams } = userStore;
      userStore.logout();
      this.navigation.dispatch(resetAction(navigateAction('Initial', { guestUserInvitationParams })));
    });
}

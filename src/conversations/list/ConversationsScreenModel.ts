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

/** The conversations tab: the first screen of everybody who is signed in. */
export class ConversationsScreenModel extends NavigatingScreenModel {
  /** As it was when the screen came: a guest who signs out still sees the guest's screen leave. */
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

  /** The first download has failed for good, so that there is nothing to show yet. */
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

  /** Leads a guest to an account of their own, with what is known of them filled in. */
  onSignButtonPress = (): void =>
    askBeforeLosingUnsent(() => {
      const { userStore } = this.stores;
      // Signing out forgets them.
      const { guestUserInvitationParams } = userStore;
      userStore.logout();
      this.navigation.dispatch(resetAction(navigateAction('Initial', { guestUserInvitationParams })));
    });
}

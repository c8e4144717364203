/*
 * Holds the editable draft of a group's name and runs the group's actions: renaming, muting,
 * leaving and opening its member and subtopic screens. The draft starts as the saved name and then
 * follows the typing, so comparing the two tells whether something is unsaved. Failures of
 * renaming and muting go to handleApiError, while leaving is passed on to removeFromGroup, which
 * reports its own.
 */
import { handleApiError } from '../../app/errors/apiErrors';
import { observed } from '../../app/state/model';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { GroupScreenModel } from './GroupScreenModel';
import { removeFromGroup } from './removeFromGroup';

/** A group's name, and the actions for the group. */
export class GroupDetailsScreenModel extends GroupScreenModel {
  /** The name in the field. It doesn't follow changes that others make meanwhile. */
  @observed accessor groupName: string;
  @observed accessor confirmLeaveConversationDialogVisible = false;

  constructor(navigation: ScreenNavigation<'conversation'>) {
    super(navigation);
    // The base constructor must run first, since savedName reads the conversation through
    // this.navigation.
    this.groupName = this.savedName;
  }

  /**
   * Read afresh from the conversation, so a successful rename makes it equal to the draft.
   */
  private get savedName(): string {
    return this.conversation.roomInfo.configuration.roomname ?? '';
  }

  protected override onShown(): void {
    const { conversationsStore } = this.stores;
    conversationsStore.initializeSubTopicsMuteSettingsForGroupConversation(this.conversation);
  }

  protected override get entered() {
    return this.groupName;
  }

  override get isUnfinished(): boolean {
    return super.isUnfinished && this.groupName !== this.savedName;
  }

  get isGuest(): boolean {
    return this.stores.userStore.userIsGuest;
  }

  /** Only one other member would be left, so the group is closed instead. */
  get isCloseMode(): boolean {
    const { jid } = this.stores.userStore;
    // The user is left out of the count: three members give 2 others, so leaving is possible,
    // while two members give 1, so the group is closed.
    return this.conversation.usersInGroup.filter((member) => member.jid !== jid).length <= 1;
  }

  onGroupTextChange = (text: string): void => {
    this.groupName = text;
  };

  changeGroupName = async (): Promise<void> => {
    try {
      // Awaited inside the try, or a rejection would escape the catch. groupName isn't reset on
      // failure, so the typed text can be sent again.
      await this.conversation.renameGroup(this.groupName);
    } catch (error) {
      handleApiError({ error });
    }
  };

  onOptionMembersPress = (): void =>
    this.navigation.navigate('GroupMembers', { conversation: this.conversation });

  onOptionSubtopicsPress = (): void =>
    this.navigation.navigate('SubConversations', { conversation: this.conversation });

  /** Not an optimistic update: after a failure the switch simply stays. */
  onMuteConversationToggle = (): Promise<void> =>
    this.stores.conversationsStore
      .toggleMuteConversation(this.conversation)
      .catch((error) => void handleApiError({ error }));

  onLeaveConversationPress = (): void => {
    this.confirmLeaveConversationDialogVisible = true;
  };

  closeConfirmLeaveConversationDialog = (): void => {
    this.confirmLeaveConversationDialogVisible = false;
  };

  onConfirmLeaveConversationPress = (): Promise<void> =>
    removeFromGroup(this.conversation, this.stores.userStore.jid, this.navigation);
}

import { handleApiError } from '../../app/errors/apiErrors';
import { observed } from '../../app/state/model';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { GroupScreenModel } from './GroupScreenModel';
import { removeFromGroup } from './removeFromGroup';

/** A group's name, and what the user can do with the group. */
export class GroupDetailsScreenModel extends GroupScreenModel {
  /** As it is typed: a name that somebody else gives the group meanwhile doesn't change it. */
  @observed accessor groupName: string;
  @observed accessor confirmLeaveConversationDialogVisible = false;

  constructor(navigation: ScreenNavigation<'conversation'>) {
    super(navigation);
    this.groupName = this.conversation.roomInfo.configuration.roomname ?? '';
  }

  protected override onShown(): void {
    const { conversationsStore } = this.stores;
    conversationsStore.initializeSubTopicsMuteSettingsForGroupConversation(this.conversation);
  }

  get isGuest(): boolean {
    return this.stores.userStore.userIsGuest;
  }

  /** There is nobody but one other, who would be left alone. */
  get isCloseMode(): boolean {
    const { jid } = this.stores.userStore;
    return this.conversation.usersInGroup.filter((member) => member.jid !== jid).length <= 1;
  }

  onGroupTextChange = (text: string): void => {
    this.groupName = text;
  };

  changeGroupName = async (): Promise<void> => {
    try {
      await this.conversation.renameGroup(this.groupName);
    } catch (error) {
      handleApiError({ error });
    }
  };

  onOptionMembersPress = (): void =>
    this.navigation.navigate('GroupMembers', { conversation: this.conversation });

  onOptionSubtopicsPress = (): void =>
    this.navigation.navigate('SubConversations', { conversation: this.conversation });

  /** The switch follows the group, so it stays as it is when that fails. */
  onMuteConversationToggle = (): void => {
    this.stores.conversationsStore
      .toggleMuteConversation(this.conversation)
      .catch((error) => handleApiError({ error, errorHandled: true }));
  };

  onLeaveConversationPress = (): void => {
    this.confirmLeaveConversationDialogVisible = true;
  };

  closeConfirmLeaveConversationDialog = (): void => {
    this.confirmLeaveConversationDialogVisible = false;
  };

  onConfirmLeaveConversationPress = (): Promise<void> =>
    removeFromGroup(this.conversation, this.stores.userStore.jid, this.navigation);
}

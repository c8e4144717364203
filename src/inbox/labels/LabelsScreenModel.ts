import type { Id } from 'core-client';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { emptyMap, observed } from '../../app/state/model';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { LabelType } from './LabelType';

/** Adds labels to a conversation or to one of its messages, and removes them. */
export class LabelsScreenModel extends NavigatingScreenModel {
  /** Shows the user's own labels instead of the team's. */
  @observed private accessor isPrivateTab = false;
  /** Race: label types that are being added or removed. A second tap would do the opposite. */
  private readonly busyTypes = emptyMap<true>();

  protected override onShown(): void {
    // Until the answer comes, the lists show the known label types.
    this.loadUntilDone(() => this.stores.labelStore.getLabelTypes('', true));
  }

  get isLoading(): boolean {
    return this.stores.labelStore.labelTypesLoadState === LOAD_STATES.LOADING;
  }

  get hasFailed(): boolean {
    return this.stores.labelStore.labelTypesLoadState === LOAD_STATES.ERROR;
  }

  getLabelTypes(isPrivate: boolean): LabelType[] {
    return this.stores.labelStore.labelTypesArray.filter((type) => type.private === isPrivate);
  }

  // The conversation or message

  private get conversation(): AnyConversation | null | undefined {
    const { navigation } = this;
    return (
      navigation.original('conversation') ??
      navigation.original('csgConversation') ??
      navigation.original('subConversation')
    );
  }

  private get target() {
    return this.navigation.params.message ?? this.conversation;
  }

  isSelected(labelTypeId: Id): boolean {
    return !!this.target?.isLabelTypeSelected(labelTypeId);
  }

  async toggle(labelTypeId: Id): Promise<void> {
    const { conversation, target } = this;
    if (!conversation || !target || this.busyTypes.has(labelTypeId)) {
      return;
    }
    this.busyTypes.set(labelTypeId, true);
    try {
      await (target.isLabelTypeSelected(labelTypeId)
        ? target.removeLabel(conversation, labelTypeId)
        : target.addLabel(conversation, labelTypeId));
    } catch (error) {
      handleApiError({ error });
    } finally {
      this.busyTypes.delete(labelTypeId);
    }
  }

  // Label types

  /** Only admins create the team's label types. */
  get showCreateButton(): boolean {
    return this.stores.userStore.isAdmin || this.isPrivateTab;
  }

  onTabChange = (index: number): void => {
    this.isPrivateTab = index === 1;
  };

  onNewLabelPress = (): void =>
    this.navigation.navigate('LabelEdit', { transition: 'modal', isPrivate: this.isPrivateTab });

  onEditPress(labelType: LabelType): void {
    this.navigation.navigate('LabelEdit', { transition: 'modal', labelType });
  }
}

import type { Id } from 'core-client';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { emptyMap, observed } from '../../app/state/model';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { LabelType } from './LabelType';

/** Puts labels on a conversation, or on one of its messages, and takes them off. */
export class LabelsScreenModel extends NavigatingScreenModel {
  /** The user's own labels, and not those of the team. */
  @observed private accessor isPrivateTab = false;
  /** Label types that are just being put on or taken off: a second tap would be one for the other. */
  private readonly busyTypes = emptyMap<true>();

  protected override onShown(): void {
    // Until there is an answer the lists show what is known.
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

  // What is labelled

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

  /** The team's own are made by its admins. */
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

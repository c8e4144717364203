import type { Id, LabelIds } from 'core-client';
import { action } from 'mobx';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { LabelType } from '../../inbox/labels/LabelType';

/** A message or conversation that carries labels. */
export abstract class LabelledModel extends StoreAwareModel {
  abstract selectedLabelIds: readonly Id[];

  /** A field that is `told` has changed. */
  abstract noteChange(): void;

  get selectedLabelTypes(): LabelType[] {
    const { labelStore } = this.stores;
    return this.selectedLabelIds.flatMap((labelId) => labelStore.getTypeOfLabel(labelId) ?? []);
  }

  get selectedLabelTypeIds(): Id[] {
    return this.selectedLabelTypes.map(({ id }) => id);
  }

  isLabelTypeSelected(labelTypeId: Id): boolean {
    return this.selectedLabelTypeIds.includes(labelTypeId);
  }

  @action
  setLabels(labelIds: readonly Id[] = []): void {
    this.selectedLabelIds = [...new Set([...this.selectedLabelIds, ...labelIds])];
  }

  /** The same for a service's record, which holds them as one text. */
  protected setLabelsFromRecord(labels: LabelIds | undefined): void {
    if (labels) {
      this.setLabels(labels.split(','));
    }
  }

  @action
  protected addLabelId(labelId: Id): void {
    if (!this.selectedLabelIds.includes(labelId)) {
      this.selectedLabelIds = [...this.selectedLabelIds, labelId];
    }
  }

  @action
  protected dropLabelId(labelId: Id): void {
    this.selectedLabelIds = this.selectedLabelIds.filter((id) => id !== labelId);
  }

  /** This model's own label of a type. */
  protected labelIdOfType(labelTypeId: Id): Id | undefined {
    return this.stores.labelStore
      .getLabelIdsByLabelTypeId(labelTypeId)
      .find((labelId) => this.selectedLabelIds.includes(labelId));
  }
}

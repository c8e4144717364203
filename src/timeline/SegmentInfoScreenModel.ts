/*
 * Takes the segment from the navigation's params and, once shown, looks up the label types for its
 * ids. The labels appear together, when the last lookup has settled, and then the loading flag
 * goes down.
 */
import { observed } from '../app/state/model';
import type { LabelType } from '../inbox/labels/LabelType';
import { NavigatingScreenModel } from '../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import type { ConversationSegment } from './ConversationSegment';

export class SegmentInfoScreenModel extends NavigatingScreenModel<'segment'> {
  readonly segment: ConversationSegment;
  @observed accessor loadingData = true;
  @observed accessor segmentLabels: readonly LabelType[] = [];

  constructor(navigation: ScreenNavigation<'segment'>) {
    super(navigation);
    this.segment = navigation.params.segment;
  }

  protected override onShown(): void {
    this.getSegmentLabelsData(this.segment);
  }

  /** A deleted label type is left out. */
  private async getSegmentLabelsData({ labels }: ConversationSegment): Promise<void> {
    const { labelStore } = this.stores;
    // The result keeps the order of the ids. Each lookup catches its own failure, since one
    // rejection would make `Promise.all` reject and leave `loadingData` true.
    const found = await Promise.all(
      labels.map((id) => labelStore.getLabelTypeById(id).catch(() => undefined)),
    );
    this.segmentLabels = found.filter((labelType) => labelType !== undefined);
    this.loadingData = false;
  }
}

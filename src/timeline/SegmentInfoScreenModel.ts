import { observed } from '../app/state/model';
import type { LabelType } from '../inbox/labels/LabelType';
import { NavigatingScreenModel } from '../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import type { ConversationSegment } from './ConversationSegment';

export class SegmentInfoScreenModel extends NavigatingScreenModel {
  /** Nothing when the app has been restarted since. */
  readonly segment: ConversationSegment | undefined;
  @observed accessor loadingData = true;
  @observed accessor segmentLabels: readonly LabelType[] = [];

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.segment = navigation.params.segment;
  }

  protected override onShown(): void {
    if (this.segment) {
      this.getSegmentLabelsData(this.segment);
    } else {
      this.goBack();
    }
  }

  /** A label type that is gone costs only itself. */
  private async getSegmentLabelsData({ labels }: ConversationSegment): Promise<void> {
    const { labelStore } = this.stores;
    const found = await Promise.all(
      labels.map((id) => labelStore.getLabelTypeById(id).catch(() => undefined)),
    );
    this.segmentLabels = found.filter((labelType) => labelType !== undefined);
    this.loadingData = false;
  }
}

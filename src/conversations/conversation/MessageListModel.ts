import type { Id } from 'core-client';
import { action } from 'mobx';
import { DeviceEventEmitter } from 'react-native';
import { ScreenModel } from '../../app/ScreenModel';
import { emptyMap, observed } from '../../app/state/model';
import { TEXT_VIEW_WIDTH_CHANGED, type TextViewWidth } from '../messages/MeasuredTextView';
import { getMessageSelection } from './messageSelection';

/** Which message was tapped, and where in its group it stands. */
export interface MessageTap {
  selectedMessageId: Id;
  firstMessageInGroup: boolean;
  lastMessageInGroup: boolean;
}

/** Which message of a list shows more than the others, and how wide their texts are. */
export class MessageListModel extends ScreenModel {
  @observed private accessor single: Id | undefined;
  @observed private accessor double: Id | undefined;
  /** By archive id. */
  readonly messageTextWidths = emptyMap<number>();

  get singleSelectedMessageId(): Id | undefined {
    return this.double ? undefined : this.single;
  }

  get doubleSelectedMessageId(): Id | undefined {
    return this.double;
  }

  protected override onShown(): void {
    const listener = DeviceEventEmitter.addListener(TEXT_VIEW_WIDTH_CHANGED, this.handleTextViewWidthChange);
    this.untilGone(() => listener.remove());
  }

  private handleTextViewWidthChange = action(({ messageId, width }: TextViewWidth): void => {
    this.messageTextWidths.set(messageId, width);
  });

  handleSelectMessage = action(({ selectedMessageId, firstMessageInGroup }: MessageTap): void => {
    const { single, double } = getMessageSelection({
      selectedMessageId,
      isFirstMessageInGroup: firstMessageInGroup,
      currentSingleSelected: this.single,
      currentDoubleSelected: this.double,
    });
    this.single = single;
    this.double = double;
  });
}

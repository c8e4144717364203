/*
 * Keeps two pieces of state that MessageItem reads for each row: which message is selected, singly
 * or doubly, and how wide the message texts were measured. Taps come in through
 * handleSelectMessage, widths through a device-wide event while the screen is there.
 */
import type { Id } from 'core-client';
import { action } from 'mobx';
import { DeviceEventEmitter } from 'react-native';
import { ScreenModel } from '../../app/ScreenModel';
import { emptyMap, observed } from '../../app/state/model';
import { TEXT_VIEW_WIDTH_CHANGED, type TextViewWidth } from '../messages/MeasuredTextView';
import { getMessageSelection } from './messageSelection';

/** The tapped message, and its place in its group. */
export interface MessageTap {
  selectedMessageId: Id;
  firstMessageInGroup: boolean;
  lastMessageInGroup: boolean;
}

/** The selected message of a list, and the measured widths of its texts. */
export class MessageListModel extends ScreenModel {
  @observed private accessor single: Id | undefined;
  @observed private accessor double: Id | undefined;
  /** By archive id. */
  readonly messageTextWidths = emptyMap<number>();

  /**
   * A double selection hides the single one, so a message never counts as both.
   */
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

  /**
   * MessageItem looks widths up by archive id, so the event's messageId has to be that same id.
   */
  private handleTextViewWidthChange = action(({ messageId, width }: TextViewWidth): void => {
    this.messageTextWidths.set(messageId, width);
  });

  handleSelectMessage = action(({ selectedMessageId, firstMessageInGroup }: MessageTap): void => {
    // The next state depends on both current values, so both are read before either is
    // overwritten.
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

import type { Id } from 'core-client';

interface Tap {
  selectedMessageId: Id;
  isFirstMessageInGroup: boolean;
  currentSingleSelected: Id | undefined;
  currentDoubleSelected: Id | undefined;
}

export interface SelectionPair {
  single: Id | undefined;
  /** Set together with `single`, to the same message. */
  double: Id | undefined;
}

/**
 * The selection after a tap on a message. The first tap shows its time, the second who has read it, the third nothing.
 * The first message of a group always shows its time, so there the first tap counts as the second.
 */
export function getMessageSelection({
  selectedMessageId,
  isFirstMessageInGroup,
  currentSingleSelected,
  currentDoubleSelected,
}: Tap): SelectionPair {
  const isSelected = selectedMessageId === currentSingleSelected;
  if (isSelected && currentDoubleSelected) {
    return { single: undefined, double: undefined };
  }
  const isDouble = isSelected || isFirstMessageInGroup;
  return { single: selectedMessageId, double: isDouble ? selectedMessageId : undefined };
}

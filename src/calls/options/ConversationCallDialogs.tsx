/*
 * Chooses the call dialog by the kind of conversation. A one-to-one conversation gets the options
 * for its recipient, and a group gets its own options sheet plus the dialog with joining info. The
 * opener controls the options through `visible` and `onClose`, while the joining info has its own
 * state here.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ConferenceJoinInfoDialog } from '../joinInfo/ConferenceJoinInfoDialog';
import { CallOptionsDialog } from './CallOptionsDialog';
import { GroupCallOptionsDialog } from './GroupCallOptionsDialog';

interface ConversationCallDialogsProps {
  conversation: Conversation;
  navigate: ScreenNavigation['navigate'];
  visible: boolean;
  onClose: () => void;
}

/** What the call button of a conversation opens: the ways to call the other one, or the whole group. */
export const ConversationCallDialogs = observer((props: ConversationCallDialogsProps) => {
  const { conversation, navigate, visible, onClose } = props;
  // Called before the early return, since React needs the same hooks in the same order on every
  // rendering.
  const [isJoinInfoVisible, setJoinInfoVisible] = useState(false);
  if (!conversation.isGroup) {
    return (
      <CallOptionsDialog
        person={conversation.recipient}
        navigate={navigate}
        visible={visible}
        onClose={onClose}
      />
    );
  }
  // The sheet is hidden through its opener and the info shown through local state, so the info
  // stays up once `visible` has become false.
  const showJoinInfo = () => {
    onClose();
    setJoinInfoVisible(true);
  };
  return (
    <>
      <GroupCallOptionsDialog
        conversation={conversation}
        navigate={navigate}
        visible={visible}
        onClose={onClose}
        onJoinInfoPress={showJoinInfo}
      />
      <ConferenceJoinInfoDialog
        conversationId={conversation.id}
        visible={isJoinInfoVisible}
        onClose={() => setJoinInfoVisible(false)}
      />
    </>
  );
});

import { fireEvent, screen } from '@testing-library/react-native';
import { Conversation } from '../../messaging/conversations/Conversation';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { draw } from '../../testing/draw';
import { ME, messageAt, setPeople } from '../../testing/people';
import { SubConversationMessageItem } from './SubConversationMessageItem';

test('a failed reply says so, and a tap retries it', async () => {
  setPeople({
    datesStore: {},
    imagesStore: { getAvatar: () => ({}), resolveAvatar() {} },
  });
  const conversation = new Conversation();
  const resend = jest.spyOn(conversation, 'resendMessage').mockResolvedValue();
  const message = messageAt(1, { from: ME, acknowledgedStatus: AckStatus.ACKNOWLEDGE_TIME_OUT });
  await draw(
    <SubConversationMessageItem
      conversation={conversation}
      message={message}
      person={message.messageAuthor}
      date={message.timestamp}
      isFirstMessage={false}
    />,
  );
  await fireEvent.press(screen.getByText("Couldn't send the message"));
  expect(resend).toHaveBeenCalledWith('m1');
});

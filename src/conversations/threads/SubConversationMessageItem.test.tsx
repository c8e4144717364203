/*
 * Draws single messages of a subtopic and checks two things a reader relies on: a failed reply can
 * be retried by a tap, and the copied opening message shows the time of the original.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { getDisplayDateAndTime } from '../../app/dates/dateHelpers';
import { Conversation } from '../../messaging/conversations/Conversation';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { idOfCopy } from '../../messaging/messages/answeredCopy';
import type { Message } from '../../messaging/messages/Message';
import { draw } from '../../testing/draw';
import { ME, messageAt, setPeople } from '../../testing/people';
import { SubConversationMessageItem } from './SubConversationMessageItem';

/**
 * A real conversation, so that its resendMessage can be spied on.
 */
const conversation = new Conversation();

// The avatar needs stores to get its picture from; these stubs supply an empty one.
beforeEach(() =>
  setPeople({
    datesStore: {},
    imagesStore: { getAvatar: () => ({}), resolveAvatar() {} },
  }),
);

const drawItem = (message: Message) =>
  draw(
    <SubConversationMessageItem
      conversation={conversation}
      message={message}
      person={message.messageAuthor}
      date={message.timestamp}
      isFirstMessage={false}
    />,
  );

test('a failed reply says so, and a tap retries it', async () => {
  // Replaced by a stub that resolves, so the tap sends nothing.
  const resend = jest.spyOn(conversation, 'resendMessage').mockResolvedValue();
  const message = messageAt(1, { from: ME, acknowledgedStatus: AckStatus.ACKNOWLEDGE_TIME_OUT });
  await drawItem(message);
  await fireEvent.press(screen.getByText("Couldn't send the message"));
  expect(resend).toHaveBeenCalledWith('m1');
});

test('the message that is answered keeps its time', async () => {
  const answered = messageAt(1);
  // The copy is made at 86,400 and the original at 1. The date prop carries the copy's own time,
  // so the original's can only come from the message id.
  await drawItem(messageAt(86_400, { messageId: idOfCopy(answered) }));
  // getByText throws if nothing matches, and so serves as the assertion.
  screen.getByText(getDisplayDateAndTime(answered.timestamp!));
});

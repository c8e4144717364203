/*
 * Presses through the bar's tabs with the third one selected and checks which calls reach the
 * stores, then how the unread counts are drawn.
 */
import { render, screen, userEvent } from '@testing-library/react-native';
import { IntlProvider } from 'react-intl';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { setStores } from '../../testing/stores';
import { MainBar } from './MainBar';

const goBackOrNavigateTo = jest.fn();
/**
 * Fails on purpose: the bar drops this error, and the way to the notifications must open all the
 * same.
 */
const markConversationAsRead = jest.fn(() => Promise.reject(new Error()));
setStores({
  navigationStore: { goBackOrNavigateTo },
  notificationsStore: { markConversationAsRead },
});

const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, bottom: 34, left: 0, right: 0 },
};

test('leads from tab to tab and tells what is unread', async () => {
  await render(
    <IntlProvider locale="en">
      <SafeAreaProvider initialMetrics={phone}>
        <MainBar
          selectedTabIndex={2}
          unreadNotifications={1234}
          unreadCsgConversations={0}
          unreadConversations={3}
        />
      </SafeAreaProvider>
    </IntlProvider>,
  );
  const press = (name: string) => userEvent.press(screen.getByRole('tab', { name }));

  await press('Conversations, 3 unread');
  // Index 2 is the selected tab itself, so the press returns before it reaches a store.
  expect(goBackOrNavigateTo).not.toHaveBeenCalled();
  await press('People');
  expect(goBackOrNavigateTo).toHaveBeenLastCalledWith('People', { transition: 'slide-to-left' });
  expect(markConversationAsRead).not.toHaveBeenCalled();
  await press('Notifications, 1234 unread');
  // The props still say 2, so index 0 lies to the left.
  expect(goBackOrNavigateTo).toHaveBeenLastCalledWith('Notifications', { transition: 'slide-to-right' });
  expect(markConversationAsRead).toHaveBeenCalled();

  // Badges are hidden from screen readers, so the query must include hidden elements.
  expect(screen.getByText('1234', { includeHiddenElements: true })).toBeTruthy();
  expect(screen.queryByText('0', { includeHiddenElements: true })).toBeNull();
});

/**
 * Checks that `getShown` finds the conversation's link wherever the system has put it. In
 * `mockShown` it stands in the identifier's encoded `tag`, in the trigger's `payload`, or in the
 * content's `data`.
 */
const link = 'messages/csg/anna@csg.example';
const data = { 'android-link': link };

/** As each system's native code tells of the same push in its tray, and of a notification of the app's own. */
const mockShown = [
  {
    identifier: `expo-notifications://foreign_notifications?tag=${encodeURIComponent(link)}&id=0`,
    content: { title: 'Anna', body: 'Hi', data: { 'android.title': 'Anna' } },
    trigger: null,
  },
  { identifier: 'A1', content: { title: 'Anna', body: 'Hi' }, trigger: { type: 'push', payload: data } },
  { identifier: 'message_1', content: { title: 'Anna', body: 'Hi', data }, trigger: null },
];
jest.mock('expo-notifications', () => ({
  setNotificationHandler() {},
  getPresentedNotificationsAsync: async () => mockShown.map((request) => ({ request })),
}));

const { systemNotifications } =
  jest.requireActual<typeof import('./systemNotifications')>('./systemNotifications');

test('whatever stands in the tray tells which conversation it is about, also what Android has shown by itself', async () => {
  // The identifier must come back unchanged as the id. The payload may hold more than the link, as
  // the first one's data has a title, too.
  const expected = mockShown.map(({ identifier }) => ({
    id: identifier,
    title: 'Anna',
    text: 'Hi',
    payload: expect.objectContaining(data),
  }));
  expect(await systemNotifications.getShown()).toEqual(expected);
});

/*
 * Runs the call list's model against the started app, with only the chat client's recent calls
 * replaced. It checks order, duplicates, unknown parties and a first load that fails.
 */
import { waitFor } from '@testing-library/react-native';
import type { RecentCall } from 'core-client';
import { when } from 'mobx';
import { getChatClient } from '../../app/session/coreClient';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../../testing/app';
import { CreateCallScreenModel } from './CreateCallScreenModel';

/**
 * Does nothing until the screen is shown, so the cleanup also works when the test fails earlier.
 */
let close = () => {};
afterEach(() => close());

test('the last calls are listed, each party once, also customers whom the app has not met', async () => {
  const { participantsStore, peopleStore, userStore } = await startApp();
  await signIn('agent@example.com');
  const findCustomer = () =>
    [...participantsStore.participants.values()].find(({ canBeCalled }) => canBeCalled);
  // Both lists must be there before a colleague and a customer can be picked.
  await when(() => peopleStore.isLoaded && !!findCustomer());
  const customer = findCustomer();
  const [colleague] = peopleStore.peopleWithoutMe;
  const me = userStore.jid;
  const chat = await getChatClient();
  const call = (from: string, to: string, data: object = {}): RecentCall => ({
    from: { bare: from },
    to: { bare: to },
    data: { call_timestamp: new Date(), ...data },
  });
  const phone = chat.getPhoneNumberJid('+46701740123');
  jest
    .spyOn(chat, 'getRecentCalls')
    .mockRejectedValueOnce(new Error('not now'))
    .mockResolvedValue([
      call(me, customer!.jid!),
      call(me, phone, { to_number: '+46701740123' }),
      call(colleague!.jid!, me),
      call(me, colleague!.jid!),
      call(phone, me, { from_number: '+46701740123' }),
      call('nobody@chat.example', me),
    ]);
  // From here on the customer must be found anew by jid. `customer` still holds the object with
  // the expected name.
  participantsStore.resetState();

  const screen = new CreateCallScreenModel({} as ScreenNavigation);
  close = screen.show();
  await waitFor(
    () => {
      const recent = screen.callEntries.filter(({ callDate }) => callDate);
      // Six calls give three rows: the second calls with the phone and the colleague are dropped,
      // and so is the unknown address.
      expect(recent.map(({ name }) => name)).toEqual([customer!.name, '+46701740123', colleague!.name]);
      expect(recent.map((entry) => screen.canCall(entry))).toEqual([true, true, true]);
    },
    { timeout: 10_000 },
  );
});

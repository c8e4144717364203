/*
 * Checks how rows present themselves to screen readers and which presses they pass on. Roles,
 * names and states are read through the accessibility queries, so a row that looks right but is
 * announced wrongly fails here.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { Contact } from '../../people/contacts/Contact';
import type { Person } from '../../people/team/Person';
import { draw } from '../../testing/draw';
import { setStores } from '../../testing/stores';
import { ListRow } from './ListRow';
import { PersonListRow } from './PersonListRow';

const ann = { name: 'ann lee', avatar: 'ann', jid: '1@users.example', presenceStatus: 'away' } as Person;

beforeEach(() => {
  setStores({ imagesStore: { getAvatar: () => ({}), resolveAvatar() {} } });
});

// Props, then the role and the state they must lead to. The radio row gets no `checked` and has to
// report false, not leave the state out.
test.each([
  [{}, 'button', {}],
  [{ switchable: true, checked: true }, 'switch', { checked: true }],
  [{ selectable: 'check' }, 'radio', { checked: false }],
  [{ selectable: 'many', checked: true }, 'checkbox', { checked: true }],
] as const)('a row with %j is a %s', async (props, role, state) => {
  const onPress = jest.fn();
  await draw(<ListRow text="Row" onPress={onPress} {...props} />);
  // The query throws unless role, name and state all match, so finding the row is already a check.
  await fireEvent.press(screen.getByRole(role, { name: 'Row', ...state }));
  expect(onPress).toHaveBeenCalledTimes(1);

  // The same mock is kept, so a count that is still 1 shows that the disabled row ignored the
  // press.
  await screen.rerender(<ListRow text="Row" onPress={onPress} disabled {...props} />);
  await fireEvent.press(screen.getByText('Row'));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('a person’s row has the name and the buttons that the list wants', async () => {
  const pressed: string[] = [];
  const press = (what: string) => () => pressed.push(what);
  await draw(
    <PersonListRow
      person={ann}
      showLetter
      useLetterPadding
      subText="Sales"
      isGuest
      onPress={press('row')}
      onVideoPress={press('video')}
      onMutePress={press('mute')}
    />,
  );
  expect(screen.getAllByText('A', { includeHiddenElements: true })).toHaveLength(2);
  // Screen readers are told neither letter, but what the dot means.
  expect(screen.queryByText('A')).toBeNull();
  screen.getByLabelText('ann lee, Away');
  screen.getByText('GUEST');
  // With `isGuest` the GUEST mark is shown and the `subText` passed above isn't.
  expect(screen.queryByText('Sales')).toBeNull();
  expect(screen.getAllByRole('button')).toHaveLength(3);
  await fireEvent.press(screen.getByLabelText('Mute, ann lee'));
  await fireEvent.press(screen.getByText('ann lee'));
  // The exact list also proves that a press on the mute button doesn't reach the row around it.
  expect(pressed).toEqual(['mute', 'row']);

  await screen.rerender(<PersonListRow person={ann} optionalPersonName="Boss" showLetter useLetterPadding />);
  screen.getByText('Boss');
  expect(screen.queryByText('ann lee')).toBeNull();
});

test('fallback: a contact without a name is shown with their number', async () => {
  // A real `Contact`, because its fallback to the number is what is tested; a plain object like
  // `ann` would have none.
  const contact = Object.assign(new Contact(), { phones: [{ number: '08-2' }] });
  await draw(<PersonListRow person={contact} showLetter={false} useLetterPadding={false} />);
  screen.getByText('08-2');
});

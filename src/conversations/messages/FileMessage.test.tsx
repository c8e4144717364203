/*
 * Draws `ImageMessage` with made-up file references and checks which form comes out: a card, a
 * placeholder without a link, or a scaled picture. The cards are reached through `ImageMessage`
 * too, which hands files without picture dimensions to `FileMessage`. Taps are checked on the mock
 * of `openUrl`.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { FileReference } from '../../messaging/files/FileReference';
import { openUrl } from '../../platform/links/__mocks__/openUrl';
import { draw } from '../../testing/draw';
import { ImageMessage } from './ImageMessage';

/**
 * The fields of a test come last and so replace the defaults, which give no `originalResolution`
 * and thus lead to a card.
 */
const file = (fields: ConstructorParameters<typeof FileReference>[0]) =>
  new FileReference({ url: 'https://files/full', name: 'a', extension: 'png', size: 12, ...fields });

// "100%.ps" is no valid percent-encoding, so its name must be shown as it stands. The badge keeps
// four letters: "markdown" becomes "MARK".
test.each([
  ['Price%20list.markdown', 'markdown', 'Price list.markdown', 'MARK'],
  ['100%.ps', 'ps', '100%.ps', 'PS'],
])('%s is a card', async (name, extension, shownName, badge) => {
  await draw(<ImageMessage fileReference={file({ name, extension, size: 204800 })} />);
  screen.getByText(badge);
  screen.getByText('204800');
  await fireEvent.press(screen.getByText(shownName));
  expect(openUrl).toHaveBeenLastCalledWith('https://files/full');
});

test('a file without an address yet can’t be read or opened', async () => {
  await draw(<ImageMessage fileReference={file({ url: '' })} />);
  expect(screen.queryByText('a')).toBeNull();
  // This file has an address and a resolution, so `RESEND` alone must hold back the link.
  await draw(<ImageMessage ack="RESEND" fileReference={file({ originalResolution: '20x10' })} />);
  expect(screen.queryByRole('link')).toBeNull();
});

// The width 271 is what a frame of 375 leaves beside the 104 of `ROOM_BESIDE`. 2000x1000 shrinks
// by 271/2000 to 271x135.5, and 592x296 by 271/592 to the same size, while 200x100 fits and is not
// enlarged.
test.each([
  ['2000x1000', {}, 'https://files/full', 271, 135.5],
  ['200x100', {}, 'https://files/full', 200, 100],
  ['2000x1000', { '592x296': 'https://files/small' }, 'https://files/small', 271, 135.5],
])('a picture of %s, with the forms %j', async (originalResolution, resolutions, uri, width, height) => {
  await draw(<ImageMessage fileReference={file({ originalResolution, resolutions })} />);
  const link = screen.getByRole('link', { name: 'a' });
  const picture = link.children[0] as typeof link;
  expect(picture.props.source).toMatchObject(Array.isArray(picture.props.source) ? [{ uri }] : { uri });
  expect(StyleSheet.flatten(picture.props.style)).toMatchObject({ width, height });
  // Even when the small form is drawn, a tap opens the full one.
  await fireEvent.press(link);
  expect(openUrl).toHaveBeenLastCalledWith('https://files/full');
});

/*
 * Checks on a started app with a signed-in user that leaving the screen stops the greeting and
 * releases its sound.
 */
import { when } from 'mobx';
import { openedSounds } from '../../../platform/media/__mocks__/sound';
import { signIn, startApp } from '../../../testing/app';
import { VoicemailScreenModel } from './VoicemailScreenModel';

test('the greeting is silent once its screen is left', async () => {
  await startApp();
  await signIn('agent@example.com');
  const screen = new VoicemailScreenModel();
  const close = screen.show();
  // The address of the sound is known only after the greeting has loaded.
  await when(() => !screen.isLoading);
  await screen.listenVoicemailPress();
  expect(openedSounds[0]).toMatchObject({ isPlaying: true });
  close();
  expect(openedSounds[0]).toMatchObject({ isPlaying: false, isReleased: true });
});

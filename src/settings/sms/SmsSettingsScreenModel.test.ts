/*
 * Checks that pressed numbers stay in the screen's model until save is pressed, and only then
 * reach the settings.
 */
import { SmsSettings } from '../../conversations/conversation/SmsSettings';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { SmsSettingsScreenModel } from './SmsSettingsScreenModel';

test('SMS go from and to the chosen numbers once they are saved', () => {
  const smsSettings = new SmsSettings();
  // The stub offers just `params` and an empty `goBack`, which saving calls at its end.
  const navigation = { params: { smsSettings }, goBack() {} } as unknown as ScreenNavigation;
  const screen = new SmsSettingsScreenModel(navigation);
  screen.handleSenderNumberPress('+1');
  screen.handleRecipientNumberPress('+2');
  expect(smsSettings.defaultSenderNumber).toBeUndefined();
  screen.handleSavePress();
  expect(smsSettings).toMatchObject({ defaultSenderNumber: '+1', defaultRecipientNumber: '+2' });
});

/*
 * Shows the user's voicemail greeting as a row on a settings page, with a button that offers to
 * listen to it or record a new one. The screen model loads the greeting and holds what is open;
 * the component draws that and passes presses on. The sheet for listening and the dialog for
 * recording lie beside the page and are switched by flags of the model and its player.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../../app/ScreenModel';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { IconAvatar } from '../../../ui/avatars/IconAvatar';
import { IconButton } from '../../../ui/buttons/IconButton';
import { ModalDialog } from '../../../ui/dialogs/ModalDialog';
import { icon_elipses, icon_speaker } from '../../../ui/images/icons';
import { Palette } from '../../../ui/tokens/Palette';
import { Typography } from '../../../ui/tokens/Typography';
import { SettingsPage } from '../../SettingsPage';
import { ListenSheet } from './ListenSheet';
import { voicemailMessages as texts } from './texts';
import { VoicemailScreenModel } from './VoicemailScreenModel';

export const VoicemailScreen = observer(({ navigation }: ScreenProps) => {
  // Passed as a factory, so that a render doesn't build a new model, and with it a new player,
  // just for the argument.
  const voicemail = useScreenModel(() => new VoicemailScreenModel());
  const { formatMessage } = useIntl();
  // Undefined while the greeting loads and after a failed request; then neither the row nor the
  // two dialogs are rendered.
  const { greetingVoicemail: greeting } = voicemail;

  // The recording dialog closes the same way by its cancel button and by onClose. The call-me
  // button doesn't close it by itself: the model does that once the request has succeeded, so a
  // failed one leaves the dialog open.
  return (
    <>
      <SettingsPage
        navigation={navigation}
        title={formatMessage(texts.title)}
        subtitle={formatMessage(texts.subtitle)}
        loading={voicemail.isLoading}
      >
        {greeting && (
          <View style={styles.row}>
            <IconAvatar
              src={icon_speaker}
              size="small"
              randomColor={false}
              style={styles.disc}
              imageStyle={styles.icon}
            />
            <Text style={styles.name} numberOfLines={1}>
              {greeting.name}
            </Text>
            <IconButton
              src={icon_elipses}
              accessibilityLabel={greeting.name ?? ''}
              onPress={voicemail.showOptions}
              imageStyle={styles.icon}
            />
          </View>
        )}
      </SettingsPage>
      {greeting && (
        <>
          <ListenSheet voicemail={voicemail} name={greeting.name ?? ''} />
          <ModalDialog
            name="record-voicemail"
            visible={voicemail.recordVoicemailDialogVisible}
            title={formatMessage(texts.recordHeader)}
            body={formatMessage(texts.recordBody)}
            buttons={[
              {
                id: 1,
                text: formatMessage(texts.cancelButton),
                callback: voicemail.closeRecordVoicemailDialog,
              },
              {
                id: 2,
                text: formatMessage(texts.callMeButton),
                callback: voicemail.callMePress,
                important: true,
              },
            ]}
            onClose={voicemail.closeRecordVoicemailDialog}
          />
        </>
      )}
    </>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 64, paddingRight: 8 },
  disc: { backgroundColor: Palette.Madang },
  icon: { width: 20, height: 20, tintColor: Palette.DarkBlue },
  name: { ...Typography.Regular1, color: Palette.DarkBlue, flex: 1, marginHorizontal: 16, textAlign: 'left' },
});

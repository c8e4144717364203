/*
 * Shows where incoming calls go first, how long they ring there, and where they go if nobody
 * answers. Both destinations are drawn by the same component, which is told by `section` which one
 * it edits. Everything shown is read from the model, and every press or typed character goes back
 * to it, so the screen holds no state of its own.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { LOAD_STATES } from '../../../app/appConstants';
import { useScreenModel } from '../../../app/ScreenModel';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { ValidatedTextInput } from '../../../ui/inputs/ValidatedTextInput';
import { ListRow } from '../../../ui/rows/ListRow';
import { SettingsPage, SettingsSection } from '../../SettingsPage';
import { IncomingCallsScreenModel, type Section } from './IncomingCallsScreenModel';
import { placeholderMessages, incomingCallsMessages as texts } from './texts';

export const IncomingCallsScreen = observer(({ navigation }: ScreenProps) => {
  // The model gets `navigation` because it opens the option pickers itself.
  const calls = useScreenModel(() => new IncomingCallsScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { LOADED, ERROR } = LOAD_STATES;

  // The page counts as loading in every state but `LOADED` and `ERROR`, so also before loading has
  // begun. The rows need `LOADED` and settings as well; after an error none are shown.
  return (
    <SettingsPage
      navigation={navigation}
      title={formatMessage(texts.title)}
      loading={calls.loadState !== LOADED && calls.loadState !== ERROR}
    >
      {calls.loadState === LOADED && calls.settings && (
        <>
          <ListRow
            text={formatMessage(texts.connectAsWebCallSwitch)}
            subtext={formatMessage(texts.connectAsWebCallSwitchDescription)}
            switchable
            checked={calls.isWebCallFirst}
            onPress={calls.handleChangeCallsAsWebCalls}
          />
          <SettingsSection caption={formatMessage(texts.forwardCallsToHeader)}>
            <DestinationRows calls={calls} section="firstAction" />
            {calls.isRingTimeOffered && <ListRow text={calls.ringTimeLabel} onPress={calls.chooseRingTime} />}
          </SettingsSection>
          <SettingsSection caption={formatMessage(texts.ifNoAnswer)}>
            <DestinationRows calls={calls} section="secondAction" />
          </SettingsSection>
        </>
      )}
    </SettingsPage>
  );
});

interface DestinationRowsProps {
  calls: IncomingCallsScreenModel;
  section: Section;
}

/**
 * An observer of its own, since MobX tracks only what is read while the observer itself renders,
 * and the reads below do not happen in the screen's render. The screen can use it above this line
 * because it renders only after the whole module has run.
 */
const DestinationRows = observer(({ calls, section }: DestinationRowsProps) => {
  const { formatMessage } = useIntl();
  // `to` decides what follows the target's row: `phone`, `user` and `voiceapp` get a row that
  // opens a picker, `phnum` and `sip` a text field, and others such as `voicemail` nothing.
  const { to, id } = calls.destinationOf(section);
  return (
    <>
      <ListRow text={calls.targetLabel(section)} onPress={() => calls.chooseTarget(section)} />
      {(to === 'phone' || to === 'user' || to === 'voiceapp') && (
        <ListRow
          text={calls.idLabel(section)}
          placeholderText={calls.idLabel(section) ? '' : formatMessage(placeholderMessages[to])}
          onPress={() => calls.chooseId(section)}
        />
      )}
      {(to === 'phnum' || to === 'sip') && (
        <ValidatedTextInput
          valid
          value={id}
          placeholder={formatMessage(placeholderMessages[to])}
          keyboardType={to === 'phnum' ? 'phone-pad' : 'email-address'}
          autoCapitalize="none"
          onChangeText={(text) => calls.typeId(section, text)}
          onBlur={() => calls.onIdTyped(section)}
          containerStyle={styles.field}
        />
      )}
    </>
  );
});

const styles = StyleSheet.create({ field: { marginTop: 12, paddingRight: 20 } });

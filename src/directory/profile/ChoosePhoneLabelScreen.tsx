/*
 * Lets the user pick a label for a phone number from a list or type one of their own.
 * `ChoosePhoneLabelScreenModel` holds the selection, the edit mode and the text being typed; the
 * screen draws them and passes presses and typing back. The row for a custom label turns into a
 * text field in edit mode, and submitting the field confirms the text.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { ChoosePhoneLabelScreenModel } from './ChoosePhoneLabelScreenModel';
import { phoneLabelMessages } from './texts';

/**
 * The listed labels act as React keys and are compared with the selection by text, so they have to
 * differ from each other. A selected custom label gets a checked row of its own at the end,
 * without a press handler.
 */
export const ChoosePhoneLabelScreen = observer(({ navigation }: ScreenProps<'editedPhone'>) => {
  const choice = useScreenModel(() => new ChoosePhoneLabelScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Used twice, so that the row and the placeholder of the field that replaces it read the same.
  const customLabelText = formatMessage(phoneLabelMessages.customLabelPlaceholder);

  return (
    <FormScrollContainer header={<HeaderButton onPress={choice.goBack} />}>
      <ScreenTitle title={formatMessage(phoneLabelMessages.title)} />
      <View style={styles.content}>
        {choice.labels.map((label) => (
          <ListRow
            key={label}
            text={label}
            selectable="check"
            checked={label === choice.selectedLabel}
            onPress={() => choice.onDefaultLabelSelected(label)}
          />
        ))}
        {choice.isCustomLabelInEditMode ? (
          <ValidatedTextInput
            placeholder={customLabelText}
            value={choice.currentlyEnteredCustomLabel}
            valid
            onChangeText={choice.onCustomLabelChangeText}
            onSubmitEditing={choice.confirmCustomLabelEdit}
            autoFocus
            returnKeyType="done"
            textStyle={styles.customLabel}
          />
        ) : (
          <ListRow text={customLabelText} selectable="none" onPress={choice.enableCustomLabelEditMode} />
        )}
        {choice.isCustomLabelSelected && <ListRow text={choice.selectedLabel} selectable="check" checked />}
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  content: { paddingLeft: PAGE_MARGIN, paddingBottom: 24 },
  /** The height of the row that it replaces. */
  customLabel: { minHeight: 63 },
});

/*
 * Draws the form for a label type: its name, the colours with one of them ticked and, for an
 * existing label type, buttons to hide or remove it. The state lives in LabelEditScreenModel; the
 * screen observes it and reports each input back to the model's handlers. Save sends name and
 * colour together, hiding takes effect without Save, and removal first goes through the
 * confirmation dialog.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { LabeledInput } from '../../ui/inputs/LabeledInput';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { LabelEditScreenModel } from './LabelEditScreenModel';
import { colors, getColorMessage } from './labelColors';
import { labelEditMessages } from './texts';

/**
 * One screen for two cases. With a label type in the model it shows the edit title and the two
 * extra buttons; without one it shows the title for a new label and leaves the buttons out, as
 * there is nothing yet to hide or remove.
 */
export const LabelEditScreen = observer(({ navigation }: ScreenProps) => {
  // This is the screen's model, not the label type being edited, which is label.labelType.
  const label = useScreenModel(() => new LabelEditScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Each pair is chosen from by state: the titles by whether a label type exists, the button texts
  // by isVisible. The button names the next action, so a visible label offers hiding.
  const { titleEdit, titleNew, hideLabelButton, showLabelButton } = labelEditMessages;

  // The Save button shows progress during hiding and removing too, because the three requests
  // share saveInProgress. A colour is ticked by exact string comparison: a stored colour that is
  // not in the list leaves all rows unticked, yet the form stays valid since the colour is not
  // empty. Closing the dialog does the same as its Cancel button, so a removal starts only with
  // the confirming one. onColorPress is wrapped in a function because, unlike the model's arrow
  // properties, it is an ordinary method that needs its receiver.
  return (
    <>
      <ScreenHeader
        isTitleCentred
        title={formatMessage(label.labelType ? titleEdit : titleNew)}
        left={<HeaderTextButton title={formatMessage(commonMessages.cancel)} onPress={label.goBack} />}
        right={
          <HeaderTextButton
            title={formatMessage(labelEditMessages.saveButton)}
            disabled={!label.isFormValid}
            loading={label.saveInProgress}
            onPress={label.onSavePress}
          />
        }
      />
      <FormScrollContainer hasNavigationHeader>
        <View style={styles.content}>
          <LabeledInput
            label={formatMessage(labelEditMessages.labelName)}
            value={label.name}
            onChangeText={label.onNameChange}
            autoCapitalize="none"
            returnKeyType="done"
            valid
          />
        </View>
        <View style={styles.colors}>
          {colors.map((color) => (
            <ListRow
              key={color}
              text={formatMessage(getColorMessage(color))}
              image={<View style={[styles.swatch, { backgroundColor: color }]} />}
              selectable="check"
              checked={label.color === color}
              onPress={() => label.onColorPress(color)}
            />
          ))}
        </View>
        {label.labelType && (
          <>
            <Button
              title={formatMessage(label.isVisible ? hideLabelButton : showLabelButton)}
              onPress={label.onLabelVisibilityTogglePress}
              style={styles.button}
              textStyle={styles.visibility}
            />
            <Button
              title={formatMessage(labelEditMessages.removeLabelButton)}
              onPress={label.onRemoveLabelPress}
              style={styles.button}
              textStyle={styles.remove}
            />
          </>
        )}
      </FormScrollContainer>
      <ModalDialog
        name="confirm-label-delete"
        visible={label.confirmDeleteDialogVisible}
        body={formatMessage(labelEditMessages.removeLabelConfirm)}
        buttons={[
          {
            id: 1,
            text: formatMessage(labelEditMessages.removeLabelConfirmButton),
            callback: label.onRemoveLabel,
          },
          { id: 2, text: formatMessage(commonMessages.cancel), callback: label.closeConfirmDeleteDialog },
        ]}
        onClose={label.closeConfirmDeleteDialog}
      />
    </>
  );
});

/**
 * A radius of 12, half of the 24 of its sides, makes the swatch a circle.
 */
const styles = StyleSheet.create({
  content: { padding: 16 },
  colors: { paddingLeft: 16, marginBottom: 16 },
  swatch: { width: 24, height: 24, borderRadius: 12, marginRight: 16 },
  button: { height: 48, marginHorizontal: 16 },
  visibility: { ...Typography.Regular1, color: Palette.Accent },
  remove: { ...Typography.Regular1, color: Palette.AlertRed },
});

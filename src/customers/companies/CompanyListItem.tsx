/*
 * Draws one row of a list of companies: an avatar with the company's name, and a button that opens
 * a menu. Every action goes out through the three callbacks in the props, so the row itself
 * changes neither the company nor the list. Pressing the name runs onClick directly, while editing
 * and deleting take a second step through the action sheet.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import type { Company } from '../../people/customers/Company';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { icon_company, icon_elipses } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { companiesMessages } from './texts';

interface CompanyListItemProps {
  company: Company;
  onClick: () => void;
  onEditClick: () => void;
  onDeleteClick: () => void;
}

/**
 * The name is taken out of the company while the observer renders, so a change to an observable
 * name redraws this row without the list having to pass new props.
 */
export const CompanyListItem = observer(
  ({ company: { name }, onClick, onEditClick, onDeleteClick }: CompanyListItemProps) => {
    const { formatMessage } = useIntl();
    const { cancelOption, deleteOption, editOption, options } = companiesMessages;
    // The sheet is built when the button is pressed. Choosing deletion runs onDeleteClick at once,
    // so a question such as "are you sure" has to come from the owner of the callback.
    const showOptions = () =>
      showActionSheet([
        { text: formatMessage(editOption), callback: onEditClick },
        { text: formatMessage(deleteOption), callback: onDeleteClick, destructive: true },
        { text: formatMessage(cancelOption), cancel: true },
      ]);
    // The button is a sibling of the touch area, not a child, so that pressing it does not also
    // count as a press on the company. Its label includes the name to tell the rows apart for a
    // screen reader, as in "Options, Hotel Måsen"; a null name becomes an empty text instead of
    // the word "null".
    return (
      <View style={styles.row}>
        <PlatformTouchable onPress={onClick} style={styles.touchArea}>
          <View style={styles.company}>
            <IconAvatar src={icon_company} size="small" />
            <Text style={styles.name} numberOfLines={1}>
              {name}
            </Text>
          </View>
        </PlatformTouchable>
        <IconButton
          src={icon_elipses}
          onPress={showOptions}
          accessibilityLabel={`${formatMessage(options)}, ${name ?? ''}`}
          imageStyle={styles.options}
        />
      </View>
    );
  },
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingRight: 8 },
  touchArea: { flex: 1 },
  company: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 16,
    paddingLeft: 16,
    paddingVertical: 12,
  },
  name: { ...Typography.Regular1, flex: 1, textAlign: 'left' },
  options: { width: 24, height: 24, tintColor: Palette.DarkGrey },
});

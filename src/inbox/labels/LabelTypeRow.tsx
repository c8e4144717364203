/*
 * Draws one label type as a coloured chip that works as a checkbox, with an edit button beside it.
 * The row keeps no state: selection comes in as a prop, and taps are passed to the callbacks. A
 * type with a web address also offers to open it after a long press.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { openUrl } from '../../platform/links/openUrl';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { icon_check, icon_edit, icon_link } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { LabelType } from './LabelType';
import { isLightColor } from './labelColors';
import { labelEditMessages } from './texts';

interface LabelTypeRowProps {
  labelType: LabelType;
  isSelected: boolean;
  onPress: () => void;
  onEditPress: () => void;
}

/**
 * `replaceData` updates a label type in place, so the prop stays the same object after a rename;
 * the observer lets the row follow its fields.
 */
export const LabelTypeRow = observer(({ labelType, isSelected, onPress, onEditPress }: LabelTypeRowProps) => {
  const { formatMessage } = useIntl();
  // `url` is undefined for a type without a link; the default lets the test and the comparison
  // below work on a string.
  const { color: backgroundColor, external, name, url = '' } = labelType;
  // One contrasting colour for the name and both icons: dark blue on a light chip, white on
  // another.
  const color = isLightColor(backgroundColor) ? Palette.DarkBlue : Palette.White;
  // Decides about the long press only: `HTTPS:` passes in any case of letters, while `mailto:`
  // doesn't. The link icon appears for any address that isn't empty.
  const isWebPage = /^https?:/i.test(url);
  // The address itself is the text of the first choice, so the user reads it before it is opened.
  const showLink = () =>
    showActionSheet([
      { text: url, callback: () => openUrl(url) },
      { text: formatMessage(commonMessages.cancel), cancel: true },
    ]);

  // The edit button is outside the touchable, so pressing it doesn't toggle the label. Types of
  // integrations have no such button, since they can't be edited.
  return (
    <View style={styles.row}>
      <PlatformTouchable
        onPress={onPress}
        onLongPress={isWebPage ? showLink : undefined}
        accessibilityRole="checkbox"
        aria-checked={isSelected}
        style={styles.touchable}
      >
        <View style={[styles.touchable, styles.touchArea]}>
          <View style={[styles.chip, { backgroundColor }]}>
            {url !== '' && <PictureView src={icon_link} style={[styles.icon, { tintColor: color }]} />}
            <Text style={[styles.name, { color }]} numberOfLines={1}>
              {name}
            </Text>
            {isSelected && <PictureView src={icon_check} style={[styles.icon, { tintColor: color }]} />}
          </View>
        </View>
      </PlatformTouchable>
      {!external && (
        <IconButton
          src={icon_edit}
          onPress={onEditPress}
          accessibilityLabel={`${formatMessage(labelEditMessages.titleEdit)}, ${name}`}
          imageStyle={styles.edit}
        />
      )}
    </View>
  );
});

/**
 * The touchable takes the width that the edit button leaves, and the chip is as wide as its
 * content up to that. A long name shrinks to one cut line while the icons keep their 20 points.
 * The radius of 20 is half the minimum height of 40, which rounds the ends fully; with 3 above and
 * below, the touch area is at least 46 high.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingLeft: 16, paddingRight: 6 },
  touchable: { flex: 1, minWidth: 0 },
  touchArea: { alignItems: 'flex-start', paddingVertical: 3 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    maxWidth: '100%',
    minHeight: 40,
    borderRadius: 20,
    paddingHorizontal: 16,
  },
  name: { ...Typography.Regular1, flexShrink: 1, minWidth: 0 },
  icon: { width: 20, height: 20 },
  edit: { width: 20, height: 20, tintColor: Palette.DarkBlue },
});

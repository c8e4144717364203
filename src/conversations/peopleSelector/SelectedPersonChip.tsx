/*
 * Draws a picked person as a small upright chip: the avatar with a close icon at its corner, and a
 * short name below. The whole chip is one touch target that calls the handler, so the close icon
 * has no press handler of its own. The exported room is derived from the same width and margin
 * that the styles use, so a layout that counts in chips stays in step with what is drawn.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { ModalCloseIcon } from '../../ui/dialogs/ModalCloseIcon';
import { Typography } from '../../ui/tokens/Typography';
import type { Candidate } from './Candidate';

const WIDTH = 56;
const MARGIN = 8;
/** The width of a chip with its margins. */
export const CHIP_ROOM = WIDTH + 2 * MARGIN;

interface SelectedPersonChipProps {
  person: Candidate;
  /** Removes the person from the selection. */
  onClick: () => void;
}

/** A selected person. */
export const SelectedPersonChip = observer(({ person, onClick }: SelectedPersonChipProps) => {
  // Some candidates carry a listedName, which then takes precedence over name. The accessibility
  // label keeps this full form even when only the first name is drawn.
  const name = 'listedName' in person ? person.listedName : person.name;
  // An empty first name falls back to the full one as well, which ?? would not do.
  const shortName = person.firstName || name;
  return (
    <PlatformTouchable onPress={onClick} accessibilityLabel={name}>
      <View style={styles.chip}>
        <View>
          <Avatar
            size="medium"
            src={person.avatar}
            status={person.presenceStatus}
            text={shortName}
            uniqueValue={'mobileId' in person ? person.key : person.jid}
          />
          <View style={styles.close}>
            <ModalCloseIcon />
          </View>
        </View>
        <Text style={styles.name} numberOfLines={1}>
          {shortName}
        </Text>
      </View>
    </PlatformTouchable>
  );
});

const styles = StyleSheet.create({
  chip: { width: WIDTH, marginHorizontal: MARGIN, marginVertical: 16, alignItems: 'center' },
  close: { position: 'absolute', top: -4, right: -6 },
  name: { ...Typography.Small2, fontSize: 13, marginTop: 4, maxWidth: WIDTH },
});

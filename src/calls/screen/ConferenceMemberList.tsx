/*
 * Draws the people in a group call as a scrolling list that ends with a row for adding a person.
 * The rows come ready-made from the screen model, while the call tells whether its members are
 * loaded. Until they are, a progress view takes the list's place. Presses go back to the screen
 * model, so nothing is remembered here and a change shows once the model supplies new rows.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_add } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ProgressView } from '../../ui/images/ProgressView';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { MovingRow, MovingRows } from '../../ui/taps/MovingRows';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { LayoutProps } from './CallScreen';
import type { ConferenceMemberRow } from './conferenceMembers';
import { callMessages } from './texts';

/** The members of a group call. */
export const ConferenceMemberList = observer(({ call, screen }: LayoutProps) => {
  const { conferenceMembers } = screen;
  // MovingRows, keyExtractor and MovingRow all get the same member ids, and these have to stay
  // alike and unique for a row to keep its identity when the order changes. A loaded but empty
  // list still shows the footer, so a person can be added.
  return (
    <View style={styles.list}>
      {call.conferenceMembersLoaded ? (
        <MovingRows ids={conferenceMembers.map(({ id }) => id)} style={styles.members}>
          <FlatList
            data={conferenceMembers}
            keyExtractor={({ id }) => id}
            initialNumToRender={10}
            renderItem={({ item }) => (
              <MovingRow id={item.id}>
                <MemberRow member={item} onMute={screen.onMuteConferenceMember} />
              </MovingRow>
            )}
            ListFooterComponent={<AddPersonRow onPress={screen.showJoinInfo} />}
          />
        </MovingRows>
      ) : (
        <ProgressView />
      )}
    </View>
  );
});

interface MemberRowProps {
  member: ConferenceMemberRow;
  onMute: (id: string) => void;
}

/**
 * No observer: it draws from the plain row it is given. A member with a number has no person, so
 * the number stands in for the name.
 */
const MemberRow = ({ member: { id, muted, number, person }, onMute }: MemberRowProps) => (
  <PersonListRow
    person={person}
    optionalPersonName={number}
    showLetter={false}
    useLetterPadding={false}
    muteIconChecked={muted}
    onMutePress={() => void onMute(id)}
  />
);

/** Opens the instructions for joining the call. */
function AddPersonRow({ onPress }: { onPress: () => void }) {
  const { formatMessage } = useIntl();
  return (
    <PlatformTouchable onPress={onPress}>
      <View style={styles.addPerson}>
        <PictureView src={icon_add} style={styles.add} />
        <Text style={styles.addText}>{formatMessage(callMessages.optionAddPerson)}</Text>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, justifyContent: 'center', borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  members: { flex: 1 },
  addPerson: { flexDirection: 'row', alignItems: 'center', gap: 24, paddingVertical: 16, paddingLeft: 24 },
  add: { tintColor: Palette.DarkGrey },
  addText: { ...Typography.Regular1, color: Palette.DarkGrey },
});

/*
 * Shows a group with its editable name and the rows for its members, subtopics, muting and
 * leaving. The model holds the text being typed separately from the conversation, and the return
 * key asks it to save the name. Leaving takes two steps: the row calls the model, whose state
 * makes the confirmation dialog visible, and the dialog's button calls the model again. The row
 * and the dialog take their wording from the same flag, so they agree on whether the group is left
 * or closed.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentRef, useRef } from 'react';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, TextInput, type TextInputProps, type TextStyle, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { GroupAvatar } from '../../ui/avatars/GroupAvatar';
import { IconButton } from '../../ui/buttons/IconButton';
import { useScreenTitle } from '../../ui/focus/useScreenTitle';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_edit } from '../../ui/images/icons';
import { beginAtEnd } from '../../ui/inputs/beginAtEnd';
import { browserField } from '../../ui/inputs/browserField';
import { fieldColors } from '../../ui/inputs/fieldColors';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { showWork } from '../../ui/work/work';
import { ConfirmLeaveGroupDialog } from './ConfirmLeaveGroupDialog';
import { GroupDetailsScreenModel } from './GroupDetailsScreenModel';
import { groupDetailsMessages as messages } from './texts';

export const GroupDetailsScreen = observer(({ navigation }: ScreenProps<'conversation'>) => {
  const group = useScreenModel(() => new GroupDetailsScreenModel(navigation));
  const { formatMessage } = useIntl();
  // Uses the conversation's own name and not the text in the field, so the title does not follow
  // each key press while the user is typing.
  useScreenTitle(group.conversation.name);
  // Lets the edit button in the header put the cursor into the name. The field can also be tapped
  // directly, so the button is just a second way to it. The reference is null until the field is
  // mounted, hence the optional call.
  const nameField = useRef<ComponentRef<typeof TextInput>>(null);

  return (
    <FormScrollContainer
      header={
        <>
          <HeaderButton onPress={group.goBack} />
          <IconButton
            src={icon_edit}
            onPress={() => nameField.current?.focus()}
            accessibilityLabel={formatMessage(messages.edit)}
          />
        </>
      }
    >
      <View style={styles.content}>
        <GroupAvatar conversation={group.conversation} size="medium" />
        <TextInput
          ref={nameField}
          onFocus={beginAtEnd}
          value={group.groupName}
          onChangeText={group.onGroupTextChange}
          onSubmitEditing={() => showWork(group.changeGroupName())}
          placeholder={formatMessage(messages.inputGroupNamePlaceholder)}
          accessibilityLabel={formatMessage(messages.inputGroupNamePlaceholder)}
          {...fieldColors}
          autoCorrect={false}
          autoCapitalize="sentences"
          returnKeyType="done"
          multiline
          {...firstRows}
          {...endsWithReturnKey}
          style={styles.name}
        />
        <GroupOptions group={group} />
      </View>
      <ConfirmLeaveGroupDialog
        visible={group.confirmLeaveConversationDialogVisible}
        isCloseMode={group.isCloseMode}
        onClose={group.closeConfirmLeaveConversationDialog}
        onConfirmLeaveConversation={group.onConfirmLeaveConversationPress}
      />
    </FormScrollContainer>
  );
});

/**
 * A separate observer, so that a change in a count or in the mute state redraws these rows without
 * the name field. Guests get the rows for members and subtopics but can neither mute nor leave
 * here.
 */
const GroupOptions = observer(({ group }: { group: GroupDetailsScreenModel }) => {
  const { formatMessage } = useIntl();
  // While the user is not a participant, the row for leaving shows that it is loading, but the
  // other rows are unaffected.
  const { isUserParticipant, muted, usersInGroup } = group.conversation;
  // The counter and the dot depend on the same number and so appear together: 4 unread messages
  // give a counter with 4 and a dot, 0 gives an empty text and no dot.
  const { unreadUnmutedSubConversationMessagesCount: unread } = group.conversation;
  return (
    <>
      <ListRow
        text={formatMessage(messages.optionMembers)}
        rightText={String(usersInGroup.length)}
        onPress={group.onOptionMembersPress}
      />
      <ListRow
        text={formatMessage(messages.optionSubtopics)}
        rightText={unread > 0 ? formatMessage(commonMessages.newCounter, { count: unread }) : ''}
        unreadDot={unread > 0}
        onPress={group.onOptionSubtopicsPress}
      />
      {!group.isGuest && (
        <>
          <ListRow
            text={formatMessage(messages.optionMute)}
            switchable
            checked={muted}
            onPress={group.onMuteConversationToggle}
          />
          <ListRow
            text={formatMessage(
              group.isCloseMode ? messages.buttonCloseConversation : messages.buttonLeaveConversation,
            )}
            selectable="none"
            loading={!isUserParticipant}
            onPress={group.onLeaveConversationPress}
          />
        </>
      )}
    </>
  );
});

/** The return key saves a long name instead of starting a new line. The browser's field only knows `blurOnSubmit`. */
const endsWithReturnKey = { submitBehavior: 'blurAndSubmit', blurOnSubmit: true } as Pick<
  TextInputProps,
  'submitBehavior'
>;

/** The field grows with its text. Phones do that by themselves, and there `rows` would be the maximum. */
const growing = (Platform.OS === 'web' ? { fieldSizing: 'content' } : {}) as TextStyle;
/**
 * A browser gives a multi-line field two rows by default, which would leave an empty line below a
 * short name.
 */
const firstRows = Platform.OS === 'web' ? { rows: 1 } : {};

/**
 * The content is indented on the left only, so the rows reach the right edge of the screen and the
 * name needs a right margin of its own. In the name's style the order matters: the values after
 * the spread groups replace any of the same kind that those contain.
 */
const styles = StyleSheet.create({
  content: { paddingLeft: PAGE_MARGIN, paddingTop: PAGE_MARGIN },
  name: {
    ...Typography.Heading0,
    ...browserField,
    ...growing,
    padding: 0,
    marginVertical: 16,
    marginRight: PAGE_MARGIN,
    textAlign: 'left',
  },
});

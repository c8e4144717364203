/*
 * Turns one entry of the selector's list into the row that suits its content: a heading, a group
 * of customers' staff, a conversation or a person. The first field found decides, in the order
 * title, csg, conversation, member. Groups and conversations are handed to callbacks in the
 * selector's options, while people go through the selector's own methods, which also supply the
 * checked state. During a numeric search a person's row shows the matching number, or splits into
 * one row for each number.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Contact } from '../../people/contacts/Contact';
import { hasTypedDigits } from '../../people/phones/phoneNumberHelpers';
import { ConversationAvatar } from '../../ui/avatars/ConversationAvatar';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { icon_csg } from '../../ui/images/icons';
import { ListHeading } from '../../ui/rows/ListHeading';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import type { Candidate } from './Candidate';
import type { ListEntry } from './ListEntry';
import type { SelectPeopleModel } from './SelectPeopleModel';

/**
 * How many member names are requested for the second line of a group or conversation.
 */
const NAMED_MEMBERS = 3;

interface SelectorRowProps {
  entry: ListEntry;
  selector: SelectPeopleModel;
}

/** One entry of the people selector's list. */
export const SelectorRow = observer(({ entry, selector }: SelectorRowProps) => {
  const { formatMessage } = useIntl();
  const { conversation, csg, member, title } = entry;

  if (title) {
    return <ListHeading text={formatMessage(title)} />;
  }
  if (csg) {
    return (
      <BottomSheetOption
        text={csg.name}
        subText={csg.getMemberNames(NAMED_MEMBERS)}
        image={<IconAvatar size="small" src={icon_csg} />}
        onPress={() => selector.options.csgSelected?.(csg)}
      />
    );
  }
  if (conversation) {
    // A conversation may be named after its own members. The second line is then left empty
    // instead of repeating the first.
    const people = conversation.getGroupPeopleName(NAMED_MEMBERS);
    return (
      <BottomSheetOption
        text={conversation.name}
        subText={people === conversation.name ? '' : people}
        image={
          <ConversationAvatar conversation={conversation} size="small" status={conversation.presenceStatus} />
        }
        onPress={() => selector.options.conversationSelected?.(conversation)}
      />
    );
  }
  // The assertion relies on the list's builder: an entry without title, csg and conversation must
  // have a member.
  return <MemberRows member={member!} selector={selector} />;
});

/** A contact with several numbers has a row for each, so that one of them can be selected. */
const MemberRows = observer(({ member, selector }: { member: Candidate; selector: SelectPeopleModel }) => {
  // Outside a numeric search the list stays empty, so the split below cannot happen. Phones
  // without a number are dropped before counting: a contact with one real number and one empty one
  // keeps the ordinary row.
  const numbers = selector.isNumeric ? member.phones.map(({ number }) => number).filter(Boolean) : [];
  // Two numbers give two rows, and each press passes on its own number. These rows show no check
  // mark. A list for a single selection keeps one row per person however many numbers there are.
  if (member instanceof Contact && !selector.options.singleSelectionList && numbers.length > 1) {
    return numbers.map((number) => (
      <PersonListRow
        key={number}
        person={member}
        subText={number}
        showLetter={false}
        useLetterPadding={false}
        onPress={() => selector.onContactNumberPress(member, number)}
      />
    ));
  }
  // The second line shows the first phone that matches the search as a number or contains the
  // typed digits. Outside a numeric search it is false, and nothing is looked up.
  return (
    <PersonListRow
      person={member}
      subText={
        selector.isNumeric &&
        member.phones.find(
          (phone) =>
            phone.isMatchingPhoneNumber(selector.searchText) ||
            hasTypedDigits(phone.number, selector.searchText),
        )?.number
      }
      showLetter={false}
      useLetterPadding={false}
      selectable={selector.options.singleSelectionList ? 'single-marked' : 'many'}
      checked={selector.isHumanSelected(member)}
      onPress={() => selector.onPeopleListItemPress(member)}
    />
  );
});

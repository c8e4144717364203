/*
 * Draws a short list of the people who match the mention being typed, and hands the pressed one to
 * the caller. getMentionText takes the mention out of the text, and the store's filterPeople looks
 * up the people for it. If either finds nothing, nothing is drawn.
 */
import { observer } from 'mobx-react-lite';
import { FlatList, StyleSheet } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Person } from '../../people/team/Person';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { Palette } from '../../ui/tokens/Palette';
import { getMentionText } from './mentions';

interface MentionListProps {
  /** The whole text that is being written. */
  text: string;
  /**
   * The text isn't changed here: MentionInputModel's method of the same name puts the person in.
   */
  onPersonSelected: (person: Person) => void;
}

/** Suggests team members for the word at the end of a text. */
export const MentionList = observer(({ text, onPersonSelected }: MentionListProps) => {
  const mentionText = getMentionText(text);
  if (!mentionText) {
    return null;
  }
  const { peopleStore } = StoreAwareModel.stores;
  const people = peopleStore.filterPeople(peopleStore.people, { mention: mentionText.replace('@', '') });
  if (people.length === 0) {
    return null;
  }
  return (
    <FlatList
      data={people}
      keyExtractor={({ id }) => id!}
      initialNumToRender={10}
      keyboardShouldPersistTaps="handled"
      renderItem={({ item }) => (
        <PersonListRow
          person={item}
          showLetter={false}
          useLetterPadding={false}
          onPress={() => onPersonSelected(item)}
        />
      )}
      style={styles.list}
    />
  );
});

const styles = StyleSheet.create({
  list: {
    maxHeight: 140,
    flexGrow: 0,
    backgroundColor: Palette.White,
    borderTopWidth: 1,
    borderTopColor: Palette.MidGrey,
  },
});

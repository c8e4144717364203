import { LegendList } from '@legendapp/list/react-native';
import { untracked } from 'mobx';
import { type ReactElement, useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { firstCharacter } from '../../ui/avatars/Avatar';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';

interface LetterListProps<Person> {
  /** Sorted by name. The array is replaced when a name changes. */
  people: readonly Person[];
  keyOf: (person: Person) => string;
  /** `showLetter`: it is the first person with this initial. */
  renderRow: (person: Person, showLetter: boolean) => ReactElement;
  header?: ReactElement | undefined;
}

/** A list of people with their initials at the side. Only visible rows are drawn, so thousands are no problem. */
export function LetterList<Person extends { name: string }>({
  people,
  keyOf,
  renderRow,
  header,
}: LetterListProps<Person>) {
  const rows = useMemo(() => withLetters(people), [people]);
  return (
    <LegendList
      data={rows}
      keyExtractor={({ person }) => keyOf(person)}
      renderItem={({ item: { person, showLetter } }) => renderRow(person, showLetter)}
      ListHeaderComponent={header}
      estimatedItemSize={64}
      recycleItems
      {...pressedBesideKeyboard}
      style={styles.list}
    />
  );
}

function withLetters<Person extends { name: string }>(people: readonly Person[]) {
  const known = new Set<string>();
  // Untracked: the array is replaced with each changed name, so thousands of names needn't be watched.
  return untracked(() =>
    people.map((person) => {
      const letter = firstCharacter(person.name).toLowerCase();
      const showLetter = letter !== '' && !known.has(letter);
      known.add(letter);
      return { person, showLetter };
    }),
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });

import { LegendList } from '@legendapp/list/react-native';
import { untracked } from 'mobx';
import { type ReactElement, useMemo } from 'react';
import { StyleSheet } from 'react-native';
import { firstCharacter } from '../../ui/avatars/Avatar';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';

interface LetterListProps<Person> {
  /** By name. Another list comes when one of the names changes. */
  people: readonly Person[];
  keyOf: (person: Person) => string;
  /** `showLetter`: it is the first one whose name begins with this letter. */
  renderRow: (person: Person, showLetter: boolean) => ReactElement;
  header?: ReactElement | undefined;
}

/** People by name with an index by letter; thousands of them cost no more than what the screen shows. */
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
  // Whoever watched the names of thousands would be woken for each of them.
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

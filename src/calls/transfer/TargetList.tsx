/*
 * Shows a searchable list whose rows the caller draws, and reports the chosen target to the
 * caller. The choice is either a listed target, remembered by its key, or the typed number;
 * setting one clears the other, so at most one is checked. A change of the search text may
 * withdraw the choice, which the caller learns from selectionChanged without a target.
 */
import { type ReactElement, useState } from 'react';
import { FlatList } from 'react-native';
import { isCompleteNumber, isPhoneNumber } from '../../people/phones/phoneNumberHelpers';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { TargetSearch } from './TargetSearch';
import { numberTarget, type TargetTabProps, type TransferTarget } from './TransferTarget';
import { TypedNumberRow } from './TypedNumberRow';

interface ListedTarget extends TransferTarget {
  /**
   * Has to be unique among the targets, as it tells which row is checked. FlatList also takes it
   * as the row's key by default.
   */
  key: string;
}

interface TargetListProps<Target> extends TargetTabProps {
  targets: readonly Target[];
  searchPlaceholderText: string;
  noResultText: string;
  renderRow: (target: Target, state: { checked: boolean; onPress: () => void }) => ReactElement;
}

/** Targets of one kind, of which one is chosen, or the number that is typed above them. */
export function TargetList<Target extends ListedTarget>({
  targets,
  searchPlaceholderText,
  noResultText,
  renderRow,
  selectionChanged,
}: TargetListProps<Target>) {
  const [searchText, setSearchText] = useState('');
  const [selected, setSelected] = useState<string>();
  const [selectedPhoneNumber, setSelectedPhoneNumber] = useState<string>();

  // Finds the text anywhere in the name and in either case: 'ALE' finds 'Sales'.
  const find = (text: string) =>
    targets.filter(({ name }) => name.toLowerCase().includes(text.toLowerCase()));
  const updateSearchText = (text: string) => {
    setSearchText(text);
    // A chosen number is dropped at the next edit, because the text no longer equals it. A listed
    // target stays chosen while the new text still finds it. The text is passed to `find` since
    // `searchText` keeps its old value until the next render.
    if (selectedPhoneNumber || (selected && !find(text).some(({ key }) => key === selected))) {
      // A target that a search has taken off the screen must not get the call.
      setSelected(undefined);
      setSelectedPhoneNumber(undefined);
      selectionChanged();
    }
  };
  const selectTarget = (target: Target) => {
    setSelected(target.key);
    setSelectedPhoneNumber(undefined);
    selectionChanged(target);
  };
  const selectNumber = () => {
    // The row appears once isPhoneNumber accepts the text, which can be before the number is
    // complete. A press does nothing until then.
    if (isCompleteNumber(searchText)) {
      setSelected(undefined);
      setSelectedPhoneNumber(searchText);
      selectionChanged(numberTarget(searchText));
    }
  };

  const found = find(searchText);
  const hasTypedNumber = isPhoneNumber(searchText);
  return (
    <>
      <TargetSearch placeholder={searchPlaceholderText} onTextChange={updateSearchText} />
      {found.length > 0 || hasTypedNumber ? (
        <FlatList
          data={found}
          renderItem={({ item }) =>
            renderRow(item, { checked: item.key === selected, onPress: () => selectTarget(item) })
          }
          ListHeaderComponent={
            hasTypedNumber ? (
              <TypedNumberRow number={searchText} checked={!!selectedPhoneNumber} onPress={selectNumber} />
            ) : undefined
          }
          // Which one is checked is no part of the data.
          extraData={selected}
          initialNumToRender={15}
          keyboardShouldPersistTaps="always"
        />
      ) : (
        <ListPlaceholder text={noResultText} />
      )}
    </>
  );
}

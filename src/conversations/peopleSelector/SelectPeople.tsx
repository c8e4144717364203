/*
 * Draws a search field, a strip of chips for the selected people and the list to pick from. The
 * state is in one SelectPeopleModel, which the parts get as a prop and observe. Typing, taps and
 * scrolling go to the model, and a change of its entries or selection redraws the parts that read
 * them. The caller hears of the selection through the callbacks in its options.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentRef, useEffect, useLayoutEffect, useRef } from 'react';
import { useIntl } from 'react-intl';
import { FlatList, Keyboard, Platform, ScrollView, StyleSheet, View, type ViewProps } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { useScreenModel } from '../../app/ScreenModel';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { Palette } from '../../ui/tokens/Palette';
import { keyOf } from './Candidate';
import type { SelectPeopleOptions } from './PeopleSearch';
import { CHIP_ROOM, SelectedPersonChip } from './SelectedPersonChip';
import { SelectorRow } from './SelectorRow';
import { SelectPeopleModel } from './SelectPeopleModel';
import { TypedEntryRow } from './TypedEntryRow';
import { selectPeopleMessages } from './texts';

interface SelectPeopleProps extends SelectPeopleOptions {
  hideSelectedPeople?: boolean;
  displaySearchIcon?: boolean;
}

/** Selects people to write to, to call or to add. */
export const SelectPeople = observer(
  ({ hideSelectedPeople = false, displaySearchIcon = false, ...options }: SelectPeopleProps) => {
    const selector = useScreenModel(() => new SelectPeopleModel(options));
    // Without a dependency list this runs after every render, so the model follows new callbacks
    // and filters. Structurally equal options are ignored there, so a plain redraw changes no
    // state.
    useLayoutEffect(() => selector.updateOptions(options));
    const { formatMessage } = useIntl();
    const placeholder = formatMessage(selectPeopleMessages.searchPlaceholderText);

    return (
      <KeyboardDismissingView style={styles.selector}>
        <SearchInput
          ref={selector.searchInput}
          placeholder={placeholder}
          onTextUpdate={selector.updateSearchText}
          onTextClear={selector.resetSearchText}
          displaySearchIcon={displaySearchIcon}
          containerStyle={styles.search}
        />
        {!hideSelectedPeople && <SelectedPeople selector={selector} />}
        <View style={[styles.divider, selector.listsDividerVisible && styles.visibleDivider]} />
        <People selector={selector} />
      </KeyboardDismissingView>
    );
  },
);

const People = observer(({ selector }: { selector: SelectPeopleModel }) => {
  const { formatMessage } = useIntl();
  const { entries, hasTypedEntryRow, isLoading } = selector;

  if (isLoading) {
    return <ListPlaceholder />;
  }
  // A typed number or address can be offered although nobody was found. Its row is the header of
  // the list below, so the list must then be drawn even without entries.
  if (!entries.length && !hasTypedEntryRow) {
    return <ListPlaceholder text={formatMessage(selectPeopleMessages.noResultsText)} />;
  }
  return (
    <FlatList
      data={entries}
      renderItem={({ item }) => <SelectorRow entry={item} selector={selector} />}
      ListHeaderComponent={hasTypedEntryRow ? <TypedEntryRow selector={selector} /> : undefined}
      initialNumToRender={15}
      keyboardShouldPersistTaps="always"
      // In the browser the field would lose the focus whenever the list gets shorter.
      keyboardDismissMode={Platform.OS === 'web' ? 'none' : 'on-drag'}
      onScroll={({ nativeEvent }) => selector.onPeopleListScroll(nativeEvent.contentOffset.y)}
      scrollEventThrottle={16}
    />
  );
});

/** The selected people as chips, scrolled to the middle. */
const SelectedPeople = observer(({ selector }: { selector: SelectPeopleModel }) => {
  const { selectedHumans } = selector;
  const { width } = useSafeAreaFrame();
  const strip = useRef<ComponentRef<typeof ScrollView>>(null);
  // Half of the width that doesn't fit. If 6 chips took 80 each in a frame 400 wide, it would be
  // (480 - 400) / 2 = 40. At zero or below the chips fit and nothing is scrolled.
  const middle = (selectedHumans.length * CHIP_ROOM - width) / 2;

  useEffect(() => {
    // The row gets its new width only after this.
    const timer = setTimeout(() => middle > 0 && strip.current?.scrollTo({ x: middle, animated: false }));
    // A new count or width drops the scroll that still waits with the old middle.
    return () => clearTimeout(timer);
  }, [middle]);

  return selectedHumans.length > 0 ? (
    <ScrollView
      ref={strip}
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="always"
      style={styles.chips}
      contentContainerStyle={styles.chipRow}
    >
      {selectedHumans.map((person) => (
        <SelectedPersonChip
          key={keyOf(person)}
          person={person}
          onClick={() => selector.onSelectedPeopleListItemClick(person)}
        />
      ))}
    </ScrollView>
  ) : null;
});

/** Hides the keyboard when the user touches anything but a control. */
function KeyboardDismissingView(props: ViewProps) {
  return (
    <View
      {...props}
      onStartShouldSetResponder={() => {
        // The innermost view is asked first, so a control that takes the touch keeps it from
        // getting here. The answer is false because this view only watches: it must not become the
        // responder itself.
        Keyboard.dismiss();
        return false;
      }}
    />
  );
}

/**
 * The divider keeps its height while it has no colour, so the list doesn't move when it appears.
 */
const styles = StyleSheet.create({
  selector: { flex: 1 },
  search: { height: 48, paddingHorizontal: 16, borderBottomWidth: 1, borderBottomColor: Palette.MidGrey },
  chips: { flexGrow: 0, flexShrink: 0, height: 112 },
  chipRow: { paddingHorizontal: 4 },
  divider: { height: 1 },
  visibleDivider: { backgroundColor: Palette.MidGrey },
});

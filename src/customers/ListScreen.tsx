/*
 * Lays out a titled list with a back button for whatever row type the caller has. The caller owns
 * the data, the keys and the look of a row. The component isn't an observer, so observable rows
 * must be read in the caller's render and handed over as a new array when they change.
 */
import type { ReactElement } from 'react';
import { FlatList, StyleSheet, Text } from 'react-native';
import { ScreenHeader } from '../shell/navigation/ScreenHeader';
import { HeaderButton } from '../ui/headers/HeaderButton';
import { ScreenTitle } from '../ui/headers/ScreenTitle';
import { ProgressView } from '../ui/images/ProgressView';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';

interface ListScreenProps<Row> {
  title: string;
  subtitle: string;
  /** Undefined while they are being loaded. */
  rows: readonly Row[] | undefined;
  /**
   * Must be unique within the list; the place is the row's index, for data without an id of its
   * own.
   */
  keyOf: (row: Row, place: number) => string;
  renderRow: (row: Row) => ReactElement;
  emptyText?: string;
  /**
   * Shown only below at least one row, not while loading or when the list is empty.
   */
  footer?: ReactElement;
  onEndReached?: () => void;
  onBack: () => void;
}

/** A screen with a list of a customer's data. */
export function ListScreen<Row>({
  title,
  subtitle,
  rows,
  keyOf,
  renderRow,
  emptyText = '',
  footer,
  onEndReached,
  onBack,
}: ListScreenProps<Row>) {
  // FlatList treats undefined like an empty array and shows the empty component for both, so that
  // component tells them apart: undefined gives the spinner, [] gives the text.
  return (
    <>
      <ScreenHeader left={<HeaderButton onPress={onBack} />} />
      <FlatList
        data={rows}
        renderItem={({ item }) => renderRow(item)}
        keyExtractor={keyOf}
        initialNumToRender={10}
        onEndReached={onEndReached}
        ListHeaderComponent={<ScreenTitle title={title} subtitle={subtitle} />}
        ListEmptyComponent={
          rows ? <Text style={styles.empty}>{emptyText}</Text> : <ProgressView style={styles.progress} />
        }
        ListFooterComponent={rows?.length ? footer : undefined}
        contentContainerStyle={styles.content}
      />
    </>
  );
}

/**
 * Growing to the full height lets the automatic margins centre the spinner or the empty text.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingBottom: 24 },
  progress: { marginVertical: 'auto' },
  empty: {
    ...Typography.Regular2,
    color: Palette.DarkGrey,
    textAlign: 'center',
    paddingHorizontal: 16,
    marginVertical: 'auto',
  },
});

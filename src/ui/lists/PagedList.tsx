import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { type ReactElement, useCallback } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ListPlaceholder } from '../rows/ListPlaceholder';
import type { PagedRows } from './PagedRows';
import { GuardedRow, RowGuard } from './RowGuard';
import { useRestingRows } from './useRestingRows';

interface PagedListProps<Row> {
  list: PagedRows<Row>;
  renderRow: (entry: { item: Row }) => ReactElement;
  keyOf: (row: Row) => string;
  /** What a row is usually high. */
  rowHeight: number;
  header?: ReactElement;
  /** Takes the place of the rows when there are none, and none are to come. */
  empty: ReactElement | null;
  contentStyle?: StyleProp<ViewStyle>;
}

/**
 * A list that comes page by page. Further down, the rows on screen stay where they are when others come or go above
 * them. At the start the user sees new ones come, and taps on nothing that has just moved there.
 */
export const PagedList = observer(
  <Row,>({ list, renderRow, keyOf, rowHeight, header, empty, contentStyle }: PagedListProps<Row>) => {
    const { isEmpty } = list;
    const rows = useRestingRows(list.rows, !list.isAtStart);
    const renderGuarded = useCallback(
      (entry: { item: Row }) => <GuardedRow id={keyOf(entry.item)}>{renderRow(entry)}</GuardedRow>,
      [keyOf, renderRow],
    );
    return rows.length ? (
      <RowGuard keys={rows.slice(0, ROWS_ON_SCREEN).map(keyOf)} isHeld={!list.isAtStart}>
        <LegendList
          ref={list.keepList}
          data={rows}
          renderItem={renderGuarded}
          keyExtractor={keyOf}
          ListHeaderComponent={header}
          estimatedItemSize={rowHeight}
          recycleItems={false}
          maintainVisibleContentPosition={{ data: true, shouldRestorePosition: list.isLandmark }}
          onEndReached={list.onEndReached}
          onEndReachedThreshold={LOADED_BEYOND_EDGE}
          style={styles.list}
          contentContainerStyle={contentStyle}
        />
      </RowGuard>
    ) : (
      <View style={[styles.list, contentStyle]}>
        {header}
        {isEmpty ? empty : <ListPlaceholder />}
      </View>
    );
  },
);

/** At most, in a list that isn't scrolled. */
const ROWS_ON_SCREEN = 12;
/** As a multiple of the list's height. */
const LOADED_BEYOND_EDGE = 0.15;

const styles = StyleSheet.create({ list: { flex: 1 } });

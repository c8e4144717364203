import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { type ReactElement, useCallback } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ListPlaceholder } from '../rows/ListPlaceholder';
import { MovingRow, MovingRows } from '../taps/MovingRows';
import type { PagedRows } from './PagedRows';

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
 * them. At the start the user sees new ones come.
 */
export const PagedList = observer(
  <Row,>({ list, renderRow, keyOf, rowHeight, header, empty, contentStyle }: PagedListProps<Row>) => {
    const { isAtStart, isEmpty, rows } = list;
    const renderMoving = useCallback(
      (entry: { item: Row }) => <MovingRow id={keyOf(entry.item)}>{renderRow(entry)}</MovingRow>,
      [keyOf, renderRow],
    );
    return rows.length ? (
      <MovingRows ids={rows.slice(0, ROWS_ON_SCREEN).map(keyOf)} stayInPlace={!isAtStart} style={styles.list}>
        <LegendList
          ref={list.keepList}
          data={rows}
          renderItem={renderMoving}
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
      </MovingRows>
    ) : (
      <View style={[styles.list, contentStyle]}>
        {header}
        {isEmpty ? empty : <ListPlaceholder />}
      </View>
    );
  },
);

/** At most, in a list that isn't scrolled. */
const ROWS_ON_SCREEN = 20;
/** As a multiple of the list's height. */
const LOADED_BEYOND_EDGE = 0.15;

const styles = StyleSheet.create({ list: { flex: 1 } });

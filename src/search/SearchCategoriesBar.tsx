/*
 * Draws the categories as a row of buttons that scrolls sideways, with an arrow at the right edge
 * while more of them lie beyond it. Layout and scroll events feed `measure`, which keeps the sizes
 * and decides on the arrow. The ends of the buttons are recorded as they are laid out, and
 * `showSelected` uses them to bring the selected one into view. The selection itself belongs to
 * the parent, which gets each press through `handleSelectCategory`.
 */
import { type ComponentRef, useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '../ui/buttons/Button';
import { icon_caret } from '../ui/images/icons';
import { PictureView } from '../ui/images/Picture';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import type { SearchCategory } from './SearchCategory';
import { searchCategoryMessages } from './texts';

/** With its shadow. */
const ARROW_WIDTH = 26;

interface SearchCategoriesBarProps {
  categories: readonly SearchCategory[];
  currentSelectedCategory: SearchCategory;
  handleSelectCategory: (category: SearchCategory) => void;
}

/** Selects the category of results that is listed. */
export function SearchCategoriesBar({
  categories,
  currentSelectedCategory,
  handleSelectCategory,
}: SearchCategoriesBarProps) {
  const { formatMessage } = useIntl();
  // Only this is state, since only this changes what is drawn. The sizes are in refs, so a scroll
  // event renders the bar again only when the arrow appears or goes.
  const [hasMore, setHasMore] = useState(false);
  const scroll = useRef<ComponentRef<typeof ScrollView>>(null);
  // The same object lasts through all renders and is changed in place, so taking `.current` once
  // is enough.
  const sizes = useRef({ content: 0, width: 0, scrolled: 0 }).current;
  /** Where each button ends. */
  const ends = useRef<Partial<Record<SearchCategory, number>>>({}).current;
  // Each event brings one size and the others keep their last value. With a content of 500 and a
  // width of 360 the arrow shows at first, as 500 > 360. Scrolled to 139.6, the sum of 499.6 is
  // rounded up to 500 and the arrow goes; without the rounding, a fraction of a point would keep
  // it at the very end.
  const measure = (size: Partial<typeof sizes>) => {
    Object.assign(sizes, size);
    setHasMore(sizes.content > Math.ceil(sizes.scrolled + sizes.width));
  };
  /** Each new search has a new bar, which begins at its left end. */
  const showSelected = () => {
    // An end of 0 means that the button isn't laid out yet, and then nothing moves. With a width
    // of 360, an end of 420 scrolls to 60, while an end of 300 already fits and leaves the bar at
    // its start.
    const end = ends[currentSelectedCategory] ?? 0;
    if (sizes.width > 0 && end > sizes.width) {
      scroll.current?.scrollTo({ x: end - sizes.width, animated: false });
    }
  };
  return (
    <View accessibilityRole="tablist">
      <ScrollView
        ref={scroll}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        onContentSizeChange={(content) => measure({ content })}
        onLayout={({ nativeEvent }) => {
          // The width has to be stored first, because `showSelected` reads it. The bar and the
          // selected button both call `showSelected`, so whichever is laid out last has both
          // numbers and does the scrolling.
          measure({ width: nativeEvent.layout.width });
          showSelected();
        }}
        onScroll={({ nativeEvent }) => measure({ scrolled: nativeEvent.contentOffset.x })}
        scrollEventThrottle={16}
        style={styles.bar}
        contentContainerStyle={styles.row}
      >
        {categories.map((category) => {
          const isSelected = category === currentSelectedCategory;
          // Other categories follow this one, so the arrow may cover the edge, and its width is
          // added to keep the button clear of it. After the last category there is no arrow.
          const roomForArrow = category === categories.at(-1) ? 0 : ARROW_WIDTH;
          return (
            <View
              key={category}
              onLayout={({ nativeEvent: { layout } }) => {
                // `layout.x` counts from the start of the scrolled content, as the measured view
                // is its direct child. A button at 300 that is 94 wide ends at 394, or 420 with
                // the room for the arrow.
                ends[category] = layout.x + layout.width + roomForArrow;
                if (isSelected) {
                  showSelected();
                }
              }}
            >
              <Button
                title={formatMessage(searchCategoryMessages[category])}
                onPress={() => handleSelectCategory(category)}
                selected={isSelected}
                style={[styles.button, isSelected && styles.selected]}
                textStyle={Typography.Small3}
              />
            </View>
          );
        })}
      </ScrollView>
      {hasMore && (
        // An arrow shows that there are more, since a category may end exactly at the edge, and look like the last one.
        <View aria-hidden style={styles.more}>
          <PictureView src={icon_caret} style={styles.caret} />
        </View>
      )}
    </View>
  );
}

/**
 * `more` lies over the right edge of the bar but takes no touches, so a press on the arrow reaches
 * the button under it.
 */
const styles = StyleSheet.create({
  bar: { flexGrow: 0, flexShrink: 0 },
  row: { height: 50, alignItems: 'center' },
  button: { height: 42, borderRadius: 0, paddingHorizontal: 12 },
  more: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    right: 0,
    justifyContent: 'center',
    paddingRight: 4,
    backgroundColor: Palette.White,
    boxShadow: `-4px 0px 6px ${Palette.White}`,
    pointerEvents: 'none',
  },
  caret: { width: 16, height: 16, tintColor: Palette.DarkGrey },
  selected: { borderBottomWidth: 1, borderBottomColor: Palette.DarkBlue },
});

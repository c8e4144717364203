/*
 * Draws a button that shows and hides a list of plain texts, as many as `rows` in the page's
 * address says. With `?rows=100` the texts run from Batch 0 to Batch 99.
 */
import { LegendList } from '@legendapp/list/react-native';
import { registerRootComponent } from 'expo';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';

/** What the conversation is compared to: the same list with as many rows of nothing but text. */
const rows = Array.from({ length: Number(new URLSearchParams(location.search).get('rows')) }, (_, place) => ({
  id: String(place),
  text: `Batch ${place}: Colombia Huila, 14 kg, out after 11:26.`,
}));

// Closing takes the list out of the tree altogether, so each opening mounts and draws it from the
// beginning.
registerRootComponent(() => {
  const [isOpen, setOpen] = useState(false);
  return (
    <View style={{ flex: 1 }}>
      <Pressable onPress={() => setOpen(!isOpen)}>
        <Text>Open</Text>
      </Pressable>
      {isOpen && (
        <LegendList
          data={rows}
          keyExtractor={({ id }) => id}
          renderItem={({ item: { text } }) => <Text style={{ padding: 12, fontSize: 17 }}>{text}</Text>}
          alignItemsAtEnd
          initialScrollAtEnd
          style={{ flex: 1 }}
        />
      )}
    </View>
  );
});

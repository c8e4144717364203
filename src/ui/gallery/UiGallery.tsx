import { LegendList } from '@legendapp/list/react-native';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button } from '../buttons/Button';
import { PersonListRow } from '../rows/PersonListRow';
import { ScreenContainer } from '../screens/ScreenContainer';
import { Palette } from '../tokens/Palette';
import { ButtonsGallery } from './ButtonsGallery';
import { DialogsGallery } from './DialogsGallery';
import { FormsGallery } from './FormsGallery';
import { PeopleGallery } from './PeopleGallery';
import { manyPeople } from './samples';
import { TokensGallery } from './TokensGallery';

/** Every component of the kit in each of its states, for whoever works on the app's looks. */
export function UiGallery() {
  const [isListShown, setIsListShown] = useState(false);
  return (
    <ScreenContainer>
      <Button
        title={isListShown ? 'All components' : '1,000 people'}
        textStyle={styles.accent}
        onPress={() => setIsListShown(!isListShown)}
      />
      {isListShown ? (
        <View style={styles.list}>
          <LegendList
            data={manyPeople}
            keyExtractor={(person) => person.jid!}
            estimatedItemSize={65}
            recycleItems
            getFixedItemSize={() => 65}
            renderItem={({ item }) => (
              <PersonListRow person={item} showLetter={false} useLetterPadding subText="Sales" />
            )}
          />
        </View>
      ) : (
        <ScrollView contentContainerStyle={styles.content}>
          <ButtonsGallery />
          <FormsGallery />
          <DialogsGallery />
          <PeopleGallery />
          <TokensGallery />
        </ScrollView>
      )}
    </ScreenContainer>
  );
}

const styles = StyleSheet.create({
  accent: { color: Palette.Accent },
  list: { flex: 1 },
  content: { paddingHorizontal: 16, paddingBottom: 48 },
});

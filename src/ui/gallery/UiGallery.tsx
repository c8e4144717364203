/*
 * Puts the galleries together on one screen and switches between them and a list of 1,000 people.
 * Importing the module already initialises AppStateService, before anything is drawn. The
 * component then draws nothing until the stores are initialised, and as an observer it renders
 * again when that flag changes. SystemDialogs is mounted beside either view, so it stays in place
 * when the view is switched.
 */
import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AppStateService } from '../../app/events/AppStateService';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Button } from '../buttons/Button';
import { SystemDialogs } from '../dialogs/SystemDialogs';
import { PersonListRow } from '../rows/PersonListRow';
import { ScreenContainer } from '../screens/ScreenContainer';
import { Palette } from '../tokens/Palette';
import { useTypeface } from '../tokens/typeface';
import { ButtonsGallery } from './ButtonsGallery';
import { DialogsGallery } from './DialogsGallery';
import { FormsGallery } from './FormsGallery';
import { PeopleGallery } from './PeopleGallery';
import { manyPeople } from './samples';
import { TokensGallery } from './TokensGallery';

// Nothing else of the app is started here, but pictures have to be saved when the page ends.
AppStateService.init();

/** Every component of the UI kit in all its states, for work on the app's looks. */
export const UiGallery = observer(({ language }: { language: string | undefined }) => {
  // The hooks stand before the early return, because React needs the same hooks in the same order
  // on each render.
  useTypeface(language);
  // A switch unmounts one view and mounts the other, so state inside the galleries, such as typed
  // text, is lost.
  const [isListShown, setIsListShown] = useState(false);
  // Reading the flag here subscribes the observer to it. The galleries rely on the wait:
  // PeopleGallery uses imagesStore in its first render.
  if (!StoreAwareModel.stores.commonStore.storesInitialized) {
    return null;
  }
  // The list stands in a View with flex 1 and not in the ScrollView, since a virtualised list
  // needs a bounded height to tell which rows to draw. Rows are declared to be 65 high, so
  // PersonListRow has to keep to that height or the positions won't fit. With recycleItems a row
  // component is used again for another person, so state kept inside it would carry over.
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
      <SystemDialogs />
    </ScreenContainer>
  );
});

const styles = StyleSheet.create({
  accent: { color: Palette.Accent },
  list: { flex: 1 },
  content: { paddingHorizontal: 16, paddingBottom: 48 },
});

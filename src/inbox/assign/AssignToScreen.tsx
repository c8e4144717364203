import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { AssignToScreenModel } from './AssignToScreenModel';
import { assignMessages } from './texts';

export const AssignToScreen = observer(({ navigation }: ScreenProps<'csgConversation'>) => {
  const assign = useScreenModel(() => new AssignToScreenModel(navigation));
  const { formatMessage } = useIntl();

  return (
    <>
      <ScreenHeader
        title={formatMessage(assignMessages.title)}
        left={<HeaderButton icon={Platform.OS === 'ios' ? 'close' : 'back'} onPress={assign.goBack} />}
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <SearchInput
          displaySearchIcon
          placeholder={formatMessage(assignMessages.searchPlaceholder)}
          onTextUpdate={assign.updateSearchText}
          onTextClear={assign.resetSearchText}
          containerStyle={styles.search}
        />
        <LegendList
          data={assign.people}
          keyExtractor={({ id, jid }) => id ?? jid!}
          renderItem={({ item: person, index }) => (
            <PersonListRow
              person={person}
              optionalPersonName={
                index === 0 ? formatMessage(assignMessages.assignToMePersonMyself) : undefined
              }
              showLetter={false}
              useLetterPadding={false}
              onPress={() => assign.onPersonPress(person)}
            />
          )}
          estimatedItemSize={64}
          recycleItems={false}
          {...pressedBesideKeyboard}
          style={styles.list}
        />
      </ScreenContainer>
      <KeyboardSpacer />
    </>
  );
});

const styles = StyleSheet.create({
  search: { paddingHorizontal: 16, paddingVertical: 8 },
  list: { flex: 1 },
});

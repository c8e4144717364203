/*
 * Lets the user pick a limit from 1 to 10 conversations, stores it in userStore and goes back.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Picker } from '../pickers/Picker';
import { maxConversationsMessages as texts } from './texts';

const NUMBERS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10];
/**
 * Has to agree with the defaultConversations text, which spells out the number: the entry for 3
 * reads '3 (default)', the others just their digits.
 */
const DEFAULT = 3;

export const SelectMaxConversationsScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { userStore } = StoreAwareModel.stores;
  const entries = NUMBERS.map((number) => ({
    key: String(number),
    text: number === DEFAULT ? formatMessage(texts.defaultConversations) : String(number),
    selected: number === userStore.maxConversations,
    // Goes back at once, without waiting for the update.
    onPress: () => {
      userStore.updateMaxConversations(number);
      navigation.goBack();
    },
  }));

  return <Picker navigation={navigation} title={formatMessage(texts.title)} entries={entries} />;
});

import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { Palette } from '../../ui/tokens/Palette';
import { LabelRow } from '../results/LabelRow';
import { type FoundLabel, foundNamed, sortByName } from '../SearchResultItem';
import { searchLabelsMessages } from '../texts';

/** Every label that the user can see, each leading to what carries it. */
export const LabelListScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { labelTypesArray } = StoreAwareModel.stores.labelStore;
  const visible = labelTypesArray.filter(({ hidden }) => !hidden);
  return (
    <>
      <ScreenHeader
        title={formatMessage(searchLabelsMessages.label)}
        left={<HeaderButton onPress={() => navigation.goBack()} />}
      />
      <LegendList
        data={sortByName(foundNamed('label', visible))}
        keyExtractor={keyOf}
        renderItem={({ item }) => <LabelRow searchData={item} navigation={navigation} isWrapped />}
        estimatedItemSize={64}
        style={styles.list}
      />
    </>
  );
});

const keyOf = ({ value }: FoundLabel) => value.id;

const styles = StyleSheet.create({ list: { flex: 1, backgroundColor: Palette.White } });

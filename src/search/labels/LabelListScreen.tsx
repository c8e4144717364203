/*
 * Shows the labels of its screen model in a virtualized list and passes the navigation to each
 * row. The placeholder appears only while the list is empty and still loading; if loading ends
 * without labels, or fails, the list stays blank.
 */
import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { Palette } from '../../ui/tokens/Palette';
import { LabelRow } from '../results/LabelRow';
import type { FoundLabel } from '../SearchResultItem';
import { searchLabelsMessages } from '../texts';
import { LabelListScreenModel } from './LabelListScreenModel';

/** Lists the labels. Each leads to the conversations and messages that have it. */
export const LabelListScreen = observer(({ navigation }: ScreenProps) => {
  // The model brings the labels already filtered and sorted. They are read inside the observer, so
  // labels that arrive later appear by themselves.
  const list = useScreenModel(() => new LabelListScreenModel());
  const { formatMessage } = useIntl();
  return (
    <>
      <ScreenHeader
        title={formatMessage(searchLabelsMessages.label)}
        left={<HeaderButton onPress={() => navigation.goBack()} />}
      />
      <LegendList
        data={list.labels}
        keyExtractor={keyOf}
        renderItem={({ item }) => <LabelRow searchData={item} navigation={navigation} isWrapped />}
        estimatedItemSize={64}
        ListEmptyComponent={list.isLoading ? <ListPlaceholder /> : undefined}
        style={styles.list}
      />
    </>
  );
});

/**
 * Outside the component, so each render passes the same function. It may stand below its use,
 * since the component first runs after the module has been evaluated.
 */
const keyOf = ({ value }: FoundLabel) => value.id;

const styles = StyleSheet.create({ list: { flex: 1, backgroundColor: Palette.White } });

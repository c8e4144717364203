import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { CsgOptionsScreenModel } from './CsgOptionsScreenModel';
import { availabilityMessages } from './texts';

export const CsgOptionsScreen = observer(({ navigation }: ScreenProps<'csg'>) => {
  const options = useScreenModel(() => new CsgOptionsScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { calls, chat } = options.myCsgOptions;

  return (
    <FormScrollContainer header={<HeaderButton onPress={options.goBack} />}>
      <ScreenTitle title={options.csg.name} />
      <View style={styles.content}>
        <ListRow
          text={formatMessage(availabilityMessages.chatOption)}
          switchable
          loading={!options.isLoaded}
          disabled={!options.isLoaded}
          checked={chat}
          onPress={() => void options.setCsgChat()}
        />
        <ListRow
          text={formatMessage(availabilityMessages.callOption)}
          switchable
          loading={!options.isLoaded}
          disabled={!options.isLoaded}
          checked={calls}
          onPress={() => void options.setCsgCalls()}
        />
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({ content: { paddingLeft: PAGE_MARGIN } });

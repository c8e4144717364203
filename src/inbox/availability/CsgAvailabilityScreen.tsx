import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { icon_csg } from '../../ui/images/icons';
import { ProgressView } from '../../ui/images/ProgressView';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { availabilityMessages } from './texts';

/** The customer-service groups for which the user can be available. */
export const CsgAvailabilityScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { isInitiallyLoaded, myCsgs } = StoreAwareModel.stores.csgStore;

  return (
    <FormScrollContainer header={<HeaderButton onPress={() => navigation.goBack()} />}>
      <ScreenTitle
        title={formatMessage(availabilityMessages.groupsTitle)}
        subtitle={formatMessage(availabilityMessages.groupsSubtitle)}
      />
      <View style={styles.content}>
        {isInitiallyLoaded ? (
          myCsgs.map((csg) => (
            <ListRow
              key={csg.csgId}
              text={csg.name}
              image={<IconAvatar size="small" src={icon_csg} style={styles.icon} />}
              onPress={() => navigation.navigate('CsgOptions', { csg })}
            />
          ))
        ) : (
          <ProgressView style={styles.progress} />
        )}
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  content: { paddingLeft: PAGE_MARGIN },
  icon: { marginRight: 16 },
  progress: { marginTop: 48 },
});

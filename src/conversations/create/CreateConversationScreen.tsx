import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_phone, icon_progress_color } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { SelectPeople } from '../peopleSelector/SelectPeople';
import { CreateConversationModel } from './CreateConversationModel';
import { createConversationMessages } from './texts';

export const CreateConversationScreen = observer(({ navigation }: ScreenProps) => {
  const creation = useScreenModel(() => new CreateConversationModel(navigation));
  const { formatMessage } = useIntl();
  const { headerNewChatTitleText, headerNewGroupCallTitleText } = createConversationMessages;

  return (
    <>
      <ScreenHeader
        title={formatMessage(creation.isCall ? headerNewGroupCallTitleText : headerNewChatTitleText)}
        left={<HeaderButton icon="close" onPress={creation.onClosePress} />}
        right={<CreateControl creation={creation} />}
      />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <SelectPeople
          selectedMember={navigation.params.user}
          filteredJids={[StoreAwareModel.stores.userStore.jid]}
          supportsInvite={!creation.isCall}
          selectionChanged={creation.selectedPeopleListChanged}
          csgSelected={creation.csgSelected}
          conversationSelected={creation.conversationSelected}
        />
      </ScreenContainer>
      <KeyboardSpacer />
    </>
  );
});

const CreateControl = observer(({ creation }: { creation: CreateConversationModel }) => {
  const { formatMessage } = useIntl();
  const text = formatMessage(createConversationMessages.createConversationButton);

  if (creation.creatingConvInProgress) {
    return <PictureView src={icon_progress_color} style={styles.progress} />;
  }
  if (!creation.hasSelectedPeople) {
    return null;
  }
  return creation.isCall ? (
    <IconButton
      src={icon_phone}
      imageStyle={styles.phone}
      onPress={creation.createConversation}
      accessibilityLabel={text}
    />
  ) : (
    <PlatformTouchable onPress={creation.createConversation}>
      <View style={styles.create}>
        <Text style={styles.createText} numberOfLines={1}>
          {text}
        </Text>
      </View>
    </PlatformTouchable>
  );
});

const styles = StyleSheet.create({
  progress: { width: 24, height: 24, marginHorizontal: 16 },
  phone: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  create: { minHeight: TOUCH_SIZE, justifyContent: 'center', paddingHorizontal: 16 },
  createText: { ...Typography.Regular1, color: Palette.Accent },
});

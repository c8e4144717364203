/*
 * Lets the user pick people and start a chat, a group or a group call with them. The screen holds
 * no state itself: `SelectPeople` reports each choice to the model, and the header's
 * `CreateControl` reads the model to decide whether it shows and whether it is loading. The
 * navigation parameters choose between chat and call, which changes the title, the button and
 * whether people can be invited. `ActiveCallDialog` works on the same guard that the model asks
 * before it starts a call.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ActiveCallDialog } from '../../calls/options/ActiveCallDialog';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { icon_phone } from '../../ui/images/icons';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { SelectPeople } from '../peopleSelector/SelectPeople';
import { CreateConversationModel } from './CreateConversationModel';
import { createConversationMessages } from './texts';

/**
 * Reads nothing here that changes with the selection, so a new choice redraws `CreateControl` and
 * not the whole screen.
 */
export const CreateConversationScreen = observer(({ navigation }: ScreenProps) => {
  const creation = useScreenModel(() => new CreateConversationModel(navigation));
  const { formatMessage } = useIntl();
  const { headerNewChatTitleText, headerNewGroupCallTitleText } = createConversationMessages;

  return (
    <>
      <ScreenHeader
        title={formatMessage(creation.isCall ? headerNewGroupCallTitleText : headerNewChatTitleText)}
        left={<HeaderButton icon="close" onPress={creation.goBack} />}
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
      <ActiveCallDialog guard={creation.activeCallGuard} onClose={creation.activeCallGuard.reset} />
    </>
  );
});

const CreateControl = observer(({ creation }: { creation: CreateConversationModel }) => {
  const { formatMessage } = useIntl();
  const text = formatMessage(createConversationMessages.createConversationButton);
  // `createConversation` can be taken off the model because it is an arrow property; a normal
  // method would lose `this`.
  const { createConversation, creatingConvInProgress, hasSelectedPeople, isCall } = creation;

  // Progress counts as well as the selection: a picked customer-service group starts the creation
  // without selecting anybody, and the control must still appear to show that it is loading.
  if (!hasSelectedPeople && !creatingConvInProgress) {
    return null;
  }
  return isCall ? (
    <IconButton
      src={icon_phone}
      loading={creatingConvInProgress}
      loadingInColor
      imageStyle={styles.phone}
      onPress={createConversation}
      accessibilityLabel={text}
    />
  ) : (
    <HeaderTextButton title={text} loading={creatingConvInProgress} onPress={createConversation} />
  );
});

const styles = StyleSheet.create({
  phone: { width: 24, height: 24, tintColor: Palette.DarkBlue },
});

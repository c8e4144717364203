/*
 * Confirms a verified number with a title and subtitle, and renders a close button that leads back
 * to the user's own details.
 */
import { useIntl } from 'react-intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { verifyPhoneNumberResultMessages } from './texts';

/** Shown once a phone number was verified. */
export function VerifyPhoneNumberResultScreen() {
  const { formatMessage } = useIntl();
  // The stores are read on the press and not during the render, so the component needs no
  // observer.
  const onBackPress = () =>
    StoreAwareModel.stores.navigationStore.goBackOrNavigateTo('PersonDetails', { isUserItself: true });

  return (
    <FormScrollContainer header={<HeaderButton icon="close" onPress={onBackPress} />}>
      <ScreenTitle
        title={formatMessage(verifyPhoneNumberResultMessages.title)}
        subtitle={formatMessage(verifyPhoneNumberResultMessages.subtitle)}
      />
    </FormScrollContainer>
  );
}

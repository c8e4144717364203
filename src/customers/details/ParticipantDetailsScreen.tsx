/*
 * Shows a customer's details as read-only rows, with buttons to go back and to open the edit form.
 * The model starts loading the customer's company and tells whether extra data is loading, which
 * decides between a progress indicator and the content. The heading and the rows read the same
 * customer object that the edit button passes on, so there is no separate copy to keep in step
 * here.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import type { Participant } from '../../people/customers/Participant';
import { SOCIAL_NETWORKS } from '../../people/customers/ParticipantProfile';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_edit } from '../../ui/images/icons';
import { ProgressView } from '../../ui/images/ProgressView';
import { DetailRow } from '../../ui/rows/DetailRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { CustomerHeading } from '../CustomerHeading';
import { ParticipantDetailsScreenModel } from './ParticipantDetailsScreenModel';
import { participantDetailsMessages as messages } from './texts';

export const ParticipantDetailsScreen = observer(({ navigation }: ScreenProps<'participant'>) => {
  // Only the LOADING state hides the content. In any other state, the rows are drawn with the data
  // there is. The header is outside that choice, so the edit button is there during loading as
  // well.
  const details = useScreenModel(() => new ParticipantDetailsScreenModel(navigation));
  const { formatMessage } = useIntl();
  return (
    <FormScrollContainer
      header={
        <>
          <HeaderButton onPress={details.goBack} />
          <IconButton
            src={icon_edit}
            onPress={details.onEditParticipantClick}
            accessibilityLabel={formatMessage(messages.edit)}
          />
        </>
      }
    >
      {details.isLoading ? (
        <ProgressView style={styles.progress} />
      ) : (
        <>
          <CustomerHeading customer={details.customer} />
          <DetailRows customer={details.customer} />
        </>
      )}
    </FormScrollContainer>
  );
});

/**
 * The customer is passed whole and its fields are read in here, because MobX tracks what an
 * observer reads while it renders. Passing the values from the parent would make the parent redraw
 * instead.
 */
const DetailRows = observer(({ customer }: { customer: Participant }) => {
  const { formatMessage } = useIntl();
  // An empty list of emails or phones gives no row at all, whereas the edit form offers an empty
  // field. A missing company, part of the address or social link still gets its DetailRow, with
  // the value passed as it is.
  const { address, company, emails, phones, socialUrls } = customer;
  return (
    <View style={styles.rows}>
      {emails.map(({ id, email }) => (
        <DetailRow key={id} label={formatMessage(messages.labelEmail)} value={email} />
      ))}
      {phones.map(({ id, number }) => (
        <DetailRow key={id} label={formatMessage(messages.labelPhone)} value={number} />
      ))}
      <DetailRow label={formatMessage(messages.labelCompany)} value={company?.name} />
      <DetailRow label={formatMessage(messages.labelCountry)} value={address.country} />
      <DetailRow label={formatMessage(messages.labelCity)} value={address.city} />
      <DetailRow label={formatMessage(messages.labelAddressLine1)} value={address.line1} />
      <DetailRow label={formatMessage(messages.labelAddressLine2)} value={address.line2} />
      <DetailRow label={formatMessage(messages.labelPostcode)} value={address.postcode} />
      {SOCIAL_NETWORKS.map((network) => (
        <DetailRow
          key={network}
          label={formatMessage(messages.labelSocialUrl, { social: formatMessage(commonMessages[network]) })}
          value={socialUrls[network]}
        />
      ))}
    </View>
  );
});

/**
 * The automatic margins share the free height above and below the progress indicator, which
 * centres it when its container is higher than it is.
 */
const styles = StyleSheet.create({
  rows: { paddingHorizontal: PAGE_MARGIN, paddingBottom: 24 },
  progress: { marginVertical: 'auto' },
});

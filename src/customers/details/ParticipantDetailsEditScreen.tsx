/*
 * Draws the form for editing a customer and connects it to one model. Three sections get that
 * model and read and change its tempParticipant, a copy of the customer, so what is typed in any
 * of them ends up in the same object. The save button hands this copy to the original customer
 * through the model. The company is not typed here but picked on another screen, which is given
 * the same copy.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import { SOCIAL_NETWORKS } from '../../people/customers/ParticipantProfile';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderSaveButton } from '../../ui/headers/HeaderSaveButton';
import { LabeledInput } from '../../ui/inputs/LabeledInput';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { ParticipantDetailsEditScreenModel } from './ParticipantDetailsEditScreenModel';
import { participantDetailsMessages as messages } from './texts';

export const ParticipantDetailsEditScreen = observer(({ navigation }: ScreenProps<'participant'>) => {
  // The model clones the customer from the navigation parameters, so the screen needs a
  // participant there. A press on the save button while isSaving holds returns at once, so a
  // double tap doesn't save twice.
  const form = useScreenModel(() => new ParticipantDetailsEditScreenModel(navigation));
  const { formatMessage } = useIntl();
  return (
    <FormScrollContainer
      header={
        <>
          <HeaderButton icon="close" onPress={form.goBack} />
          <HeaderSaveButton
            title={formatMessage(messages.buttonSave)}
            loading={form.isSaving}
            onPress={form.onSaveParticipantDetailsClick}
          />
        </>
      }
    >
      <View style={styles.fields}>
        <PersonFields form={form} />
        <AddressFields form={form} />
        <SocialFields form={form} />
      </View>
    </FormScrollContainer>
  );
});

interface FieldsProps {
  form: ParticipantDetailsEditScreenModel;
}

/**
 * Pairs of a property and its label, in display order. The const assertion keeps 'firstName' and
 * 'lastName' as literal types, which lets the compiler check tempParticipant[name].
 */
const NAME_FIELDS = [
  ['firstName', messages.labelFirstName],
  ['lastName', messages.labelLastName],
] as const;

/**
 * selectParticipantCompany can be taken off the model because it is an arrow function and keeps
 * its this.
 */
const PersonFields = observer(({ form: { selectParticipantCompany, tempParticipant } }: FieldsProps) => {
  const { formatMessage } = useIntl();
  // The model adds an empty email or phone when the copy has none, so there is a field to type in.
  // Both lists are keyed by id, as a key made from the text would change while typing, remount the
  // input and lose the focus.
  const { company, emails, phones } = tempParticipant;
  return (
    <>
      {NAME_FIELDS.map(([name, label]) => (
        <LabeledInput
          key={name}
          label={formatMessage(label)}
          placeholder={formatMessage(messages.placeholderName)}
          value={tempParticipant[name] ?? ''}
          onChangeText={(text) => {
            tempParticipant[name] = text;
          }}
          autoCapitalize="words"
          returnKeyType="done"
          valid
        />
      ))}
      <LabeledInput
        label={formatMessage(messages.labelCompany)}
        placeholder={formatMessage(messages.placeholderCompany)}
        value={company?.name ?? ''}
        onClick={selectParticipantCompany}
        valid
        disabled
      />
      {emails.map((entry) => (
        <LabeledInput
          key={entry.id}
          label={formatMessage(messages.labelEmail)}
          placeholder={formatMessage(messages.placeholderEmail)}
          value={entry.email}
          onChangeText={(text) => {
            // Spaces at both ends are dropped at every change: a pasted " abc " is stored as
            // "abc".
            entry.email = text.trim();
          }}
          keyboardType="email-address"
          autoCapitalize="none"
          returnKeyType="done"
          valid
        />
      ))}
      {phones.map((phone) => (
        <LabeledInput
          key={phone.id}
          label={formatMessage(messages.labelPhone)}
          placeholder={formatMessage(messages.placeholderPhone)}
          value={phone.number}
          onChangeText={(text) => phone.setNumber(text)}
          keyboardType="phone-pad"
          autoCapitalize="none"
          returnKeyType="done"
          valid
        />
      ))}
    </>
  );
});

/**
 * A part of the address, its label and its placeholder, in display order. A further part needs a
 * property of the address and two messages in texts.ts.
 */
const ADDRESS_FIELDS = [
  ['country', messages.labelCountry, messages.placeholderCountry],
  ['city', messages.labelCity, messages.placeholderCity],
  ['line1', messages.labelAddressLine1, messages.placeholderAddressLine1],
  ['line2', messages.labelAddressLine2, messages.placeholderAddressLine2],
  ['postcode', messages.labelPostcode, messages.placeholderPostcode],
] as const;

const AddressFields = observer(({ form }: FieldsProps) => {
  const { formatMessage } = useIntl();
  const { address } = form.tempParticipant;
  return ADDRESS_FIELDS.map(([part, label, placeholder]) => (
    <LabeledInput
      key={part}
      label={formatMessage(label)}
      placeholder={formatMessage(placeholder)}
      value={address[part] ?? ''}
      onChangeText={(text) => {
        // Changes the copy's address in place, while a social link replaces the whole socialUrls
        // object.
        address[part] = text;
      }}
      autoCapitalize="sentences"
      returnKeyType="done"
      valid
    />
  ));
});

/**
 * SOCIAL_NETWORKS decides which inputs there are and their order. onSocialUrlChangeText is a plain
 * method that uses this, so it has to be called on form and can't be passed on its own.
 */
const SocialFields = observer(({ form }: FieldsProps) => {
  const { formatMessage } = useIntl();
  return SOCIAL_NETWORKS.map((network) => {
    // Fills {social} in both texts: the name "Foo" gives the label "Foo" and the placeholder "add
    // Foo url".
    const social = formatMessage(commonMessages[network]);
    return (
      <LabeledInput
        key={network}
        label={formatMessage(messages.labelSocialUrl, { social })}
        placeholder={formatMessage(messages.placeholderSocialUrl, { social })}
        value={form.tempParticipant.socialUrls[network] ?? ''}
        onChangeText={(text) => form.onSocialUrlChangeText(network, text)}
        autoCapitalize="sentences"
        returnKeyType="done"
        valid
      />
    );
  });
});

/**
 * The sections return fragments or arrays, which add no view of their own, so this one gap
 * separates the inputs across sections, too.
 */
const styles = StyleSheet.create({
  fields: { gap: 20, paddingHorizontal: PAGE_MARGIN, paddingTop: PAGE_MARGIN, paddingBottom: 24 },
});

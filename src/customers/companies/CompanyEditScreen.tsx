/*
 * Shows the form for creating or changing a company. Values come from the model's form and every
 * edit goes back to it by field name, so the inputs hold nothing that the model doesn't know.
 * Saving, its progress and the check of the form are the model's as well; the header button only
 * reflects them.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderSaveButton } from '../../ui/headers/HeaderSaveButton';
import { LabeledInput } from '../../ui/inputs/LabeledInput';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { CompanyEditScreenModel } from './CompanyEditScreenModel';
import { companyEditMessages as messages } from './texts';

/**
 * Each entry holds a form field, its label and its placeholder, and the inputs appear in this
 * order. The field name is also the React key, so it may occur only once. "as const" keeps the
 * names as literal types; as plain strings they couldn't index the form in a type-checked way.
 */
const ADDRESSES_ON_THE_WEB = [
  ['website', messages.labelWebsite, messages.placeholderWebsite],
  ['facebookUrl', messages.labelFacebookUrl, messages.placeholderFacebookUrl],
  ['twitterUrl', messages.labelTwitterUrl, messages.placeholderTwitterUrl],
  ['instagramUrl', messages.labelInstagramUrl, messages.placeholderInstagramUrl],
  ['linkedinUrl', messages.labelLinkedinUrl, messages.placeholderLinkedinUrl],
] as const;

export const CompanyEditScreen = observer(({ navigation }: ScreenProps) => {
  const company = useScreenModel(() => new CompanyEditScreenModel(navigation));
  const { formatMessage } = useIntl();
  // The country is read apart from the form because its input shows a name that is chosen, not
  // typed.
  const { country, form } = company;

  // If getCompany() returns a company the title is the one for editing, otherwise the one for a
  // new company. All inputs are fixed as valid, so an incomplete form shows only in the disabled
  // save button. The country input is disabled for typing and opens the choice on a tap. Unset
  // values become empty text, which keeps the inputs controlled from the first render. Web
  // addresses are not capitalized, and the URL keyboard is requested on iOS only.
  return (
    <>
      <ScreenHeader
        title={formatMessage(company.getCompany() ? messages.titleEdit : messages.titleNew)}
        left={<HeaderButton icon="close" onPress={company.goBack} />}
        right={
          <HeaderSaveButton
            title={formatMessage(messages.buttonSave)}
            disabled={!company.isFormValid}
            loading={company.saveInProgress}
            onPress={company.onSaveClick}
          />
        }
      />
      <FormScrollContainer hasNavigationHeader>
        <View style={styles.fields}>
          <ValidatedTextInput
            placeholder={formatMessage(messages.placeholderName)}
            value={form.name ?? ''}
            onChangeText={(text) => company.onChangeText('name', text)}
            autoCapitalize="words"
            returnKeyType="done"
            valid
            textStyle={Typography.Heading0}
          />
          <LabeledInput
            label={formatMessage(messages.labelCountry)}
            placeholder={formatMessage(messages.placeholderCountry)}
            value={country.name ?? ''}
            onClick={company.onChooseCountryClick}
            valid
            disabled
          />
          <LabeledInput
            label={formatMessage(messages.labelCity)}
            placeholder={formatMessage(messages.placeholderCity)}
            value={form.city ?? ''}
            onChangeText={(text) => company.onChangeText('city', text)}
            autoCapitalize="words"
            returnKeyType="done"
            valid
          />
          {ADDRESSES_ON_THE_WEB.map(([field, label, placeholder]) => (
            <LabeledInput
              key={field}
              label={formatMessage(label)}
              placeholder={formatMessage(placeholder)}
              value={form[field] ?? ''}
              onChangeText={(text) => company.onChangeText(field, text)}
              keyboardType={Platform.OS === 'ios' ? 'url' : 'default'}
              autoCapitalize="none"
              returnKeyType="done"
              valid
            />
          ))}
        </View>
      </FormScrollContainer>
    </>
  );
});

/**
 * The gap sets the distance between fields, so an input added to the form or to the table needs no
 * margin of its own.
 */
const styles = StyleSheet.create({
  fields: { gap: 20, paddingHorizontal: PAGE_MARGIN, paddingTop: PAGE_MARGIN, paddingBottom: 24 },
});

/*
 * Draws what an invited person sees before coming into the conversation: a heading with the
 * inviting company, fields for what is still missing, and the ways in. The model decides through
 * its getters what appears, and typed text goes back to it through its change handlers, so the
 * component keeps no state of its own. Whoever has an account gets a single sign-in button; a
 * guest can join or sign in instead.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { APPBAR_HEIGHT } from '../../app/appConstants';
import { Button } from '../../ui/buttons/Button';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import type { ConversationInviteFormModel } from './ConversationInviteFormModel';
import { conversationInviteFormMessages } from './texts';

/**
 * The observer wrapper is what redraws the inputs: their values are observed fields of the model,
 * and typing changes those while the `form` prop stays the same object.
 */
export const ConversationInviteForm = observer(({ form }: { form: ConversationInviteFormModel }) => {
  const { formatMessage } = useIntl();
  const { accountExists, enterName, heading, joinConversation, signIn } = conversationInviteFormMessages;
  // An existing account comes first, and then no field is drawn either. For a guest whose first
  // name is known but whose address is missing this is `false`, so there is no subtitle and the
  // email field stands alone.
  const explanation = form.userAlreadyExist ? accountExists : form.asksFirstName && enterName;

  // One field at most takes the focus: the first name if it is asked for, otherwise the email. An
  // empty first name isn't marked, as the model lets guests join without it; a missing address is
  // marked through `emailValid` after a try to join.
  return (
    <FormScrollContainer hasNavigationHeader>
      <ScreenTitle
        smallerTitleSize
        title={formatMessage(heading, { company: form.companyName })}
        subtitle={explanation ? formatMessage(explanation) : undefined}
        style={styles.title}
      />
      <View style={styles.form}>
        {form.asksFirstName && (
          <ValidatedTextInput
            placeholder={formatMessage(conversationInviteFormMessages.firstName)}
            value={form.participantFirstName}
            valid
            onChangeText={form.onFirstNameChange}
            returnKeyType="done"
            autoCapitalize="words"
            autoComplete="given-name"
            autoFocus
          />
        )}
        {form.asksEmail && (
          <ValidatedTextInput
            placeholder={formatMessage(conversationInviteFormMessages.email)}
            value={form.participantEmail}
            valid={form.emailValid}
            onChangeText={form.onEmailChange}
            returnKeyType="done"
            keyboardType="email-address"
            autoCapitalize="words"
            autoComplete="email"
            autoFocus={!form.asksFirstName}
          />
        )}
        {form.userAlreadyExist ? (
          <Button
            title={formatMessage(signIn)}
            componentStyle="success"
            onPress={form.redirectUserToSignInPageWithFilledEmail}
            style={styles.onlyButton}
          />
        ) : (
          <View style={styles.buttons}>
            <Button
              title={formatMessage(joinConversation)}
              componentStyle="success"
              onPress={form.handleJoinToConversation}
            />
            <View style={styles.signInHolder}>
              <Button
                title={formatMessage(signIn)}
                floating
                onPress={form.redirectUserToSignInPageWithFilledEmail}
                style={styles.signIn}
                textStyle={styles.signInText}
              />
            </View>
          </View>
        )}
      </View>
    </FormScrollContainer>
  );
});

const styles = StyleSheet.create({
  title: { marginTop: APPBAR_HEIGHT },
  form: { paddingHorizontal: PAGE_MARGIN, paddingTop: 8, paddingBottom: 24, gap: 24 },
  buttons: { gap: 16, marginTop: 8 },
  onlyButton: { marginTop: 8 },
  signInHolder: { alignItems: 'center' },
  signIn: { height: 48, paddingHorizontal: 32 },
  signInText: { color: Palette.DarkBlue },
});

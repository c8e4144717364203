/*
 * Draws the form for inviting people by email or SMS, and the dialog that asks what to do on
 * leaving it. The model owns the fields, their validity, the submit state and the dialog's
 * visibility; the parts here are observers that read it and pass events back. The only state kept
 * here is the set of input refs, which let each input name the one that follows it.
 */
import type { Id } from 'core-client';
import { observer } from 'mobx-react-lite';
import { createRef, type RefObject, useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { LabeledInput } from '../../ui/inputs/LabeledInput';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { InvitePeopleScreenModel } from './InvitePeopleScreenModel';
import { invitePeopleMessages as messages } from './texts';

export const InvitePeopleScreen = observer(({ navigation }: ScreenProps) => {
  const invitation = useScreenModel(() => new InvitePeopleScreenModel(navigation));
  const { formatMessage } = useIntl();
  // The button's title follows submitInProgress, which also disables the button, so it can't be
  // pressed again during a submit.
  const { headerSubmitButton, headerSubmitButtonInProgress } = messages;

  return (
    <FormScrollContainer
      header={
        <>
          <HeaderButton icon="close" onPress={invitation.onClosePress} />
          <HeaderTextButton
            title={formatMessage(
              invitation.submitInProgress ? headerSubmitButtonInProgress : headerSubmitButton,
            )}
            disabled={!invitation.isValid || invitation.submitInProgress}
            onPress={invitation.onSubmit}
          />
        </>
      }
    >
      <ScreenTitle title={formatMessage(messages.headerText)} />
      <View style={styles.content}>
        <Fields invitation={invitation} />
      </View>
      <ExitDialog invitation={invitation} />
    </FormScrollContainer>
  );
});

interface PartProps {
  invitation: InvitePeopleScreenModel;
}

const Fields = observer(({ invitation }: PartProps) => {
  const { formatMessage } = useIntl();
  const refOf = useRefs<TextField>();
  const { fields, isSms } = invitation;
  const { emailLabel, emailPlaceholderFirst, emailPlaceholderNext } = messages;
  const { smsLabel, smsPlaceholderFirst, smsPlaceholderNext } = messages;
  // The order of label, first and next must be the same in both arrays. Only the field at place 0
  // gets the first placeholder.
  const [label, first, next] = isSms
    ? [smsLabel, smsPlaceholderFirst, smsPlaceholderNext]
    : [emailLabel, emailPlaceholderFirst, emailPlaceholderNext];

  // Keyed by the id and not by the place, so an input stays the same one, with its focus, when the
  // fields around it change.
  return fields.map((field, place) => {
    // Undefined for the last field, which then gets no nextField. With three fields the first
    // leads to the second and the second to the third.
    const following = fields[place + 1];
    return (
      <LabeledInput
        key={field.id}
        ref={refOf(field.id)}
        label={formatMessage(label)}
        placeholder={formatMessage(place === 0 ? first : next)}
        value={field.text}
        valid={invitation.isFieldValid(field)}
        onChangeText={(text) => invitation.onChangeText(field.id, text)}
        keyboardType={isSms ? 'phone-pad' : 'email-address'}
        autoCapitalize="none"
        returnKeyType="next"
        {...(following && { nextField: refOf(following.id) })}
      />
    );
  });
});

/** A ref for each id, which stays the same object. */
function useRefs<Element>(): (id: Id) => RefObject<Element | null> {
  // Kept in state so that the Map is created once for the component. Filling it later triggers no
  // render.
  const [refs] = useState(() => new Map<Id, RefObject<Element | null>>());
  return (id) => {
    // An input asks for the following input's ref before that one is rendered. Whichever asks
    // first creates the ref, and the other gets the same object. A new ref on each render would
    // make React detach and attach the input again.
    const ref = refs.get(id) ?? createRef<Element>();
    refs.set(id, ref);
    return ref;
  };
}

/**
 * Dismissing the dialog calls closeExitDialog, apart from the callbacks of the two answers. The
 * question depends on isSms, as the fields' labels do.
 */
const ExitDialog = observer(({ invitation }: PartProps) => {
  const { formatMessage } = useIntl();
  return (
    <ModalDialog
      name="confirm-exit-invite"
      visible={invitation.exitModalDialogVisible}
      body={formatMessage(
        invitation.isSms ? messages.confirmExitSmsModalText : messages.confirmExitEmailModalText,
      )}
      buttons={[
        {
          id: 1,
          text: formatMessage(messages.confirmExitButtonDontInvite),
          callback: invitation.onExitWithoutInvitePress,
        },
        {
          id: 2,
          text: formatMessage(messages.confirmExitButtonInvite),
          callback: invitation.onExitWithInvitePress,
          important: true,
        },
      ]}
      onClose={invitation.closeExitDialog}
    />
  );
});

/**
 * Fields returns a bare array, so the inputs are direct children of this view and its gap of 24
 * separates them.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: PAGE_MARGIN, paddingTop: 8, paddingBottom: 24, gap: 24 },
});

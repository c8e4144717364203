/*
 * Lets the user write a reply with mentions and then send or cancel it. The list of suggestions
 * and the text field work on the same input model: the list follows the typed text and reports the
 * chosen person to the model, which the field displays. Sending and cancelling are left to the
 * owner's callbacks, while the model decides whether sending is possible and whether it is under
 * way. Since the component observes the model, the button changes without new props.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet } from 'react-native';
import { Button } from '../../ui/buttons/Button';
import { BesideField } from '../../ui/inputs/BesideField';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { MentionInput } from '../composer/MentionInput';
import { MentionList } from '../composer/MentionList';
import type { SubConversationInputModel } from './SubConversationInputModel';

interface SubConversationInputProps {
  /**
   * Owned by the caller, so the text outlives a new rendering of this component.
   */
  input: SubConversationInputModel;
  placeholderText: string;
  submitButtonText: string;
  cancelButtonText: string;
  autoFocus?: boolean;
  /**
   * May start asynchronous work: the result is discarded here, so the owner has to handle failures
   * itself. Progress is shown through the model's isSending.
   */
  onSubmit: () => void;
  onCancel: () => void;
}

/** The composer at the bottom of a subtopic or an internal note. */
export const SubConversationInput = observer((props: SubConversationInputProps) => {
  const { input } = props;
  return (
    <>
      <MentionList text={input.text} onPersonSelected={input.onPersonSelected} />
      <ScreenContainer forceInset={insets} style={styles.box}>
        <MentionInput
          input={input}
          placeholder={props.placeholderText}
          autoFocus={props.autoFocus}
          style={Typography.Small1}
          mentionStyle={Typography.Small3}
        />
        <BesideField style={styles.buttons}>
          <Button
            title={props.cancelButtonText}
            onPress={props.onCancel}
            extendedHitSlop
            style={styles.button}
            textStyle={styles.cancel}
          />
          <Button
            title={props.submitButtonText}
            onPress={() => void props.onSubmit()}
            disabled={!input.canSend}
            loading={input.isSending}
            loadingInColor
            handledDisabledStyle
            extendedHitSlop
            style={styles.button}
            textStyle={input.canSend ? styles.submit : styles.cancel}
          />
        </BesideField>
      </ScreenContainer>
    </>
  );
});

/**
 * The bottom inset is applied always and the top one never, because the box sits at the lower edge
 * of the screen.
 */
const insets = { bottom: 'always', top: 'never' } as const;
/**
 * Shared by both button labels, which thus differ only in colour. The submit label borrows the
 * grey of the cancel label while there is nothing that can be sent.
 */
const label = { ...Typography.Small1, paddingVertical: 0 };

const styles = StyleSheet.create({
  box: { backgroundColor: Palette.White, borderTopWidth: 1, borderTopColor: Palette.MidGrey },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', paddingHorizontal: 8, paddingBottom: 4 },
  button: { height: 38 },
  cancel: { ...label, color: Palette.DarkGrey },
  submit: { ...label, color: Palette.Accent },
});

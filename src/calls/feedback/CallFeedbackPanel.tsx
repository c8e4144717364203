/*
 * Offers two buttons for how the call was, and a form of reasons once the second one has loaded
 * them. The first button and the one for skipping leave through the same callback, and nothing is
 * sent. The form draws a check row or a text field for each option; a change goes into the model's
 * answers and comes back from there as the value shown. Sending is left to the model, which calls
 * its own callback on success.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { Button } from '../../ui/buttons/Button';
import { ValidatedTextInput } from '../../ui/inputs/ValidatedTextInput';
import { ListRow } from '../../ui/rows/ListRow';
import { Appearing } from '../../ui/taps/Appearing';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { CallFeedbackModel, FeedbackOption } from './CallFeedbackModel';
import { callFeedbackMessages } from './texts';

interface CallFeedbackPanelProps {
  /**
   * Already carries the call and what follows a successful sending, so these props have no
   * callback for that.
   */
  model: CallFeedbackModel;
  onSkipFeedbackClick: () => void;
  /** The reasons have come, which can be longer than the screen. */
  onOptionsShown: () => void;
}

/** Asks how a call sounded that is over. */
export const CallFeedbackPanel = observer((props: CallFeedbackPanelProps) => {
  const { model, onSkipFeedbackClick, onOptionsShown } = props;
  const feedback = useScreenModel(() => model);
  const { formatMessage } = useIntl();
  const { notPerfect, notPerfectQuestion, perfect, question, skipFeedback, submitFeedback } =
    callFeedbackMessages;

  // Pressing the second button again loads the options anew. The form is gone until that request
  // ends, but what was marked and typed is in the model and so comes back with it.
  return (
    <View style={styles.panel}>
      <Text style={styles.question}>{formatMessage(question)}</Text>
      <Button componentStyle="success" title={formatMessage(perfect)} onPress={onSkipFeedbackClick} />
      <Button
        componentStyle="error"
        title={formatMessage(notPerfect)}
        loading={feedback.optionsLoadingInProgress}
        onPress={feedback.loadFeedbackOptions}
      />
      {feedback.optionsLoaded && (
        <Appearing style={styles.reasons} onLayout={onOptionsShown}>
          <Text accessibilityRole="header" style={styles.problem}>
            {formatMessage(notPerfectQuestion)}
          </Text>
          <View>
            {feedback.options.map((option) => (
              <Option key={option.option_number} option={option} feedback={feedback} />
            ))}
          </View>
          <Button title={formatMessage(skipFeedback)} textStyle={styles.skip} onPress={onSkipFeedbackClick} />
          <Button
            componentStyle="success"
            title={formatMessage(submitFeedback)}
            loading={feedback.submitFeedbackInProgress}
            onPress={feedback.onSendFeedbackClick}
          />
        </Appearing>
      )}
    </View>
  );
});

interface OptionProps {
  option: FeedbackOption;
  feedback: CallFeedbackModel;
}

/**
 * Reads its answer itself and is an observer, so that the panel around it needn't render again for
 * each character typed.
 */
const Option = observer(({ option, feedback }: OptionProps) => {
  const { option_number, option_type, option_value } = option;
  // Undefined until the user answers, which shows as an unchecked row or an empty field. The map
  // holds booleans and texts alike, so each branch checks for its own kind.
  const answer = feedback.answers.get(option_number);
  // A press turns undefined or false into true, and true into false. An option of any type but
  // boolean gets a text field.
  return option_type === 'boolean' ? (
    <ListRow
      text={option_value}
      selectable="check"
      checked={answer === true}
      onPress={() => feedback.answer(option, answer !== true)}
    />
  ) : (
    <ValidatedTextInput
      valid
      value={typeof answer === 'string' ? answer : ''}
      placeholder={option_value}
      autoCapitalize="sentences"
      returnKeyType="next"
      onChangeText={(text) => feedback.answer(option, text)}
      containerStyle={styles.text}
    />
  );
});

/**
 * The reasons are a single child of the panel, so its gap doesn't reach between them, and they set
 * the same gap of 12 themselves.
 */
const styles = StyleSheet.create({
  panel: { alignSelf: 'stretch', gap: 12, paddingHorizontal: 24 },
  question: { ...Typography.Regular1, textAlign: 'center', marginBottom: 4 },
  reasons: { gap: 12 },
  problem: { ...Typography.Heading3, marginTop: 20 },
  text: { marginTop: 16 },
  skip: { color: Palette.Accent },
});

/*
 * Shows a title, with a subtitle if there is one, above a single validated text field that takes
 * the focus at once.
 */
import { StyleSheet, View } from 'react-native';
import { ScreenTitle } from '../ui/headers/ScreenTitle';
import { ValidatedTextInput, type ValidatedTextInputProps } from '../ui/inputs/ValidatedTextInput';
import { PAGE_MARGIN } from '../ui/tokens/sizes';
import { Typography } from '../ui/tokens/Typography';

interface QuestionFormProps extends ValidatedTextInputProps {
  title: string;
  subtitle?: string;
}

/** A step that asks for one thing. The return key sends it, so there is no button. */
export function QuestionForm({ title, subtitle, ...field }: QuestionFormProps) {
  // The caller's props are spread last and so win over the defaults set before them, such as
  // returnKeyType. With submitBehavior "submit" the return key sends without taking the focus
  // away, so a refused answer can be corrected at once.
  return (
    <>
      <ScreenTitle title={title} subtitle={subtitle} />
      <View style={styles.field}>
        <ValidatedTextInput
          submitBehavior="submit"
          returnKeyType="done"
          autoFocus
          textStyle={Typography.Heading4}
          {...field}
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  field: { paddingHorizontal: PAGE_MARGIN, paddingTop: 16, paddingBottom: 24 },
});

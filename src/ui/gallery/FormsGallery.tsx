/*
 * Shows text fields, the validation popup, list rows and tabs in their states. Most samples are
 * fixed by their props, but some are live: the first input writes to text, the button above the
 * popup flips error, and two rows share isOn. Each of these values is held here and handed down,
 * and a handler passed along with it brings the change back.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '../buttons/Button';
import { icon_bell } from '../images/icons';
import { PictureView } from '../images/Picture';
import { LabeledInput } from '../inputs/LabeledInput';
import { SearchInput } from '../inputs/SearchInput';
import { ValidatedTextInput } from '../inputs/ValidatedTextInput';
import { type ValidationError, ValidationPopup } from '../inputs/ValidationPopup';
import { ListRow } from '../rows/ListRow';
import { TabbedView } from '../tabs/TabbedView';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { Section } from './Section';
import { LONG_TEXT, RIGHT_TO_LEFT } from './samples';

/**
 * Fills in for handlers whose result doesn't matter here, such as the two callbacks of the search
 * field, so what is typed there isn't stored by this component.
 */
const press = () => {};
/**
 * Built once at module level, as a React element is immutable and can be used again in each
 * render.
 */
const bell = <PictureView src={icon_bell} style={{ marginRight: 16 }} />;

export function FormsGallery() {
  // Makes the first input a controlled one: what is typed comes back through onChangeText and
  // returns as value. It starts empty, so that the placeholder can be seen.
  const [text, setText] = useState('');
  // One value behind two rows, "Switch" and "One of many": a press on either flips both. Both are
  // checked at first.
  const [isOn, setIsOn] = useState(true);
  // Undefined means that there is no error. The button toggles between undefined and a sample
  // error, and the popup's onClose clears it too, so the button's title goes back to "Make a
  // mistake" whichever way the error is removed.
  const [error, setError] = useState<ValidationError>();
  // The tabs get three titles and three views in matching order: "Groups" goes with "Groups
  // alone", and LONG_TEXT with the third page. The page strings serve as keys as well, so they
  // must differ.
  return (
    <>
      <Section title="Inputs">
        <ValidatedTextInput valid placeholder="Empty" value={text} onChangeText={setText} />
        <ValidatedTextInput valid displayImage defaultValue="Checked" accessibilityLabel="Checked" />
        <ValidatedTextInput valid={false} defaultValue="Invalid" accessibilityLabel="Invalid" />
        <ValidatedTextInput valid disabled defaultValue="Disabled" accessibilityLabel="Disabled" />
        <ValidatedTextInput valid disabled value="Sweden" accessibilityLabel="Country" onClick={press} />
        <LabeledInput valid label="E-mail" placeholder="name@company.com" />
        <LabeledInput valid={false} label={LONG_TEXT} defaultValue={LONG_TEXT} />
        <SearchInput
          placeholder="Search"
          displaySearchIcon
          onTextUpdate={press}
          onTextClear={press}
          containerStyle={styles.search}
        />
      </Section>
      <Section title="ValidationPopup">
        <View style={styles.form}>
          <Button
            title={error ? 'Mend it' : 'Make a mistake'}
            textStyle={styles.accent}
            onPress={() =>
              setError(error ? undefined : { title: 'Too short.', body: 'Use at least eight characters.' })
            }
          />
          <ValidationPopup error={error} onClose={() => setError(undefined)} />
        </View>
      </Section>
      <Section title="ListRow">
        <View>
          <ListRow text="Leads on" rightText="English" onPress={press} />
          <ListRow text="With a picture" image={bell} subtext="And a second line" onPress={press} />
          <ListRow placeholderText="Not chosen yet" onPress={press} />
          <ListRow text="Switch" switchable checked={isOn} onPress={() => setIsOn(!isOn)} />
          <ListRow text="Switch, disabled" switchable checked disabled onPress={press} />
          <ListRow text="Chosen" selectable="check" checked onPress={press} />
          <ListRow text="One of many" selectable="many" checked={isOn} onPress={() => setIsOn(!isOn)} />
          <ListRow text="Not chosen" selectable="many" onPress={press} />
          <ListRow text="Loading" loading onPress={press} />
          <ListRow text="Disabled" disabled onPress={press} />
          <ListRow text="Unread" unreadDot onPress={press} />
          <ListRow text={LONG_TEXT} rightText={LONG_TEXT} onPress={press} />
          <ListRow text={RIGHT_TO_LEFT} selectable="none" underline={false} />
        </View>
      </Section>
      <Section title="TabbedView">
        <View style={styles.tabs}>
          <TabbedView
            navigation={undefined}
            titles={['All', 'Groups', LONG_TEXT]}
            views={['All conversations', 'Groups alone', 'The third page'].map((page) => (
              <Page key={page} text={page} />
            ))}
          />
        </View>
      </Section>
    </>
  );
}

/**
 * One page of the tabs. It fills the height that it is given and centres its text and button
 * there.
 */
function Page({ text }: { text: string; navigation?: undefined }) {
  return (
    <View style={styles.page}>
      <Text style={Typography.Regular2}>{text}</Text>
      <Button title="A button of this page" textStyle={styles.accent} />
    </View>
  );
}

/**
 * The heights of form and tabs are fixed because the gallery is drawn inside a ScrollView, where
 * content has no bounded height of its own: a page with flex 1 would have nothing to fill. The
 * form also clips its overflow, so a popup that reaches past its edge is cut off there.
 */
const styles = StyleSheet.create({
  accent: { color: Palette.Accent },
  search: { paddingHorizontal: 12, borderRadius: 22, backgroundColor: Palette.SuperLightGrey },
  form: { height: 160, overflow: 'hidden', backgroundColor: Palette.LightGrey },
  tabs: { height: 200 },
  page: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});

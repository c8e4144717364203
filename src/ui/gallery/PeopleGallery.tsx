/*
 * Shows avatars, person rows, flags and a date with made-up people. The avatars gallery-there and
 * gallery-missing are given by name and belong to the shared imagesStore, so registerPictures
 * enters them there during the first render, before they are drawn. The replace button changes the
 * first one through the store too, while its props stay the same. People come from samplePerson,
 * and group wraps them in a partial Conversation for ConversationAvatar.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PHONE_AVATAR_SRC } from '../../app/appConstants';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { Avatar } from '../avatars/Avatar';
import { ConversationAvatar } from '../avatars/ConversationAvatar';
import { IconAvatar } from '../avatars/IconAvatar';
import { Button } from '../buttons/Button';
import { CountryFlag } from '../flags/CountryFlag';
import { icon_csg } from '../images/icons';
import { PersonListRow } from '../rows/PersonListRow';
import { DateText } from '../text/DateText';
import { Palette } from '../tokens/Palette';
import { SIZE_NAMES } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { Section, States } from './Section';
import { EMOJI, LONG_TEXT, RIGHT_TO_LEFT, SAMPLE_PICTURE, samplePerson } from './samples';

const press = () => {};
/**
 * Builds an object with just isGroup and getLastParticipants; the cast through unknown stops the
 * compiler from asking for the rest of Conversation. If ConversationAvatar comes to read a further
 * member, it gets undefined at run time and no type error warns of it. For example, group(1, 2)
 * has two participants and group(1) has one.
 */
const group = (...people: number[]) =>
  ({
    isGroup: true,
    // Each call makes a new array with new persons, so the results can't be compared by identity
    // between calls.
    getLastParticipants: () => people.map((number) => ({ data: samplePerson(number) })),
  }) as unknown as Conversation;

/** One picture that can be downloaded, and one that can't. */
function registerPictures() {
  // The stores are read when the function runs, not at import. UiGallery mounts this component
  // only once storesInitialized is true.
  const { imagesStore } = StoreAwareModel.stores;
  for (const name of ['there', 'missing']) {
    // Leaves a name alone if its avatar already has a url. The gallery is mounted again after each
    // look at the list of people, and the store outlives it.
    if (!imagesStore.getAvatar(`gallery-${name}`).url) {
      imagesStore.makeCustomAvatar(`https://pictures.kalvora.example/${name}.png`, `gallery-${name}`);
    }
  }
}

export function PeopleGallery() {
  // Counts the replacements, and starts again from 0 with each mount.
  const [replaced, setReplaced] = useState(0);
  // Used for its timing: React calls the function as the initialiser of the state, in the first
  // render and not in later ones, so the names are registered before the Avatars below are drawn.
  // An effect would run after that render. The state itself is undefined and isn't kept.
  useState(registerPictures);

  const replace = () => {
    // Worked out once for both the state and the URL, as replaced keeps its old value until the
    // next render.
    const next = replaced + 1;
    setReplaced(next);
    // The count in the query makes each URL differ from the one before: the first press ends in
    // ?1, the second in ?2. With a constant URL, a second press would hand the store the address
    // that it already has.
    StoreAwareModel.stores.imagesStore.replaceAvatar(
      'gallery-there',
      `https://pictures.kalvora.example/replaced.png?${next}`,
    );
  };
  // The person rows go through the combinations of letter, padding, selection and call buttons;
  // the last one has no person at all, just optionalPersonName. The flags mix lower and upper case
  // codes with an undefined one. String(shortCode) turns that into the key "undefined", since
  // React treats an undefined key as no key and warns about it.
  return (
    <>
      <Section title="Avatar">
        <States>
          {SIZE_NAMES.map((size) => (
            <Avatar key={size} size={size} text="Ann" uniqueValue="1" status="available" />
          ))}
        </States>
        <States>
          <Avatar text="Ann" uniqueValue="0" />
          <Avatar text="Ann" uniqueValue="1" status="away" />
          <Avatar text="jo" uniqueValue="2" isCsg />
          <Avatar text={EMOJI} uniqueValue="3" />
          <Avatar text={RIGHT_TO_LEFT} uniqueValue="4" />
          <Avatar src={SAMPLE_PICTURE} text="Ann" status="available" />
          <Avatar src={PHONE_AVATAR_SRC} uniqueValue="2" />
          <IconAvatar src={icon_csg} />
          <IconAvatar src={icon_csg} randomColor={false} imageStyle={{ tintColor: Palette.Accent }} />
          <View style={styles.dark}>
            <Avatar text="Ann" uniqueValue="1" withBorder />
          </View>
        </States>
        <States>
          <Avatar src="gallery-there" text="There" uniqueValue="2" />
          <Avatar src="gallery-missing" text="Missing" uniqueValue="2" />
          <Button title="Replace the first" textStyle={styles.accent} onPress={replace} />
        </States>
        <Text style={Typography.ExtraSmall2}>These two need pictures.kalvora.example</Text>
      </Section>
      <Section title="ConversationAvatar">
        <States>
          {SIZE_NAMES.map((size) => (
            <ConversationAvatar key={size} size={size} conversation={group(1, 2)} />
          ))}
          <ConversationAvatar conversation={group(1)} />
        </States>
      </Section>
      <Section title="PersonListRow">
        <View style={styles.wide}>
          <PersonListRow showLetter useLetterPadding person={samplePerson(0)} />
          <PersonListRow showLetter={false} useLetterPadding person={samplePerson(10)} subText="Sales" />
          <PersonListRow showLetter={false} useLetterPadding={false} person={samplePerson(1)} isGuest />
          <PersonListRow
            showLetter={false}
            useLetterPadding={false}
            person={samplePerson(2)}
            selectable="single"
          />
          <PersonListRow
            showLetter={false}
            useLetterPadding={false}
            person={samplePerson(3)}
            selectable="many"
          />
          <PersonListRow
            showLetter={false}
            useLetterPadding={false}
            person={samplePerson(4)}
            selectable="many"
            checked
          />
          <PersonListRow
            showLetter={false}
            useLetterPadding={false}
            person={samplePerson(5)}
            selectable="single-marked"
            checked
          />
          <PersonListRow
            showLetter={false}
            useLetterPadding={false}
            person={samplePerson(6, LONG_TEXT)}
            subText={LONG_TEXT}
            onVideoPress={press}
            onPhonePress={press}
            onMutePress={press}
            phoneIconChecked
          />
          <PersonListRow
            showLetter
            useLetterPadding
            person={samplePerson(7, RIGHT_TO_LEFT)}
            subText={EMOJI}
          />
          <PersonListRow showLetter useLetterPadding optionalPersonName="Nobody's avatar" />
        </View>
      </Section>
      <Section title="CountryFlag">
        <States>
          {['se', 'US', 'br', 'an', 'xk', 'zz', undefined].map((shortCode) => (
            <CountryFlag key={String(shortCode)} country={{ shortCode }} />
          ))}
          <CountryFlag country={{ shortCode: 'gr' }} style={styles.smallFlag} />
        </States>
      </Section>
      <Section title="DateText">
        <DateText date={new Date()} dateFormatter={(date) => date.toDateString()} style={Typography.Small1} />
      </Section>
    </>
  );
}

/**
 * The margin of -16 cancels the horizontal padding of 16 that UiGallery puts around the scrolled
 * content, so the person rows span its full width. The two numbers must change together. The small
 * flag is a circle because its radius of 12 is half its side of 24.
 */
const styles = StyleSheet.create({
  accent: { color: Palette.Accent },
  dark: { padding: 8, borderRadius: 3, backgroundColor: Palette.DarkBlue },
  wide: { marginHorizontal: -16 },
  smallFlag: { width: 24, height: 24, borderRadius: 12 },
});

/*
 * Draws a person with avatar, name, and a guest badge or subtext, optionally with a letter in
 * front and a selection mark behind. As an observer it reads the person while it draws, so it
 * follows changes of observable names, pictures and presence. Selection is up to the caller, who
 * gets the presses and passes `checked` back. Buttons for video, phone and mute appear when their
 * handlers are given, and then stand beside the pressable part instead of in it.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import type { AnyPerson } from '../../people/AnyPerson';
import { Avatar, firstCharacter } from '../avatars/Avatar';
import { nameWithPresence } from '../avatars/presenceText';
import { IconButton } from '../buttons/IconButton';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { icon_caret, icon_check, icon_microphone, icon_mute, icon_phone, icon_video } from '../images/icons';
import { PictureView } from '../images/Picture';
import { texts } from '../texts';
import { Palette } from '../tokens/Palette';
import { SMALL_SIZE } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { CheckMark } from './CheckMark';
import { GuestBadge } from './GuestBadge';

interface PersonListRowProps {
  /**
   * Without a person an empty space takes the avatar's place, and the name comes from
   * `optionalPersonName` or stays empty.
   */
  person?: AnyPerson;
  /** Replaces the person's own name. */
  optionalPersonName?: string;
  /**
   * Not shown for guests, whose badge takes its place.
   */
  subText?: ReactNode;
  isGuest?: boolean;
  showLetter: boolean;
  /** Indents the row by the width of the letters' column, so that all names are aligned. */
  useLetterPadding: boolean;
  /**
   * What a press does: open something (`single`), select this person alone (`single-marked`), or in addition to others
   * (`many`).
   */
  selectable?: 'none' | 'single' | 'many' | 'single-marked';
  /**
   * Matters only for `many` and `single-marked`.
   */
  checked?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
  /**
   * This handler and the next two each bring their button with them; without one the button is
   * left out.
   */
  onVideoPress?: () => void;
  onPhonePress?: () => void;
  onMutePress?: () => void;
  /**
   * Changes only the icon's colour, as for the phone. A checked mute button also gets another
   * icon.
   */
  videoIconChecked?: boolean;
  phoneIconChecked?: boolean;
  muteIconChecked?: boolean;
}

/**
 * Stands in for a missing `onPress`, so that the touchable gets a handler in any case.
 */
const doNothing = () => {};

/** One person in a list. All lists of people use it. */
export const PersonListRow = observer((props: PersonListRowProps) => {
  const { person, optionalPersonName, subText, isGuest, showLetter, useLetterPadding } = props;
  const { selectable = 'none', checked = false, onPress = doNothing, onLongPress } = props;
  const { formatMessage } = useIntl();
  // Contacts may have no name.
  const ownName = person && 'listedName' in person ? person.listedName : person?.name;
  // With `||` an empty replacement name counts as none and the person's own is used.
  const name = optionalPersonName || ownName || '';
  // Taken from the name as shown, so a replacement name also decides the letter: "anna" gives "A".
  const letter = showLetter ? firstCharacter(name).toUpperCase() : '';
  // Hidden from screen readers, which read the whole name anyway.
  const letterView = letter !== '' && (
    <Text aria-hidden style={styles.letter}>
      {letter}
    </Text>
  );

  // The buttons keep this order, whichever of them are left after the filter.
  const actions = [
    { src: icon_video, text: texts.video, onPress: props.onVideoPress, isActive: props.videoIconChecked },
    { src: icon_phone, text: texts.call, onPress: props.onPhonePress, isActive: props.phoneIconChecked },
    {
      src: props.muteIconChecked ? icon_mute : icon_microphone,
      text: texts.mute,
      onPress: props.onMutePress,
      isActive: props.muteIconChecked,
    },
  ].filter(({ onPress }) => onPress);

  // The kinds of person are told apart by their fields: one with a `mobileId` is identified to the
  // avatar by `key`, another by `jid`. For `none` and `single` the lookup in `meanings` gives
  // undefined, and spreading that adds no props.
  const row = (
    <PlatformTouchable
      onPress={onPress}
      onLongPress={onLongPress}
      style={styles.touchArea}
      {...meanings[selectable]?.(checked)}
    >
      <View style={[styles.touchArea, styles.row]}>
        {useLetterPadding ? <View style={styles.letterColumn}>{letterView}</View> : letterView}
        {person ? (
          <Avatar
            size="small"
            src={person.avatar}
            status={person.presenceStatus}
            text={name}
            uniqueValue={'mobileId' in person ? person.key : person.jid}
            style={styles.avatar}
          />
        ) : (
          <View style={styles.noAvatar} />
        )}
        <View style={styles.texts}>
          <Text
            style={styles.name}
            numberOfLines={1}
            accessibilityLabel={nameWithPresence(name, person?.presenceStatus)}
          >
            {name}
          </Text>
          {isGuest ? (
            <GuestBadge style={styles.badge} />
          ) : (
            subText && (
              <Text style={styles.subText} numberOfLines={1}>
                {subText}
              </Text>
            )
          )}
        </View>
        {selectable === 'single' && <PictureView src={icon_caret} style={styles.mark} />}
        {selectable === 'many' && (
          <View style={styles.checkMark}>
            <CheckMark checked={checked} />
          </View>
        )}
        {selectable === 'single-marked' && checked && (
          <PictureView src={icon_check} style={[styles.mark, styles.check]} />
        )}
      </View>
    </PlatformTouchable>
  );
  // Without buttons the touchable is returned as it is, with no view around it.
  if (actions.length === 0) {
    return row;
  }
  // Outside the row's own touchable, since a button can't contain others.
  return (
    <View style={styles.rowWithActions}>
      {row}
      {actions.map(({ src, text, onPress: act, isActive }) => (
        <IconButton
          key={text.id}
          src={src}
          onPress={act}
          accessibilityLabel={`${formatMessage(text)}, ${name}`}
          imageStyle={isActive ? styles.activeIcon : styles.icon}
        />
      ))}
    </View>
  );
});

/** What the selection mark means, for screen readers. */
const meanings = {
  none: undefined,
  single: undefined,
  // A function, as the state is known only when a row is drawn. `many` allows several, hence a
  // checkbox, and `single-marked` one, hence a radio button.
  many: (checked: boolean) => ({ accessibilityRole: 'checkbox', 'aria-checked': checked }) as const,
  'single-marked': (checked: boolean) => ({ accessibilityRole: 'radio', 'aria-checked': checked }) as const,
};

/**
 * The letter column takes 12 + 16 + 24 = 52 points, with or without a letter in it. After the
 * row's padding of 16 the avatar thus starts at 68, or at 16 when there is neither column nor
 * letter. The touchable grows and shrinks, so the buttons beside it keep their size and a long
 * name is cut off.
 */
const styles = StyleSheet.create({
  rowWithActions: { flexDirection: 'row', alignItems: 'center', paddingRight: 6 },
  touchArea: { flexGrow: 1, flexShrink: 1 },
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16, paddingVertical: 12 },
  letterColumn: { width: 16, marginLeft: 12, marginRight: 24 },
  letter: { ...Typography.Regular1, color: '#C7CED5', textAlign: 'center' },
  avatar: { marginRight: 16 },
  noAvatar: { width: 56, height: SMALL_SIZE },
  texts: { flex: 1 },
  name: { ...Typography.Regular1, textAlign: 'left' },
  subText: { ...Typography.Small1, fontSize: 13, color: Palette.DarkGrey, textAlign: 'left' },
  badge: { alignSelf: 'flex-start' },
  mark: { width: 16, height: 16 },
  check: { tintColor: Palette.Accent },
  checkMark: { marginLeft: 16 },
  icon: { width: 24, height: 24, tintColor: Palette.Iron },
  activeIcon: { width: 24, height: 24, tintColor: Palette.DarkBlue },
});

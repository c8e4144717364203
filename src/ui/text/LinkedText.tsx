/*
 * Splits a plain string at the addresses that `linkify` finds and puts a `LinkText` in place of
 * each. `LinkedParts` does the splitting and yields bare strings and links, so it needs a `Text`
 * around it, which `LinkedText` provides. A tapped link goes to `openUrl`.
 */
import { type ReactNode, useMemo } from 'react';
import { type StyleProp, Text, type TextProps, type TextStyle } from 'react-native';
import { linkify } from '../../messaging/linkPreviews/linkify';
import { openUrl } from '../../platform/links/openUrl';
import { LinkText } from './LinkText';

interface LinkedPartsProps {
  children: string;
  linkStyle?: StyleProp<TextStyle>;
  onLinkLongPress?: () => void;
}

/** A text whose web and mail addresses are links. */
export function LinkedText({
  children,
  linkStyle,
  onLinkLongPress,
  ...view
}: Omit<TextProps, 'children'> & LinkedPartsProps) {
  return (
    <Text {...view}>
      <LinkedParts linkStyle={linkStyle} onLinkLongPress={onLinkLongPress}>
        {children}
      </LinkedParts>
    </Text>
  );
}

/** The same, for use within another text. */
export function LinkedParts({ children: text, linkStyle, onLinkLongPress }: LinkedPartsProps) {
  const links = useMemo(() => (linkify.pretest(text) && linkify.match(text)) || [], [text]);
  const parts: ReactNode[] = [];
  let end = 0;
  for (const link of links) {
    // With a link at 4 in "See a.com now", this adds "See " and the link. Then `end` becomes 9,
    // and " now" follows after the loop.
    parts.push(
      text.slice(end, link.index),
      <LinkText
        key={link.index}
        url={link.url}
        onPress={openUrl}
        onLongPress={onLinkLongPress}
        style={linkStyle}
      >
        {link.text}
      </LinkText>,
    );
    end = link.lastIndex;
  }
  return [...parts, text.slice(end)];
}

import { type ReactNode, useMemo } from 'react';
import { type StyleProp, Text, type TextProps, type TextStyle } from 'react-native';
import { linkify } from '../../messaging/linkPreviews/linkify';
import { openUrl } from '../../platform/openUrl';
import { LinkText } from './LinkText';

interface LinkedTextProps extends TextProps {
  children: string;
  linkStyle?: StyleProp<TextStyle>;
}

/** A text in which web and mail addresses can be pressed. */
export function LinkedText({ children: text, linkStyle, ...view }: LinkedTextProps) {
  const parts = useMemo(() => {
    const found: ReactNode[] = [];
    let end = 0;
    for (const link of linkify.match(text) ?? []) {
      found.push(
        text.slice(end, link.index),
        <LinkText key={link.index} url={link.url} onPress={openUrl} style={linkStyle}>
          {link.text}
        </LinkText>,
      );
      end = link.lastIndex;
    }
    return [...found, text.slice(end)];
  }, [text, linkStyle]);

  return <Text {...view}>{parts}</Text>;
}

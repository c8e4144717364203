/*
 * Draws one in-app notification as a row that can be tapped or swiped away, and fades it once it
 * can have been read. The fading works through the notification itself: `whenRead` sets
 * `ttlExpired` on it, the observer draws again, and a second effect runs the animation and then
 * calls `onHide`. A suggested conversation gets the parts of `SuggestedConversation` in place of
 * the plain texts. The ref to the overlay is shared by the reading timer and by the check whether
 * the banner has to give way.
 */
import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Animated, Platform, StyleSheet, Text, View } from 'react-native';
import { isolated } from '../../app/language/isolated';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { useGivesWay } from '../../shell/banners/useGivesWay';
import { type Banner, whenRead } from '../../shell/banners/whenRead';
import { Avatar } from '../../ui/avatars/Avatar';
import { ConversationAvatar } from '../../ui/avatars/ConversationAvatar';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { raised } from '../../ui/buttons/raised';
import { icon_transfer } from '../../ui/images/icons';
import { useAnnouncement } from '../../ui/screens/useAnnouncement';
import { Appearing } from '../../ui/taps/Appearing';
import { MovingRow } from '../../ui/taps/MovingRows';
import { Overlay } from '../../ui/taps/Overlay';
import { REACTION_MS } from '../../ui/taps/reaction';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { noticeIcons } from '../feed/noticeIcons';
import { XmppNotification } from '../feed/XmppNotification';
import type { InAppNotification } from '../InAppNotification';
import { describeOffer, SuggestedConversation } from './SuggestedConversation';
import { SwipeableView } from './SwipeableView';

const FADING_MS = 300;

interface NotificationBannerProps {
  notification: InAppNotification;
  /** Among the banners: one moves when another goes. */
  place: number;
  onPress: () => void;
  /** Race: hides only this notification, since a newer one may have replaced it. */
  onHide: () => void;
}

export const NotificationBanner = observer((props: NotificationBannerProps) => {
  const { notification, place, onPress, onHide } = props;
  // Both `useFading` and `useGivesWay` work on this one overlay, so it has to reach the `Overlay`
  // below.
  const banner = useRef<Banner>(null);
  const opacity = useFading(banner, notification, onHide);
  const { conversation, text, title } = notification;
  // Decides three things together: what is read out, which texts are drawn, and whether there are
  // buttons beside them.
  const isSuggested = conversation?.isCSG && conversation.isPreviewMode;
  // Empty parts are dropped before joining, so a title without a text is read without a trailing
  // comma. The conversation's name stands in where the title is null or undefined, but not where
  // it is an empty string.
  useAnnouncement(
    isSuggested
      ? describeOffer(conversation)
      : [title ?? conversation?.name, text].filter(Boolean).join(', '),
    notification,
  );
  // A banner that gives way is hidden by its style and stays mounted. Its opacity and effects live
  // on, and it can come back as it was.
  const givesWay = useGivesWay(banner, notification);
  // Read here so that the observer draws again when it changes. Its one use is in `shows`, whose
  // string differs as soon as either value does, as from "true false" to "true true".
  const { isBottomFree } = StoreAwareModel.stores.navigationStore;

  return (
    <Overlay
      ref={banner}
      shows={`${isBottomFree} ${givesWay}`}
      pointerEvents="box-none"
      style={givesWay && styles.away}
    >
      <Animated.View pointerEvents="box-none" style={{ opacity }}>
        <SwipeableView onSwipedOut={onHide}>
          {(isSwiping) => (
            <View style={styles.banner}>
              <MovingRow id={notification.id ?? ''}>
                <PlatformTouchable onPress={() => isSwiping || onPress()} style={styles.pressed}>
                  <View style={styles.content}>
                    <BannerPicture notification={notification} />
                    {isSuggested ? (
                      <SuggestedConversation.Texts conversation={conversation} />
                    ) : (
                      <BannerTexts notification={notification} />
                    )}
                  </View>
                </PlatformTouchable>
              </MovingRow>
              {isSuggested && (
                <Appearing shows={place}>
                  <SuggestedConversation.Buttons
                    conversation={conversation}
                    onPreview={onPress}
                    onHide={onHide}
                  />
                </Appearing>
              )}
            </View>
          )}
        </SwipeableView>
      </Animated.View>
    </Overlay>
  );
});

/** Fades the banner out after a timeout, which begins anew when a newer notification replaces this one. */
function useFading(
  banner: RefObject<Banner>,
  notification: InAppNotification,
  onHide: () => void,
): Animated.Value {
  // The initializer makes one value for the life of the component; a new one at each draw would
  // cut the running animation off from the view.
  const [opacity] = useState(() => new Animated.Value(1));
  // Both are read while drawing, not just inside the effects, since the effects run again only
  // when a draw brings changed dependencies.
  const { supportsTtl, ttlExpired } = notification;

  useEffect(() => {
    // The component is reused for the next message, as the list gives messages one key. Without
    // this, a message that arrives during the fade would begin half transparent.
    opacity.setValue(1);
    // With `supportsTtl` no timer starts here: such a banner stays until `ttlExpired` is set
    // elsewhere or the notification is removed.
    if (supportsTtl) {
      return;
    }
    // What `whenRead` returns becomes the cleanup of the effect, which React calls before the next
    // run and on unmounting.
    return whenRead(banner, () => {
      // Sets just the flag and leaves the fade to the effect below, so an expiry that comes from
      // elsewhere fades in the same way.
      notification.ttlExpired = true;
    });
  }, [banner, notification, opacity, supportsTtl]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: onHide is another one at each draw, and does the same
  useEffect(() => {
    if (ttlExpired) {
      // Browsers have no native animation driver, so there the animation runs in JavaScript.
      const useNativeDriver = Platform.OS !== 'web';
      const fading = Animated.sequence([
        Animated.timing(opacity, { toValue: 0, duration: FADING_MS, useNativeDriver }),
        // Whoever has seen it go may be about to tap on it.
        Animated.delay(REACTION_MS),
      ]);
      // `finished` is false when the cleanup below stops the sequence. A replaced or unmounted
      // banner therefore doesn't call `onHide`.
      fading.start(({ finished }) => finished && onHide());
      return () => fading.stop();
    }
  }, [notification, opacity, ttlExpired]);

  return opacity;
}

/**
 * The first that exists wins: the author, then the conversation, then the icon. With none of them
 * there is no picture, and the texts take the whole width.
 */
function BannerPicture({ notification }: { notification: InAppNotification }) {
  const { author, conversation, iconName } = notification;
  if (author) {
    return <Avatar src={author.avatar} text={author.name} uniqueValue={author.jid} size="small" />;
  }
  if (conversation) {
    const status = conversation.isCSG ? undefined : conversation.presenceStatus;
    return <ConversationAvatar conversation={conversation} size="small" status={status} />;
  }
  if (!iconName) {
    return null;
  }
  const src = iconName === 'local-icon-call-transfer' ? icon_transfer : noticeIcons.get(iconName);
  const [backgroundColor, tintColor] = colorsOf(notification);
  return (
    <IconAvatar
      src={src}
      size="small"
      randomColor={false}
      style={{ backgroundColor }}
      imageStyle={{ tintColor }}
    />
  );
}

/**
 * A critical `XmppNotification` gets a white icon on red, a high one white on orange, and other
 * levels a grey icon without a background. Notifications of other classes have no level to go by
 * here, and share one pair.
 */
function colorsOf(notification: InAppNotification): [background: string, icon: string] {
  if (!(notification instanceof XmppNotification)) {
    return [Palette.LightGrey, Palette.DarkBlue];
  }
  switch (notification.criticality) {
    case 'critical':
      return [Palette.AlertRed, Palette.White];
    case 'high':
      return [Palette.Orange, Palette.White];
    default:
      return ['transparent', Palette.DarkGrey];
  }
}

function BannerTexts({ notification }: { notification: InAppNotification }) {
  const { conversation, iconName, title } = notification;
  // The title of a group's message has the message in it.
  const isInTitle =
    conversation?.isGroup && title && notification.text && title.endsWith(isolated(notification.text));
  // Null leaves out the second text, which also gives the title both lines.
  const text = isInTitle ? null : notification.text;
  const isCentred = !conversation && !iconName;
  // Two lines in all: one for each text when there are two, or both for the single one.
  const numberOfLines = title && text ? 1 : 2;
  return (
    <View style={styles.texts}>
      {!!title && (
        <Text style={[styles.title, isCentred && styles.centred]} numberOfLines={numberOfLines}>
          {title}
        </Text>
      )}
      {!!text && (
        <Text style={[styles.text, isCentred && styles.centred]} numberOfLines={numberOfLines}>
          {text}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  away: { display: 'none' },
  banner: {
    flexDirection: 'row',
    minHeight: 64,
    marginVertical: 4,
    marginHorizontal: 8,
    borderRadius: 12,
    backgroundColor: Palette.White,
    elevation: 6,
    ...raised,
  },
  pressed: { flex: 1 },
  content: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 12 },
  texts: { flex: 1 },
  title: { ...Typography.Small1, textAlign: 'left' },
  text: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'left' },
  centred: { textAlign: 'center' },
});

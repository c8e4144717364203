/*
 * Shows a floating button with the number of unread messages below the user's position, and takes
 * them there when pressed. Both come from the screen's model, whose count is 0 while the user is
 * at the newest message, so the button goes away by itself.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { Button } from '../../ui/buttons/Button';
import { icon_caret_down } from '../../ui/images/icons';
import { Overlay } from '../../ui/taps/Overlay';
import type { OpenConversationModel } from './OpenConversationModel';

interface NewsBelowProps {
  /**
   * Only these two members are needed. showNewest is an arrow function on the model, so it keeps
   * its `this` when handed to the button.
   */
  screen: Pick<OpenConversationModel<AnyConversation>, 'newsCount' | 'showNewest'>;
}

/** Tells of messages that have come while the user reads further up, and leads to them. */
export const NewsBelow = observer(({ screen: { newsCount: count, showNewest } }: NewsBelowProps) => {
  const { formatMessage } = useIntl();
  // A count of 0 renders nothing.
  return count ? (
    <Overlay shows="news" style={styles.place}>
      <Button
        floating
        componentStyle="success"
        title={formatMessage(commonMessages.newCounter, { count })}
        iconWithText
        iconSrc={icon_caret_down}
        onPress={showNewest}
        style={styles.button}
      />
    </Overlay>
  ) : null;
});

const styles = StyleSheet.create({
  place: { position: 'absolute', bottom: 12, alignSelf: 'center' },
  button: { height: 40, paddingHorizontal: 16 },
});

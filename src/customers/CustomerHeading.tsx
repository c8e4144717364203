/*
 * Shows who a customer is at the top of a screen: avatar, name and, if known, country. As an
 * observer it redraws when the values it reads from the participant change.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import type { Participant } from '../people/customers/Participant';
import { Avatar } from '../ui/avatars/Avatar';
import { ScreenTitle } from '../ui/headers/ScreenTitle';
import { icon_location } from '../ui/images/icons';
import { PictureView } from '../ui/images/Picture';
import { Palette } from '../ui/tokens/Palette';
import { PAGE_MARGIN } from '../ui/tokens/sizes';
import { Typography } from '../ui/tokens/Typography';

interface CustomerHeadingProps {
  customer: Participant;
  /** Whether to show the customer's picture. Without it, the name's first letter is shown. */
  hasPicture?: boolean;
}

/** A customer's name and place. */
export const CustomerHeading = observer(({ customer, hasPicture = false }: CustomerHeadingProps) => {
  // The address itself must be present, as its country is read without a check.
  const { address, avatar, jid, name } = customer;
  // Without hasPicture the avatar gets no source even if the customer has one. A missing or empty
  // country gives null, so neither the marker nor a bare string ends up in the View; React Native
  // accepts strings only inside a Text.
  return (
    <View style={styles.heading}>
      <Avatar size="medium" src={hasPicture ? avatar : undefined} text={name} uniqueValue={jid} />
      <ScreenTitle title={name} style={styles.name} />
      {address.country ? (
        <View style={styles.place}>
          <PictureView src={icon_location} style={styles.marker} />
          <Text style={styles.country}>{address.country}</Text>
        </View>
      ) : null}
    </View>
  );
});

/**
 * The title has no side padding of its own because the heading around it already keeps
 * PAGE_MARGIN.
 */
const styles = StyleSheet.create({
  heading: { paddingHorizontal: PAGE_MARGIN, paddingTop: PAGE_MARGIN },
  name: { paddingHorizontal: 0, paddingBottom: 0 },
  place: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 8 },
  marker: { width: 18, height: 18, tintColor: Palette.DarkGrey },
  country: { ...Typography.Regular2, color: Palette.DarkGrey, flex: 1, textAlign: 'left' },
});

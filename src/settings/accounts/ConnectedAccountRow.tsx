/*
 * Draws one connected account as a pressable row with its picture, its name and, below that, the
 * provider's name from nameOf.
 */
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { SocialAccount } from '../../app/session/SocialAccount';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { nameOf } from './ConnectedAccountsScreenModel';

interface ConnectedAccountRowProps {
  account: SocialAccount;
  onPress: (account: SocialAccount) => void;
}

/**
 * Because of memo, a row renders again only when account or onPress is a different reference. The
 * list should therefore pass one lasting handler; the row itself binds the account to it, so the
 * parent needs no closure per row.
 */
export const ConnectedAccountRow = memo(({ account, onPress }: ConnectedAccountRowProps) => (
  <PlatformTouchable onPress={() => onPress(account)}>
    <View style={styles.row}>
      <Avatar src={account.pictureUrl} size="small" text={account.name} />
      <View style={styles.texts}>
        <Text style={Typography.Regular1} numberOfLines={1}>
          {account.name}
        </Text>
        <Text style={styles.type} numberOfLines={1}>
          {nameOf(account.type ?? '')}
        </Text>
      </View>
    </View>
  </PlatformTouchable>
));

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 64, paddingRight: 16 },
  texts: { flex: 1, marginLeft: 16 },
  type: { ...Typography.Small1, color: Palette.DarkGrey },
});

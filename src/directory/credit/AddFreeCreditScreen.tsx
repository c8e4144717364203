/*
 * Presents the reward for recommending the service, with ways to pass the link on. The model loads
 * the offer when the screen is shown, and a spinner holds its place until then. On iOS the screen
 * is reduced: it has a neutral title and neither the info button nor the field with the link, but
 * sharing is offered on each platform.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { Platform, StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderTextButton } from '../../ui/headers/HeaderTextButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { ProgressView } from '../../ui/images/ProgressView';
import { ListRow } from '../../ui/rows/ListRow';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { AddFreeCreditScreenModel } from './AddFreeCreditScreenModel';
import { InputWithActionButton } from './InputWithActionButton';
import { addFreeCreditMessages as messages } from './texts';

/**
 * The platform cannot change while the app runs, so it is determined once for both components.
 */
const isIOS = Platform.OS === 'ios';

export const AddFreeCreditScreen = observer(({ navigation }: ScreenProps) => {
  // Created here and passed to the offer below, so the header's button and the offer work with the
  // same model.
  const credit = useScreenModel(() => new AddFreeCreditScreenModel());
  const { formatMessage } = useIntl();

  return (
    <>
      <ScreenHeader
        left={<HeaderButton onPress={() => navigation.goBack()} />}
        right={!isIOS && <HeaderTextButton title={formatMessage(messages.info)} onPress={credit.openInfo} />}
      />
      <FormScrollContainer hasNavigationHeader>
        {credit.isLoading ? <ProgressView style={styles.progress} /> : <Offer credit={credit} />}
      </FormScrollContainer>
    </>
  );
});

/**
 * Mounted once loading has ended. The model fills in its texts in the same action that ends the
 * loading, so they are already there at the first drawing.
 */
const Offer = observer(({ credit }: { credit: AddFreeCreditScreenModel }) => {
  const { formatMessage } = useIntl();
  const { affiliateTitle, regularReferTitle, title } = messages;
  // The platform is tested before the kind of account: an affiliate on iOS gets the neutral title,
  // and elsewhere the one for affiliates.
  return (
    <>
      <ScreenTitle
        title={formatMessage(isIOS ? regularReferTitle : credit.isAffiliate ? affiliateTitle : title)}
      />
      <View style={styles.information}>
        <ListRow text={formatMessage(messages.tellFriendsAboutKalvora)} selectable="none" underline={false} />
        <Text style={styles.offer}>{credit.freeCreditInfoText}</Text>
      </View>
      <View style={styles.sharing}>
        {!isIOS && <InputWithActionButton text={credit.referralUrl} />}
        <Button
          componentStyle="success"
          title={formatMessage(messages.shareWithFriends)}
          onPress={() => void credit.shareReferalUrl()}
        />
      </View>
    </>
  );
});

/**
 * The information takes up the spare height, which moves the sharing block to the bottom if the
 * container is taller than its content.
 */
const styles = StyleSheet.create({
  progress: { marginTop: 48 },
  information: { flex: 1, paddingHorizontal: PAGE_MARGIN },
  offer: { ...Typography.Regular2, color: Palette.DarkGrey },
  sharing: { gap: 16, paddingHorizontal: PAGE_MARGIN, paddingVertical: 24 },
});

/*
 * Lays out the form in which the user edits their position, email and phones. One
 * EditPersonDetailsScreenModel holds what is entered: the fields show its values and hand typed
 * text back to its handlers, so the components keep no form state of their own. Its validity and
 * saving flags drive the save button in the header. The picture goes another way, through
 * `profile.picture` and the user store, and so doesn't depend on the save button. Both components
 * are observers, which lets them render again when an observed value that they read changes.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { upperFirst } from '../../app/language/upperFirst';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderSaveButton } from '../../ui/headers/HeaderSaveButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { icon_plus, icon_progress } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ProgressView } from '../../ui/images/ProgressView';
import { LabeledInput } from '../../ui/inputs/LabeledInput';
import { FormScrollContainer } from '../../ui/screens/FormScrollContainer';
import { Palette } from '../../ui/tokens/Palette';
import { MEDIUM_SIZE, PAGE_MARGIN, TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { personDetailsMessages } from '../person/texts';
import { EditPersonDetailsScreenModel } from './EditPersonDetailsScreenModel';
import type { OwnPicture } from './OwnPicture';
import { PhoneFields } from './PhoneFields';
import { editPersonDetailsMessages as messages } from './texts';

/**
 * The role has a disabled field and the name is only a title, since the model sends neither of
 * them when it saves. An empty role leaves its field out altogether.
 */
export const EditPersonDetailsScreen = observer(({ navigation }: ScreenProps) => {
  // The constructor copies the stored profile, so a model built anew would drop what was typed.
  // The hook gets a factory and not an instance, which leaves it to the hook when that happens.
  const profile = useScreenModel(() => new EditPersonDetailsScreenModel(navigation));
  const { formatMessage } = useIntl();
  const { labelEmail, labelPosition, labelRole } = personDetailsMessages;

  // Each phone's row is keyed by the phone's id and not by its index. When the second of three
  // phones is removed, the third keeps its own input instead of taking over that of the second.
  return (
    <FormScrollContainer
      header={
        <>
          <HeaderButton icon="close" onPress={profile.goBack} />
          <HeaderSaveButton
            title={formatMessage(messages.buttonSave)}
            disabled={!profile.isValid}
            loading={profile.isSaving}
            onPress={profile.onSavePersonDetailsClick}
          />
        </>
      }
    >
      <View style={styles.content}>
        <OwnPictureButton picture={profile.picture} />
        <ScreenTitle title={StoreAwareModel.stores.userStore.fullName} style={styles.title} />
        <View style={styles.fields}>
          {profile.userRole !== '' && (
            <LabeledInput
              label={formatMessage(labelRole)}
              value={upperFirst(profile.userRole)}
              valid
              disabled
            />
          )}
          <LabeledInput
            label={formatMessage(labelPosition)}
            placeholder={formatMessage(messages.placeholderPosition)}
            value={profile.userPosition}
            valid
            onChangeText={profile.onPositionChangeText}
            autoCapitalize="sentences"
            returnKeyType="done"
          />
          <LabeledInput
            label={formatMessage(labelEmail)}
            placeholder={formatMessage(messages.placeholderEmail)}
            value={profile.userEmail}
            valid={profile.userEmailValid}
            onChangeText={profile.onEmailAddressChangeText}
            autoCapitalize="none"
            keyboardType="email-address"
            returnKeyType="done"
          />
          {profile.userPhones.map((phone) => (
            <PhoneFields key={phone.id} phone={phone} profile={profile} />
          ))}
        </View>
        <PlatformTouchable onPress={profile.onAddPhoneClick}>
          <View style={styles.add}>
            <PictureView src={icon_plus} style={styles.plus} />
            <Text style={styles.addText}>{formatMessage(messages.labelAddPhone)}</Text>
          </View>
        </PlatformTouchable>
      </View>
    </FormScrollContainer>
  );
});

/**
 * The image is read from the user store and the busy state from the picture's model, so a new
 * avatar shows up without a save of the form. While a change is uploading, the button is disabled
 * and progress covers the avatar.
 */
const OwnPictureButton = observer(({ picture }: { picture: OwnPicture }) => {
  const { formatMessage } = useIntl();
  const { avatar, fullName, jid } = StoreAwareModel.stores.userStore;
  return (
    <PlatformTouchable onPress={picture.onEditAvatarClick} disabled={picture.isBusy} style={styles.picture}>
      <View style={styles.picture}>
        <Avatar size="medium" src={avatar} text={fullName} uniqueValue={jid} />
        {picture.isBusy && (
          <View style={styles.busy}>
            <ProgressView src={icon_progress} />
          </View>
        )}
        <Text style={styles.edit}>{formatMessage(messages.buttonEditAvatar)}</Text>
      </View>
    </PlatformTouchable>
  );
});

/**
 * The busy layer is positioned absolutely, so the text below the avatar doesn't move when it
 * appears. Half of its size as radius makes it a circle. The title drops its horizontal padding
 * because `content` already keeps the page's margin.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: PAGE_MARGIN, paddingTop: PAGE_MARGIN, paddingBottom: 24 },
  picture: { alignSelf: 'flex-start' },
  busy: {
    position: 'absolute',
    width: MEDIUM_SIZE,
    height: MEDIUM_SIZE,
    borderRadius: MEDIUM_SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.DarkBlueHalfOpacity,
  },
  edit: { ...Typography.Small1, color: Palette.Accent, marginTop: 4 },
  title: { paddingHorizontal: 0, paddingTop: 8, paddingBottom: 24 },
  fields: { gap: 20 },
  add: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: TOUCH_SIZE, marginTop: 16 },
  plus: { width: 20, height: 20, tintColor: Palette.DarkGrey },
  addText: { ...Typography.Small3, color: Palette.DarkGrey },
});

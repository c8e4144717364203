import { AVATAR_UPLOAD_STATUS } from '../../app/appConstants';
import { tellFailure } from '../../app/errors/tellFailure';
import { intl } from '../../app/language/intl';
import { permissions } from '../../app/permissions/permissions';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { photoPicker } from '../../platform/media/photoPicker';
import { files, type LocalFile } from '../../platform/storage/files';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { icon_camera, icon_close, icon_grid } from '../../ui/images/icons';
import { editPersonDetailsMessages as messages } from './texts';

/** Fallback: some cameras give their photos no name, which the upload needs. */
const UNNAMED = 'photo';

/** The user's own picture. A change is saved at once, independent of the form. */
export class OwnPicture extends StoreAwareModel {
  get isBusy(): boolean {
    return this.stores.userStore.uploadAvatarStatus === AVATAR_UPLOAD_STATUS.LOADING;
  }

  /** The app doesn't know whether the user has a picture, so removing it is always offered. */
  onEditAvatarClick = (): void => {
    const { formatMessage } = intl;
    showActionSheet([
      {
        text: formatMessage(messages.optionRemovePhoto),
        icon: icon_close,
        callback: this.onDeletePhoto,
        destructive: true,
      },
      {
        text: formatMessage(messages.optionTakePhoto),
        icon: icon_camera,
        callback: () => void this.onTakePhoto(),
      },
      {
        text: formatMessage(messages.optionChoosePhoto),
        icon: icon_grid,
        callback: () => void this.onChoosePhoto(),
      },
      { text: formatMessage(messages.optionCancel), cancel: true },
    ]);
  };

  onTakePhoto = (): Promise<void> =>
    this.pick(permissions.checkForCameraPickerPermissions, photoPicker.takePhoto);

  onChoosePhoto = (): Promise<void> =>
    this.pick(permissions.checkWriteStoragePermission, photoPicker.choosePhoto);

  onPhotoSelected = (photo: LocalFile): Promise<void> =>
    this.change(
      async () => this.stores.userStore.uploadAvatar(await files.toForm(photo)),
      messages.errorUpdateAvatar,
    );

  onDeletePhoto = (): Promise<void> =>
    this.change(() => this.stores.userStore.deleteAvatar(), messages.errorRemoveAvatar);

  /** Does nothing when the permission is refused, or the picker is cancelled. */
  private async pick(
    askPermission: () => Promise<void>,
    openPicker: () => Promise<LocalFile | undefined>,
  ): Promise<void> {
    const photo = await askPermission()
      .then(openPicker)
      .catch(() => undefined);
    if (photo) {
      await this.onPhotoSelected({ ...photo, name: photo.name || UNNAMED });
    }
  }

  private async change(
    request: () => Promise<void>,
    failure: (typeof messages)[keyof typeof messages],
  ): Promise<void> {
    try {
      await request();
    } catch (error) {
      tellFailure(error, intl.formatMessage(failure));
    }
  }
}

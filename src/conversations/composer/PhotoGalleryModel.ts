import { handleApiError } from '../../app/errors/apiErrors';
import { permissions } from '../../app/permissions/permissions';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { type LibraryPhoto, photoLibrary } from '../../platform/media/photoLibrary';
import { photoPicker } from '../../platform/media/photoPicker';
import type { LocalFile } from '../../platform/storage/files';
import { isGranted } from './isGranted';

const PAGE_SIZE = 10;

/** For a photo that comes without a name. */
export const CAMERA_PICTURE = 'camera_picture';

/** The phone's photos, page by page, with the camera and the system's photo picker. */
export class PhotoGalleryModel extends ScreenModel {
  @observed accessor photos: readonly LibraryPhoto[] = [];
  /** The photo that is being loaded, which takes a while when it is in the cloud. */
  @observed accessor chosenPhoto: LibraryPhoto | undefined;
  onPhotoSelected: (photo: LocalFile) => void = () => {};
  /** Called when the camera or the photo picker opens, and when it has closed. */
  onPicking: (isOpen: boolean) => void = () => {};

  /** The start of the next page; undefined after the last. */
  private photosCursor: number | undefined = undefined;
  private isLoading = false;
  /** Duplicate: the list can report its end several times in one fling, which has to load one page. */
  private isEndReported = false;

  protected override onShown(): void {
    this.loadPhotos();
  }

  onScrollBegin = (): void => {
    this.isEndReported = false;
  };

  onEndReached = (): void => {
    if (this.isEndReported || this.isLoading) {
      return;
    }
    this.isEndReported = true;
    if (this.photosCursor !== undefined) {
      this.loadPhotos(this.photosCursor);
    }
  };

  /** After a failure the list just ends. */
  private async loadPhotos(start?: number): Promise<void> {
    this.isLoading = true;
    try {
      const { photos, next } = await photoLibrary.getPage(PAGE_SIZE, start);
      this.photos = [...this.photos, ...photos];
      this.photosCursor = next;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
    this.isLoading = false;
  }

  onPhotoClick = async (photo: LibraryPhoto): Promise<void> => {
    if (this.chosenPhoto) {
      return;
    }
    this.chosenPhoto = photo;
    try {
      const file = await photoLibrary.getFile(photo);
      if (!this.isGone) {
        this.onPhotoSelected(file);
      }
    } catch (error) {
      handleApiError({ error });
    }
    this.chosenPhoto = undefined;
  };

  onTakePhotoIconClick = async (): Promise<void> => {
    if (await isGranted(permissions.checkForCameraPickerPermissions())) {
      await this.pick(photoPicker.takePhoto, CAMERA_PICTURE);
    }
  };

  onCameraRollIconClick = async (): Promise<void> => {
    if (await isGranted(permissions.checkWriteStoragePermission())) {
      await this.pick(photoPicker.choosePhoto);
    }
  };

  private async pick(picker: () => Promise<LocalFile | undefined>, otherwiseNamed = ''): Promise<void> {
    this.onPicking(true);
    try {
      const photo = await picker();
      if (photo) {
        this.onPhotoSelected({ ...photo, name: photo.name || otherwiseNamed });
      }
    } catch (error) {
      handleApiError({ error });
    }
    this.onPicking(false);
  }
}

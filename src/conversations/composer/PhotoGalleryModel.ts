import { handleApiError } from '../../app/errors/apiErrors';
import { permissions } from '../../app/permissions/permissions';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { photoLibrary } from '../../platform/media/photoLibrary';
import { photoPicker } from '../../platform/media/photoPicker';
import type { LocalFile } from '../../platform/storage/files';
import { isGranted } from './isGranted';

const PAGE_SIZE = 10;

/** The phone's photos, a page at a time, and the ways to get one that isn't among them. */
export class PhotoGalleryModel extends ScreenModel {
  @observed accessor photos: readonly LocalFile[] = [];
  onPhotoSelected: (photo: LocalFile) => void = () => {};

  /** Where the next page begins; missing after the last. */
  private photosCursor: number | undefined = undefined;
  private isLoading = false;
  /** One fling loads one page, however often the list tells that it ends. */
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

  /** Without an answer there are just no more photos. */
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

  onTakePhotoIconClick = async (): Promise<void> => {
    if (await isGranted(permissions.checkForCameraPickerPermissions())) {
      await this.pick(photoPicker.takePhoto, 'camera_picture');
    }
  };

  onCameraRollIconClick = async (): Promise<void> => {
    if (await isGranted(permissions.checkWriteStoragePermission())) {
      await this.pick(photoPicker.choosePhoto);
    }
  };

  private async pick(picker: () => Promise<LocalFile | undefined>, otherwiseNamed = ''): Promise<void> {
    try {
      const photo = await picker();
      if (photo) {
        this.onPhotoSelected({ ...photo, name: photo.name || otherwiseNamed });
      }
    } catch (error) {
      handleApiError({ error });
    }
  }
}

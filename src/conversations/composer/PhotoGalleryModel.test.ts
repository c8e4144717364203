/*
 * Tests the model behind the photo strip against mocks of the photo library, the camera and the
 * permissions: loading by pages, taking a photo and choosing one.
 */
import { permissionsToGrant } from '../../platform/device/__mocks__/permissions';
import { libraryPhotos, photoLibrary } from '../../platform/media/__mocks__/photoLibrary';
import { photoPicker } from '../../platform/media/__mocks__/photoPicker';
import { PhotoGalleryModel } from './PhotoGalleryModel';

const photo = (uri: string, name = uri) => ({ uri, name, type: 'image/jpeg' });
/**
 * By the next turn of the timers, the promises of the mocks have been dealt with.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));

test('duplicate: each fling loads one page, until there are no more photos', async () => {
  libraryPhotos.push(...Array.from({ length: 25 }, (_, number) => photo(`${number}`)));
  photoLibrary.getPage.mockRejectedValueOnce(new Error('Busy'));
  const gallery = new PhotoGalleryModel();
  gallery.show();
  await settled();
  expect(gallery.photos).toHaveLength(0);

  // The failed load left the list empty, and showing the gallery again starts from the first page.
  gallery.show();
  const amounts: number[] = [];
  for (let fling = 0; fling < 4; fling++) {
    await settled();
    amounts.push(gallery.photos.length);
    gallery.onScrollBegin();
    gallery.onEndReached();
    // Dropped, as the page is still loading. The report after `settled` is dropped, too, because
    // no new fling has begun.
    gallery.onEndReached();
    await settled();
    gallery.onEndReached();
  }
  expect(amounts).toEqual([10, 20, 25, 25]);
  // One failed call and three pages, of 10, 10 and 5 photos. The last two flings load nothing.
  expect(photoLibrary.getPage).toHaveBeenCalledTimes(4);
});

test('a new photo gets a name, and nothing is sent when none is taken', async () => {
  const gallery = new PhotoGalleryModel();
  gallery.onPhotoSelected = jest.fn();
  await gallery.onTakePhotoIconClick();
  // Without the permissions the camera isn't even opened.
  expect(photoPicker.takePhoto).not.toHaveBeenCalled();
  permissionsToGrant.add('CAMERA').add('WRITE_EXTERNAL_STORAGE');
  await gallery.onTakePhotoIconClick();
  expect(gallery.onPhotoSelected).not.toHaveBeenCalled();
  photoPicker.takePhoto.mockResolvedValueOnce(photo('file:///1', ''));
  await gallery.onTakePhotoIconClick();
  expect(gallery.onPhotoSelected).toHaveBeenCalledWith(photo('file:///1', 'camera_picture'));
});

test('a photo that takes long to load is sent once, and one that fails to load is not', async () => {
  const gallery = new PhotoGalleryModel();
  gallery.onPhotoSelected = jest.fn();
  const chosen = { uri: 'ph://1', name: 'a.jpg' };
  photoLibrary.getFile.mockRejectedValueOnce(new Error('The cloud is far away'));
  await gallery.onPhotoClick(chosen);
  expect(gallery.onPhotoSelected).not.toHaveBeenCalled();
  // The failure has released the choice, so the photo can be pressed again. Of two presses at
  // once, the second finds `chosenPhoto` set and does nothing.
  await Promise.all([gallery.onPhotoClick(chosen), gallery.onPhotoClick(chosen)]);
  expect(gallery.onPhotoSelected).toHaveBeenCalledTimes(1);
  expect(gallery.chosenPhoto).toBeUndefined();
});

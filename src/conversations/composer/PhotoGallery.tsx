/*
 * Draws a horizontal strip that begins with the buttons for the camera and the system's photo
 * picker, followed by the phone's photos. The model loads the photos page by page as the list
 * reports its scrolling, and fetches the file of a pressed photo. The result leaves through
 * `onPhotoSelected`, whichever way the photo was chosen.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useIntl } from 'react-intl';
import { FlatList, Image, StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { LocalFile } from '../../platform/storage/files';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_camera, icon_grid, icon_progress } from '../../ui/images/icons';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';
import { PhotoGalleryModel } from './PhotoGalleryModel';
import { composerMessages } from './texts';

/** The strip of the phone's photos. */
export const PhotoGallery = observer(
  ({
    onPhotoSelected,
    onPicking,
  }: {
    /**
     * Gets a file that is ready to be sent, not the entry of the photo library that was pressed.
     */
    onPhotoSelected: (photo: LocalFile) => void;
    /**
     * Told true before the camera or the picker opens and false after it has closed, also when it
     * failed.
     */
    onPicking: (isOpen: boolean) => void;
  }) => {
    const gallery = useScreenModel(() => new PhotoGalleryModel());
    const { formatMessage } = useIntl();
    // Copied again whenever the owner passes other callbacks, so the model doesn't call outdated
    // ones. Before the first run the model has empty functions in their place.
    useEffect(() => {
      Object.assign(gallery, { onPhotoSelected, onPicking });
    }, [gallery, onPhotoSelected, onPicking]);

    // Choosing a photo leaves `data` unchanged, so `extraData` is what makes the list redraw its
    // items. It also makes this observer depend on `chosenPhoto`, because the list calls
    // `renderItem` outside this render. The two scroll callbacks belong together: the first allows
    // the next report of the end to load a page.
    return (
      <FlatList
        horizontal
        data={gallery.photos}
        extraData={gallery.chosenPhoto}
        keyExtractor={({ uri }) => uri}
        showsHorizontalScrollIndicator={false}
        onMomentumScrollBegin={gallery.onScrollBegin}
        onEndReached={gallery.onEndReached}
        onEndReachedThreshold={0.3}
        ListHeaderComponent={
          <View style={styles.buttons}>
            <IconButton
              src={icon_camera}
              onPress={() => void gallery.onTakePhotoIconClick()}
              accessibilityLabel={formatMessage(composerMessages.takePhoto)}
              imageStyle={styles.icon}
            />
            <IconButton
              src={icon_grid}
              onPress={() => void gallery.onCameraRollIconClick()}
              accessibilityLabel={formatMessage(composerMessages.choosePhoto)}
              imageStyle={styles.icon}
            />
          </View>
        }
        renderItem={({ item }) => (
          <PlatformTouchable accessibilityLabel={item.name} onPress={() => gallery.onPhotoClick(item)}>
            <View>
              <Image
                source={{ uri: item.uri }}
                style={[styles.photo, item === gallery.chosenPhoto && styles.chosenPhoto]}
              />
              {item === gallery.chosenPhoto && <ProgressView src={icon_progress} style={styles.progress} />}
            </View>
          </PlatformTouchable>
        )}
        style={styles.strip}
      />
    );
  },
);

/**
 * Shared by the strip, its buttons and the photos, which have to be equally high.
 */
const HEIGHT = 184;

/**
 * `flexGrow: 0` holds the strip at its height, as a scrolling list would otherwise grow into free
 * space. The spinner's top is 184 / 2 - 13 = 79.
 */
const styles = StyleSheet.create({
  strip: { height: HEIGHT, flexGrow: 0, backgroundColor: Palette.DarkBlue },
  buttons: { width: 64, height: HEIGHT, alignItems: 'center', justifyContent: 'space-evenly' },
  icon: { width: 24, height: 24, tintColor: Palette.White },
  photo: { width: 192, height: HEIGHT },
  chosenPhoto: { opacity: 0.5 },
  progress: { position: 'absolute', top: HEIGHT / 2 - 13 },
});

/*
 * Draws the play button and the progress bar of a recording, and leaves the playing to
 * `AudioPlayerModel`. If there is no address yet, a press on "Play" calls `onUrlLoading`; the
 * owner then sets `url`, and the effect hands it to the model, which starts to play.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useIntl } from 'react-intl';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_pause, icon_play } from '../../ui/images/icons';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';
import { AudioPlayerModel } from './AudioPlayerModel';
import { audioPlayerMessages as texts } from './texts';

interface AudioPlayerProps {
  /** Empty until the owner has loaded the address. */
  url?: string;
  /** Seconds. */
  duration: number;
  style?: StyleProp<ViewStyle>;
  /** Lets the owner load the address and set `url`. */
  onUrlLoading?: () => Promise<void>;
}

/** Plays a recording. */
export const AudioPlayer = observer(({ url = '', duration, style, onUrlLoading }: AudioPlayerProps) => {
  // The model knows the first address from the start, so the effect's first `setUrl` changes
  // nothing and no sound is loaded on drawing.
  const player = useScreenModel(() => new AudioPlayerModel(url));
  const { formatMessage } = useIntl();
  // Runs again when the owner passes a new function, which doesn't restart the sound: the model
  // ignores an address it already has.
  useEffect(() => {
    player.onUrlLoading = onUrlLoading;
    player.setUrl(url);
  }, [player, url, onUrlLoading]);

  // The bar moves once a second, as the model reads the position: 15 of 60 seconds give a width of
  // 25%. While loading, the spinner replaces the button, so "Play" can't be pressed twice.
  return (
    <View style={[styles.row, style]}>
      <View style={styles.control}>
        {player.isLoading ? (
          <ProgressView style={styles.icon} />
        ) : (
          <IconButton
            src={player.isPlaying ? icon_pause : icon_play}
            onPress={player.isPlaying ? player.onPausePress : player.onPlayPress}
            accessibilityLabel={formatMessage(player.isPlaying ? texts.pause : texts.play)}
            imageStyle={styles.icon}
          />
        )}
      </View>
      <View style={styles.bar}>
        <View style={[styles.played, { width: `${player.getProgress(duration)}%` }]} />
      </View>
    </View>
  );
});

const styles = StyleSheet.create({
  row: { height: 28, flexDirection: 'row', alignItems: 'center', paddingRight: 20 },
  control: { width: 48, alignItems: 'center' },
  icon: { width: 14, height: 14, tintColor: Palette.DarkBlue },
  bar: { flex: 1, height: 3, borderRadius: 1.5, overflow: 'hidden', backgroundColor: Palette.MidGrey },
  played: { height: 3, backgroundColor: Palette.Accent },
});

import { observer } from 'mobx-react-lite';
import { useLayoutEffect } from 'react';
import { Platform, StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { VideoView } from '../../platform/media/VideoView';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { startAtTitle } from '../../ui/focus/useScreenTitle';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Appearing } from '../../ui/taps/Appearing';
import type { Call } from '../call/Call';
import { ConferenceJoinInfoDialog } from '../joinInfo/ConferenceJoinInfoDialog';
import { CallScreenModel } from './CallScreenModel';
import { EndedLayout } from './EndedLayout';
import { IncomingLayout } from './IncomingLayout';
import { OutgoingLayout } from './OutgoingLayout';
import { TalkLayout } from './TalkLayout';
import { VideoLayout } from './VideoLayout';

export interface LayoutProps {
  call: Call;
  screen: CallScreenModel;
}

const layouts = {
  outgoing: OutgoingLayout,
  incoming: IncomingLayout,
  ended: EndedLayout,
  video: VideoLayout,
  talk: TalkLayout,
};

function layoutOf(call: Call): keyof typeof layouts {
  if (call.isCallingOutgoing) {
    return 'outgoing';
  }
  if (call.isCallingIncoming) {
    return 'incoming';
  }
  if (!call.shouldRenderOnLists) {
    return 'ended';
  }
  return call.remoteHasVideo ? 'video' : 'talk';
}

export const CallScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new CallScreenModel(navigation));
  const call = screen.renderedCall;
  const layout = call && layoutOf(call);
  // The buttons of the last layout are gone, and the focus with them.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each layout begins anew
  useLayoutEffect(startAtTitle, [call?.id, layout]);
  if (!call || !layout) {
    return <ScreenContainer />;
  }
  const Layout = layouts[layout];
  // While a call goes on, "End" stays in its place, and takes taps at once, whatever else changes.
  const stage = layout === 'incoming' || layout === 'ended' ? layout : 'running';
  return (
    <ScreenContainer>
      <Appearing shows={`${call.id} ${stage}`} style={styles.layout}>
        <Layout call={call} screen={screen} />
      </Appearing>
      {/* The first video that appears in a window makes Android draw the whole window anew, which is seen. */}
      {Platform.OS === 'android' && layout !== 'video' && (
        <VideoView stream={undefined} fit="cover" style={styles.noVideo} />
      )}
      {call.groupConversationId && (
        <ConferenceJoinInfoDialog
          conversationId={call.groupConversationId}
          visible={screen.conferenceJoinInfoDialogVisible}
          onClose={screen.onConferenceJoinInfoDialogClose}
        />
      )}
    </ScreenContainer>
  );
});

const styles = StyleSheet.create({
  layout: { flex: 1 },
  noVideo: { position: 'absolute', width: 0, height: 0 },
});

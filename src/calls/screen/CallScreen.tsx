import { observer } from 'mobx-react-lite';
import { Platform, StyleSheet } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { VideoView } from '../../platform/media/VideoView';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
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

function layoutOf(call: Call) {
  if (call.isCallingOutgoing) {
    return OutgoingLayout;
  }
  if (call.isCallingIncoming) {
    return IncomingLayout;
  }
  if (!call.shouldRenderOnLists) {
    return EndedLayout;
  }
  return call.remoteHasVideo ? VideoLayout : TalkLayout;
}

export const CallScreen = observer(({ navigation }: ScreenProps) => {
  const screen = useScreenModel(() => new CallScreenModel(navigation));
  const call = screen.renderedCall;
  if (!call) {
    return <ScreenContainer />;
  }
  const Layout = layoutOf(call);
  return (
    <ScreenContainer>
      <Layout call={call} screen={screen} />
      {/* The first video that appears in a window makes Android draw the whole window anew, which is seen. */}
      {Platform.OS === 'android' && Layout !== VideoLayout && (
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

const styles = StyleSheet.create({ noVideo: { position: 'absolute', width: 0, height: 0 } });

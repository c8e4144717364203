import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { ScreenModel, useScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenHeader } from '../navigation/ScreenHeader';
import type { ScreenNavigation, ScreenProps } from '../navigation/ScreenNavigation';
import { DeepLinkService } from './DeepLinkService';
import { type ConversationRedirectData, LinkedConversation } from './LinkedConversation';
import { ProgressSplashView } from './ProgressSplashView';

/** Mostly it is there sooner, and the way back would only flash up. */
const PATIENCE_MS = 3000;

/** Waits for the conversation that a link has asked for, and goes on when it is loaded. */
export class AwaiterScreenModel extends ScreenModel {
  @observed accessor isSlow = false;
  private readonly conversationRedirectData: ConversationRedirectData | undefined;

  constructor({ params }: ScreenNavigation) {
    super();
    this.conversationRedirectData = params.conversationRedirectData;
  }

  protected override onShown(): void {
    if (!this.conversationRedirectData) {
      // After a restart nobody knows any more what was waited for.
      this.stores.navigationStore.reset();
      return;
    }
    const linked = new LinkedConversation(this.conversationRedirectData);
    this.untilGone(when(() => linked.isLoaded, this.redirectToConversationOnStart));
    const timer = setTimeout(() => {
      this.isSlow = true;
    }, PATIENCE_MS);
    this.untilGone(() => clearTimeout(timer));
  }

  redirectToConversationOnStart = (): void => {
    DeepLinkService.redirectToConversation(this.conversationRedirectData!);
  };
}

export const AwaiterScreen = observer(({ navigation }: ScreenProps) => {
  const { isSlow } = useScreenModel(() => new AwaiterScreenModel(navigation));
  return (
    <>
      <ProgressSplashView />
      {isSlow && (
        <View style={styles.wayBack}>
          <ScreenHeader
            left={<HeaderButton icon="close" onPress={() => DeepLinkService.handleMissingConvScenario()} />}
          />
        </View>
      )}
    </>
  );
});

// Over the picture, which would move otherwise.
const styles = StyleSheet.create({ wayBack: { position: 'absolute', top: 0, left: 0, right: 0 } });

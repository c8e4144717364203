import { when } from 'mobx';
import { ScreenModel, useScreenModel } from '../../app/ScreenModel';
import type { ScreenNavigation, ScreenProps } from '../navigation/ScreenNavigation';
import { DeepLinkService } from './DeepLinkService';
import { type ConversationRedirectData, LinkedConversation } from './LinkedConversation';
import { WaitingView } from './WaitingView';

/** Waits for the conversation that a link has asked for, and goes on when it is loaded. */
export class AwaiterScreenModel extends ScreenModel {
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
  }

  redirectToConversationOnStart = (): void => {
    DeepLinkService.redirectToConversation(this.conversationRedirectData!);
  };
}

export function AwaiterScreen({ navigation }: ScreenProps) {
  useScreenModel(() => new AwaiterScreenModel(navigation));
  return <WaitingView onLeave={() => DeepLinkService.handleMissingConvScenario()} />;
}

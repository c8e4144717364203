import { DeepLinkService } from './DeepLinkService';
import { WaitingView } from './WaitingView';

/** Stands where a conversation is to open that is still being loaded. `DeepLinkService` puts that in its place. */
export function AwaiterScreen() {
  return <WaitingView onLeave={() => DeepLinkService.handleMissingConvScenario()} />;
}

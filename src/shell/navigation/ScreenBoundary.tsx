import { Component, type ReactNode } from 'react';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ConversationErrorView } from '../../ui/screens/ConversationErrorView';
import type { ScreenNavigation } from './ScreenNavigation';

interface Props {
  navigation: ScreenNavigation;
  children: ReactNode;
}

/** A screen that fails costs only itself: this says so in its place, and leads back. */
export class ScreenBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError(): { hasFailed: boolean } {
    return { hasFailed: true };
  }

  override componentDidCatch(): void {
    StoreAwareModel.stores.navigationStore.forgetAtRestart(this.props.navigation.key);
  }

  override render(): ReactNode {
    return this.state.hasFailed ? <ConversationErrorView onButtonPress={this.leave} /> : this.props.children;
  }

  private leave = (): void => {
    const { navigation } = this.props;
    const { navigationStore } = StoreAwareModel.stores;
    if (navigationStore.getPreviousRoute().key === navigation.key) {
      // Nothing lies below it: the first screen, which may be this very one, begins anew.
      navigationStore.reset();
      this.setState({ hasFailed: false });
    } else {
      navigation.goBack();
    }
  };
}

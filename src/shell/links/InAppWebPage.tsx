/*
 * Shows a web page under a header with a button to close it and one to reload it. The route's
 * parameters decide where the address comes from: a plain `url` is used at once, while
 * `relativePathToSSO` is first turned into a signed-in address by `DeepLinkService`, with a
 * spinner until it is there. The web view gets the same loading function as `renewUrl`, so a new
 * address reaches it through `urlToLoad` as well.
 */
import { observer } from 'mobx-react-lite';
import { createRef } from 'react';
import { useIntl } from 'react-intl';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { WebView, type WebViewHandle } from '../../platform/links/WebView';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { icon_refresh } from '../../ui/images/icons';
import { NavigatingScreenModel } from '../navigation/NavigatingScreenModel';
import { ScreenHeader } from '../navigation/ScreenHeader';
import type { ScreenProps } from '../navigation/ScreenNavigation';
import { DeepLinkService } from './DeepLinkService';
import { linkMessages } from './texts';

/** A web page inside the app; a page of the web app opens signed in. */
class InAppWebPageModel extends NavigatingScreenModel {
  readonly webView = createRef<WebViewHandle>();
  @observed private accessor urlToLoad: string | undefined;

  /** Undefined until the address is known under which the web app takes the user for signed in. */
  get url(): string | undefined {
    // The relative path wins when both parameters are given.
    const { relativePathToSSO, url } = this.navigation.params;
    return relativePathToSSO ? this.urlToLoad : url;
  }

  /**
   * Does nothing for a plain `url`, which needs no request.
   */
  protected override onShown(): void {
    this.openSignedIn?.();
  }

  /** Undefined for a page outside the web app. */
  get openSignedIn(): (() => void) | undefined {
    const { relativePathToSSO } = this.navigation.params;
    return relativePathToSSO ? () => this.loadAddress(relativePathToSSO) : undefined;
  }

  /**
   * While the spinner shows there is no web view, and the press does nothing.
   */
  onRefreshPress = (): void => this.webView.current?.reload();

  private async loadAddress(relativePathToSSO: string): Promise<void> {
    try {
      // Assigning it renders the page again with the new address. If the request fails, the former
      // value stays: the spinner the first time, the old address on a renewal.
      this.urlToLoad = await DeepLinkService.getSSOPath(relativePathToSSO);
    } catch (error) {
      handleApiError({ error });
    }
  }
}

export const InAppWebPage = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const page = useScreenModel(() => new InAppWebPageModel(navigation));
  return (
    <>
      <ScreenHeader
        title={navigation.params.title}
        left={
          <HeaderButton
            icon="close"
            text={formatMessage(commonMessages.done)}
            nativeLook
            onPress={() => navigation.goBack()}
          />
        }
        right={
          <IconButton
            src={icon_refresh}
            accessibilityLabel={formatMessage(linkMessages.refresh)}
            onPress={page.onRefreshPress}
            style={styles.refresh}
          />
        }
      />
      {page.url ? (
        <WebView ref={page.webView} url={page.url} renewUrl={page.openSignedIn} />
      ) : (
        <ActivityIndicator style={styles.loading} />
      )}
    </>
  );
});

const styles = StyleSheet.create({ refresh: { paddingHorizontal: 16 }, loading: { flex: 1 } });

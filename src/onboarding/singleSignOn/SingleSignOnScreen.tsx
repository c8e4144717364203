/*
 * Shows the progress splash while its model, made with this screen's navigation, checks the
 * sign-in link and leads on.
 */
import { useScreenModel } from '../../app/ScreenModel';
import { ProgressSplashView } from '../../shell/links/ProgressSplashView';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { SingleSignOnScreenModel } from './SingleSignOnScreenModel';

export function SingleSignOnScreen({ navigation }: ScreenProps) {
  useScreenModel(() => new SingleSignOnScreenModel(navigation));
  return <ProgressSplashView />;
}

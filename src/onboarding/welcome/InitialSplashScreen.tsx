import { WelcomeView } from './WelcomeView';

/** What the app shows until its stores are there: the welcome screen before it has begun to move. */
export function InitialSplashScreen({ splashScreen }: { splashScreen: boolean }) {
  return <WelcomeView splashScreen={splashScreen} />;
}

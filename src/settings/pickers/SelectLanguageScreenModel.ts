import type { SpokenLanguage } from '../../app/location/SpokenLanguage';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ReferenceListModel } from './ReferenceListModel';

/** Chooses the user's own language, in which the app then starts anew. It is no picker for any other language. */
export class SelectLanguageScreenModel extends ReferenceListModel<'language'> {
  constructor(navigation: ScreenNavigation) {
    super(navigation, 'language', 'Languages');
  }

  isCurrent = ({ longLangCode }: SpokenLanguage): boolean =>
    longLangCode === this.stores.userStore.language?.toLowerCase();

  /** The service comes first: it would turn the language back at the next start if it didn't know the new one. */
  onItemClick = async (language: SpokenLanguage): Promise<void> => {
    const { userStore } = this.stores;
    this.choice?.replaceData(language);
    if ((await userStore.whenLanguageSaved()) && this.isCurrent(language)) {
      await userStore.restartInLanguage(language.longLangCode!).then(this.goBack, console.error);
    }
  };
}

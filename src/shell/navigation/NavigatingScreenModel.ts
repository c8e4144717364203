import { tellFailure } from '../../app/errors/tellFailure';
import { ScreenModel } from '../../app/ScreenModel';
import type { ParamName } from './RouteParams';
import type { ScreenNavigation } from './ScreenNavigation';
import { followForm } from './unfinishedForms';

/** The model of a screen that leads to others, or is told by its route what to show. */
export abstract class NavigatingScreenModel<Needed extends ParamName = never> extends ScreenModel {
  readonly navigation: ScreenNavigation<Needed>;
  private enteredBefore: string | undefined;

  constructor(navigation: ScreenNavigation<Needed>) {
    super();
    this.navigation = navigation;
  }

  /** What the user enters and would lose with the screen, as plain values. */
  protected get entered(): unknown {
    return undefined;
  }

  /** The screen stays when something else is opened from outside. */
  get isUnfinished(): boolean {
    return JSON.stringify(this.entered) !== this.enteredBefore;
  }

  override show(): () => void {
    this.enteredBefore = JSON.stringify(this.entered);
    this.untilGone(followForm(this));
    return super.show();
  }

  goBack = (): void => this.navigation.goBack();

  /** Saves what the form holds and leaves it, unless the user has gone on meanwhile. What isn't saved stays there. */
  protected async saveAndLeave(save: () => Promise<unknown>, failure: string): Promise<void> {
    try {
      await save();
    } catch (error) {
      tellFailure(error, failure);
      return;
    }
    this.navigation.goBackWhenDone();
  }
}

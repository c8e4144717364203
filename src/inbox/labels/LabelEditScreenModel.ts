/*
 * Keeps the state of the label form and carries out its three changes: saving, switching the
 * visibility and removing. The form starts with the values of the label type from the navigation,
 * if there is one, and typing alters only the model's own name and color. Each change runs through
 * carryOut, which admits one request at a time; saving and removing leave the screen only after
 * success.
 */
import type { Id } from 'core-client';
import { tellFailure } from '../../app/errors/tellFailure';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { LabelType } from './LabelType';
import { labelEditMessages } from './texts';

/**
 * Keys of labelEditMessages: carryOut looks up the text for the user by them.
 */
type Failure = 'errorChangeVisibility' | 'errorDelete' | 'errorSave';

/** Creates a label type, or edits one. */
export class LabelEditScreenModel extends NavigatingScreenModel {
  @observed accessor name = '';
  /** Empty while no colour is selected. */
  @observed accessor color = '';
  /**
   * True during any of the three requests. It is both the lock in carryOut and the progress state
   * of the Save button.
   */
  @observed accessor saveInProgress = false;
  @observed accessor confirmDeleteDialogVisible = false;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    // Has to come after super, because labelType reads the navigation. A new label starts with
    // both fields empty and is therefore not valid yet.
    this.name = this.labelType?.name ?? '';
    this.color = this.labelType?.color ?? '';
  }

  protected override get entered() {
    return [this.name, this.color];
  }

  /** Undefined for a new one. */
  get labelType(): LabelType | undefined {
    return this.navigation.original('labelType') ?? undefined;
  }

  /**
   * A new label type has no hidden flag to read and counts as visible, so its first save sends
   * isVisible as true.
   */
  get isVisible(): boolean {
    return !this.labelType?.hidden;
  }

  get isFormValid(): boolean {
    return this.name !== '' && this.color !== '';
  }

  /**
   * An existing label type decides for itself, even with false, since ?? passes on only null and
   * undefined. The route's parameter counts for a new one.
   */
  private get isPrivate(): boolean {
    return this.labelType?.private ?? !!this.navigation.params.isPrivate;
  }

  private get ownerId(): Id {
    const { id, accountId } = this.stores.userStore;
    return (this.isPrivate ? id : accountId) ?? '';
  }

  onNameChange = (name: string): void => {
    this.name = name;
  };

  onColorPress(color: string): void {
    this.color = color;
  }

  onSavePress = async (): Promise<void> => {
    // The visibility goes along unchanged, because save sends the whole label type.
    const { color, isVisible, name } = this;
    if (await this.carryOut('errorSave', () => this.save({ color, isVisible, name }))) {
      this.navigation.goBackWhenDone();
    }
  };

  /** Only the visibility is saved at once; other changes are saved with "Done". */
  onLabelVisibilityTogglePress = async (): Promise<void> => {
    // Takes the stored values, not those in the form: with "Bug" stored and "Bugs" typed, "Bug" is
    // sent and the typed text stays unsaved. The assertion holds because the screen offers this
    // button only for an existing label type.
    const { color, name } = this.labelType!;
    const isVisible = !this.isVisible;
    await this.carryOut('errorChangeVisibility', () => this.save({ color, isVisible, name }));
  };

  private save(input: { name: string; color: string; isVisible: boolean }): Promise<void> {
    const { isPrivate, labelType, ownerId } = this;
    return this.stores.labelStore.saveLabelType({ ...input, isPrivate, labelType, ownerId });
  }

  onRemoveLabelPress = (): void => {
    this.confirmDeleteDialogVisible = true;
  };

  closeConfirmDeleteDialog = (): void => {
    this.confirmDeleteDialogVisible = false;
  };

  onRemoveLabel = async (): Promise<void> => {
    const { labelType } = this;
    // The dialog closes before the request starts and stays closed if it fails; another try begins
    // with the Remove button.
    this.closeConfirmDeleteDialog();
    if (await this.carryOut('errorDelete', () => this.stores.labelStore.removeLabelType(labelType!))) {
      this.navigation.goBackWhenDone();
    }
  };

  /** One request at a time. Yields whether it has succeeded; a failure is shown. */
  private async carryOut(failure: Failure, change: () => Promise<void>): Promise<boolean> {
    // No await lies between this check and setting the flag, so of two quick taps the second finds
    // it true and gets false, without an error being shown.
    if (this.saveInProgress) {
      return false;
    }
    this.saveInProgress = true;
    try {
      await change();
      return true;
    } catch (error) {
      tellFailure(error, intl.formatMessage(labelEditMessages[failure]));
      return false;
    } finally {
      // Runs after a failure as well; otherwise one failed request would block all later ones.
      this.saveInProgress = false;
    }
  }
}

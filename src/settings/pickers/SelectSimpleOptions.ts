/*
 * Holds a list of labelled options, the value selected among them and a title, as model state that
 * both the asking screen and the picker can reach.
 */
import { Model, saved, savedList } from '../../app/state/model';

export class PickerOption extends Model {
  @saved accessor label = '';
  @saved accessor value: string | number = '';
}

interface Choice {
  options: readonly Pick<PickerOption, 'label' | 'value'>[];
  selectedValue: string | number;
  title: string;
}

/** A choice that a screen leaves to the `SelectSimpleOption` route: it watches `selectedValue`. */
export class SelectSimpleOptions extends Model {
  @savedList(() => PickerOption) accessor options: readonly PickerOption[] = [];
  @saved accessor selectedValue: string | number = '';
  @saved accessor title = '';

  constructor({ options = [], ...choice }: Partial<Choice> = {}) {
    super();
    Object.assign(this, choice);
    // Each plain option is poured into a new `PickerOption`, so the list holds models and not the
    // caller's objects.
    this.options = options.map((option) => Object.assign(new PickerOption(), option));
  }
}

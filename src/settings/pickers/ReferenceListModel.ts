/*
 * Turns one list of the location store into picker rows and asks for that list when the screen is
 * shown. A screen calls `entriesOf` while it renders and supplies what marks an entry and what a
 * press does.
 */
import { sortByKey } from '../../app/sortByKey';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { isListLoaded, loadReferenceList, type ReferenceList } from './loadReferenceList';
import type { PickerEntry } from './Picker';
import { PickerModel } from './PickerModel';

interface Named {
  id?: string | number | null;
  name?: string | null;
}

/** Chooses from one of the world's lists, which can be on its way. */
export class ReferenceListModel<Name extends 'country' | 'language' | 'timezone'> extends PickerModel<Name> {
  private readonly list: ReferenceList;

  constructor(navigation: ScreenNavigation, name: Name, list: ReferenceList) {
    super(navigation, name);
    this.list = list;
  }

  protected override onShown(): void {
    super.onShown();
    loadReferenceList(this.list);
  }

  entriesOf<Entry extends Named>(
    entries: readonly Entry[],
    isSelected: (entry: Entry) => boolean,
    onChosen: (entry: Entry) => void,
  ): PickerEntry[] | undefined {
    // An unloaded list yields undefined and not an empty array, so the caller can tell "not there
    // yet" from "nothing to choose".
    if (!isListLoaded(this.list)) {
      return undefined;
    }
    return sortByKey(entries, ({ name }) => name ?? '').map((entry) => ({
      key: String(entry.id),
      text: entry.name ?? '',
      selected: isSelected(entry),
      // The press hands over the whole entry, not its key, so the caller needs no lookup.
      onPress: () => onChosen(entry),
    }));
  }
}

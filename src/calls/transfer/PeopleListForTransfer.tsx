/*
 * Lets the user pick one colleague, or a number, as the transfer's target. SelectPeople does the
 * listing and leaves out the user's own jid.
 */
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Candidate } from '../../conversations/peopleSelector/Candidate';
import { SelectPeople } from '../../conversations/peopleSelector/SelectPeople';
import { numberTarget, type TargetTabProps } from './TransferTarget';

/** The user's colleagues. */
export function PeopleListForTransfer({ selectionChanged }: TargetTabProps) {
  // Only the first entry counts. An empty list leaves it undefined, which clears the tab's choice,
  // as does a candidate without a jid.
  const selectedPeopleListChanged = ([choice]: readonly (Candidate | string)[]) => {
    if (typeof choice === 'string') {
      selectionChanged(numberTarget(choice));
    } else {
      selectionChanged(choice?.jid ? { destination: choice.jid, name: choice.name } : undefined);
    }
  };
  return (
    <SelectPeople
      filteredJids={[StoreAwareModel.stores.userStore.jid]}
      hideSelectedPeople
      singleSelectionList
      onlyLocalPeople
      displaySearchIcon
      supportsTransfer
      selectionChanged={selectedPeopleListChanged}
    />
  );
}

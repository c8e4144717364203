import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** Whether the signed-in user still has to name the company. A name that isn't known yet is no missing one. */
export function shouldRedirectToCompanyPage(): boolean {
  const { accountStore, userStore } = StoreAwareModel.stores;
  return (
    userStore.isAdmin && accountStore.isAccountDataLoaded && ['', '-'].includes(accountStore.companyName)
  );
}

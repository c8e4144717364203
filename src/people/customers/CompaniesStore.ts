import type { Id } from 'core-client';
import { action, runInAction } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { emptyMap } from '../../app/state/model';
import { Store } from '../../app/stores/Store';
import { Company } from './Company';

/** The customers' companies, as far as they were asked for. */
export class CompaniesStore extends Store {
  readonly companies = emptyMap<Company>();

  getCompanyById(id: Id | null): Company | undefined {
    return id ? this.companies.get(id) : undefined;
  }

  async loadCompany(id: Id): Promise<Company> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { Csg } = await getCoreClient();
    const company = Company.deserialize(await Csg.getParticipantCompany(id));
    userStore.throwIfOtherUser(session);
    runInAction(() => this.companies.set(id, company));
    return company;
  }

  @action resetState(): void {
    this.companies.clear();
  }
}

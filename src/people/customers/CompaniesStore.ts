import { EVENTS, type Id } from 'core-client';
import { action, runInAction } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { emptyMap } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { Company } from './Company';

/** The customers' companies, as far as they were asked for. */
export class CompaniesStore extends StoreAwareModel {
  readonly companies = emptyMap<Company>();

  constructor() {
    super();
    getCoreClient().then(({ Events }) => Events.on(EVENTS.LOGOUT, () => this.resetState()));
  }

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

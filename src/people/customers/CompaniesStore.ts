import type { Id } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { ensureGone } from '../../app/errors/ensureGone';
import { readRecords } from '../../app/records/readRecords';
import type { Model } from '../../app/state/model';
import { emptyMap, observed } from '../../app/state/model';
import { Store } from '../../app/stores/Store';
import { Company } from './Company';

/** A company as a form has it. Without an id it is a new one. */
export type CompanyInput = Omit<Company, keyof Model>;

/** The customers' companies, as far as they were asked for. Failures are the callers' to deal with. */
export class CompaniesStore extends Store {
  readonly companies = emptyMap<Company>();
  /** Of the whole list. */
  @observed accessor companiesLoadState: LoadState = LOAD_STATES.NOT_LOADED;

  @computed get renderedCompanies(): readonly Company[] {
    return Company.sortCompanies([...this.companies.values()]);
  }

  get currentCompaniesIdsList(): Id[] {
    return [...this.companies.keys()];
  }

  getCompanyById(id: Id | null): Company | undefined {
    return id ? this.companies.get(id) : undefined;
  }

  getCompaniesByIds(ids: readonly Id[]): (Company | undefined)[] {
    return ids.map((id) => this.getCompanyById(id));
  }

  async loadCompany(id: Id): Promise<Company> {
    const company = Company.deserialize(
      await this.stores.userStore.ask(({ Csg }) => Csg.getParticipantCompany(id)),
    );
    runInAction(() => this.companies.set(id, company));
    return company;
  }

  async loadCompanies(): Promise<void> {
    this.companiesLoadState = LOAD_STATES.LOADING;
    try {
      const records = await this.stores.userStore.ask(({ Csg }) => Csg.getParticipantCompanies());
      const companies = readRecords(records, Company.deserialize).filter(({ id }) => id);
      runInAction(() => {
        this.companies.replace(companies.map((company) => [company.id!, company]));
        this.companiesLoadState = LOAD_STATES.LOADED;
      });
    } catch (error) {
      this.companiesLoadState = LOAD_STATES.NOT_LOADED;
      throw error;
    }
  }

  async saveCompany(input: CompanyInput): Promise<void> {
    const { id, name, country, city, website } = input;
    const record = await this.stores.userStore.ask(({ Csg }) =>
      Csg.saveParticipantCompany({
        account_id: this.stores.userStore.accountId!,
        participantcompany_id: id ?? undefined,
        company: {
          company_name: name,
          website,
          social: {
            facebook_url: input.facebookUrl,
            instagram_url: input.instagramUrl,
            linkedin_url: input.linkedinUrl,
            twitter_url: input.twitterUrl,
          },
        },
        address: { city, country },
      }),
    );
    const company = Company.deserialize(record);
    runInAction(() => this.companies.set(company.id!, company));
  }

  async removeCompany({ id }: Company): Promise<void> {
    await ensureGone(this.stores.userStore.ask(({ Csg }) => Csg.deleteParticipantCompany(id!)));
    runInAction(() => this.companies.delete(id!));
  }

  @action resetState(): void {
    this.companies.clear();
  }
}

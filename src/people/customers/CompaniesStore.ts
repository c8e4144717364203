/*
 * Keeps the customers' companies by id and passes loading, saving and removing on to the service.
 * Each request goes through the user store, and the map changes only after the answer has come, so
 * a rejected request adds nothing. Views read the sorted list, which follows from the map. Errors
 * are thrown on to the caller after the store has put its own state right.
 */
import type { CompanyUpdate, Id } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { Creations } from '../../app/errors/Creations';
import { ensureGone } from '../../app/errors/ensureGone';
import { isNotFound } from '../../app/errors/isNotFound';
import { mergeChanges } from '../../app/records/mergeChanges';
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

  private readonly creations = new Creations<Company[]>();

  /**
   * Sorts a fresh array, so the map keeps its own order. It is computed again when the map
   * changes.
   */
  @computed get renderedCompanies(): readonly Company[] {
    return Company.sortCompanies([...this.companies.values()]);
  }

  get currentCompaniesIdsList(): Id[] {
    return [...this.companies.keys()];
  }

  getCompanyById(id: Id | null): Company | undefined {
    return id ? this.companies.get(id) : undefined;
  }

  /**
   * The result matches the ids place by place, with undefined for an unknown one: ['x', '1'] gives
   * [undefined, company 1].
   */
  getCompaniesByIds(ids: readonly Id[]): (Company | undefined)[] {
    return ids.map((id) => this.getCompanyById(id));
  }

  async loadCompany(id: Id): Promise<Company> {
    try {
      const company = Company.deserialize(
        await this.stores.userStore.ask(({ Csg }) => Csg.getParticipantCompany(id)),
      );
      runInAction(() => this.companies.set(id, company));
      return company;
    } catch (error) {
      if (isNotFound(error)) {
        // The service no longer has the company, so the copy kept here goes too. After other
        // errors it stays.
        this.companies.delete(id);
      }
      throw error;
    }
  }

  async loadCompanies(): Promise<void> {
    this.companiesLoadState = LOAD_STATES.LOADING;
    try {
      const records = await this.stores.userStore.ask(({ Csg }) => Csg.getParticipantCompanies());
      // An entry without an id could not be kept in the map, and the assertion below relies on
      // this filter.
      const companies = readRecords(records, Company.deserialize).filter(({ id }) => id);
      runInAction(() => {
        // Replaces the whole map, so companies missing from the answer disappear. It shares an
        // action with the load state, so observers never see LOADED with the old list.
        this.companies.replace(companies.map((company) => [company.id!, company]));
        this.companiesLoadState = LOAD_STATES.LOADED;
      });
    } catch (error) {
      // Race: another request may have brought the list meanwhile.
      if (this.companiesLoadState === LOAD_STATES.LOADING) {
        // The companies loaded earlier stay in the map; only the state falls back.
        this.companiesLoadState = LOAD_STATES.NOT_LOADED;
      }
      throw error;
    }
  }

  /**
   * Saves what a form holds. The service takes a company only whole. Race: colleagues may have edited it meanwhile, so
   * only what differs from `original`, with which the form was filled, is changed in the latest record.
   */
  async saveCompany(input: CompanyInput, original?: CompanyInput): Promise<Company> {
    const { userStore } = this.stores;
    let details = detailsOf(input);
    // Without an original the form's details are sent as they are, and nothing is fetched first.
    if (original) {
      // An original must carry an id, since the latest record is fetched by it.
      const latest = await userStore.ask(({ Csg }) => Csg.getParticipantCompany(original.id!));
      details = mergeChanges(detailsOf(original), details, detailsOf(Company.deserialize(latest)));
    }
    // Taken before the save, so that a company which appears at the service can be told from those
    // known here. With 1 and 2 known and 1, 2 and 3 in the answer, only 3 counts as new.
    const known = new Set(this.companies.keys());
    const findNew = async () => {
      const records = await userStore.ask(({ Csg }) => Csg.getParticipantCompanies());
      return readRecords(records, Company.deserialize).filter(({ id }) => id && !known.has(id));
    };
    // Called without an id, or with undefined, it falls back to the input's own. Null becomes
    // undefined in the request.
    const save = (id = input.id) =>
      userStore.ask(({ Csg }) =>
        Csg.saveParticipantCompany({
          account_id: userStore.accountId!,
          participantcompany_id: id ?? undefined,
          ...details,
        }),
      );
    // An existing company is saved directly. For a new one, a company found with exactly the same
    // name lends its id, so the save updates that one instead of creating a second.
    const record = input.id
      ? await save()
      : await this.creations.make(findNew, (found) =>
          save(found?.find(({ name }) => name === input.name)?.id),
        );
    const company = Company.deserialize(record);
    // Stores what the service answered rather than the form's input, so a new company gets its id
    // here.
    runInAction(() => this.companies.set(company.id!, company));
    return company;
  }

  async removeCompany({ id }: Company): Promise<void> {
    // If this throws, the line below is not reached and the company stays in the list.
    await ensureGone(this.stores.userStore.ask(({ Csg }) => Csg.deleteParticipantCompany(id!)));
    runInAction(() => this.companies.delete(id!));
  }

  @action resetState(): void {
    this.companies.clear();
    this.companiesLoadState = LOAD_STATES.NOT_LOADED;
  }
}

/**
 * Brings a company into the nested form of an upload. The input, the original and the latest
 * record all pass through it, so the merge compares like with like. The id is left out, because
 * the save adds it separately.
 */
function detailsOf(company: CompanyInput): Pick<CompanyUpdate, 'company' | 'address'> {
  return {
    company: {
      company_name: company.name,
      website: company.website,
      social: {
        facebook_url: company.facebookUrl,
        instagram_url: company.instagramUrl,
        linkedin_url: company.linkedinUrl,
        twitter_url: company.twitterUrl,
      },
    },
    address: { city: company.city, country: company.country },
  };
}

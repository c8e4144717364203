/*
 * Keeps the company's profile and the user's team, both fetched through the user store and saved
 * across starts. The profile has a load state, which also guards against parallel loads; the team
 * has a shared promise instead. `resetState` clears both.
 */
import type { CompanyProfile, Id, Team } from 'core-client';
import { action, runInAction } from 'mobx';
import { AFFILIATE_CATEGORY, LOAD_STATES, type LoadState } from '../appConstants';
import { handleApiError } from '../errors/apiErrors';
import { beginLoading, isLoaded, isLoading } from '../loadStates';
import { saved } from '../state/model';
import { PersistedStore } from '../stores/PersistedStore';

/** The company that pays for the signed-in user, and the user's team in it. */
export class AccountStore extends PersistedStore {
  @saved accessor id: Id | null = null;
  @saved accessor companyName = '';
  @saved accessor creditBalance: number | null | undefined;
  @saved accessor creditBalanceCurrency: string | null | undefined;
  @saved accessor pricePlan: CompanyProfile['priceplan'] = '';
  @saved accessor teamId: Id | null = null;
  /** Every request about customers and the team's presence carries this address. */
  @saved accessor teamJid: string | null = null;
  /** Of the company's own data, which only administrators may load. */
  @saved accessor accountDataLoadState: LoadState = LOAD_STATES.NOT_LOADED;
  @saved accessor accountCategory: string | null | undefined;
  /**
   * Set only while a request for the team is running; it isn't saved, as a promise can't outlive
   * the app.
   */
  private teamRequest: Promise<Team> | undefined;

  get isAccountDataLoaded(): boolean {
    return isLoaded(this.accountDataLoadState);
  }

  get isAffiliate(): boolean {
    return this.accountCategory === AFFILIATE_CATEGORY;
  }

  /**
   * Ends a loading state that has no request behind it any more: as loaded if earlier data is
   * there, otherwise as an error. Left alone, it would make `getAccountData` return without
   * asking.
   */
  override recoverState(): void {
    if (this.isLoading) {
      this.accountDataLoadState = this.isAccountDataLoaded ? LOAD_STATES.LOADED : LOAD_STATES.ERROR;
    }
  }

  async getAccountData(): Promise<void> {
    // A second call during a load resolves at once, before the data is here. Wait for
    // `isAccountDataLoaded` where the data itself is needed.
    if (this.isLoading) {
      return;
    }
    // Set before the first `await`, so that a call made right after this one already sees it.
    this.accountDataLoadState = beginLoading(this.accountDataLoadState);
    try {
      const profile = await this.stores.userStore.ask(({ Account }) =>
        Account.getCompanyProfile(['priceplan']),
      );
      // One action for all fields: whoever reacts to the loaded state finds the name and the
      // balance already in place.
      runInAction(() => {
        this.id = profile.account_id;
        this.companyName = profile.name;
        this.accountCategory = profile.account_category;
        this.creditBalance = profile.credit_balance;
        this.creditBalanceCurrency = profile.currency;
        this.pricePlan = profile.priceplan;
        this.accountDataLoadState = LOAD_STATES.LOADED;
      });
    } catch (error) {
      if (!handleApiError({ error, errorHandled: true })) {
        this.accountDataLoadState = LOAD_STATES.ERROR;
      }
      // Passed on even when it has been handled, so callers have to expect a rejection.
      throw error;
    }
  }

  /** Yields the team as the service describes it, its members included. Duplicate calls share one request. */
  getTeamData(): Promise<Team> {
    if (!this.teamRequest) {
      const request = this.askForTeam().finally(() => {
        // After `resetState`, a newer request may have taken this place. The older one must not
        // clear it when it ends, or the next call would start a duplicate.
        if (this.teamRequest === request) {
          this.teamRequest = undefined;
        }
      });
      this.teamRequest = request;
    }
    return this.teamRequest;
  }

  private async askForTeam(): Promise<Team> {
    const team = await this.stores.userStore.ask(({ User }) => User.getUserTeam(['phones']));
    runInAction(() => {
      this.teamId = team.team_id;
      this.teamJid = team.team_jid;
    });
    return team;
  }

  async setCompanyName(companyName: string): Promise<void> {
    // The service comes first: if it refuses, the call rejects and the former name stays.
    await this.stores.userStore.ask(({ Account }) => Account.saveCompanyProfile({ name: companyName }));
    this.companyName = companyName;
  }

  @action resetState(): void {
    // Otherwise the next user's first call could be given the promise of the former user's team.
    this.teamRequest = undefined;
    this.id = null;
    this.companyName = '';
    this.creditBalance = null;
    this.creditBalanceCurrency = null;
    this.pricePlan = '';
    this.teamId = null;
    this.teamJid = null;
    this.accountCategory = null;
    this.accountDataLoadState = LOAD_STATES.NOT_LOADED;
  }

  private get isLoading(): boolean {
    return isLoading(this.accountDataLoadState);
  }
}

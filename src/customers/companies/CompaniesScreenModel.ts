import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { reportingOnce } from '../../app/errors/reportingOnce';
import { observed } from '../../app/state/model';
import type { Company } from '../../people/customers/Company';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** Selects the company of a customer who is being edited. Companies can also be created, changed and deleted here. */
export class CompaniesScreenModel extends NavigatingScreenModel<'participant'> {
  @observed accessor searchingInputValue = '';

  get isLoading(): boolean {
    return this.stores.companiesStore.companiesLoadState !== LOAD_STATES.LOADED;
  }

  get companies(): readonly Company[] {
    const wanted = this.searchingInputValue.toLowerCase();
    return this.stores.companiesStore.renderedCompanies.filter(({ name }) =>
      (name ?? '').toLowerCase().includes(wanted),
    );
  }

  protected override onShown(): void {
    this.loadUntilDone(reportingOnce(() => this.stores.companiesStore.loadCompanies()));
  }

  updateSearchText = (text: string): void => {
    this.searchingInputValue = text;
  };

  resetSearchText = (): void => {
    this.searchingInputValue = '';
  };

  /** It is saved with the rest of the form. */
  onSelectCompany(company: Company): void {
    this.navigation.params.participant.companyId = company.id;
    this.goBack();
  }

  onNewCompany = (): void => this.navigation.navigate('ParticipantCompanyEdit');

  onEditCompany(company: Company): void {
    this.navigation.navigate('ParticipantCompanyEdit', { company });
  }

  onDeleteCompany(company: Company): void {
    // After a failure it stays in the list.
    this.stores.companiesStore.removeCompany(company).catch((error) => handleApiError({ error }));
  }
}

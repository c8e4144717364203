import { intl } from '../../app/language/intl';
import { Country } from '../../app/location/Country';
import { observed } from '../../app/state/model';
import { Company } from '../../people/customers/Company';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { companyEditMessages } from './texts';

const TEXT_FIELDS = [
  'name',
  'city',
  'website',
  'facebookUrl',
  'twitterUrl',
  'instagramUrl',
  'linkedinUrl',
] as const;
export type CompanyTextField = (typeof TEXT_FIELDS)[number];

/** Creates a customers' company, or edits one. */
export class CompanyEditScreenModel extends NavigatingScreenModel {
  /** What the form holds. */
  readonly form = new Company();
  /** The screen for selecting a country writes into it. */
  readonly country = new Country();
  @observed accessor saveInProgress = false;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    const company = this.getCompany();
    this.form.id = company?.id ?? null;
    for (const field of TEXT_FIELDS) {
      this.form[field] = company ? company[field] : '';
    }
    this.country.name = company?.country ?? null;
  }

  protected override get entered() {
    return [TEXT_FIELDS.map((field) => this.form[field]), this.country.name];
  }

  /** Undefined for a new one. */
  getCompany(): Company | undefined {
    return this.navigation.params.company ?? undefined;
  }

  get isFormValid(): boolean {
    return !!this.form.name?.trim();
  }

  onChangeText(field: CompanyTextField, text: string): void {
    this.form[field] = text;
  }

  onChooseCountryClick = (): void => this.navigation.navigate('SelectCountry', { country: this.country });

  onSaveClick = async (): Promise<void> => {
    if (this.saveInProgress) {
      return;
    }
    this.saveInProgress = true;
    this.form.country = this.country.name;
    await this.saveAndLeave(async () => {
      const { id } = await this.stores.companiesStore.saveCompany(this.form, this.getCompany());
      // Duplicate: the form stays open if the user has opened another screen meanwhile. Saving it again has to change
      // the same company.
      this.form.id = id;
    }, intl.formatMessage(companyEditMessages.errorSaveCompanyData));
    this.saveInProgress = false;
  };
}

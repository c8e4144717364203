/*
 * Describes a company account and the service that reads its profile and view settings, where only
 * the profile's name can be saved back.
 */
import type { Id, OrOther } from './values.ts';

export interface CompanyProfile {
  account_id: Id;
  name: string;
  account_category?: OrOther<'affiliate'>;
  credit_balance: number;
  /** Currency code. */
  currency: string;
  priceplan: OrOther<'regular' | 'premium'>;
}

export type HiddenView =
  | 'conversations-sms'
  | 'conversations-zoom'
  | 'calls-video'
  | 'calls-transfer'
  | 'calls-record-in-call'
  | 'calls-csg'
  | 'people-customers'
  | 'conversations-translations'
  | 'integration-facebook';

export interface AccountService {
  getCompanyProfile(parts: 'priceplan'[]): Promise<CompanyProfile>;
  saveCompanyProfile(profile: { name: string }): Promise<void>;
  /**
   * `hide` may be absent as well as empty, so callers need a fallback before searching it.
   */
  getAppViewSettings(): Promise<{ hide?: OrOther<HiddenView>[] }>;
}

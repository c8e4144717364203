/*
 * Holds what is shown of a company and builds it from the nested record the service sends. Data
 * flows one way here: deserialize flattens the record into saved fields, and nothing turns a
 * Company back into a record. A Participant looks its company up in the companies store by
 * companyId.
 */
import type { Company as CompanyRecord, Id } from 'core-client';
import { sortByKey } from '../../app/sortByKey';
import { Model, saved } from '../../app/state/model';

/** A company that customers belong to. */
export class Company extends Model {
  @saved accessor id: Id | null = null;
  @saved accessor name: string | null = null;
  @saved accessor country: string | null = null;
  @saved accessor city: string | null = null;
  @saved accessor website: string | null = null;
  @saved accessor facebookUrl: string | null = null;
  @saved accessor twitterUrl: string | null = null;
  @saved accessor instagramUrl: string | null = null;
  @saved accessor linkedinUrl: string | null = null;

  /**
   * Only the record itself must be there: a missing company, address or social part leaves its
   * fields null. A record with just participantcompany_id '9' gives the id '9' and null everywhere
   * else.
   */
  static deserialize({ participantcompany_id, company, address }: CompanyRecord): Company {
    const made = new Company();
    made.id = participantcompany_id ?? null;
    made.name = company?.company_name ?? null;
    made.country = address?.country ?? null;
    made.city = address?.city ?? null;
    made.website = company?.website ?? null;
    made.facebookUrl = company?.social?.facebook_url ?? null;
    made.twitterUrl = company?.social?.twitter_url ?? null;
    made.instagramUrl = company?.social?.instagram_url ?? null;
    made.linkedinUrl = company?.social?.linkedin_url ?? null;
    return made;
  }

  /** By name, whatever the case; one without a name comes first. */
  static sortCompanies(companies: readonly Company[]): Company[] {
    return sortByKey(companies, ({ name }) => name?.toLowerCase() ?? '');
  }
}

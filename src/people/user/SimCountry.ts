import { Model, saved } from '../../app/state/model';

/** Where the phone is and where its SIM card comes from, as upper-case country codes. */
export class SimCountry extends Model {
  @saved accessor current: string | undefined;
  @saved accessor home: string | undefined;

  /** The user is roaming. */
  get isDifferent(): boolean {
    return this.current !== this.home;
  }
}

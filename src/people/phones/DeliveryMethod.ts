import { Model, saved } from '../../app/state/model';

/** Where the SMS or the faxes to a virtual number go. */
export class DeliveryMethod extends Model {
  @saved accessor destType: string | undefined = 'auto';
  @saved accessor destId = '';

  static deserialize({ dest_type, dest_id }: { dest_type?: string; dest_id?: string }): DeliveryMethod {
    return Object.assign(new DeliveryMethod(), { destType: dest_type, destId: dest_id ?? '' });
  }
}

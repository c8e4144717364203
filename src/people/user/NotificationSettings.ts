import { Model, saved } from '../../app/state/model';

/** One set of notification switches. */
export class NotificationSettings extends Model {
  @saved accessor enabled = true;
  @saved accessor sound = true;
  @saved accessor vibrate = true;
}

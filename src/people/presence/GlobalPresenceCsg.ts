import { Model, observed } from '../../app/state/model';

/** What a member takes of one customer-service group. */
export class GlobalPresenceCsg extends Model {
  @observed accessor calls = false;
  @observed accessor chat = false;
}

/*
 * Carries the event name and value of a message's event data as saved fields, filled by a static
 * factory.
 */
import type { MessageData } from 'core-client';
import { Model, saved } from '../../app/state/model';

type EventData = NonNullable<MessageData['event_data']>;

/** A change of push notifications that a message tells of. */
export class PushNotificationLog extends Model {
  @saved accessor event: EventData['event'] | undefined;
  @saved accessor value: EventData['value'] | undefined;

  static deserialize({ event, value }: EventData): PushNotificationLog {
    const log = new PushNotificationLog();
    log.event = event;
    log.value = value;
    return log;
  }

  /**
   * Builds a new object with just these two keys; both are undefined while no value is set.
   */
  get notificationValue(): EventData['value'] {
    return { push_notification: this.value?.push_notification, sub_conv_id: this.value?.sub_conv_id };
  }
}

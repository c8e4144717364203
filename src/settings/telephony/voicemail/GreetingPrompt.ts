/*
 * Turns a greeting record of the client, with its snake_case names, into an observed model with
 * camelCase ones. The values are taken over unchanged, and each field borrows its type from the
 * record, so it follows a change of type there.
 */
import type { Greeting } from 'core-client';
import { action } from 'mobx';
import { Model, observed } from '../../../app/state/model';

/** What callers hear before they leave a message. */
export class GreetingPrompt extends Model {
  @observed accessor playPath: Greeting['play_path'];
  @observed accessor fileName: Greeting['file_name'];
  @observed accessor type: Greeting['type'];
  /** The address of its sound. */
  @observed accessor messageUrl: Greeting['message_url'] | undefined;
  @observed accessor recordId: Greeting['record_id'];
  @observed accessor accountId: Greeting['account_id'];
  @observed accessor size: Greeting['size'];
  /** Where a call has to go on which the user records it. */
  @observed accessor recordPath: Greeting['record_path'] | undefined;
  @observed accessor name: Greeting['name'] | undefined;
  @observed accessor audioLength: Greeting['audio_length'];
  @observed accessor exists: Greeting['exists'];
  @observed accessor promptId: Greeting['prompt_id'];
  @observed accessor createDate: Greeting['create_date'];

  /**
   * Object.assign writes through the setters of the accessors, and the action batches these
   * writes. A key that is misspelt or left out here doesn't fail to compile; the field then just
   * stays undefined.
   */
  static deserialize = action(
    (record: Greeting): GreetingPrompt =>
      Object.assign(new GreetingPrompt(), {
        playPath: record.play_path,
        fileName: record.file_name,
        type: record.type,
        messageUrl: record.message_url,
        recordId: record.record_id,
        accountId: record.account_id,
        size: record.size,
        recordPath: record.record_path,
        name: record.name,
        audioLength: record.audio_length,
        exists: record.exists,
        promptId: record.prompt_id,
        createDate: record.create_date,
      }),
  );
}

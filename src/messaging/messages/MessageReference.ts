import type { Reference } from 'core-client';
import { Model, saved } from '../../app/state/model';

/** Something that a message points to: a member named in its text, or a file. */
export class MessageReference extends Model {
  @saved accessor type: Reference['type'] = 'mention';
  /** Where the name stands in the text, in UTF-16 units. */
  @saved accessor begin = 0;
  @saved accessor end = 0;
  /** The member's chat address. */
  @saved accessor uri = '';
  @saved accessor anchor = '';
  /** The name as it was when it was written. */
  @saved accessor text = '';

  constructor(record: Partial<Reference> = {}) {
    super();
    this.type = record.type ?? 'mention';
    this.begin = record.begin || 0;
    this.end = record.end || 0;
    this.uri = record.uri ?? '';
    this.anchor = record.anchor ?? '';
    this.text = record.text ?? '';
  }

  /** As the service takes it. */
  serializeToXMPP(): Reference {
    const { type, begin, end, uri, anchor, text } = this;
    return { type, begin, end, uri, anchor, text };
  }
}

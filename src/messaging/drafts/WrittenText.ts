import { Model, saved, savedList } from '../../app/state/model';
import { MessageReference } from '../messages/MessageReference';

export interface TextWithMentions {
  text: string;
  references: readonly MessageReference[];
}

/** A text with the members that it names. */
export class WrittenText extends Model implements TextWithMentions {
  @savedList(() => MessageReference) accessor references: readonly MessageReference[] = [];
  @saved accessor text = '';
}

/** One text after the other, each with the members that it names. */
export function joinTexts(first: TextWithMentions, second: TextWithMentions): TextWithMentions {
  if (!second.text) {
    return first;
  }
  const start = first.text.length + 1;
  const moved = second.references.map((reference) => {
    const { begin, end } = reference;
    const record = reference.serializeToXMPP();
    return new MessageReference({ ...record, begin: begin + start, end: end + start });
  });
  return { text: `${first.text}\n${second.text}`, references: [...first.references, ...moved] };
}

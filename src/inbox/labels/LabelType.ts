import type { Id, LabelType as LabelTypeRecord } from 'core-client';
import { action } from 'mobx';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** A named, coloured tag. Each use of it on a conversation or message is a label. */
export class LabelType extends StoreAwareModel {
  @saved accessor id: Id = '';
  @saved accessor category = '';
  @saved accessor color = '';
  @saved accessor name = '';
  @saved accessor hidden = false;
  /** Belongs to the user alone. */
  @saved accessor private = false;
  /** Belongs to an integration, and can't be edited. */
  @saved accessor external = false;
  @saved accessor url: string | undefined;

  static deserialize(record: LabelTypeRecord): LabelType {
    const type = new LabelType();
    type.id = record.id;
    type.category = record.category ?? '';
    type.color = record.color ?? '';
    type.name = record.name?.default ?? '';
    type.hidden = !record.visibility?.default;
    type.private = record.owner_type === 'user';
    type.external = record.owner_type === 'plugin';
    type.url = record.redirect_url || undefined;
    return type;
  }

  /** Updates it with a newer record of the same id. */
  @action
  replaceData(other: LabelType): void {
    this.category = other.category;
    this.color = other.color;
    this.name = other.name;
    this.hidden = other.hidden;
    this.private = other.private;
    this.external = other.external;
    this.url = other.url;
  }
}

/*
 * Declares kinds of label and the single labels made from them. A `LabelType` holds name, colour
 * and owner; a `Label` adds just its own id and embeds the whole type. A type therefore has to
 * exist before `createLabel` can be called with its id.
 */
import type { Addr, Id } from './values.ts';

export type LabelOwner = 'account' | 'user' | 'plugin';

export interface LabelType {
  id: Id;
  category: string;
  name: { default: string };
  /** "#" and 6 lower-case hex digits. */
  color: string;
  visibility: { default: boolean };
  redirect_url?: string;
  owner_type: LabelOwner;
}

/**
 * Serves creating and updating alike, so an update sends every field again, changed or not;
 * `redirect_url` has no place in it.
 */
export interface LabelTypeSave {
  color: string;
  name: { default: string };
  owner_id: Id;
  owner_type: LabelOwner;
  visibility: { default: boolean };
  category: string;
}

export interface Label {
  id: Id;
  label_type: LabelType;
}

export interface LabelService {
  /** `owner_type` "" = all. */
  getLabelTypes(query: { owner_type: LabelOwner | ''; visibility: boolean }): Promise<LabelType[]>;
  getLabelTypeById(labelTypeId: Id): Promise<LabelType>;
  createLabelType(labelType: LabelTypeSave): Promise<LabelType>;
  updateLabelType(labelTypeId: Id, labelType: LabelTypeSave): Promise<LabelType>;
  deleteLabelType(labelTypeId: Id): Promise<void>;
  /**
   * Takes the same two key names that `createLabel` accepts within `properties`.
   */
  setLabelTypeProperty(labelTypeId: Id, property: 'conversation_id' | 'csg_conversation_id'): Promise<void>;
  /** Without `body` the label is for a message. */
  createLabel(
    labelTypeId: Id,
    body?: { properties: { conversation_id: Id } | { csg_conversation_id: Addr } },
  ): Promise<Label>;
  getLabelById(labelId: Id): Promise<Label>;
  deleteLabel(labelId: Id): Promise<void>;
  /**
   * Yields bare ids; `getLabelById` gets the label behind each.
   */
  getLabelsByLabelTypeId(labelTypeId: Id): Promise<{ id: Id }[]>;
}

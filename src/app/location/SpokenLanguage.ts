/*
 * Turns the service's record of a language into a model whose fields are null where the record has
 * no value.
 */
import type { Id, Language } from 'core-client';
import { action } from 'mobx';
import { Model, saved } from '../state/model';

export class SpokenLanguage extends Model {
  @saved accessor id: Id | null = null;
  /** In the app's language, or in the language itself. */
  @saved accessor name: string | null = null;
  /** Two letters. */
  @saved accessor shortLangCode: string | null = null;
  /** Three letters. */
  @saved accessor longLangCode: string | null = null;
  @saved accessor family: string | null = null;

  /**
   * Overwrites all five fields in place, also with null, so whoever holds this object sees the new
   * values without fetching it again.
   */
  @action replaceData({ id, name, shortLangCode, longLangCode, family }: SpokenLanguage): void {
    Object.assign(this, { id, name, shortLangCode, longLangCode, family });
  }

  /**
   * Uses no `this`, so it can be handed over as a bare function, as `LocationStore` does.
   */
  static deserialize(record: Language): SpokenLanguage {
    return Object.assign(new SpokenLanguage(), {
      id: record.langId ?? null,
      name: record.langName ?? null,
      shortLangCode: record.isolangCode2Digit ?? null,
      longLangCode: record.isolangCode3Digit ?? null,
      family: record.langFamily ?? null,
    });
  }
}

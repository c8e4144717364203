// `_isComputingDerivation` is private to MobX: only a version with which the tests pass will do, so package.json names one.
// There is no public way to ask: `reportObserved` says no in a kept-alive computed value that nothing observes.
import {
  _isComputingDerivation,
  createAtom,
  type IAtom,
  ObservableMap,
  observable,
  observe,
  untracked,
} from 'mobx';

/**
 * Observable state of stores and models, and what of it is saved.
 *
 * A store holds thousands of models with twenty fields each, most of which nobody watches. So a field costs
 * an atom only once something that redraws has read it, and a saved model that was read back from storage is
 * built only when somebody asks for it.
 *
 *   class Person extends Member {
 *     @saved accessor email = '';                                   // saved with the store that holds the person
 *     @savedList(() => UserPhone) accessor phones: readonly UserPhone[] = [];
 *     @observed accessor isSelected = false;                        // watched, never saved
 *   }
 *
 * Values and lists are replaced, never changed in place: `person.phones = [...person.phones, phone]`.
 * Maps are changed through their own operations and never replaced.
 */
export abstract class Model {
  /** One atom for each field that something has watched. */
  atoms: Record<string, IAtom> | undefined = undefined;
  /** The models that hold this one in a saved field, once for each place. */
  holders: Model[] | undefined = undefined;
  /** This model as JSON text, while it is known and nothing in it has changed. */
  savedText: string | undefined = undefined;
  /** Told of every change in this model's saved fields and in all that they hold. */
  onSavedChange: (() => void) | undefined = undefined;

  /** It comes again by itself when it is needed: the saved map or list that holds it leaves it out for now. */
  get isTransient(): boolean {
    return false;
  }

  /** Mends what was under way when the app ended. Runs when the model has come back from storage. */
  recoverState(): void {}
}

type RawRecord = Record<string, unknown>;

/** Names the class that a saved record is rebuilt with; it may depend on the record. None: the record is left out. */
export type ModelClassOf<M extends Model> = (raw: RawRecord) => (new () => M) | undefined;

/** How the value of one saved field becomes JSON and comes back. */
export interface FieldKind {
  shape: 'plain' | 'time' | 'model' | 'list' | 'map';
  modelClassOf?: ModelClassOf<Model>;
  /** Stands in one piece in its document. */
  isWhole?: true;
  /** It alone is no reason to write the document. */
  isMinor?: true;
  /** The model has its own place elsewhere, and needn't know of this one. */
  isCopy?: true;
}

/** One model of a list or map as its document holds it. */
export interface SavedEntry {
  key: string;
  raw: unknown;
  /** Known where storage keeps the entry apart. */
  text?: string;
  /** Once it is built. */
  model?: Model;
}

/** A saved value that was read from storage and that nobody has asked for yet. */
class Unread {
  readonly raw: unknown;

  constructor(raw: unknown) {
    this.raw = raw;
  }
}

/** The same for a list or map that was read entry by entry. */
export class UnreadEntries extends Unread {
  readonly entries: readonly SavedEntry[];

  constructor(entries: readonly SavedEntry[]) {
    super(undefined);
    this.entries = entries;
  }
}

export interface SavedField {
  name: string;
  kind: FieldKind;
  /** `peek` and `put` take the field as it lies, without building models and without telling anybody. */
  peek(model: Model): unknown;
  read(model: Model): unknown;
  put(model: Model, value: unknown): void;
}

const SAVED_FIELDS = Symbol('saved fields');
const METADATA: typeof Symbol.metadata = Symbol.metadata ?? Symbol.for('Symbol.metadata');

/** The saved fields of a model's class and of its base classes. */
export function savedFieldsOf(model: Model): readonly SavedField[] {
  const metadata = (model.constructor as { [METADATA]?: { [SAVED_FIELDS]?: SavedField[] } })[METADATA];
  return metadata?.[SAVED_FIELDS] ?? [];
}

function watch(model: Model, name: string): void {
  if (_isComputingDerivation()) {
    model.atoms ??= {};
    model.atoms[name] ??= createAtom(name);
    model.atoms[name].reportObserved();
  }
}

/**
 * A field that redraws whatever has read it, and is not saved. `SortedConversations` doesn't hear of it: by what a
 * conversation has its place in a list is `saved`.
 */
export function observed<This extends Model, T>(
  target: ClassAccessorDecoratorTarget<This, T>,
  context: ClassAccessorDecoratorContext<This, T>,
): ClassAccessorDecoratorResult<This, T> {
  const name = String(context.name);
  return {
    get() {
      watch(this, name);
      return target.get.call(this);
    },
    set(value) {
      if (target.get.call(this) !== value) {
        target.set.call(this, value);
        this.atoms?.[name]?.reportChanged();
      }
    },
  };
}

function savedAs<Value>(kind: FieldKind) {
  return <This extends Model, T extends Value>(
    target: ClassAccessorDecoratorTarget<This, T>,
    context: ClassAccessorDecoratorContext<This, T>,
  ): ClassAccessorDecoratorResult<This, T> => {
    const name = String(context.name);
    const metadata = context.metadata as { [SAVED_FIELDS]?: SavedField[] };
    // The metadata of a class inherits from its base's: copy before adding, or the base would get the field too.
    metadata[SAVED_FIELDS] = [
      ...(metadata[SAVED_FIELDS] ?? []),
      {
        name,
        kind,
        peek: (model) => target.get.call(model as This),
        read: (model) => context.access.get(model as This),
        put: (model, value) => target.set.call(model as This, value as T),
      },
    ];

    return {
      // Left out where there is nothing to do: a start builds thousands of models with a dozen plain fields.
      ...(kind.shape !== 'plain' && {
        init(this: This, value: T) {
          hold(this, kind, value);
          return value;
        },
      }),
      get() {
        watch(this, name);
        const value = target.get.call(this);
        if (!(value instanceof Unread)) {
          return value;
        }
        const built = build(kind, value) as T;
        hold(this, kind, built);
        target.set.call(this, built);
        return built;
      },
      set(value) {
        const former = target.get.call(this);
        if (former === value) {
          return;
        }
        const kept = sharedStart(kind, former, value);
        release(this, kind, former, kept);
        hold(this, kind, value, kept);
        target.set.call(this, value);
        if (!kind.isMinor) {
          changed(this);
        }
        this.atoms?.[name]?.reportChanged();
      },
    };
  };
}

/** What comes back from JSON as it was. Dates, models and maps don't: they have decorators of their own. */
type Plain =
  | string
  | number
  | boolean
  | null
  | undefined
  | readonly Plain[]
  | (object & { atoms?: never; entries?: never; getTime?: never });

/** A saved text, number, boolean, null or other JSON value. */
export const saved = savedAs<Plain>({ shape: 'plain' });

/** The same for what the next start can do without: it is written together with the next other change of the model. */
export const savedLater = savedAs<Plain>({ shape: 'plain', isMinor: true });

/** A saved point in time; documents hold it in whole seconds. */
export const savedTime = savedAs<Date | undefined>({ shape: 'time' });

/** A saved model, or none. */
export function savedModel<M extends Model>(modelClassOf: ModelClassOf<M>) {
  return savedAs<M | null | undefined>({ shape: 'model', modelClassOf });
}

/**
 * The same for one that a store of its own keeps, and of which this model saves a copy. It lives longer than most that
 * refer to it, and would hold all of them in memory.
 */
export function savedCopy<M extends Model>(modelClassOf: ModelClassOf<M>) {
  return savedAs<M | null | undefined>({ shape: 'model', modelClassOf, isCopy: true });
}

/** A saved list of models. */
export function savedList<M extends Model>(modelClassOf: ModelClassOf<M>) {
  return savedAs<readonly M[]>({ shape: 'list', modelClassOf });
}

/**
 * A saved list of models that is only ever replaced by another one, such as all countries. It is stored in one piece,
 * since the start of the app pays for every piece.
 */
export function savedWhole<M extends Model>(modelClassOf: ModelClassOf<M>) {
  return savedAs<readonly M[]>({ shape: 'list', modelClassOf, isWhole: true });
}

/** A saved map of models, or of JSON values when no class is named. Start it with `emptyMap()`. */
export function savedMap<V = unknown>(modelClassOf?: ModelClassOf<V & Model>) {
  return savedAs<ObservableMap<string, V>>({ shape: 'map', modelClassOf });
}

/** An observable map whose values are taken as they are. */
export function emptyMap<V>(): ObservableMap<string, V> {
  return observable.map<string, V>(undefined, { deep: false });
}

/** Tells everybody who saves this model that it has changed. */
function changed(model: Model): void {
  model.savedText = undefined;
  model.onSavedChange?.();
  if (model.holders) {
    for (const holder of model.holders) {
      changed(holder);
    }
  }
}

/** How many entries at the start of a list stay as they are: most lists are replaced by themselves and one more. */
function sharedStart({ shape }: FieldKind, former: unknown, value: unknown): number {
  if (shape !== 'list' || !Array.isArray(former) || !Array.isArray(value)) {
    return 0;
  }
  let place = 0;
  while (place < former.length && former[place] === value[place]) {
    place++;
  }
  return place;
}

function hold(holder: Model, kind: FieldKind, value: unknown, kept = 0): void {
  if (kind.shape === 'plain' || kind.isCopy || !value || value instanceof Unread) {
    return;
  }
  if (value instanceof ObservableMap) {
    for (const entry of value.values()) {
      addHolder(entry, holder);
    }
    observe(value, (change) => {
      if (change.type !== 'add') {
        removeHolder(change.oldValue, holder);
      }
      if (change.type !== 'delete') {
        addHolder(change.newValue, holder);
      }
      changed(holder);
    });
  } else if (kind.shape === 'list') {
    const list = value as Model[];
    for (let place = kept; place < list.length; place++) {
      addHolder(list[place], holder);
    }
  } else {
    addHolder(value, holder);
  }
}

function release(holder: Model, kind: FieldKind, value: unknown, kept: number): void {
  if (kind.shape === 'plain' || kind.isCopy || !value || value instanceof Unread) {
    return;
  }
  if (kind.shape === 'map') {
    throw new Error('A saved map is changed through its own operations, never replaced');
  }
  const entries = kind.shape === 'list' ? (value as Model[]) : [value];
  for (let place = kept; place < entries.length; place++) {
    removeHolder(entries[place], holder);
  }
}

function addHolder(value: unknown, holder: Model): void {
  if (value instanceof Model) {
    if (value.holders) {
      value.holders.push(holder);
    } else {
      value.holders = [holder];
    }
  }
}

function removeHolder(value: unknown, holder: Model): void {
  if (value instanceof Model && value.holders) {
    const place = value.holders.indexOf(holder);
    if (place >= 0) {
      value.holders.splice(place, 1);
    }
  }
}

function build({ shape, modelClassOf }: FieldKind, unread: Unread): unknown {
  if (shape === 'time') {
    return typeof unread.raw === 'number' ? new Date(unread.raw * 1000) : undefined;
  }
  if (shape === 'model') {
    return buildModel(unread.raw, modelClassOf!) ?? null;
  }
  const built = savedEntriesOf(unread).flatMap((entry): [string, unknown][] => {
    if (!modelClassOf) {
      return [[entry.key, entry.raw]];
    }
    const model = buildEntry(entry, modelClassOf);
    // An index may keep the entry.
    entry.raw = undefined;
    return model ? [[entry.key, model]] : [];
  });
  if (shape === 'list') {
    return built.map(([, model]) => model);
  }
  const map = emptyMap<unknown>();
  for (const [key, value] of built) {
    map.set(key, value);
  }
  return map;
}

function savedEntriesOf(unread: Unread): readonly SavedEntry[] {
  if (unread instanceof UnreadEntries) {
    return unread.entries;
  }
  const raw = unread.raw;
  return typeof raw === 'object' && raw !== null
    ? Object.entries(raw).map(([key, entry]) => ({ key, raw: entry }))
    : [];
}

function buildEntry(entry: SavedEntry, modelClassOf: ModelClassOf<Model>): Model | undefined {
  if (!entry.model) {
    entry.model = buildModel(entry.raw, modelClassOf);
    if (entry.model) {
      entry.model.savedText = entry.text;
    }
  }
  return entry.model;
}

/**
 * The models of a saved list by one of their saved fields; of two with the same value the later one counts. Thousands of
 * them may have just been read from storage: then only those are built that are asked for.
 */
export function indexSaved<Key, M extends Model>(
  holder: Model,
  list: string,
  key: keyof M & string,
): ModelIndex<Key, M> {
  watch(holder, list);
  const field = savedFieldsOf(holder).find(({ name }) => name === list)!;
  const held = field.peek(holder);
  if (!(held instanceof UnreadEntries)) {
    // Thousands of models need not be watched.
    return untracked(() => new Map((field.read(holder) as M[]).map((model) => [model[key] as Key, model])));
  }
  const entries = new Map(
    held.entries.map((entry) => [(entry.raw as RawRecord | null)?.[key] as Key, entry]),
  );
  return {
    get(value) {
      const entry = entries.get(value);
      if (entry && !entry.model) {
        const model = buildEntry(entry, field.kind.modelClassOf!);
        if (model) {
          // To save its change, the list has to hold it.
          model.onSavedChange = () => {
            model.onSavedChange = undefined;
            field.read(holder);
          };
        }
      }
      return entry?.model as M | undefined;
    },
    has: (value) => entries.has(value),
  };
}

export type ModelIndex<Key, M> = Pick<ReadonlyMap<Key, M>, 'get' | 'has'>;

/** A model from its saved record: its class made without arguments, then its saved fields set. */
function buildModel(raw: unknown, modelClassOf: ModelClassOf<Model>): Model | undefined {
  const ModelClass = isRecord(raw) ? modelClassOf(raw) : undefined;
  if (!ModelClass) {
    return undefined;
  }
  const model = new ModelClass();
  fill(model, raw as RawRecord);
  model.recoverState();
  return model;
}

/** Sets the saved fields that the record has; the others keep their initial values. */
export function fill(model: Model, raw: RawRecord): void {
  for (const field of savedFieldsOf(model)) {
    const value = raw[field.name];
    if (value !== undefined) {
      field.put(model, isBuilt(field.kind, value) ? value : new Unread(value));
      model.atoms?.[field.name]?.reportChanged();
    }
  }
}

/** There is nothing to build for most fields, nor for the many lists without an entry. */
function isBuilt({ shape }: FieldKind, value: unknown): boolean {
  return (
    shape === 'plain' ||
    value instanceof Unread ||
    (shape === 'list' && Array.isArray(value) && value.length === 0)
  );
}

/** A model's saved fields as a JSON value, but for those that are left out. */
export function toRecord(model: Model, leftOut: readonly string[] = []): RawRecord {
  const record: RawRecord = {};
  for (const field of savedFieldsOf(model)) {
    if (!leftOut.includes(field.name)) {
      record[field.name] = toJson(field.peek(model));
    }
  }
  return record;
}

/**
 * A saved value as JSON text. A model's text is kept until something in it changes, so that a conversation with a
 * hundred messages costs no more than the one that is new.
 */
export function toText(value: unknown): string {
  // The common case first: a start saves thousands of models anew, and most of their fields are texts and numbers.
  if (typeof value !== 'object' || value === null) {
    return JSON.stringify(value) ?? 'null';
  }
  if (value instanceof Model) {
    value.savedText ??= fieldsToText(value, savedFieldsOf(value));
    return value.savedText;
  }
  return Array.isArray(value) && value[0] instanceof Model
    ? `[${value.map(toText)}]`
    : (JSON.stringify(toJson(value)) ?? 'null');
}

/** Those of the model's saved fields that have a value, as the text of a JSON object. */
export function fieldsToText(model: Model, fields: readonly SavedField[]): string {
  let text = '';
  for (const { name, peek } of fields) {
    const value = peek(model);
    if (value !== undefined) {
      text += `${text && ','}"${name}":${toText(value)}`;
    }
  }
  return `{${text}}`;
}

export function toJson(value: unknown): unknown {
  if (value instanceof Unread) {
    return value.raw;
  }
  if (value instanceof Date) {
    return Math.floor(value.getTime() / 1000);
  }
  if (value instanceof Model) {
    return toRecord(value);
  }
  if (Array.isArray(value)) {
    return value.map(toJson);
  }
  if (value instanceof ObservableMap) {
    return Object.fromEntries(Array.from(value, ([key, entry]) => [key, toJson(entry)]));
  }
  return value;
}

export function isRecord(value: unknown): value is RawRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

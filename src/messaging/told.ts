import { action } from 'mobx';
import type { Model } from '../app/state/model';

interface ToldModel extends Model {
  /** Makes the records stale that are on their way. */
  noteChange(): void;
}

interface ToldField {
  name: string;
  copy(from: ToldModel, to: ToldModel): void;
}

const TOLD_FIELDS = Symbol('told fields');
const METADATA: typeof Symbol.metadata = Symbol.metadata ?? Symbol.for('Symbol.metadata');
let isTakingIn = false;

/**
 * A field that the service's records tell: `takeTold` takes it over from them. When something else changes it, records
 * that are on their way become stale, and are asked for again. So what the app alone knows, such as how much of a
 * conversation is loaded, goes without.
 */
export function told<This extends ToldModel, T>(
  target: ClassAccessorDecoratorTarget<This, T>,
  context: ClassAccessorDecoratorContext<This, T>,
): ClassAccessorDecoratorResult<This, T> {
  const metadata = context.metadata as { [TOLD_FIELDS]?: ToldField[] };
  const field: ToldField = {
    name: String(context.name),
    copy: (from, to) => context.access.set(to as This, context.access.get(from as This)),
  };
  // The metadata of a class inherits from its base's: copy before adding, or the base would get the field too.
  metadata[TOLD_FIELDS] = [...(metadata[TOLD_FIELDS] ?? []), field];
  return {
    set(value) {
      // What nothing has held yet is being made of a record.
      const isChange = !isTakingIn && !!this.holders && target.get.call(this) !== value;
      target.set.call(this, value);
      if (isChange) {
        this.noteChange();
      }
    },
  };
}

/** Takes over what a record tells, from the model made of it. */
export function takeTold(held: ToldModel, newer: ToldModel, untold: readonly string[]): void {
  const { [METADATA]: metadata } = held.constructor as { [METADATA]?: { [TOLD_FIELDS]?: ToldField[] } };
  for (const { name, copy } of metadata?.[TOLD_FIELDS] ?? []) {
    if (!untold.includes(name)) {
      copy(newer, held);
    }
  }
}

/** What is done while a record is taken in is no change that the service's next record may lack. */
export const takeIn = action((change: () => void) => {
  const wasTakingIn = isTakingIn;
  isTakingIn = true;
  try {
    change();
  } finally {
    isTakingIn = wasTakingIn;
  }
});

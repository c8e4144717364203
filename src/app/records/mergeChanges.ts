import { compareStructural } from 'mobx';
import { isRecord } from '../state/model';

/**
 * Three-way merge of a record that was edited here and elsewhere at once: a value that was edited here wins, any other
 * is the latest one, or undefined where it was deleted.
 */
export function mergeChanges<Value>(before: Value, changed: Value, latest: Value): Value {
  if (isRecord(before) && isRecord(changed) && isRecord(latest)) {
    const merged = Object.entries(changed).map(([name, value]) => [
      name,
      mergeChanges(before[name], value, latest[name]),
    ]);
    const added = Object.entries(latest).filter(([name]) => !(name in before));
    return Object.fromEntries([...added, ...merged]);
  }
  return compareStructural(before, changed) ? latest : changed;
}

import { compareStructural } from 'mobx';
import { isRecord } from '../state/model';

/**
 * A record that was changed in two places at once: what nobody has changed here is as it is by now there. What is
 * gone there has no value.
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

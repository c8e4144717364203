import { isRecord, Model, savedFieldsOf } from '../../app/state/model';

/** Whether two parameter values have the same content. Values of different kinds never have. */
export function areEqualParams(left: unknown, right: unknown): boolean {
  if (Object.is(left, right)) {
    return true;
  }
  if (Array.isArray(left) && Array.isArray(right)) {
    return left.length === right.length && left.every((entry, place) => areEqualParams(entry, right[place]));
  }
  if (!isRecord(left) || !isRecord(right) || left.constructor !== right.constructor) {
    return false;
  }
  if (left instanceof Model && right instanceof Model) {
    return savedFieldsOf(left).every(({ read }) => areEqualParams(read(left), read(right)));
  }
  const names = Object.keys(left);
  return (
    names.length === Object.keys(right).length &&
    names.every((name) => Object.hasOwn(right, name) && areEqualParams(left[name], right[name]))
  );
}

/** Whether the value has everything that the pattern names, nested records included. */
export function matchesPattern(value: unknown, pattern: unknown): boolean {
  if (!isRecord(pattern) || pattern instanceof Model) {
    return areEqualParams(value, pattern);
  }
  return (
    isRecord(value) &&
    Object.entries(pattern).every(([name, wanted]) => name in value && matchesPattern(value[name], wanted))
  );
}

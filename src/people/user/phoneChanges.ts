import type { PhoneUpdate, ProfileUpdate } from 'core-client';
import type { UserPhone } from '../phones/UserPhone';

/** What the service has to be told so that the user's phones become the edited ones. */
export function phoneChanges(
  current: readonly UserPhone[],
  edited: readonly UserPhone[],
): ProfileUpdate['phones'] {
  const kept = new Set<UserPhone>();
  const hasNewNumber = ({ id, number }: UserPhone) =>
    edited.some((phone) => phone.id === id && !phone.isSamePhoneNumber(number));
  const updated = edited.map((phone): PhoneUpdate => {
    // Fallback: a phone is found by its number only when its id is unknown, since numbers can move between phones. The
    // address of an IP phone is no number, even when it has digits.
    const former =
      current.find(({ id }) => id === phone.id) ??
      current.find(
        (other) => !other.isIpPhone && phone.isSamePhoneNumber(other.number) && !hasNewNumber(other),
      );
    const { phone_id: _, phnum, ...rest } = phone.serialize();
    if (!former) {
      return { ...rest, phnum };
    }
    kept.add(former);
    return { ...rest, phone_id: former.id, ...(phone.isSamePhoneNumber(former.number) ? {} : { phnum }) };
  });
  const removed = current.filter((phone) => !kept.has(phone)).map((phone) => phone.serialize());
  return { updated, removed };
}

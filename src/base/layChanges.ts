/**
 * Players have the game open on several devices, and each remembers their records as it knew them hours ago. So a page
 * that sends a record also says what it was before the player's change, and only the difference between the two counts.
 */
import { keysOf } from './fields';

/** An empty field is as good as none. */
const textOf = (value: unknown): string => JSON.stringify(value ?? '');

export function changedFields<Fields extends object>(was: Fields | null, sent: Fields): (keyof Fields & string)[] {
  return keysOf({ ...was, ...sent }).filter((field) => textOf(was?.[field]) !== textOf(sent[field]));
}

/** A copy in which the listed fields are the other record's, or absent. */
export function withFields<Fields extends object>(
  now: Fields,
  other: Partial<Fields>,
  fields: readonly (keyof Fields)[],
): Fields {
  const copy = { ...now };
  for (const field of fields) {
    if (other[field] === undefined) delete copy[field];
    else Object.assign(copy, { [field]: other[field] });
  }
  return copy;
}

/** @param now what there is by now, maybe from another device */
export function layChanges<Fields extends object>(now: Fields, was: Fields, sent: Fields): Fields {
  return withFields(now, sent, changedFields(was, sent));
}

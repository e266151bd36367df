// Schemas of the fields that many requests carry.
import * as v from 'valibot';

export const text = (maxLength: number) => v.pipe(v.string(), v.maxLength(maxLength));

export const wholeNumber = (min: number, max: number) =>
  v.pipe(v.number(), v.integer(), v.minValue(min), v.maxValue(max));

/** Empty when the device cannot keep one. */
export const deviceField = v.optional(v.pipe(v.string(), v.regex(/^(?:[a-z0-9]{10,32})?$/)), '');

/** The client's key for one attempt to buy or claim; give it to the route's `once`. */
export const nonceField = v.optional(text(64));

/** The parts of an answer that the game knows how to show. It leaves out the others by itself, so all are sent. */
export const featuresField = v.optional(v.string());

/** Longer than any nickname: the rule for names has a refusal of its own. */
export const nameField = text(64);

export const passwordField = text(256);

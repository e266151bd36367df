/**
 * Defers making a value to its first use, then keeps it. This is how a module owns something that comes from storage
 * or the page without touching either when it is imported.
 */
export function once<T>(make: () => T): () => T {
  let made: { value: T } | undefined;
  return () => {
    made ??= { value: make() };
    return made.value;
  };
}

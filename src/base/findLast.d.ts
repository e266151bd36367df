// The part of ES2023 that our oldest browsers have; the compiler's `lib` ends a year earlier for the sake of the rest.

interface FindsLast<T> {
  findLast<Found extends T>(test: (value: T, index: number) => value is Found): Found | undefined;
  findLast(test: (value: T, index: number) => unknown): T | undefined;
  findLastIndex(test: (value: T, index: number) => unknown): number;
}
interface ReadonlyArray<T> extends FindsLast<T> {}
interface Array<T> extends FindsLast<T> {}
interface Float32Array extends FindsLast<number> {}

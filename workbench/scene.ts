// What a workbench scene is, and how it reads its address.

/** The query of the address, read with a default for every value. */
export class SceneParams {
  constructor(readonly query: URLSearchParams) {}

  text<Value extends string = string>(key: string, fallback: NoInfer<Value>): Value {
    return (this.query.get(key) ?? fallback) as Value;
  }

  number(key: string, fallback: number): number {
    const value = Number(this.query.get(key) ?? Number.NaN);
    return Number.isFinite(value) ? value : fallback;
  }

  flag(key: string, fallback = false): boolean {
    return this.query.has(key) ? this.query.get(key) !== '0' : fallback;
  }
}

export interface Scene {
  /** One line for the index: what it shows and which parameters it takes. */
  about: string;
  /** True when `show` may run again in the same page. Contact sheets then skip the reload and keep their shaders. */
  reusable?: boolean;
  /** Draws the thing. What it answers is printed beside the picture, and handed to tests and benchmarks. */
  show(params: SceneParams): unknown;
}

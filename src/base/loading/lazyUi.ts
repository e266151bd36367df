/**
 * Lets the game call a screen that has not been downloaded yet. The holder's `ui` stands in for the screen from the
 * first moment: a call starts the load, waits in a queue, and is replayed once the screen exists.
 */

/** The screen as its callers see it: a method may answer later, or, for a no-op before the load, not at all. */
type StandIn<Screen, NoOp, Stubbed> = {
  [Name in keyof Screen]: Name extends Stubbed
    ? Screen[Name]
    : Screen[Name] extends (...args: infer Args) => infer Result
      ? (...args: Args) => Result | (Name extends NoOp ? undefined : Promise<Awaited<Result>>)
      : Screen[Name];
};

export interface LazyUi<Screen extends object, NoOp = never, Stubbed = never> {
  /** One object for the life of the page, before and after the load. */
  readonly ui: StandIn<Screen, NoOp, Stubbed>;
  readonly ready: boolean;
  readonly inst: Screen | undefined;
  /** Downloads the module without making the screen. */
  preload(): void;
  /** Makes the screen. It never fails: after a failed load `ready` is still false, and the next use tries again. */
  warm(): Promise<void>;
  /** The same for a player who has asked for it, and waits. */
  fetch(): Promise<void>;
}

/** The loads of screens that the player has asked for. */
const onTheirWay = new Set<() => Promise<unknown>>();

/** The player has asked for a screen that is still being downloaded: whatever opens now would lie over it. */
export const screenOnItsWay = (): boolean => onTheirWay.size > 0;

/** The compiler checks a call once before it has inferred the screen; any name has to pass that first look. */
type MemberName<Screen> = [keyof Screen] extends [never] ? string : keyof Screen;

const doNothing = (): undefined => undefined;

/**
 * @param load starts the download, usually with `import()`
 * @param make builds the screen from what was downloaded
 * @param noOps methods that are not worth a download: before the load they do nothing
 * @param stubs what members answer before the load
 */
export function lazyUi<
  Loaded,
  Screen extends object,
  NoOp extends MemberName<Screen> = never,
  Stubs extends Partial<Screen> = object,
>(
  load: () => Promise<Loaded>,
  make: (loaded: Loaded) => Screen,
  noOps: readonly NoOp[] = [],
  stubs?: Stubs,
): LazyUi<Screen, NoOp, keyof Stubs> {
  let screen: Screen | undefined;
  let loading: Promise<Loaded> | undefined;
  let making: Promise<void> | undefined;
  const earlyAnswers = new Map<PropertyKey, unknown>([
    ...Object.entries(stubs ?? {}),
    ...noOps.map((name) => [name, doNothing] as const),
  ]);
  const earlyWrites = new Map<PropertyKey, unknown>();
  const earlyCalls: ((made: Screen) => void)[] = [];

  async function loadOnce(): Promise<Loaded> {
    loading ??= load();
    return loading;
  }

  async function makeAndReplay(): Promise<void> {
    const made = make(await loadOnce());
    screen = made;
    // Before the calls, which may open the screen only while nothing else is about to.
    onTheirWay.delete(load);
    for (const [name, value] of earlyWrites) Reflect.set(made, name, value);
    earlyWrites.clear();
    for (const replay of earlyCalls.splice(0)) replay(made);
  }

  function warm(): Promise<void> {
    making ??= makeAndReplay().catch((error) => {
      console.warn('[lazyUi] a screen failed to load', error);
      loading = undefined;
      making = undefined;
      onTheirWay.delete(load);
    });
    return making;
  }

  function fetch(): Promise<void> {
    if (!screen) onTheirWay.add(load);
    return warm();
  }

  function callLater(name: string, args: unknown[]): Promise<unknown> {
    void fetch();
    return new Promise((resolve, reject) => {
      earlyCalls.push((made) => {
        try {
          resolve(Reflect.apply(Reflect.get(made, name) as () => unknown, made, args));
        } catch (error) {
          reject(error);
        }
      });
    });
  }

  function read(name: string | symbol): unknown {
    // With a `then`, awaiting the stand-in would wait for ever; symbols are the platform's own probes.
    if (name === 'then' || typeof name === 'symbol') return undefined;
    if (screen) {
      const member: unknown = Reflect.get(screen, name);
      return typeof member === 'function' ? member.bind(screen) : member;
    }
    if (earlyWrites.has(name)) return earlyWrites.get(name);
    return earlyAnswers.has(name) ? earlyAnswers.get(name) : (...args: unknown[]) => callLater(name, args);
  }

  function write(name: string | symbol, value: unknown): true {
    if (screen) Reflect.set(screen, name, value);
    else earlyWrites.set(name, value);
    return true;
  }

  return {
    ui: new Proxy({} as StandIn<Screen, NoOp, keyof Stubs>, {
      get: (_, name) => read(name),
      set: (_, name, value) => write(name, value),
    }),
    get ready() {
      return screen !== undefined;
    },
    get inst() {
      return screen;
    },
    preload() {
      loadOnce().catch(() => {
        loading = undefined;
      });
    },
    warm,
    fetch,
  };
}

/** Makes buttons work before their screen has loaded: an early tap loads it, and is then repeated for it. */
export function bindLazyClicks(holder: Pick<LazyUi<object>, 'ready' | 'fetch'>, ...ids: string[]): void {
  for (const id of ids) {
    const button = document.getElementById(id);
    button?.addEventListener('click', async () => {
      if (holder.ready) return;
      await holder.fetch();
      if (holder.ready) button.click();
    });
  }
}

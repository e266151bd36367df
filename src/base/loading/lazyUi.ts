/**
 * Lets the game call a screen that has not been downloaded yet. The holder's `ui` stands in for the screen from the
 * first moment: a call starts the load, waits in a queue, and is replayed once the screen exists.
 *
 * On a slow line the player may have asked for something else by then. A method called `open…` lays its screen before
 * the player, so it is replayed only for the screen that was asked for last; every other call arrives in any case.
 */

type Overtaken<Name> = Name extends `open${string}` ? undefined : never;

/** The screen as its callers see it: a method may answer later, or, for a no-op before the load, not at all. */
type StandIn<Screen, NoOp, Stubbed> = {
  [Name in keyof Screen]: Name extends Stubbed
    ? Screen[Name]
    : Screen[Name] extends (...args: infer Args) => infer Result
      ? (...args: Args) => Result | (Name extends NoOp ? undefined : Promise<Awaited<Result> | Overtaken<Name>>)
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
  /** Makes the screen for a player who asked for it and waits. Answers none if they have asked for another since. */
  fetch(): Promise<Screen | undefined>;
}

/** What the player has asked for last, until they go elsewhere; and who hears of it when it cannot be had. */
const wish = {
  holder: null as { readonly ready: boolean } | null,
  onLost: (_reason: unknown): void => {},
};

/** The player has asked for a screen that is still being downloaded: whatever opens now would lie over it. */
export const screenOnItsWay = (): boolean => wish.holder?.ready === false;

/** The player has gone where nothing that they asked for before may follow. */
export function dropScreenWish(): void {
  wishFor(null);
}

function wishFor(holder: typeof wish.holder): void {
  wish.holder = holder;
  showWaiting();
}

/** A sign of life, or the player taps again, and elsewhere. */
function showWaiting(): void {
  document.documentElement.classList.toggle('awaits-screen', screenOnItsWay());
}

/** Sets who hears of each screen that a player waited for in vain. What was only fetched ahead is fetched again when needed. */
export function onScreenLost(tell: (reason: unknown) => void): void {
  wish.onLost = tell;
}

/**
 * For a screen that the player is led to while it is still on its way. When it cannot be had, `leave` takes them back:
 * they would look at nothing, with no way out.
 */
export async function leaveIfLost(screen: Pick<LazyUi<object>, 'fetch' | 'ready'>, leave: () => void): Promise<void> {
  await screen.fetch();
  if (!screen.ready) leave();
}

/** The compiler checks a call once before it has inferred the screen; any name has to pass that first look. */
type MemberName<Screen> = [keyof Screen] extends [never] ? string : keyof Screen;

const doNothing = (): undefined => undefined;
const laysScreen = (name: string): boolean => name.startsWith('open');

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
    showWaiting();
    for (const [name, value] of earlyWrites) Reflect.set(made, name, value);
    earlyWrites.clear();
    for (const replay of earlyCalls.splice(0)) replay(made);
  }

  function warm(): Promise<void> {
    making ??= makeAndReplay().catch((error) => {
      console.warn('[lazyUi] a screen failed to load', error);
      loading = undefined;
      making = undefined;
      if (wish.holder !== holder) return;
      dropScreenWish();
      wish.onLost(error);
    });
    return making;
  }

  async function fetch(): Promise<Screen | undefined> {
    wishFor(holder);
    await warm();
    return wish.holder === holder ? screen : undefined;
  }

  function callLater(name: string, args: unknown[]): Promise<unknown> {
    void warm();
    return new Promise((resolve, reject) => {
      earlyCalls.push((made) => {
        if (laysScreen(name) && wish.holder !== holder) return resolve(undefined);
        try {
          resolve(Reflect.apply(Reflect.get(made, name) as () => unknown, made, args));
        } catch (error) {
          reject(error);
        }
      });
    });
  }

  /** Calls the screen, now or once it has loaded: either may overtake a screen that is still on its way. */
  function call(name: string, args: unknown[]): unknown {
    if (laysScreen(name)) wishFor(holder);
    return screen ? Reflect.apply(Reflect.get(screen, name) as () => unknown, screen, args) : callLater(name, args);
  }

  function read(name: string | symbol): unknown {
    // With a `then`, awaiting the stand-in would wait for ever; symbols are the platform's own probes.
    if (name === 'then' || typeof name === 'symbol') return undefined;
    if (screen) {
      const member: unknown = Reflect.get(screen, name);
      return typeof member === 'function' ? (...args: unknown[]) => call(name, args) : member;
    }
    if (earlyWrites.has(name)) return earlyWrites.get(name);
    return earlyAnswers.has(name) ? earlyAnswers.get(name) : (...args: unknown[]) => call(name, args);
  }

  function write(name: string | symbol, value: unknown): true {
    if (screen) Reflect.set(screen, name, value);
    else earlyWrites.set(name, value);
    return true;
  }

  const holder: LazyUi<Screen, NoOp, keyof Stubs> = {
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
  return holder;
}

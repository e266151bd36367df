// A player at the game's own page: the real clock, real input and the studio's back end. Unless a GPU is asked for,
// nothing is drawn in 3D, and the screens stand on a dark ground.
import { TOKEN_KEY } from '@/account/client/tokenKey';
import { ONBOARD_KEY, veteranState } from '@/coach/onboardState';
import type { Game } from '@/core/Game';
import { GAME_VERSION } from '@/shell/buildSettings';
import { SETTINGS_KEY } from '@/shell/settings/settings';
import { VERSION_MARKS } from '@/shell/settings/settingsFields';
import { type Device, openPage, photograph, type Studio, type WatchedPage } from './studio';

declare global {
  interface Window {
    /** In a player's page, once the menu stands. */
    game: Game;
  }
}

const DESKTOP = { width: 1280, height: 720 } as const;
/** A button that has not come by then will not come. */
const PATIENCE_MS = 60_000;

export interface Visit extends Partial<Device> {
  /** Registers this name, and comes signed in. */
  account?: string;
  /** What follows the origin, such as `/?sala=ABCD`. */
  path?: string;
  /** Lets the lobby fade when it is left alone. A script would wait for ever for a button that it cannot see. */
  fades?: boolean;
  /** Offers the day's reward, at a moment of its own. It would lie over whatever a script wants to press then. */
  daily?: boolean;
  /** Stops at the apps' title, in the pretend shell or with `?app=1`. Otherwise the shell has shown it already. */
  opening?: boolean;
  /** A device that has never raced: its lobby has one button, and that starts the tutorial. */
  fresh?: boolean;
  /** A `fresh` device has dressed its first car already, unless it asks for that dialog. */
  starter?: boolean;
  /** Fields of the stored settings. */
  settings?: Record<string, unknown>;
  /** What else the device has stored, by key: texts as they are, anything else as JSON, and null for nothing. */
  stored?: Record<string, unknown>;
}

export interface Player extends WatchedPage {
  /** Taps or clicks these, one after the other. */
  press(...selectors: string[]): Promise<void>;
  /** Taps or clicks there. */
  pressAt(x: number, y: number): Promise<void>;
  /** Loads the page anew, with what it has stored, and waits for the menu. */
  visit(path?: string): Promise<void>;
  /** A picture with every entrance played to its end. It is written to `path`, if there is one. */
  shot(path?: string): Promise<Buffer>;
}

/** Every player has a device of their own: two of them share nothing but the back end. */
export async function openPlayer(studio: Studio, visit: Visit = {}): Promise<Player> {
  const { page, problems } = await openPage(studio, { ...DESKTOP, gpu: false, ...visit });
  if (!visit.gpu) page.setDefaultTimeout(PATIENCE_MS);
  const token = visit.account ? (await studio.backEnd.signUp(visit.account)).token : null;
  await page.addInitScript(storeOnce, storedTexts(visit, token));
  await page.addInitScript(exposeGame(visit));
  if (!visit.opening) await page.addInitScript(SKIP_OPENING);
  const player: Player = {
    page,
    problems,
    async press(...selectors) {
      for (const selector of selectors) await (visit.touch ? page.tap(selector) : page.click(selector));
    },
    pressAt: (x, y) => (visit.touch ? page.touchscreen.tap(x, y) : page.mouse.click(x, y)),
    async visit(path = '/') {
      await page.goto(studio.url + path, { waitUntil: 'commit' });
      await untilGameRuns(player);
    },
    async shot(path) {
      await page.evaluate(settleAnimations);
      return photograph(page, path);
    },
  };
  await player.visit(visit.path);
  return player;
}

/** As text, since the test runner would rewrite the import for Node. */
const exposeGame = ({ fades = false, daily = false }: Visit) => `addEventListener('corvena:boot-done', async () => {
  const game = await (await import('/src/main.ts')).booted;
  if (!${fades}) game.menuIdle.mayFade = () => false;
  if (!${daily}) {
    await game.screens.daily.warm();
    game.screens.daily.inst.maybeShow = () => {};
    // On a busy machine it may have come already.
    document.getElementById('daily-later').click();
  }
  window.game = game;
})`;

const SKIP_OPENING = `if (origin.startsWith('http')) sessionStorage.setItem('corvena.appBoot', '1')`;

/** In the page. Until the game stands, its name is the canvas's. */
export const menuOrTitleStands = () =>
  window.game?.state !== undefined || document.querySelector('#app:not(:has(#boot)) > .ab-title') !== null;

/** A start that breaks is reported at once, with its cause. */
async function untilGameRuns({ page, problems }: WatchedPage): Promise<void> {
  const broken = () => problems.some((problem) => /\/src\/|SyntaxError/.test(problem));
  const giveUpAt = performance.now() + 2 * PATIENCE_MS;
  for (let graceLeft = 20; graceLeft > 0 && performance.now() < giveUpAt; graceLeft -= Number(broken())) {
    if (await page.evaluate(menuOrTitleStands).catch(() => false)) return;
    await page.waitForTimeout(250);
  }
  throw new Error(['The game did not start.', ...problems].join('\n'));
}

/** A returning player on the cheapest graphics. */
function storedTexts({ settings, stored, fresh, starter }: Visit, token: string | null): [key: string, text: string][] {
  const records = {
    [SETTINGS_KEY]: { ...VERSION_MARKS, quality: 'low', qualityAuto: false, tips: Boolean(fresh), ...settings },
    'corvena.gfxPicked': 'auto',
    'corvena.newsSeen': GAME_VERSION,
    [ONBOARD_KEY]: fresh ? null : veteranState(),
    'corvena.offerAuto': fresh ? null : '1',
    'corvena.starter': fresh && !starter ? { model: 'falke8', built: true } : null,
    [TOKEN_KEY]: token,
    ...stored,
  };
  return Object.entries(records)
    .filter(([, value]) => value !== null)
    .map(([key, value]) => [key, typeof value === 'string' ? value : JSON.stringify(value)]);
}

/** In the page. Later visits find what the game has made of it. */
function storeOnce(texts: [key: string, text: string][]): void {
  if (!origin.startsWith('http') || localStorage.length > 0) return;
  for (const [key, text] of texts) localStorage.setItem(key, text);
}

/** In the page. */
async function settleAnimations(): Promise<void> {
  await document.fonts.ready;
  for (const animation of document.getAnimations()) {
    if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
  }
}

/** Takes the page from its boot screen to the running menu. It never throws: a failure ends in a message. */
import { captureReferral } from '@/account/client/deviceId';
import { captureApoio } from '@/account/creator/creatorLink';
import { once } from '@/base/loading/once';
import { bootMark } from '@/base/perfLog';
import { loadLookModules } from '@/cars/build/lookModules';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { loadLook } from '@/cars/look/lookStore';
import { readOnboardState } from '@/coach/onboardState';
import type { Game } from '@/core/Game';
import { canReloadForGpu, isIdle, isMenuFree, isNewPlayer } from '@/core/gameQueries';
import { stopFrames } from '@/flow/frame/frameLoop';
import { watchMissingScreens } from '@/flow/missingScreens';
import { onGpuLost } from '@/flow/run/pause';
import { createGame } from '@/flow/start/createGame';
import { menuChrome } from '@/flow/start/menuChrome';
import { perfFigures } from '@/flow/start/perfFigures';
import { start, warmup } from '@/flow/start/warmup';
import { installA11yCues } from '@/hud/a11yCues';
import { applyFpsHudPrefs } from '@/hud/fps/fpsHud';
import { watchCtlLayout } from '@/hud/touch/touchLayout';
import { installKeyboardHint } from '@/player/input/keyboardHint';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { installGpuDiary } from '@/render/perf/gpuDiary';
import { perfPanelBoot } from '@/render/perf/perfPanel';
import { loadGfxOptions } from '@/render/quality/gfxOptions';
import { loadRoadTextures, saveRoadTexturesLater } from '@/render/textures/roadTextures';
import { settledWithin } from '@/render/warmup/timeLimit';
import { applyA11yBoot } from '@/shell/a11y/a11yState';
import { watchTextZoom } from '@/shell/a11y/textZoom';
import { inAppShell } from '@/shell/appShell';
import { installPadWatch } from '@/shell/padWatch';
import { installRangeScrollGuard, installTouchGuard } from '@/shell/page/touchGuards';
import { languageReady } from '@/shell/text/languageSwitch';
import { startUpdateGate } from '@/shell/update/appVersionGate';
import { beginBootOtaCheck, otaBootGate } from '@/shell/update/otaAtBoot';
import { installOtaIdleApply, markOtaBooted, startOtaChecks } from '@/shell/update/overTheAir';
import { watchWebVersion } from '@/shell/update/webVersion';
import { initCampaignAndPixel } from '@/site/ads/adsPixel';
import { startAttributionEarly, startAttributionLate } from '@/site/ads/installAttribution';
import { funnel } from '@/site/funnelSteps';
import { startAudioSession } from '@/sound/audioSession';
import { haltSound } from '@/sound/soundCore';
import { hideBootScreen } from './bootBar';
import { fatalMessage, installOptional, whyBootFailed } from './bootFailure';
import { bootFonts, bootSheets, twoFrames } from './bootWaits';
import { watchGpuLoss } from './gpuLoss';
import { installLaunchReceivers } from './launchReceivers';
import { loadOpening, type OpeningOutcome, passTitle } from './opening';
import type { AppBoot } from './title/AppBoot';

interface BootDone extends OpeningOutcome {
  firstRun: boolean;
}

declare global {
  interface Window {
    /** For listeners that come after the "corvena:boot-done" event. */
    __corvenaBootDone?: BootDone;
  }
}

/** Past this the asphalt's worker is given up, and the page generates it itself. */
const ASPHALT_WAIT_MS = 2500;
/** Traffic that is built before it has arrived keeps all its triangles. */
const SIMPLIFIER_WAIT_MS = 1200;
/** Only a saved car with factory parts waits for them at all; past this it gets them in the menu. */
const KITS_WAIT_MS = 4000;
/** From the page's start. A slow phone has not failed, and its shell must not take the bundle back. */
const BOOTED_ANYWAY_MS = 30_000;

export async function bootGame(app: HTMLElement, canvas: HTMLCanvasElement): Promise<Game | null> {
  const opening = await loadOpening();
  const bootedAnyway = setTimeout(markOtaBooted, Math.max(0, BOOTED_ANYWAY_MS - performance.now()));
  beginBootOtaCheck();
  let game: Game | undefined;
  try {
    await waitForFiles(opening !== null);
    installGround();
    game = await createGame(app, canvas);
    bootMark('game');
    void markOtaBooted();
    void perfPanelBoot(perfFigures(game));
    await warmup(game);
    bootMark('warmup');
    startOtaChecks();
    await otaBootGate(opening?.updating);
    const readyMs = Math.round(performance.now());
    await openMenu(game, opening, readyMs);
    startAttributionLate();
    await twoFrames();
    installLateWatchers(game, canvas);
    return game;
  } catch (error) {
    console.error(error);
    clearTimeout(bootedAnyway);
    opening?.abort();
    fatalMessage(whyBootFailed());
    if (game) halt(game);
    return null;
  }
}

async function waitForFiles(hasOpening: boolean): Promise<void> {
  const asphalt = loadRoadTextures();
  const simplifier = loadSimplifier();
  const kits = loadLookModules(loadLook());
  await bootSheets();
  bootMark('css');
  await languageReady();
  // The bar gets to move before the long steps begin.
  await twoFrames();
  if (hasOpening) startAttributionEarly();
  // Plates, police cars and trucks are lettered once, in whatever font is there by then.
  await Promise.all([
    settledWithin(asphalt, ASPHALT_WAIT_MS),
    bootFonts(),
    settledWithin(simplifier, SIMPLIFIER_WAIT_MS),
    settledWithin(kits, KITS_WAIT_MS),
  ]);
  bootMark('asfalto');
}

/** Everything that the game's constructor takes for granted. */
function installGround(): void {
  installWorldBend();
  installOptional(installTouchGuard, installRangeScrollGuard, applyA11yBoot, watchTextZoom, installPadWatch);
  loadGfxOptions();
  installLaunchReceivers();
  const startAds = () => initCampaignAndPixel(readOnboardState().races > 0);
  installOptional(installA11yCues, startAds, captureReferral, captureApoio, startAudioSession);
}

async function openMenu(game: Game, opening: AppBoot | null, readyMs: number): Promise<void> {
  // The title may want the scene to run behind it.
  const startOnce = once(() => start(game));
  startUpdateGate(() => !window.__corvenaBootDone || isMenuFree(game));
  const outcome = await passTitle(opening, game, startOnce);
  startOnce();
  installOptional(...menuChrome(game), installKeyboardHint);
  funnel('ld', { ms: readyMs });
  hideBootScreen();
  bootDone({ firstRun: isNewPlayer(game), ...outcome });
}

function bootDone(detail: BootDone): void {
  if (window.__corvenaBootDone) return;
  window.__corvenaBootDone = detail;
  window.dispatchEvent(new CustomEvent('corvena:boot-done', { detail }));
}

function installLateWatchers(game: Game, canvas: HTMLCanvasElement): void {
  const canReload = (): boolean => canReloadForGpu(game);
  const menuFree = (): boolean => isMenuFree(game);
  installOptional(
    applyFpsHudPrefs,
    () => watchGpuLoss(canvas, canReload, () => onGpuLost(game)),
    installGpuDiary,
    watchCtlLayout,
    () => saveRoadTexturesLater(() => isIdle(game)),
    () => (inAppShell() ? installOtaIdleApply : watchWebVersion)(menuFree),
    () => watchMissingScreens(game),
  );
}

/** Nothing may go on driving or roaring behind the message. */
function halt(game: Game): void {
  stopFrames(game);
  haltSound(game.audio);
}

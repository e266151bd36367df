// What the settings cost when they are not looked at, and what twenty changes of tier leave behind on the GPU.
import type tierChanges from '../../../../workbench/scenes/measures/tierChanges';
import { openPlayer, type Player } from '../../../browser/player';
import { openWorkbench, type Studio, showScene, withStudio } from '../../../browser/studio';
import type { Figure, Measure } from '../../figure';

/**
 * Matched against the URLs requested until the menu stands, where none of these may appear yet.
 */
const LOADED_ON_USE = /SettingsScreen|CameraCustomUi|HudEditor/;
/** A preview hears that it has been hidden only after the next layout. */
const FRAMES = { toSettle: 10, counted: 30 } as const;

/** As text, since the runner would add helpers of its own to named functions. */
const COUNT_PREVIEW_FRAMES = `(async () => {
  const request = requestAnimationFrame;
  const wait = async (frames) => { while (frames--) await new Promise((next) => request(next)); };
  let count = 0;
  await wait(${FRAMES.toSettle});
  window.requestAnimationFrame = (step) => {
    if (new Error().stack.includes('previewLoop')) count++;
    return request(step);
  };
  await wait(${FRAMES.counted});
  window.requestAnimationFrame = request;
  return count;
})()`;

/**
 * Presses the selectors in the given order, then counts. The script is an async function that
 * calls itself, so evaluate waits for its promise and returns the count.
 */
async function previewFramesAfter({ page, press }: Player, ...selectors: string[]): Promise<number> {
  await press(...selectors);
  return page.evaluate<number>(COUNT_PREVIEW_FRAMES);
}

async function idleCosts(studio: Studio): Promise<Figure[]> {
  const player = await openPlayer(studio, { settings: { steer: 'wheel' } });
  const requested: string[] = [];
  // Listens before the visit, or the first requests would be missed.
  player.page.on('request', (request) => requested.push(request.url()));
  await player.visit();
  // Counted before the first press, since opening the settings may rightly load these.
  const early = requested.filter((url) => LOADED_ON_USE.test(url)).length;
  // The three counts build on each other: each goes on from the screen where the last one stopped.
  // This one has no budget. It shows that the counter does see the preview when it is visible,
  // without which a zero in the other two would prove nothing.
  const seen = await previewFramesAfter(player, '#btn-settings', '#set-tab-camera', '#cam-canvas');
  const inAnotherTab = await previewFramesAfter(player, '#set-tab-controles', '#wheel-test', '#set-tab-som');
  // Goes back to the camera tab first, so that the settings are closed while the preview is the
  // thing on screen.
  const closed = await previewFramesAfter(player, '#set-tab-camera', '#btn-settings-back');
  await player.page.close();
  return [
    { name: 'of screen, camera panel and editor, loaded before the menu', value: early, unit: '', budget: 0 },
    { name: `preview frames in ${FRAMES.counted}, on screen`, value: seen, unit: '' },
    { name: 'in another tab', value: inAnotherTab, unit: '', budget: 0 },
    { name: 'with the settings closed', value: closed, unit: '', budget: 0 },
  ];
}

/**
 * The budget of each kind is the scene's own warm count, so a single geometry, texture or program
 * more at the end is already over it.
 */
async function tierLeftovers(studio: Studio): Promise<Figure[]> {
  const bench = await openWorkbench(studio, { width: 160, height: 90, gpu: false });
  const { warm, last } = await showScene<Awaited<ReturnType<typeof tierChanges.show>>>(bench, 'tierChanges');
  return (['geometries', 'textures', 'programs'] as const).map((kind) => ({
    name: `${kind} after twenty changes of tier in a pause`,
    value: last[kind],
    unit: '',
    budget: warm[kind],
  }));
}

/**
 * Both parts share one studio and run one after the other; the second starts only when the
 * player's page is closed.
 */
export default (() =>
  withStudio(async (studio) => [...(await idleCosts(studio)), ...(await tierLeftovers(studio))])) satisfies Measure;

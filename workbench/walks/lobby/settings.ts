// Every tab of the settings, and the editor that places the frame counter.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

/**
 * The presses go out in a single call and in this order: the settings button, the tab's own
 * button, then whatever `then` holds. So `nameTag` presses `#btn-settings`, `#set-tab-hud` and the
 * `far` value of `tagDist`. A selector that needs another to be pressed first has to stand after
 * it.
 */
const tab =
  (id: string, ...then: string[]) =>
  ({ press }: Player) =>
    press('#btn-settings', `#set-tab-${id}`, ...then);

export default {
  graphics: tab('graficos'),
  scenery: tab('ambiente'),
  camera: tab('camera'),
  hud: tab('hud'),
  nameTag: tab('hud', '[data-setting="tagDist"] [data-value="far"]'),
  controls: tab('controles'),
  touchWheel: tab('controles', '[data-setting="steer"] [data-value="wheel"]', '#wheel-test'),
  newKey: tab('controles', '#km-brake-1'),
  controlsEditor: tab('controles', '#btn-edit-controls', '[data-ctl="boost"]'),
  sound: tab('som'),
  car: tab('carro'),
  general: tab('jogo'),
  accessibility: tab('acess'),
  colourPreview: tab('jogo', '#uic-rosa'),
  fpsPlace: tab('hud', '[data-fps="on"] [data-value="on"]', '#fps-move'),
} satisfies Walks;

/** How the steering feels, and the wheel on the screen: their options, each over something that shows the effect. */
import { html, setHtml } from '@/base/dom/html';
import { applyControlFeel } from '@/core/car/controlSettings';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { STEER_FEEL_DEFAULTS, SteerFeel } from '@/player/input/SteerFeel';
import { saveTouchWheel, TOUCH_WHEEL_DEFAULTS, TouchWheel, type TouchWheelSettings } from '@/player/input/TouchWheel';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { animateWhileSeen } from '../previewLoop';
import {
  action,
  type BlockView,
  block,
  type ChoiceRow,
  type Option,
  type SliderRow,
  section,
  slider,
  toButtonValue,
} from '../rows/rowKinds';
import { paintWords } from '../rows/rowViews';
import './controlsPane.lazy.css';

registerTexts({
  'ctl.feel.sens': 'Sensibilidade',
  'ctl.feel.sensD': 'Menos: o carro vira aos poucos. Mais: um gesto curto já vira tudo.',
  'ctl.feel.smooth': 'Suavização',
  'ctl.feel.smoothD': 'Tira os trancos da direção e volta ao centro com mais calma.',
  'ctl.feel.legend': 'O traço é o seu toque. A bolinha é o que o carro faz.',
  'ctl.feelReset': '<strong>Direção</strong> voltou ao padrão',
  'ctl.w.size': 'Tamanho do volante',
  'ctl.w.rot': 'Giro até o fim',
  'ctl.w.rotD': 'Quanto girar para virar tudo. Menos = mais sensível. (A Sensibilidade abaixo também vale.)',
  'ctl.w.hold': 'Ao soltar o volante',
  'ctl.w.springs': 'Volta ao centro',
  'ctl.w.stays': 'Fica onde está',
  'ctl.w.haptic': 'Vibração do volante',
  'ctl.w.hapticD': 'Um toque curtinho ao passar pelo centro e ao chegar no fim.',
  'ctl.w.test': 'Teste aqui',
});

/** At full lock a marker has gone this far from the middle, in percent of its track. */
const FULL_LOCK_PERCENT = 46;
/** The presses that the preview makes, in seconds: left, a rest, right, a rest. */
const PRESSES = { leftUntil: 0.7, rightFrom: 1.3, rightUntil: 2, cycle: 3 } as const;

/**
 * Takes steering from -1 to 1. Full left gives translateX(-46.00%). CSS counts that percentage
 * from the width of the marker element itself, so the marker has to be as wide as the track for it
 * to mean the same there.
 */
function moveMarker(marker: HTMLElement, steering: number): void {
  marker.style.transform = `translateX(${(steering * FULL_LOCK_PERCENT).toFixed(2)}%)`;
}

/**
 * Plays a fixed round of presses through a SteerFeel of its own, so the steering state of the game
 * is not touched.
 */
function mountFeelPreview(root: HTMLElement, { settings }: Game): undefined {
  setHtml(
    root,
    html`<div class="steer-track" aria-hidden="true"><i class="steer-preview-raw"></i><i class="steer-preview-dot"></i></div>`,
  );
  // The order follows the markup: the raw press first, then the filtered dot.
  const [raw, dot] = root.querySelectorAll('i');
  const feel = new SteerFeel();
  let clock = 0;
  animateWhileSeen(root, (dt) => {
    clock = (clock + dt) % PRESSES.cycle;
    // At 0.5 s this gives -1, at 1 s 0, at 1.5 s 1 and at 2.5 s 0 again. The start of a press
    // counts as pressed and its end does not, so at exactly 2 s the right press is over.
    const pressed = clock < PRESSES.leftUntil ? -1 : Number(clock >= PRESSES.rightFrom && clock < PRESSES.rightUntil);
    // Read again in each frame, so moving a slider changes the dot at once, in the middle of a
    // press too.
    feel.sens = settings.steerSens;
    feel.smooth = settings.steerSmooth;
    moveMarker(raw, pressed);
    moveMarker(dot, feel.step(pressed, dt, true));
  });
}

function resetFeel({ commands, hud }: Game): void {
  commands.applySetting('steerSens', STEER_FEEL_DEFAULTS.sens);
  commands.applySetting('steerSmooth', STEER_FEEL_DEFAULTS.smooth);
  showToast(hud, trHtml('ctl.feelReset'));
}

export const STEER_FEEL_SECTION = section('steer-feel', [
  slider('steerSens', 'ctl.feel.sens', {
    desc: 'ctl.feel.sensD',
    range: [50, 150, 5],
    standard: () => STEER_FEEL_DEFAULTS.sens,
  }),
  slider('steerSmooth', 'ctl.feel.smooth', { desc: 'ctl.feel.smoothD', standard: () => STEER_FEEL_DEFAULTS.smooth }),
  block('steer-preview', mountFeelPreview),
  action({ desc: 'ctl.feel.legend' }, { id: 'btn-feel-reset', label: 'cfg.reset', press: resetFeel }),
]);

/**
 * The single way in for the sliders and choices of the wheel: merge the change, store the result,
 * then apply it to the game.
 */
function changeWheel(game: Game, change: Partial<TouchWheelSettings>): void {
  const { wheel } = game.input;
  // A new object is made on purpose of the comparison in mountTestWheel, which notices a change by
  // identity. Writing into the old object would leave the test wheel as it was.
  wheel.settings = { ...wheel.settings, ...change };
  saveTouchWheel(wheel.settings);
  applyControlFeel(game);
}

/**
 * The field name also makes the row id and the text key: 'rot' gives wheel-rot and ctl.w.rot. A
 * further field needs a text of that name.
 */
function wheelSlider(field: 'size' | 'rot', face: Pick<SliderRow, 'range' | 'desc' | 'says'>): SliderRow {
  return {
    kind: 'slider',
    id: `wheel-${field}`,
    label: `ctl.w.${field}`,
    standard: () => TOUCH_WHEEL_DEFAULTS[field],
    get: ({ input }) => input.wheel.settings[field],
    set: (game, value) => changeWheel(game, { [field]: value }),
    ...face,
  };
}

/**
 * Turns a yes-or-no setting into two buttons. Options must use the values 'on' and 'off', because
 * whatever is not 'on' is stored as false.
 */
function wheelChoice(key: 'hold' | 'haptic', options: readonly Option[], desc?: string): ChoiceRow {
  return {
    kind: 'choice',
    store: 'wheel',
    key,
    label: `ctl.w.${key}`,
    desc,
    options,
    get: ({ input }) => toButtonValue(input.wheel.settings[key]),
    set: (game, value) => changeWheel(game, { [key]: value === 'on' }),
  };
}

/**
 * A second wheel that can be turned inside the settings. It takes over the settings of the real
 * one but keeps its own angle, so trying it out does not steer the car.
 */
function mountTestWheel(root: HTMLElement, { input }: Game): BlockView {
  setHtml(
    root,
    html`<div class="steer-wheel wheel-test-wheel"></div><span data-words="ctl.w.test"></span>
      <div class="steer-track wheel-test-bar" aria-hidden="true"><i class="steer-preview-dot"></i></div>`,
  );
  const [dot] = root.querySelectorAll('i');
  const wheel = new TouchWheel(input.wheel.settings);
  // The first child is the wheel element, so the markup above must keep it in front.
  wheel.attach(root.children[0] as HTMLElement);
  const turn = (dt: number): void => {
    // The locks are repainted only when the settings object or the sensitivity has been replaced,
    // not in each frame. Both wheels share one settings object after this, so the next frames find
    // them equal until changeWheel makes a new one.
    if (wheel.settings !== input.wheel.settings || wheel.sensScale !== input.wheel.sensScale) {
      wheel.settings = input.wheel.settings;
      wheel.sensScale = input.wheel.sensScale;
      wheel.paintLocks();
    }
    moveMarker(dot, wheel.step(dt));
  };
  animateWhileSeen(root, turn, () => {
    // The angle is set back to the middle unless a finger is on the wheel, which would otherwise
    // see it jump away.
    if (!wheel.touching) wheel.angle = 0;
  });
  return { paint: () => paintWords(root) };
}

// biome-ignore format: a row reads better with its options on one line
export const TOUCH_WHEEL_SECTION = section('wheel-opts', [
  wheelSlider('size', { range: [70, 140, 5] }),
  wheelSlider('rot', { range: [45, 180, 5], desc: 'ctl.w.rotD', says: (degrees) => `${degrees}°` }),
  wheelChoice('hold', [['off', 'ctl.w.springs'], ['on', 'ctl.w.stays']]),
  wheelChoice('haptic', [['on', 'Ligada'], ['off', 'Desligada']], 'ctl.w.hapticD'),
  block('wheel-test', mountTestWheel),
], ({ settings }) => settings.steer === 'wheel');

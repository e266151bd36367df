/** The two guided set-ups: which axis and button is what on a wheel, and which buttons shift its gears. */
import { registerTexts, tr } from '@/shell/text/texts';
import { type GamepadReader, pollPad } from './GamepadReader';
import {
  DEFAULT_PAD_CONFIG,
  H_GEARS,
  NO_BUTTON,
  PAD_ACTIONS,
  type PadConfig,
  type PadGearMap,
  type Pedal,
  saveGearMaps,
  savePadConfigs,
  usesButton,
} from './padConfig';
import {
  BUTTON_DOWN,
  detect,
  type FoundInput,
  followToEnd,
  inputLabel,
  isReleased,
  PadListener,
  type Reading,
  settle,
  unlessStopped,
  untilDone,
  type WizardHost,
} from './padListening';

registerTexts({
  'ctl.p.firstT': 'Solte tudo',
  'ctl.p.firstH': 'Deixe o volante no centro e os pedais soltos.',
  'ctl.p.steerT': 'Gire o volante para a DIREITA',
  'ctl.p.steerH': 'Até o fim, e segure um instante.',
  'ctl.p.gasT': 'Pise no ACELERADOR',
  'ctl.p.brakeT': 'Pise no FREIO',
  'ctl.p.pedalH': 'Pise até o fundo e segure. (Sem pedal? Aperte o botão que quer usar.)',
  'ctl.p.btnT': 'Aperte o botão de {b}',
  'ctl.p.btnH': 'Qualquer botão do volante.',
  'ctl.p.bBoost': 'NITRO',
  'ctl.p.bLook': 'OLHAR PARA TRÁS',
  'ctl.p.bLights': 'FARÓIS (Furtivo)',
  'ctl.p.bPause': 'PAUSA',
  'ctl.p.recog': '{what} reconhecido.',
  'ctl.p.recogSteer': 'Eixo {n} reconhecido (direção).',
  'ctl.p.releaseT': 'Solte o volante e os pedais',
  'ctl.p.releaseH': '{rec} Volante no centro, pedais soltos.',
  'ctl.p.upT': 'Aperte SUBIR marcha',
  'ctl.p.upH': 'A borboleta da direita do volante, ou o botão que você quiser.',
  'ctl.p.downT': 'Aperte DESCER marcha',
  'ctl.p.downH': 'A borboleta da esquerda do volante, ou o botão que você quiser.',
  'ctl.p.hT': 'Câmbio H: engate a {n}ª marcha',
  'ctl.p.hH': 'Só se você tem câmbio H. Se não tem, toque em Cancelar: o que você já escolheu fica salvo.',
});

const ACTION_NAMES = {
  boost: 'ctl.p.bBoost',
  look: 'ctl.p.bLook',
  lights: 'ctl.p.bLights',
  pause: 'ctl.p.bPause',
} as const;
/**
 * Counted in readings of about 30 ms: roughly half a second for the wheel and 0.3 s for a pedal to
 * reach the end after being recognised.
 */
const READINGS_TO_THE_END = { steering: 16, pedal: 10 } as const;
const GEAR_STEP = { releaseMs: 50, releaseChecks: 100, pressMs: 40, confirmMs: 120 } as const;

/** A mapping under way. An input is struck from the free ones only when its step is over, so a redo finds it again. */
interface Mapping {
  listener: PadListener;
  /**
   * The pose that movements are measured against; release replaces it after each recognised input,
   * since a pedal may have woken up meanwhile.
   */
  rest: Reading;
  freeAxes: number[];
  freeButtons: number[];
}

/** Maps the current device and stores the result. Null, with nothing stored, when it is cancelled or pulled out. */
export async function setupPad(reader: GamepadReader, host: WizardHost): Promise<PadConfig | null> {
  // The id is fixed here, so the listening and the storing below concern the same device
  // throughout.
  const listener = new PadListener(reader.state.id, host);
  const config = await unlessStopped(() => mapDevice(reader, listener));
  if (!config) return null;
  reader.configs.set(listener.id, config);
  savePadConfigs(reader.configs);
  pollPad(reader, true);
  return config;
}

/**
 * Each step has its own untilDone, so a redo repeats that step alone and keeps the earlier
 * answers, while a cancel passes through to unlessStopped. The steps share one mapping object and
 * must run in turn, because each removes its input from what the next may find.
 */
async function mapDevice(reader: GamepadReader, listener: PadListener): Promise<PadConfig> {
  listener.ask(tr('ctl.p.firstT'), tr('ctl.p.firstH'));
  const rest = await untilDone(() => settle(listener));
  reader.rest.set(listener.id, rest.axes);
  const mapping = { listener, rest, freeAxes: [...rest.axes.keys()], freeButtons: [...rest.buttons.keys()] };

  const steer = await untilDone(() => mapSteering(mapping));
  const throttle = await untilDone(() => mapPedal(mapping, tr('ctl.p.gasT')));
  const brake = await untilDone(() => mapPedal(mapping, tr('ctl.p.brakeT')));
  const buttons: PadConfig['buttons'] = {};
  for (const action of PAD_ACTIONS)
    buttons[action] = await untilDone(() => mapButton(mapping, tr(ACTION_NAMES[action])));
  return { steer, throttle, brake, buttons };
}

async function mapSteering(mapping: Mapping): Promise<PadConfig['steer']> {
  const { listener, rest } = mapping;
  listener.ask(tr('ctl.p.steerT'), tr('ctl.p.steerH'));
  const found = await detect(listener, rest, { axes: mapping.freeAxes, buttons: [] });
  // With no buttons wanted, detect can only answer an axis; the check narrows the type.
  if (!('axis' in found)) return mapSteering(mapping);
  const { axis } = found;
  const right = await followToEnd(listener, found, rest, READINGS_TO_THE_END.steering);
  // The end value is passed on because its sign tells isReleased at which end the wheel is still
  // being held.
  await release(mapping, { axis, value: right }, tr('ctl.p.recogSteer', { n: axis + 1 }));
  // The center is the pose from before the turn, not the one measured after the release.
  return { axis, right, center: rest.axes[axis] };
}

async function mapPedal(mapping: Mapping, title: string): Promise<Pedal> {
  const { listener, rest } = mapping;
  listener.ask(title, tr('ctl.p.pedalH'));
  // Buttons are wanted too, for players without pedals, and `pedal` leaves out an axis that has
  // swung to both sides of its rest.
  const found = await detect(listener, rest, { axes: mapping.freeAxes, buttons: mapping.freeButtons, pedal: true });
  if ('button' in found) {
    await release(mapping, found);
    return found;
  }
  const { axis } = found;
  const full = await followToEnd(listener, found, rest, READINGS_TO_THE_END.pedal);
  await release(mapping, { axis, value: full });
  // Read from the mapping again, because release has just renewed its pose. A pedal that showed 0
  // until touched may really rest at 1 and be full at −1: with rest 1 a reading of 0 is half
  // pressed, (0 − 1) / (−1 − 1) = 0.5, whereas with rest 0 it would count as not pressed.
  return { axis, rest: mapping.rest.axes[axis], full };
}

async function mapButton(mapping: Mapping, name: string): Promise<number | undefined> {
  mapping.listener.ask(tr('ctl.p.btnT', { b: name }), tr('ctl.p.btnH'));
  // No axes are wanted, so moving the wheel or a pedal cannot answer for a button.
  const found = await detect(mapping.listener, mapping.rest, { axes: [], buttons: mapping.freeButtons });
  await release(mapping, found);
  return 'button' in found ? found.button : undefined;
}

/**
 * Ends a step: shows what was recognised, waits until everything is let go, takes the new resting
 * pose and only then strikes the input. Every wait can throw on a redo or a cancel, so an
 * interrupted step leaves both the pose and the free inputs as they were.
 */
async function release(mapping: Mapping, found: FoundInput, recognised?: string): Promise<void> {
  const { listener } = mapping;
  const rec = recognised ?? tr('ctl.p.recog', { what: inputLabel(found) });
  listener.ask(tr('ctl.p.releaseT'), tr('ctl.p.releaseH', { rec }), { label: rec, level: 1, ok: true });
  let reading = await listener.read();
  while (!isReleased(reading, mapping.rest, found)) reading = await listener.read();
  mapping.rest = await settle(listener);
  if ('axis' in found) mapping.freeAxes = mapping.freeAxes.filter((axis) => axis !== found.axis);
  else mapping.freeButtons = mapping.freeButtons.filter((button) => button !== found.button);
}

/** Learns the current device's gear buttons. What was chosen before a cancel is kept; null when that is nothing. */
export async function learnGear(reader: GamepadReader, host: WizardHost): Promise<PadGearMap | null> {
  const listener = new PadListener(reader.state.id, host);
  // A device without a mapping is judged by the default one, so the buttons which that uses cannot
  // become gear buttons.
  const config = reader.configs.get(listener.id) ?? DEFAULT_PAD_CONFIG;
  const questions = [
    [tr('ctl.p.upT'), tr('ctl.p.upH')],
    [tr('ctl.p.downT'), tr('ctl.p.downH')],
    ...Array.from({ length: H_GEARS }, (_, gear) => [tr('ctl.p.hT', { n: gear + 1 }), tr('ctl.p.hH')]),
  ];
  // Answers in the order of the questions. The list lives outside the callback so that they
  // survive the interruption that ends it.
  const taken: number[] = [];
  const isEligible = (button: number): boolean => !usesButton(config, button) && !taken.includes(button);
  // The result is ignored: finishing all nine questions and stopping early both continue with
  // whatever was taken.
  await unlessStopped(async () => {
    for (const [title, hint] of questions) {
      listener.ask(title, hint);
      taken.push(await untilDone(() => nextPress(listener, isEligible)));
    }
  });
  if (taken.length === 0) return null;

  const [up, down, ...gears] = taken;
  const map: PadGearMap = { up, down };
  // The position in `h` is the gear, so unanswered gears are filled up: [10, 11] becomes [10, 11,
  // −1, −1, −1, −1, −1].
  if (gears.length > 0) map.h = Array.from({ length: H_GEARS }, (_, gear) => gears[gear] ?? NO_BUTTON);
  reader.gearCfg.set(listener.id, map);
  saveGearMaps(reader.gearCfg);
  return map;
}

/**
 * Answers the next eligible button that goes down, after those already down have been let go.
 * Buttons taken by earlier questions are not eligible, so a shifter left in its last gear does not
 * hold up the next one.
 */
async function nextPress(listener: PadListener, isEligible: (button: number) => boolean): Promise<number> {
  // findIndex answers −1 when nothing fits, which equals NO_BUTTON; of several buttons held
  // together, the lowest index wins.
  const downAfter = async (ms: number): Promise<number> =>
    (await listener.read(ms)).buttons.findIndex((value, button) => value > BUTTON_DOWN && isEligible(button));

  // Gives up after 100 checks of 50 ms, about 5 s, so a button that never reads as released cannot
  // block the wizard; it is then taken as the press.
  for (let check = 0; check < GEAR_STEP.releaseChecks; check++) {
    if ((await downAfter(GEAR_STEP.releaseMs)) === NO_BUTTON) break;
  }
  let button = NO_BUTTON;
  while (button === NO_BUTTON) button = await downAfter(GEAR_STEP.pressMs);
  // The reading itself is not used, but a redo or cancel requested by then throws here, before the
  // button is taken.
  await listener.read(GEAR_STEP.confirmMs);
  return button;
}

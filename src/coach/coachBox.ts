/** The coach's sign over the race: the lesson in the words of the device in hand, and a ring round its control. */
import { elById, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml, setText } from '@/base/dom/html';
import { bindingsOf } from '@/player/input/keyBindings';
import { keyGlyph } from '@/player/input/keyNames';
import type { KeyAction } from '@/player/input/keys/keyActions';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { CoachStart, Onboarding } from './Onboarding';
import type { CoachStep } from './onboardState';

// The names in braces are filled by `copy` below, which passes `btn`, `keys`, `left` and `m`. A
// placeholder renamed here has to be renamed there as well.
registerTexts({
  'tut.noKey': '(sem tecla)',
  'tut.watch': 'veja',
  'tut.yourTurn': ' · sua vez',
  'tut.skip': 'Pular',
  'tut.exit': 'Sair',
  'tut.gas': 'Segure {btn}',
  'tut.gasTouch': '<b>ACELERAR</b>',
  'tut.gasPad': 'o <b>gatilho</b>',
  'tut.laneKeys': '{keys} <b>troque de faixa</b>',
  'tut.lanePad': '<b>Analógico</b>: troque de faixa',
  'tut.laneDrag': '<b>Arraste</b> para os lados',
  'tut.laneTilt': '<b>Incline</b> para os lados',
  'tut.laneWheel': '<b>Gire o volante</b> para os lados',
  'tut.laneButtons': 'Toque <b>◀ ▶</b>: troque de faixa',
  'tut.graze': '<b>Raspe</b> num carro: ganha nitro',
  'tut.boost': 'Segure {btn}',
  'tut.flash': 'Atrás de um carro: segure {btn}',
  'tut.flashBtn': '<b>FAROL</b>',
  'tut.chase': '<b>Viatura!</b> {left} s sem bater',
  'tut.tunnelAt': 'Fuja: <b>túnel</b> a {m} m',
  'tut.tunnelIn': '<b>Entre no túnel</b>',
  'tut.done': '<b>Tutorial concluído!</b>',
  'tut.goChase': '<b>Agora vale!</b> Fuja o quanto puder',
  'tut.goRun': '<b>Agora vale!</b> Bateu, acabou',
  'tut.kLane': 'Trocar de faixa',
  'tut.kGas': 'Acelerar',
  'tut.kBrake': 'Frear',
  'tut.kLights': 'Farol (segure para piscar)',
  'tut.kLook': 'Olhar para trás',
  'tut.kPause': 'Pausa',
  'tut.kGasBrake': 'Acelerar / frear',
  'tut.padStick': 'analógico',
  'tut.padTriggers': 'gatilho direito / esquerdo',
  'tut.padBoost': 'botão de nitro (padrão: A / Cruz)',
  'tut.padLights': 'botão de farol (padrão: Y / Triângulo)',
  'tut.tDrag': 'arrastar o dedo',
  'tut.tTilt': 'inclinar o aparelho',
  'tut.tWheel': 'volante na tela',
  'tut.tGasBrake': 'ACELERAR / FREIO',
  'tut.tBrake': 'FREIO',
  'tut.tLights': 'botão da lâmpada',
  'tut.tPause': 'botão de pausa',
  'tut.keysNote': 'Mude tudo em Ajustes → Controles',
});

/**
 * Path data for a 24 by 24 view box. `render` puts each string into a single `path` element, so an
 * icon has to be one path, however many strokes it has.
 */
const COACH_ICONS: Readonly<Record<CoachStep, string>> = {
  gas: 'M12 20V4M5.5 10.5 12 4l6.5 6.5',
  lane: 'M3 12h18M7.5 7.5 3 12l4.5 4.5M16.5 7.5 21 12l-4.5 4.5',
  graze:
    'M4.5 4h2a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2h-2a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2zM17.5 7h2a2 2 0 0 1 2 2v9a2 2 0 0 1-2 2h-2a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2zM12 7v1.5M12 11.3v1.5M12 15.5V17',
  boost: 'M13.5 3 5.5 13.5H11L9.8 21l8.7-11H13z',
  flash: 'M11 5.5a6.5 6.5 0 0 0 0 13zM15 7.5h6M15 12h6M15 16.5h6',
  chase: 'M7 17v-4a5 5 0 0 1 10 0v4M4.5 17h15v3.5h-15zM12 2.5v2M4 6l1.5 1.5M20 6l-1.5 1.5',
  heli: 'M2.5 20v-7a9.5 9.5 0 0 1 19 0v7zM7.5 20v-6.5a4.5 4.5 0 0 1 9 0V20',
  go: 'M6 21V3.5l13 5-13 5',
};

/** For each way of steering by touch: its lesson, its line in the list of controls, and the control to point at. */
const TOUCH_STEERING = {
  buttons: { lesson: 'tut.laneButtons', line: null, ring: '#controls .ctrl.steer' },
  drag: { lesson: 'tut.laneDrag', line: 'tut.tDrag', ring: null },
  tilt: { lesson: 'tut.laneTilt', line: 'tut.tTilt', ring: null },
  wheel: { lesson: 'tut.laneWheel', line: 'tut.tWheel', ring: '#controls .steer-wheel' },
} as const;

/**
 * A step left out here gets no ring from this table. `lane` is left out because its control
 * depends on the way of steering, so `ringControl` takes that one from `TOUCH_STEERING`.
 */
const RINGED: Partial<Record<CoachStep, string>> = {
  gas: '#controls .ctrl.throttle',
  boost: '#controls .ctrl.boost',
  flash: '#btn-lights',
};

/** The keys bound to an action, or only so many of them. */
function keysFor(action: KeyAction, most?: number): HtmlValue {
  // Empty slots go first, so that `most` counts real keys: with an empty first slot and a bound
  // second one, a limit of 1 still shows the second.
  const codes = bindingsOf(action).filter((code): code is string => Boolean(code));
  if (codes.length === 0) return tr('tut.noKey');
  // Without `most` the slice ends at undefined and keeps all the keys. The separator is tied to an
  // index above 0, so it stands between keys and not before the first.
  return codes.slice(0, most).map((code, index) => html`${index > 0 && tr('tut.or')}<kbd>${keyGlyph(code)}</kbd>`);
}

function copy(onb: Onboarding, step: CoachStep): Markup {
  const { device, steerMode, chase } = onb.options;
  const { tunnelLeft } = onb.progress;
  // Only the keyboard gets its bound key here. A pad gets the same `onScreen` words as touch, so a
  // lesson that needs other words for a pad must choose them before the call, as `gas` does.
  const control = (action: KeyAction, onScreen: Markup) => ({ btn: device === 'keys' ? keysFor(action, 1) : onScreen });
  switch (step) {
    case 'gas':
      return trHtml('tut.gas', control('throttle', trHtml(device === 'pad' ? 'tut.gasPad' : 'tut.gasTouch')));
    case 'lane':
      if (device === 'keys') return trHtml('tut.laneKeys', { keys: [keysFor('left', 1), ' ', keysFor('right', 1)] });
      // The pad is asked about first, because `steerMode` holds the touch setting even while a pad
      // is in use.
      return trHtml(device === 'pad' ? 'tut.lanePad' : TOUCH_STEERING[steerMode].lesson);
    case 'graze':
      return trHtml('tut.graze');
    case 'boost':
      return trHtml('tut.boost', control('boost', html`<b>NITRO</b>`));
    case 'flash':
      return trHtml('tut.flash', control('lights', trHtml('tut.flashBtn')));
    case 'chase':
      // `chaseLeft` is rounded up and never below 1, so the sign does not show 0. `staysAhead`
      // renders again only when this whole number changes.
      return trHtml('tut.chase', { left: onb.chaseLeft });
    case 'heli':
      // The distance comes rounded up to steps of 50 m: 120 m to go reads as 150. At 0, or at −1
      // for none, the line without a number is used.
      return tunnelLeft > 0 ? trHtml('tut.tunnelAt', { m: tunnelLeft }) : trHtml('tut.tunnelIn');
    case 'go':
      // A replay ends here, while a first run goes on as a real race, so only the latter is told
      // what now counts.
      return onb.replay ? trHtml('tut.done') : trHtml(chase ? 'tut.goChase' : 'tut.goRun');
  }
}

function controlRows({ device, steerMode, manual }: CoachStart): [action: string, control: HtmlValue][] {
  if (device === 'keys') {
    // Here `keysFor` has no limit, so the list shows every key of an action, where a lesson names
    // just one.
    return [
      [tr('tut.kLane'), [keysFor('left'), ' ', keysFor('right')]],
      [tr('tut.kGas'), keysFor('throttle')],
      [tr('tut.kBrake'), keysFor('brake')],
      ['Nitro', keysFor('boost')],
      [tr('tut.kLights'), keysFor('lights')],
      [tr('tut.kLook'), keysFor('look')],
      [tr('tut.kPause'), keysFor('pause')],
    ];
  }
  const pad = device === 'pad';
  // By touch the car has a throttle only where the player asked for one.
  const pedals = pad || manual ? 'tut.kGasBrake' : 'tut.kBrake';
  // `line` is null for the steering buttons, and the row below then shows the two arrows instead
  // of a text.
  const steering = pad ? 'tut.padStick' : TOUCH_STEERING[steerMode].line;
  return [
    [tr('tut.kLane'), steering ? tr(steering) : '◀ ▶'],
    [tr(pedals), tr(pad ? 'tut.padTriggers' : manual ? 'tut.tGasBrake' : 'tut.tBrake')],
    ['Nitro', pad ? tr('tut.padBoost') : 'NITRO'],
    [tr('tut.kLights'), tr(pad ? 'tut.padLights' : 'tut.tLights')],
    [tr('tut.kPause'), pad ? 'Start' : tr('tut.tPause')],
  ];
}

/**
 * Yields bare list items with nothing round them, so the element that receives them has to be the
 * list.
 */
function keysHtml(options: CoachStart): Markup {
  const rows = controlRows(options).map(
    ([action, control]) => html`<li><span>${action}</span><span>${control}</span></li>`,
  );
  return html`${rows}<li class="coach-keys-note"><span>${tr('tut.keysNote')}</span></li>`;
}

/**
 * The total is the number of lessons offered in this run, not of all that exist. The second of
 * five reads "2/5", and gains the "your turn" suffix once the player has taken over from a
 * demonstration. That suffix lasts until the next step brings a new `progress`.
 */
function counterText({ demo, order, step, progress }: Onboarding): string {
  if (step === null || step === 'go') return '';
  if (demo) return tr('tut.watch');
  return `${order.indexOf(step) + 1}/${order.length}${progress.ceded ? tr('tut.yourTurn') : ''}`;
}

/** Called on a change, never for every frame. */
export function render(onb: Onboarding): void {
  // Everything is read afresh from `onb`, so a caller has to change the state before it calls;
  // `stopCoach`, for one, clears `step` first.
  const { step } = onb;
  const box = elById('coach');
  setShown(box, step !== null && !onb.hold && !onb.filmEnd);
  box.classList.toggle('is-done', step === 'go');
  box.classList.toggle('is-demo', onb.demo);
  ringControl(onb);
  // Comes after the box and the ring are dealt with, so that ending the coach still hides the one
  // and removes the other.
  if (!step) return;

  box.dataset.step = step;
  setText(elById('coach-step'), counterText(onb));
  const icon = html`<svg class="ico coach-ico" viewBox="0 0 24 24" aria-hidden="true"><path d="${COACH_ICONS[step]}"/></svg>`;
  setHtml(elById('coach-text'), html`${icon}<span>${copy(onb, step)}</span>`);
  paintHelp(onb, step !== 'go');
}

function paintHelp({ keysOpen, replay, options }: Onboarding, teaching: boolean): void {
  // The closing `go` step has no lesson left to count, explain or skip, so these go away together,
  // and the list of controls with them even if it was open.
  for (const id of ['coach-step', 'coach-keys-btn', 'coach-skip']) setShown(elById(id), teaching);
  elById('coach-keys-btn').setAttribute('aria-expanded', String(teaching && keysOpen));
  // The label follows what `skipCoach` does: a replay is ended at once, while a first run moves on
  // to `go`.
  setText(elById('coach-skip'), tr(replay ? 'tut.exit' : 'tut.skip'));
  setShown(elById('coach-keys'), teaching && keysOpen);
  if (keysOpen) setHtml(elById('coach-keys'), keysHtml(options));
}

function ringControl({ step, options }: Onboarding): void {
  // The ring last set is not remembered, so all rings are cleared first. This also runs with a
  // null `step`, which leaves the screen without one.
  for (const ringed of document.querySelectorAll('.coach-ring')) ringed.classList.remove('coach-ring');
  // Gives null for steering by drag or tilt and outside a coached run, and undefined for a step
  // not in `RINGED`; in each case nothing is ringed.
  const selector = step === 'lane' ? TOUCH_STEERING[options.steerMode].ring : step && RINGED[step];
  if (selector) for (const control of document.querySelectorAll(selector)) control.classList.add('coach-ring');
}

/** A button over a race never keeps the focus, or the next press of Space would be its and not the nitro's. */
export function bindRaceButton(button: HTMLElement, action: () => void): void {
  // Cancelling the press does not cancel the `click` that follows, so the action can wait for
  // that.
  button.addEventListener('pointerdown', (event) => event.preventDefault());
  button.addEventListener('click', () => {
    // A click can also come from the keyboard, with no `pointerdown` before it, so the focus is
    // dropped here too, ahead of the action.
    button.blur();
    action();
  });
}

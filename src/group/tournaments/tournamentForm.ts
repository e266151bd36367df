/** The form in which a creator sets up a tournament, with the presets that fill it. */
import type { NewTournament } from '@/account/api/company/tournaments';
import { setShown, within } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { DAY_MS } from '@/base/durations';
import { oneOf } from '@/base/fields';
import { twoDigits } from '@/base/maths';
import { type TextKey, tr } from '@/shell/text/texts';
import { actHtml, MESSAGE_LINE } from './tournamentPages';
import {
  FINISH_METRES,
  FIRST_PRIZES,
  PLAYER_COUNTS,
  TITLE_LENGTH,
  TOURNAMENT_PASSWORD_LENGTH,
  TOURNAMENT_SKIES,
  type TournamentConfig,
  type TournamentPreset,
} from './tournamentRecords';
import './tournamentTexts';

/**
 * The value is compared by === with the chosen one, so both need the same type: '100' would not
 * mark the choice 100.
 */
type Choice = readonly [value: string | number, text: string];

/**
 * The hour goes into the date field unpadded and so needs two digits. A player count or goal that
 * is not in its list in tournamentRecords.ts would leave nothing marked as chosen.
 */
const USUAL = { players: 100, goal: 3000, hour: 14 } as const;

/** Per field, the values that may be sent and the text that names each. */
const WORDED = {
  when: { agora: 'torneio.f.now', marcar: 'torneio.f.schedule' },
  who: { pub: 'torneio.f.pub', priv: 'torneio.f.priv' },
  mode: { survival: 'torneio.mode.survival', finish: 'torneio.f.finish' },
  traffic: { pouco: 'torneio.f.little', normal: 'torneio.f.normal', muito: 'torneio.f.lots' },
  police: { sem: 'torneio.police.sem', normal: 'torneio.f.normal', muita: 'torneio.f.lotsP' },
  biome: { com: 'torneio.f.withB', sem: 'torneio.f.noB' },
} as const;

/**
 * The choices appear in the order in which WORDED lists them, and the texts are looked up at each
 * call, when the form is drawn.
 */
const wordedChoices = (field: keyof typeof WORDED) =>
  Object.entries(WORDED[field]).map(([value, text]): Choice => [value, tr(text)]);

/** Tomorrow afternoon, as the field for a local date and time writes it. */
export function usualStart(now: number): string {
  // The Date carries a day over into the next month or year: on the last day of January this is
  // the first of February.
  const day = new Date(now + DAY_MS);
  // getMonth counts from 0, hence the 1. A datetime-local field takes only months and days of two
  // digits, so February is written 02.
  const parts = [day.getFullYear(), day.getMonth() + 1, day.getDate()].map(twoDigits);
  return `${parts.join('-')}T${USUAL.hour}:00`;
}

/**
 * The keys come from FIRST_PRIZES, so a pack added there does not compile until it has a name
 * here.
 */
const PRIZE_NAMES: Readonly<Record<(typeof FIRST_PRIZES)[number], TextKey>> = {
  'cars:br': 'torneio.pack.br',
  'cars:jdm': 'torneio.pack.jdm',
  'cars:de': 'torneio.pack.de',
  'cars:us': 'torneio.pack.us',
};

/**
 * readForm, applyPreset and fitForm find the controls by the names given here, so a name has to
 * change in all of them together. The form comes out unfinished: the list of presets is empty
 * until paintPresets fills it, and fields that the choices do not ask for stay in view until
 * fitForm has run.
 */
export function formHtml(serverNow: number): Markup {
  return html`<form id="tn-form" class="acc-stack" novalidate>
    <fieldset class="tn-presets"><legend>${tr('torneio.preset')}</legend>
      <select class="field" name="preset" id="tn-preset" aria-label="${tr('torneio.preset')}"></select>
      <input class="field" name="presetName" maxlength="24" placeholder="${tr('torneio.presetPh')}" aria-label="${tr('torneio.presetPh')}" autocomplete="off">
      ${actHtml('preset-salvar', tr('torneio.save'))}${actHtml('preset-apagar', tr('torneio.delete'), 'ghost')}
    </fieldset>
    <div class="tn-fields">
      ${inputHtml('title', 'torneio.f.name', html`maxlength="${TITLE_LENGTH.max}" placeholder="${tr('torneio.f.namePh')}"`, 'tn-wide')}
      ${segHtml('when', 'torneio.f.when', wordedChoices('when'), 'marcar')}
      ${inputHtml('at', 'torneio.f.at', html`type="datetime-local" value="${usualStart(serverNow)}"`)}
      ${selectHtml(
        'max',
        'torneio.f.players',
        PLAYER_COUNTS.map((n) => [n, String(n)]),
        USUAL.players,
      )}
      ${selectHtml(
        'car',
        'torneio.f.prize',
        FIRST_PRIZES.map((item) => [item, tr(PRIZE_NAMES[item])]),
      )}
      ${selectHtml('who', 'torneio.f.who', wordedChoices('who'))}
      ${inputHtml('pw', 'torneio.f.pw', html`maxlength="${TOURNAMENT_PASSWORD_LENGTH.max}" placeholder="${tr('torneio.f.pwPh')}" autocapitalize="off" translate="no"`)}
      ${segHtml('mode', 'torneio.f.mode', wordedChoices('mode'), 'survival')}
      ${segHtml(
        'goal',
        'torneio.f.goal',
        FINISH_METRES.map((metres) => [metres, `${metres / 1000} km`]),
        USUAL.goal,
      )}
      ${segHtml('traffic', 'torneio.f.traffic', wordedChoices('traffic'), 'normal')}
      ${segHtml('police', 'torneio.f.police', wordedChoices('police'), 'normal')}
      ${selectHtml('sky', 'torneio.f.sky', [['', tr('torneio.sky.dia')], ...TOURNAMENT_SKIES.map((sky): Choice => [sky, tr(`torneio.sky.${sky}`)])])}
      ${segHtml('biome', 'torneio.f.biomes', wordedChoices('biome'), 'com')}
      <label class="check"><input type="checkbox" name="heli" checked>${tr('torneio.f.heli')}</label>
    </div>
    <div class="tn-send">${MESSAGE_LINE}<button class="primary" id="tn-submit">${tr('torneio.create')}</button></div>
    <p>${tr('torneio.f.note')}</p>
  </form>`;
}

/**
 * data-field sits on the label and not on the input, so that fitForm hides the wording together
 * with its control. Type, value and length limits come in through more.
 */
function inputHtml(name: string, label: TextKey, more: HtmlValue, look = ''): Markup {
  return html`<label class="acc-label ${look}" data-field="${name}">${tr(label)}<input class="field" name="${name}" autocomplete="off" spellcheck="false" ${more}></label>`;
}

/**
 * Without a chosen value the first choice is taken, so the list may not be empty: choices[0][0]
 * would throw.
 */
function selectHtml(
  name: string,
  label: TextKey,
  choices: readonly Choice[],
  chosen: Choice[0] = choices[0][0],
): Markup {
  return html`<label class="acc-label" data-field="${name}">${tr(label)}<select class="field" name="${name}">${optionsHtml(choices, chosen)}</select></label>`;
}

/**
 * When chosen is left out no option matches it, and the browser settles on the first one, as
 * paintPresets wants.
 */
const optionsHtml = (choices: readonly Choice[], chosen?: Choice[0]) =>
  choices.map(([value, text]) => html`<option value="${value}" ${value === chosen && 'selected'}>${text}</option>`);

/** A few choices that all fit side by side. */
function segHtml(name: string, label: TextKey, choices: readonly Choice[], chosen: Choice[0]): Markup {
  // The radio buttons share one name, so the browser keeps at most one checked and the group can
  // be read and set as a single value.
  return html`<fieldset class="acc-label" data-field="${name}"><legend>${tr(label)}</legend><div class="seg tn-seg">${choices.map(
    ([value, text]) =>
      html`<label><input type="radio" name="${name}" value="${value}" ${value === chosen && 'checked'}>${text}</label>`,
  )}</div></fieldset>`;
}

/**
 * A radio group comes back as a RadioNodeList, whose value is that of the checked button, so
 * callers treat it like any other field. The cast hides the null that an unknown name gives, and
 * reading its value would throw.
 */
const controlOf = (form: HTMLFormElement, name: string) =>
  form.elements.namedItem(name) as HTMLInputElement | RadioNodeList;

export const fieldText = (form: HTMLFormElement, name: string): string => controlOf(form, name).value;

/** Shows only the fields that the present choices ask for. */
export function fitForm(form: HTMLFormElement): void {
  const show = (name: string, shown: boolean) => setShown(within(form, `[data-field="${name}"]`), shown);
  show('at', fieldText(form, 'when') === 'marcar');
  // Hiding a field does not empty it: readForm sends the goal in survival mode too.
  show('goal', fieldText(form, 'mode') === 'finish');
}

/**
 * The first option has an empty value and stands for no preset; its text tells whether there are
 * any to pick. A preset's name is both its value and its text, so two of the same name could not
 * be told apart.
 */
export function paintPresets(form: HTMLFormElement, presets: readonly TournamentPreset[]): void {
  const first = tr(presets.length > 0 ? 'torneio.pickPreset' : 'torneio.noPreset');
  const choices = presets.map(({ name }): Choice => [name, name]);
  setHtml(form.elements.namedItem('preset') as HTMLSelectElement, html`${optionsHtml([['', first], ...choices])}`);
}

/**
 * A checkbox keeps its state in checked, and its value stays the same whether ticked or not, so it
 * cannot go through controlOf and fieldText.
 */
const heliBox = (form: HTMLFormElement) => form.elements.namedItem('heli') as HTMLInputElement;

/** The date, the password and when it is held stay as they were. */
export function applyPreset(form: HTMLFormElement, { name, title, max, pub, cfg, car }: TournamentPreset): void {
  const { mode, goal, traffic, police, sky, biome, heli } = cfg;
  // The keys are names of controls in formHtml, not of the preset: pub becomes the choice who, and
  // name goes into presetName, ready to be saved again.
  const values = {
    presetName: name,
    title,
    max,
    who: pub ? 'pub' : 'priv',
    car,
    mode,
    goal,
    traffic,
    police,
    sky,
    biome,
  };
  // Controls hold text, so a goal of 5000 becomes '5000' and checks that radio button. A value
  // that no button has leaves the group as it was, while a select ends up with nothing selected.
  for (const [field, value] of Object.entries(values)) controlOf(form, field).value = String(value);
  // A preset that says nothing of the helicopter counts as having it, as a new form does.
  heliBox(form).checked = heli !== false;
  // Setting values from code fires no change event, so the fields have to be fitted here.
  fitForm(form);
}

/** The time is sent as it was picked: the server compares it with its own clock. */
export function readForm(form: HTMLFormElement, dev: string): NewTournament {
  const text = (name: string): string => fieldText(form, name);
  // A date and time without a zone is read in that of the device. An empty field gives an invalid
  // date, whose NaN becomes 0, so at is a number in any case.
  const when = text('when') === 'agora' ? { now: true } : { at: new Date(text('at')).getTime() || 0 };
  // The casts check nothing at run time and rely on the choices that formHtml offers. An empty
  // password is left undefined, and only 'priv' makes a tournament private.
  return {
    title: text('title'),
    ...when,
    max: Number(text('max')) as NewTournament['max'],
    pub: text('who') !== 'priv',
    pw: text('pw') || undefined,
    car: text('car') as NewTournament['car'],
    dev,
    cfg: {
      mode: text('mode') as TournamentConfig['mode'],
      goal: Number(text('goal')) as NewTournament['cfg']['goal'],
      traffic: text('traffic') as TournamentConfig['traffic'],
      police: text('police') as TournamentConfig['police'],
      heli: heliBox(form).checked,
      sky: oneOf(text('sky'), TOURNAMENT_SKIES, ''),
      biome: text('biome') as TournamentConfig['biome'],
    },
  };
}

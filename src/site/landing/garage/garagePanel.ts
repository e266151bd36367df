/**
 * The garage section of the landing page: the visitor's choices, the panel that offers them, and when the 3D view may
 * come. Without it the section shows still pictures.
 */
import { elById, onClickIn } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { asRecord } from '@/base/fields';
import { deviceNavigator, mediaMatches } from '@/shell/device';
import { afterLoad, savesData, whenIdle } from '../visitorDevice';
import {
  CALIPER_HEX,
  CALIPERS,
  CARS,
  type GarageOption,
  type GarageRow,
  inLanguage,
  LASERS,
  NEONS,
  PART_BASE,
  PART_FACTORY,
  PART_NAMES,
  PART_VIEW,
  RIM_COLORS,
  RIM_LIST,
  TABS,
} from './garageOptions';
import type { CarEntry } from './HeroCar';
import type { HeroHandle } from './HeroStage';

/**
 * Relative, so it is resolved against the address of the page and not against this script.
 */
const FOLDER = '../baixartiktok/3d/';
/**
 * Goes into the query of the models, the posters and the list of parts alike. Raising it changes
 * all those addresses at once, so a browser does not mix cached files with new ones.
 */
const CAR_V = '8';
/**
 * Doubles as the assumed value where the browser does not tell its memory, so such a device passes
 * the test in can3d.
 */
const LEAST_MEMORY_GB = 2;
const STARTS = { marginPx: 200, idleDeadlineMs: 1200, withoutIdleMs: 200 } as const;
const PART_ROW = 'part-';

type CarParts = Readonly<Record<string, readonly string[]>>;

/**
 * The one record of what is chosen; syncUi derives the look of the buttons from it. Apart from the
 * car, which is an index into CARS, the values are option ids as text. The first values have to
 * agree with how the 3D view begins: its dark tint and black rims are built in, while neon and
 * laser are sent by start3d.
 */
const choice = {
  car: 0,
  paint: CARS[0].paint as string,
  rim: 'stock',
  rimc: '0',
  neon: '0',
  laser: '2',
  tint: 'dark',
  low: '0',
  /** By slot; one that is not there has the car's usual part. */
  parts: {} as Record<string, string>,
  tab: TABS[0].id,
};

/**
 * Empty until start3d has the answer, and still empty if the list could not be had. entryOf reads
 * it, so it must be filled before the view is mounted.
 */
let partsByCar: Readonly<Record<string, CarParts>> = {};
/**
 * Null both before the 3D view has come and after it was given up. In either state a new car
 * changes the still picture and clicks on options do nothing.
 */
let hero: HeroHandle | null = null;

const file = (name: string) => `${FOLDER}${name}?v=${CAR_V}`;
const rows = TABS.flatMap((tab) => tab.rows);
const rowOf = (id: string) => elById(`row-${id}`);
const isPartRow = ({ id }: GarageRow) => id.startsWith(PART_ROW);
const slotOf = ({ id }: GarageRow) => id.slice(PART_ROW.length);

function btn({ id, names, swatch }: GarageOption, { kind, prefix }: GarageRow): Markup {
  const name = inLanguage(names);
  if (kind === 'chip')
    return html`<button type="button" class="chip" data-v="${id}" aria-pressed="false">${name}</button>`;
  return sw(id, prefix ? `${inLanguage(prefix)} ${name}` : name, swatch, kind);
}

/** One without a colour is crossed out. The colours are set afterwards, each as a property. */
function sw(id: string, label: string, swatch: string | undefined, kind: GarageRow['kind']): Markup {
  const look = swatch ? kind : 'none';
  return html`<button type="button" class="sw sw-${look}" data-v="${id}" data-swatch="${swatch}" aria-pressed="false"
    aria-label="${label}" title="${label}"></button>`;
}

/**
 * Replaces the buttons, and the new ones all say that they are not pressed. Callers therefore run
 * syncUi afterwards.
 */
function fillRow(row: GarageRow, options: readonly GarageOption[]): void {
  const box = rowOf(row.id).querySelector('.g-options');
  if (!box) return;
  setHtml(box, html`${options.map((option) => btn(option, row))}`);
  for (const button of box.querySelectorAll<HTMLElement>('[data-swatch]')) {
    if (button.dataset.swatch) button.style.setProperty('--swatch', button.dataset.swatch);
  }
}

function buildPanel(): void {
  const cars = CARS.map(
    ({ title, subtitle }, car) =>
      html`<button type="button" class="btn" data-car="${car}" aria-pressed="false">
        <span>${title}<small>${inLanguage(subtitle)}</small></span>
      </button>`,
  );
  setHtml(elById('gar-cars'), html`${cars}`);
  const tabs = TABS.map(
    ({ id, title }) =>
      html`<button type="button" role="tab" id="tab-${id}" aria-controls="panel-${id}" data-tab="${id}">${inLanguage(title)}</button>`,
  );
  setHtml(elById('gtabs'), html`${tabs}`);
  const panels = TABS.map(
    (tab) =>
      html`<div role="tabpanel" id="panel-${tab.id}" aria-labelledby="tab-${tab.id}">
        ${tab.rows.map(
          ({ id, label }) =>
            html`<div class="g-row" id="row-${id}" data-row="${id}">
              <p class="g-label">${inLanguage(label)} <span></span></p>
              <div class="g-options"></div>
            </div>`,
        )}
      </div>`,
  );
  setHtml(elById('gopts'), html`${panels}`);
  // Rows without fixed options are those of the parts, and renderParts fills them. The elements
  // that fillRow looks up exist only after the markup above has been set.
  for (const row of rows) if (row.options) fillRow(row, row.options);
}

/**
 * An id without a name in PART_NAMES is shown as it is, so a part that is new in the car's list
 * still gets a button that can be used.
 */
function partName(slot: string, option: string): string {
  if (option === 'base') return inLanguage(PART_BASE);
  if (option === 'stock') return inLanguage(PART_FACTORY);
  const names = PART_NAMES[slot]?.[option];
  return names ? inLanguage(names) : option;
}

function partOption(slot: string, id: string): GarageOption {
  if (slot !== 'caliperColor') {
    const name = partName(slot, id);
    return { id, names: [name, name] };
  }
  // Calipers carry their prefix in the name itself, because their row has none. The red one is
  // called 'Calipers Red', and its colour comes from CALIPER_HEX.
  const label = id === 'base' ? inLanguage(CALIPERS.base) : `${inLanguage(CALIPERS.prefix)} ${partName(slot, id)}`;
  return { id, names: [label, label], swatch: CALIPER_HEX[id] };
}

/** The parts that the current car has. A row without any is hidden once they are known. */
function renderParts(): void {
  const parts = partsByCar[CARS[choice.car].id] ?? {};
  for (const row of rows.filter(isPartRow)) {
    const slot = slotOf(row);
    const options = parts[slot] ?? [];
    rowOf(row.id).hidden = options.length === 0;
    // 'base' is put in front so that a visitor can go back to the usual part. With no options the
    // row is emptied as well as hidden, which removes the buttons of the car before.
    const offered = options.length > 0 ? ['base', ...options] : [];
    fillRow(
      row,
      offered.map((id) => partOption(slot, id)),
    );
  }
}

/** The value that a row shows as chosen, and its name. */
function chosenIn(row: GarageRow): [value: string, name: string] {
  if (isPartRow(row)) {
    const value = choice.parts[slotOf(row)] ?? 'base';
    return [value, partName(slotOf(row), value)];
  }
  // The two paint rows share one value. With 'pearl' chosen, 'special' finds its name, while
  // 'paint' finds no such option, shows an empty name and has no pressed button. The cast stands
  // for the other row ids too, each of which is a field of choice.
  const value = row.id === 'special' ? choice.paint : String(choice[row.id as 'paint' | 'rim']);
  const option = row.options?.find(({ id }) => id === value);
  return [value, option ? inLanguage(option.names) : ''];
}

/**
 * Reads the whole state from choice and writes it to all the buttons, so it can be called after
 * any change and as often as needed. It has to come after renderParts, whose fresh buttons carry
 * no state.
 */
function syncUi(): void {
  for (const button of elById('gar-cars').querySelectorAll<HTMLElement>('[data-car]')) {
    button.setAttribute('aria-pressed', String(Number(button.dataset.car) === choice.car));
  }
  for (const row of rows) {
    const [value, name] = chosenIn(row);
    const element = rowOf(row.id);
    const label = element.querySelector('.g-label span');
    if (label) setText(label, name);
    for (const button of element.querySelectorAll<HTMLElement>('[data-v]')) {
      button.setAttribute('aria-pressed', String(button.dataset.v === value));
    }
  }
  for (const { id } of TABS) {
    elById(`tab-${id}`).setAttribute('aria-selected', String(id === choice.tab));
    elById(`panel-${id}`).hidden = id !== choice.tab;
  }
}

function showPoster(): void {
  const { id, alt } = CARS[choice.car];
  const poster = elById<HTMLImageElement>('poster');
  poster.alt = inLanguage(alt);
  poster.sizes = '(min-width: 900px) 58vw, 100vw';
  poster.srcset = `${file(`poster-${id}-640.webp`)} 640w, ${file(`poster-${id}-1100.webp`)} 1100w`;
}

async function pickCar(car: number): Promise<void> {
  if (car === choice.car) return;
  // Noted before parts is emptied, since these slots have to be reset on the stage once the new
  // car is there.
  const slots = Object.keys(choice.parts);
  // Paint, wheels and parts belong to a car and start over. Rim colour, neon, laser, tint and
  // height are kept.
  Object.assign(choice, { car, paint: CARS[car].paint, rim: 'stock', parts: {} });
  renderParts();
  syncUi();
  if (!hero) return showPoster();
  const stage = elById('stage');
  stage.classList.add('swap');
  try {
    await hero.show(car);
    // A second tap may have led on to another car.
    if (car === choice.car) {
      // Resets what may have been put on this car while it was loading, so that it agrees with the
      // emptied choice.
      hero.setPaint('stock');
      for (const slot of slots) void hero.setPart(slot, 'base');
      void hero.setRim('stock');
    }
  } catch {
    // The car before stays on the stage.
  }
  // Left to the latest pick. If an earlier one ended the transition, the stage would look ready
  // while the car wanted now is still loading.
  if (car === choice.car) stage.classList.remove('swap');
}

const touched = () => elById('stage').classList.add('touched');
/**
 * Turns '#33ccff' into the number 0x33ccff, or gives null for an entry without a colour. It works
 * for the numbered tables alone, where the id is also the index.
 */
const colourOf = (options: readonly GarageOption[], id: string): number | null => {
  const swatch = options[Number(id)].swatch;
  return swatch ? Number.parseInt(swatch.slice(1), 16) : null;
};

/** A part or wheel that does not arrive leaves the one before. */
const ignoreFailure = (change: Promise<void>) => void change.catch(() => {});

/**
 * 'base' is stored as a missing slot, which chosenIn reads back as 'base'. Thus the keys of
 * choice.parts are the slots that were really changed, and pickCar can use them as its list of
 * resets.
 */
function choosePart(view: HeroHandle, slot: string, option: string): void {
  if (option === 'base') delete choice.parts[slot];
  else choice.parts[slot] = option;
  ignoreFailure(view.setPart(slot, option));
  view.view(PART_VIEW[slot] ?? 'side');
}

function choosePaint(view: HeroHandle, id: string): void {
  choice.paint = id;
  // The view knows the car's own paint as 'stock'. Choosing 'black' on the Vento, whose paint is
  // 'black', sends 'stock', while on the Falke it sends 'black'.
  view.setPaint(id === CARS[choice.car].paint ? 'stock' : id);
}

/**
 * One entry for each row that is not a part, under the row's id. Each stores the choice before it
 * tells the view, so that the syncUi which follows in chooseOption shows the new value.
 */
const CHOOSE: Readonly<Record<string, (view: HeroHandle, id: string) => void>> = {
  paint: choosePaint,
  special: choosePaint,
  rim(view, id) {
    choice.rim = id;
    ignoreFailure(view.setRim(id));
    view.view('side');
  },
  rimc(view, id) {
    choice.rimc = id;
    view.setRimColor(colourOf(RIM_COLORS, id) ?? 0);
    view.view('side');
  },
  neon(view, id) {
    choice.neon = id;
    view.setNeon(colourOf(NEONS, id));
  },
  laser(view, id) {
    choice.laser = id;
    const colour = colourOf(LASERS, id);
    view.setLaser(colour);
    // Switching the laser off leaves the car as it stands, since there is nothing to look at in
    // front.
    if (colour !== null) view.view('front');
  },
  tint(view, id) {
    choice.tint = id;
    view.setTint(id);
  },
  low(view, id) {
    choice.low = id;
    view.setLow(id === '1');
    view.view('side');
  },
};

function chooseOption(button: HTMLElement): void {
  const row = button.closest<HTMLElement>('[data-row]')?.dataset.row ?? '';
  const value = button.dataset.v ?? '';
  // Nothing is stored without a view, so the buttons cannot show a choice that no car wears.
  if (!hero) return;
  touched();
  if (row.startsWith(PART_ROW)) choosePart(hero, row.slice(PART_ROW.length), value);
  else CHOOSE[row](hero, value);
  syncUi();
}

function listen(): void {
  onClickIn(elById('gar-panel'), 'button', (button) => {
    const { car, tab, v } = button.dataset;
    // The panel has one listener for its three sorts of buttons, which also covers those that
    // fillRow puts in later. An index of 0 is a real car, hence the test against undefined.
    if (car !== undefined) void pickCar(Number(car));
    else if (v !== undefined) chooseOption(button);
    else if (tab !== undefined) {
      choice.tab = tab;
      syncUi();
      // On a phone the strip is wider than the screen.
      button.scrollIntoView({ block: 'nearest', inline: 'center' });
    }
  });
  elById('nitro').addEventListener('click', () => {
    hero?.nitro();
    touched();
  });
}

function can3d(): boolean {
  const { deviceMemory = LEAST_MEMORY_GB } = deviceNavigator();
  const needed = ['IntersectionObserver', 'ResizeObserver', 'createImageBitmap'];
  if (savesData() || deviceMemory < LEAST_MEMORY_GB || !needed.every((name) => name in globalThis)) return false;
  try {
    const canvas = document.createElement('canvas');
    const gl = canvas.getContext('webgl2') ?? canvas.getContext('webgl');
    // The context was made as a test. Browsers allow a limited number of them, so it is given back
    // before the real canvas asks for its own.
    gl?.getExtension('WEBGL_lose_context')?.loseContext();
    return gl !== null;
  } catch {
    return false;
  }
}

async function fetchParts(): Promise<typeof partsByCar> {
  try {
    const answer = await fetch(file('baixar-pecas.json'));
    // A failed answer counts as a list without parts. The car can still be shown and painted, and
    // the rows of the parts are hidden.
    return answer.ok ? (asRecord(await answer.json()) as typeof partsByCar) : {};
  } catch {
    return {};
  }
}

function entryOf(car: string): CarEntry {
  const parts = Object.entries(partsByCar[car] ?? {}).map(([slot, options]) => [
    slot,
    Object.fromEntries(options.map((option) => [option, file(`pecas/${car}-${slot}-${option}.bin`)])),
  ]);
  // The stock wheels are in the car's own file and have no address of their own. For 'blade' on
  // the Vento the file is 'rodas/vento-blade.bin'.
  const rims = RIM_LIST.filter(({ id }) => id !== 'stock').map(({ id }) => [id, file(`rodas/${car}-${id}.bin`)]);
  return { src: file(`${car}.bin`), rims: Object.fromEntries(rims), parts: Object.fromEntries(parts) };
}

async function start3d(): Promise<void> {
  if (!can3d()) return no3d();
  try {
    // Both are fetched at the same time. The list cannot fail, as fetchParts turns errors into an
    // empty one, but a failed import ends in the still pictures.
    const [parts, { mountHero }] = await Promise.all([fetchParts(), import('./HeroStage')]);
    partsByCar = parts;
    renderParts();
    syncUi();
    const canvas = elById<HTMLCanvasElement>('car3d');
    const view = await mountHero(
      canvas,
      CARS.map(({ id }) => entryOf(id)),
      {
        reduced: mediaMatches('(prefers-reduced-motion: reduce)'),
        start: choice.car,
        onFirstFrame() {
          elById('stage').classList.add('live');
          elById('gar-panel').setAttribute('aria-busy', 'false');
        },
        onSpin: touched,
      },
    );
    view.setNeon(colourOf(NEONS, choice.neon));
    view.setLaser(colourOf(LASERS, choice.laser));
    // From here on another car goes straight to the stage.
    hero = view;
    // The visitor may have picked another car while the first was loading, when there was no hero
    // to tell. Showing the current choice brings the stage up to date.
    await view.show(choice.car);
    // Showing a car resets its paint, so a colour chosen during that wait has to be applied again.
    if (choice.paint !== CARS[choice.car].paint) view.setPaint(choice.paint);
    // A phone takes the GPU back when it needs it elsewhere.
    canvas.addEventListener('webglcontextlost', no3d, { once: true });
  } catch {
    no3d();
  }
}

function no3d(): void {
  hero = null;
  elById('stage').classList.remove('live');
  elById('gar-no3d').hidden = false;
  // The buttons for the cars stay, because changing the car still works with pictures. The options
  // go, as they need the view.
  for (const id of ['gar-load', 'gtabs', 'gopts']) elById(id).hidden = true;
  elById('gar-panel').setAttribute('aria-busy', 'false');
  showPoster();
}

/** Once the page is up, and its visitor comes near. */
function later(): void {
  if (!('IntersectionObserver' in globalThis)) {
    void start3d();
    return;
  }
  const observer = new IntersectionObserver(
    ([{ isIntersecting }]) => {
      // The observer reports once right after it starts, whether or not the stage is near. Without
      // this test the 3D files would be fetched at once.
      if (!isIntersecting) return;
      observer.disconnect();
      whenIdle(start3d, STARTS.idleDeadlineMs, STARTS.withoutIdleMs);
    },
    { rootMargin: `0px 0px ${STARTS.marginPx}px 0px` },
  );
  observer.observe(elById('stage'));
}

export function startGaragePanel(): void {
  buildPanel();
  renderParts();
  // Until they are known, the rows of the parts stand there with their labels.
  for (const row of rows.filter(isPartRow)) rowOf(row.id).hidden = false;
  // Follows renderParts and comes before the listeners, so the panel shows the first choices from
  // the start.
  syncUi();
  showPoster();
  listen();
  afterLoad(later);
}

/** A new player's first stop: the starter car in the showroom, to be dressed, shuffled and revved before the first run. */
import { elById, markActive, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, type Markup, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { screenBox } from '@/base/dom/screenBox';
import { randPick } from '@/base/maths';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { CarLook } from '@/cars/look/carLook';
import { clampLook } from '@/cars/owned/clampLook';
import { rightsOf } from '@/cars/owned/pageLooks';
import type { Game } from '@/core/Game';
import { startEnginePreview } from '@/garage/look/enginePreview';
import { poseFor } from '@/garage/panel/choices/choiceInput';
import { garageRect } from '@/garage/showroom/visibleCanvas';
import { addScreen } from '@/hud/Hud';
import { setGarageFocus } from '@/player/camera/showroomOrbit';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import '@/garage/panel/options.lazy.css';
import { bindInspect } from '@/garage/showroom/inspectGestures';
import { LOOK_STYLES, onStarterCar, styleLook } from './lookStyles';
import './starter.lazy.css';
import markup from './starter.lazy.html?raw';
import { closeStarter, keepStarter } from './starterFlow';
import { type StarterCategory, type StarterGroup, type StarterOption, starterGroups } from './starterOptions';
import { loadTutorialLook, showTutCar } from './tutorialCar';

// Registered while the module loads, because the class's field initialisers already ask for the
// rail's labels.
registerTexts({
  'start.rev': 'Acelerar',
  'dica.st.title': 'Seu {car}',
  'dica.st.tut': 'Só no tutorial',
  'dica.st.tutTitle': ' (só no tutorial)',
  'dica.st.drawn': 'Estilo sorteado: <b>{name}</b>',
  'dica.st.railBack': 'Voltar a fileira',
  'dica.st.railFwd': 'Avançar a fileira',
});

/**
 * Holds only what is open on the screen: group, category and last style. The look itself lives in
 * `game.starter.tutLook`, where the road finds it too, and each change to it made here goes
 * through `dress`.
 */
export class StarterUi {
  /**
   * Has to stay the first field. Initialisers run from top to bottom, and those below look up
   * elements that this markup brings in.
   */
  readonly root = mountMarkup(markup);
  private readonly groupRail = elById('st-groups');
  private readonly categoryRail = elById('st-cats');
  private readonly options = elById('st-options');
  private readonly railScroller = hScroller(this.categoryRail, {
    prev: tr('dica.st.railBack'),
    next: tr('dica.st.railFwd'),
  });
  /**
   * The two fields after this one start from its first entry, so there must be at least one group,
   * and each group needs at least one category.
   */
  private readonly groups = starterGroups();
  private group: StarterGroup = this.groups[0];
  private category: StarterCategory = this.group.categories[0];
  /** The index of the style that was drawn last. */
  private style = -1;
  private onBuilt: (() => void) | undefined;

  constructor(private readonly game: Game) {
    addScreen(game.hud, 'starter', this.root);
    bindInspect(elById('st-stage'), game.rig);
    // Either element can change the part of the canvas that stays uncovered, so both are watched.
    const sizes = new ResizeObserver(() => this.reportCover());
    for (const element of [elById('st-sheet'), game.canvas]) sizes.observe(element);
    onClick('st-rand', () => this.shuffle());
    onClick('st-rev', () => this.rev());
    onClick('st-go', () => this.finish());
    // The tabs, chips and tiles are drawn later by `paint`, so one listener on the root serves
    // them all.
    onClickIn(this.root, 'button', ({ dataset }) => this.onTap(dataset));
  }

  private get look(): CarLook {
    return this.game.starter.tutLook ?? loadTutorialLook();
  }

  /**
   * Each opening starts at the first group again. The car is put on show before `tellWait` looks
   * at whether it is being built, and that wait is not awaited, so the choices can be used
   * meanwhile.
   */
  show(onBuilt: () => void): void {
    this.onBuilt = onBuilt;
    this.followModel();
    void this.tellWait();
    this.showCategory(this.groups[0]);
    elById('st-go').focus({ preventScroll: true });
  }

  /** A slow device builds its first car for a while, and the road is empty meanwhile. */
  private async tellWait(): Promise<void> {
    const { slot } = this.game.player;
    const notice = elById('st-wait');
    // The notice appears only if a build is under way; with a finished car it stays hidden
    // throughout.
    setShown(notice, slot.building);
    await slot.ready;
    setShown(notice, false);
  }

  /** The launch switches decide which model is the starter. */
  followModel(): void {
    showTutCar(this.game, true);
    setText(elById('st-title'), tr('dica.st.title', { car: CAR_SPECS[this.look.model].name }));
  }

  private reportCover(): void {
    const { hud, renderer, canvas } = this.game;
    // The observer keeps running after the dialog has closed. Without this check a resize on
    // another screen would overwrite that screen's visible rectangle.
    if (hud.current !== 'starter') return;
    renderer.visibleRect = garageRect(screenBox(canvas), screenBox(elById('st-sheet')));
  }

  /**
   * A button carries one of three data fields, and the first that fits decides: a known group
   * opens its first category, a category stays within the current group, a value changes the look.
   */
  private onTap({ group, cat, value }: DOMStringMap): void {
    const picked = this.groups.find(({ id }) => id === group);
    if (picked) this.showCategory(picked);
    else if (cat) this.showCategory(this.group, cat);
    else if (value) this.choose(value);
  }

  private showCategory(group: StarterGroup, categoryId?: string): void {
    this.group = group;
    // A missing or unknown id falls back to the first category, which is what a tap on a group tab
    // relies on.
    this.category = group.categories.find(({ id }) => id === categoryId) ?? group.categories[0];
    setGarageFocus(this.game.rig, this.category.focus);
    this.paint();
    elById('st-body').scrollTop = 0;
    // Must follow `paint`: the chip is found by its position, and only then does the rail hold the
    // chips of this group in the order of its categories.
    this.railScroller.reveal(this.categoryRail.children[group.categories.indexOf(this.category)], 'smooth');
  }

  private choose(value: string): void {
    const { key, focus } = this.category;
    // The look is made valid again after the change, so the tile marked in the end is the one the
    // look really has, even where that differs from the tap.
    const look = onStarterCar({ ...this.look, [key]: value });
    this.dress(look, key === 'exhaust' ? poseFor(key, value, look.model) : focus);
  }

  private shuffle(): void {
    // Leaves out the style drawn last, so two shuffles in a row never give the same one. At first
    // `style` is -1, which excludes nothing: 11 candidates, and 10 from then on.
    this.style = randPick([...LOOK_STYLES.keys()].filter((index) => index !== this.style));
    redraw(elById('st-style'), trHtml('dica.st.drawn', { name: dataText(LOOK_STYLES[this.style].name) }));
    // A style replaces the whole look, including parts the player had chosen by hand. It touches
    // many parts at once, so no single one gets the camera.
    this.dress(styleLook(this.style), null);
  }

  private dress(look: CarLook, focus: string | null): void {
    // Stored before the rest, because `paint` reads the look back from here to mark the chosen
    // tile.
    this.game.starter.tutLook = look;
    showTutCar(this.game, true);
    setGarageFocus(this.game.rig, focus);
    this.paint();
  }

  private rev(): void {
    const { classList } = elById('st-rev');
    startEnginePreview(this.game, () => classList.remove('playing'));
    this.game.rev.previewInd = true;
    classList.add('playing');
  }

  /**
   * The callback comes last, so it finds the look kept, the dialog closed and `raceDue` set.
   */
  private finish(): void {
    keepStarter(this.game, this.look);
    closeStarter(this.game);
    this.game.starter.raceDue = true;
    this.onBuilt?.();
  }

  /** Whether the value would stay on the player's own car. */
  private owns(value: string): boolean {
    const { vip, owned } = this.game.account;
    const { key } = this.category;
    // Tests the value alone on a starter car, so that other borrowed parts of the current look
    // have no say. The comparison is with the sanitised field and not with `value`, which is text
    // even where the look holds a number, as for `rimSize`.
    const wanted = onStarterCar({ [key]: value });
    return clampLook(wanted, rightsOf(vip, owned))[key] === wanted[key];
  }

  /** A choice changes marks only, so that the pictures stay put. */
  private paint(): void {
    const { group, category, options } = this;
    // Which button is chosen is left out of the markup and set by `markChosen` afterwards. The
    // marks therefore have to come after the three redraws, as does the search for `.is-tut`,
    // which reads the tiles just drawn.
    redraw(this.groupRail, html`${this.groups.map(groupTab)}`);
    redraw(this.categoryRail, html`${group.categories.map(categoryChip)}`);
    redraw(options, html`${category.options.map((option) => optionTile(option, this.owns(option.value)))}`);
    options.ariaLabel = category.label;
    setShown(elById('st-note'), options.querySelector('.is-tut') !== null);
    markChosen(this.groupRail, 'group', group.id);
    markChosen(this.categoryRail, 'cat', category.id);
    markChosen(options, 'value', String(this.look[category.key]));
  }
}

/**
 * Goes over all buttons of the row, so the former choice loses its mark in the same pass. Both
 * sides are compared as text.
 */
function markChosen(row: Element, field: string, chosen: string): void {
  for (const button of row.querySelectorAll('button')) markActive(button, button.dataset[field] === chosen);
}

function groupTab({ id, icon, label }: StarterGroup): Markup {
  return html`<button type="button" data-group="${id}"><svg class="ico"><use href="#i-${icon}"/></svg>${label}</button>`;
}

function categoryChip({ id, label }: StarterCategory): Markup {
  return html`<button type="button" class="chip" data-cat="${id}">${label}</button>`;
}

/**
 * Counts on `html` printing nothing for `false`, which is what each condition yields for an owned
 * option. A tile that is not owned can still be tapped: it may be worn in the tutorial, and the
 * band says so.
 */
function optionTile({ value, name, picture }: StarterOption, owned: boolean): Markup {
  return html`<button type="button" class="tile ${!owned && 'is-tut'}" data-value="${value}"
    title="${name}${!owned && tr('dica.st.tutTitle')}"><span class="pic">${picture}</span><span class="name">${name}</span>
    ${!owned && html`<span class="band">${tr('dica.st.tut')}</span>`}</button>`;
}

/** Everything that the garage's panel holds. A new tab is a row of the first table, anything else a row of the second. */
import type { Markup } from '@/base/dom/html';
import { isCarriola } from '@/cars/catalogue/modelIds';
import type { Game } from '@/core/Game';
import { TrunkButton } from '@/economy/trunk/TrunkButton';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon, lineIcon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import { stripesRefresher } from '../editors/stripes/stripeSync';
import { mountExtras } from '../extras/extraTiles';
import { TuningPointers } from '../performance/TuningPointers';
import { TryOnUi } from '../preview/TryOnUi';
import type { GaragePanel } from './GaragePanel';
import { ModelHeader } from './models/ModelHeader';
import { ProgressionOffer } from './models/ProgressionOffer';
import { RainbowCollection } from './models/RainbowCollection';
import type { PanelPart } from './panelPart';
import { ColoursTab } from './tabs/ColoursTab';
import { InteriorTab } from './tabs/InteriorTab';
import { mountParts } from './tabs/partsTab';
import { mountWheels } from './tabs/wheelsTab';

/**
 * Describes the panel as two tables: tabs that are filled on demand, and add-ons that are built
 * from the panel straight away when their function is called. A tab's icon is made once, when the
 * module loads, while its label and its condition are functions and so follow the current
 * language, switches and car. `mount` hands back the part that fills the pane, or a promise of it
 * where the tab's code is imported only then, so a caller has to await the result before using the
 * part.
 */
export interface GarageTab {
  readonly id: string;
  readonly icon: Markup;
  label(): string;
  /**
   * Left out for a tab that has no condition. It takes the game because the answer can change with
   * the car.
   */
  shown?(game: Game): boolean;
  /** Fills the pane, at the first press. */
  mount(pane: HTMLElement, panel: GaragePanel): PanelPart | Promise<PanelPart>;
}

/** The kart has neither bodywork nor a choice of wheels. */
const isRealCar = ({ look }: Game) => !isCarriola(look.model);

/**
 * `shown` and `mount` are independent: a row's condition is not tested again while its pane is
 * being filled.
 */
export const GARAGE_TABS: readonly GarageTab[] = [
  {
    id: 'colors',
    icon: icon('drop'),
    // Looked up at each call; a plain string would keep the language in force when the module
    // loaded.
    label: () => tr('garh.tab.colors'),
    mount: (pane, panel) => new ColoursTab(pane, panel),
  },
  { id: 'parts', icon: icon('part'), label: () => tr('garh.tab.parts'), shown: isRealCar, mount: mountParts },
  { id: 'wheels', icon: icon('wheel'), label: () => tr('garh.tab.wheels'), shown: isRealCar, mount: mountWheels },
  { id: 'extras', icon: icon('extra'), label: () => tr('garh.tab.extras'), mount: mountExtras },
  {
    id: 'perf',
    icon: icon('bolt'),
    label: () => tr('gar.tab.perf'),
    shown: () => switchOn('perf'),
    // The import sits inside `mount`, so this row does not load the performance code before the
    // tab is mounted. A static import at the top would undo that.
    mount: async (pane, { game }) => new (await import('../performance/PerformanceUi')).PerformanceUi(pane, game),
  },
  {
    id: 'som',
    icon: icon('sound'),
    label: () => tr('gar.som.tab'),
    shown: () => switchOn('escape2'),
    mount: async (pane, panel) => new (await import('../sound/SomPanel')).SomPanel(pane, panel),
  },
  {
    id: 'interior',
    icon: lineIcon('M8 2.5h4v3H8zM7.5 8h5l1.5 7.5h5.5V19H8zM10 19v2.5M17.5 19v2.5'),
    label: () => tr('race.ck.tab'),
    // Both must hold: a gate that is not null, and a model other than the kart.
    shown: (game) => game.ckGate !== null && isRealCar(game),
    mount: (pane, panel) => new InteriorTab(pane, panel),
  },
  {
    id: 'presets',
    icon: icon('save'),
    label: () => tr('garh.tab.presets'),
    mount: async (pane, panel) => new (await import('../presets/PresetsUi')).PresetsUi(pane, panel),
  },
];

/** What is there whichever tab shows. */
export const ADD_ONS: readonly ((panel: GaragePanel) => PanelPart)[] = [
  (panel) => new ModelHeader(panel),
  (panel) => new RainbowCollection(panel),
  (panel) => new ProgressionOffer(panel),
  (panel) => new TuningPointers(panel),
  (panel) => new TryOnUi(panel),
  ({ game }) => new TrunkButton(game),
  ({ game }) => stripesRefresher(game),
];

/** "Extras": everything that is neither paint, bodywork nor wheels, one tile each, and the way back to the factory. */
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { SecondPress } from '@/base/SecondPress';
import { isCarriola } from '@/cars/catalogue/modelIds';
import { hasGapcam, hasLadderItem, hasTapeItem, ownedTowColors, towFocusPart } from '@/cars/look/accessoryCodes';
import { ownsAnyStripe } from '@/cars/look/stripes';
import { switchOn } from '@/shell/launch/launchSwitches';
import { lineIcon } from '@/shell/look/icon';
import { type TextEnd, tr } from '@/shell/text/texts';
import { mountDecalEntry } from '../editors/stickers/decalEntry';
import { mountFaixasEntry } from '../editors/stripes/faixasEntry';
import { resetLook } from '../look/editLook';
import { startEnginePreview, stopEnginePreview } from '../look/enginePreview';
import {
  choiceOption,
  lookSegments,
  markPicked,
  onPick,
  optionBlock,
  ownSegments,
  setOptionValue,
} from '../panel/choices/optionBlocks';
import type { GaragePanel } from '../panel/GaragePanel';
import { OptionStrip, type StripTile } from '../panel/OptionStrip';
import type { GarageView, PanelOption, PanelPart } from '../panel/panelPart';
import './extrasTexts';
import { GapcamOption } from './GapcamOption';
import { laserOption, neonOption, ownsLaser, ownsTrail, trailOption } from './lightOptions';
import { ownsPlate, plateOption } from './plateOption';
import { TowStrapUi } from './TowStrapUi';
import { ladderOption, tapeOption } from './tapeAndLadder';

/**
 * One row of the table below. `stripTile` turns it into what the strip understands, so a new extra
 * needs a row here and its text, and no change to the mounting.
 */
interface ExtraTile {
  /** The tile's name is the text `xg.i.<key>`. */
  readonly key: TextEnd<'xg.i.'>;
  /** A path on the icons' grid of 24. */
  readonly icon: string;
  /**
   * Called once for each tile when the pane is mounted, not when the tile is opened, so all
   * options exist from the start.
   */
  make(panel: GaragePanel): PanelOption;
  /** Whether anything of it is the player's; absent for what is free. */
  own?(view: GarageView): boolean;
  /** The camera's pose. */
  readonly focus: string | null | ((view: GarageView) => string);
  /**
   * Left out, the tile is not offered while the chosen model is a carriola.
   */
  readonly onKart?: boolean;
}

/**
 * Milliseconds given to SecondPress for the confirmation of a reset.
 */
const RESET_CONFIRM_MS = 3500;

// biome-ignore format: a table
const EXTRA_TILES: readonly ExtraTile[] = [
  { key: 'neon',   make: neonOption,   focus: 'neon', onKart: true,
    icon: 'M3 14v-3l3-1 2.5-4h7L18 10l3 1v3zM5 17.5h14M8 20.5h8' },
  { key: 'laser',  make: laserOption,  focus: 'laser', own: ownsLaser,
    icon: 'M10 6C1 6 1 18 10 18zM13 10l9-3M13 14l9 3' },
  { key: 'fitax',  make: tapeOption,   focus: 'fx', own: ({ owned }) => hasTapeItem(owned),
    icon: 'M3 7h18v10H3zM7 5l10 14M17 5L7 19' },
  { key: 'faixas', make: mountFaixasEntry, focus: 'faixaW', own: ({ owned }) => ownsAnyStripe(owned),
    icon: 'M3 20l7-16h3L6 20zM11 20l7-16h3l-7 16z' },
  { key: 'decal',  make: mountDecalEntry, focus: 'decalL',
    icon: 'M4 4h16v10l-6 6H4zM20 14h-6v6M7 11l3-3 3 3 3-3' },
  { key: 'tint',   make: tintOption,   focus: 'tint',
    icon: 'M2.5 18L6 6h12l3.5 12zM8.5 15l3-6M13 15l1.5-3' },
  { key: 'plate',  make: plateOption,  focus: 'plateStyle', own: ownsPlate,
    icon: 'M2 7h20v10H2zM2 10h20M6 13.5h4M13 13.5h5' },
  { key: 'tow',    make: (panel) => new TowStrapUi(panel), focus: ({ look }) => towFocusPart(look.ts ?? ''),
    // One colour of any kind is enough for the tile to count as owned.
    own: ({ owned }) => ownedTowColors(owned).length > 0,
    icon: 'M5 4h14M9.5 4v7C5 17 8 21 12 21s7-4 2.5-10V4M12 13c-2 3-1 4.5 0 4.5s2-1.5 0-4.5' },
  { key: 'gapcam', make: (panel) => new GapcamOption(panel), focus: 'gc', own: ({ owned }) => hasGapcam(owned),
    icon: 'M3 20h9M7.5 20L15 10.5M13 3.5h7.5v7H13z' },
  { key: 'escada', make: ladderOption, focus: 'esc', own: ({ owned }) => hasLadderItem(owned),
    icon: 'M8 3v18M16 3v18M8 7h8M8 12h8M8 17h8' },
  { key: 'trail',  make: trailOption,  focus: 'trail', own: ownsTrail, onKart: true,
    icon: 'M14 8h8v8h-8zM5 8.5h6M2 12h9M5 15.5h6' },
  { key: 'sound',  make: soundOption,  focus: null, onKart: true,
    icon: 'M3 9.5h4L12 5v14l-5-4.5H3zM15.5 9a4 4 0 0 1 0 6M18.5 6a8 8 0 0 1 0 12' },
];

/**
 * The options are made first, since the strip takes them over as tiles. The reset button is
 * mounted on the pane separately: it is no tile, and the strip's painting and closing do not
 * concern it.
 */
export function mountExtras(pane: HTMLElement, panel: GaragePanel): PanelPart {
  const tiles = EXTRA_TILES.map((extra) => stripTile(extra, extra.make(panel)));
  const strip = new OptionStrip(pane, panel, tr('xg.nav'), tiles);
  pane.classList.add('extras');
  addResetButton(pane, panel);
  return {
    // The switch is read at each paint, so the layout follows it without the pane being mounted
    // again.
    paint(view) {
      // Before the newer extras are released, the few others are a plain list.
      pane.classList.toggle('is-list', !switchOn('perso2'));
      strip.paint(view);
    },
    // A plain list has no single open tile for the camera to follow, so it is given the pose for
    // the tint.
    focus: (view) => (switchOn('perso2') ? strip.focus(view) : 'tint'),
    close: () => strip.close(),
  };
}

function stripTile({ key, icon, own, focus, onKart }: ExtraTile, option: PanelOption): StripTile {
  return {
    key,
    name: tr(`xg.i.${key}`),
    option,
    // The picture is the row's icon and does not vary with the car.
    preview: () => lineIcon(icon),
    // The tow strap's pose depends on the end and side in the look, so a function is asked again
    // with the current view. A string or null is passed on as it is.
    focus: (view) => (typeof focus === 'function' ? focus(view) : focus),
    // Asked of the look in view, so the set of tiles changes with the model picked.
    offered: ({ look }) => onKart || !isCarriola(look.model),
    // Compared with false on purpose: a row without `own` gives undefined, which must not lock
    // what is free. `!own?.(view)` would lock neon, decals, tint and sound.
    locked: (view) => own?.(view) === false,
  };
}

function tintOption(): PanelOption {
  // The keys are the values of `look.tint`, so one table gives both the choices and the name of
  // the current one.
  const names = { clear: tr('garh.tint.clear'), dark: tr('garh.tint.dark'), limo: tr('garh.tint.limo') };
  return choiceOption(tr('xg.i.tint'), lookSegments('tint', Object.entries(names)), ({ look }) => names[look.tint]);
}

/** Whether the engine is heard in the menu. It is a setting, and no part of the look. */
function soundOption(panel: GaragePanel): PanelOption {
  const { game } = panel;
  const names = { on: tr('garh.on'), off: tr('garh.off') };
  const root = optionBlock(tr('xg.i.sound'), ownSegments('sound', Object.entries(names)));
  onPick(root, 'sound', (value) => {
    // The setting is changed first, then the engine is started or stopped at once, so that the
    // player hears the choice.
    game.commands.applySetting('garageSound', value === 'on');
    if (value === 'on') startEnginePreview(game);
    else stopEnginePreview(game);
    // No look changes here, so the garage is asked to redraw; `paint` then reads the new state
    // back from the settings.
    panel.renderGarage();
  });
  return {
    root,
    paint() {
      // Read from the settings rather than the view, as the sound belongs to the player's game and
      // not to a car.
      const state = game.settings.garageSound ? 'on' : 'off';
      markPicked(root, 'sound', state);
      setOptionValue(root, names[state]);
    },
  };
}

/** The button takes two presses in a row, since there is no way back. */
function addResetButton(pane: HTMLElement, panel: GaragePanel): void {
  // Mounted without a label; the first `paint` below fills it in.
  const button = mountMarkup(html`<button type="button" class="cv-sec reset-look"></button>`, pane);
  const sure = new SecondPress(RESET_CONFIRM_MS);
  // `armed` is a string, and an empty one means that no press is waiting for its confirmation. The
  // class and the label both follow it, so they cannot disagree.
  const paint = (): void => {
    button.classList.toggle('confirm', sure.armed !== '');
    setText(button, tr(sure.armed ? 'garh.resetAgain' : 'garh.reset'));
  };
  paint();
  button.addEventListener('click', () => {
    // The first press arms the button and ends at the return below; the second, while it is still
    // armed, gives true and goes on to the reset. `paint` is handed over as well as called, so
    // that SecondPress can redraw the button itself.
    const isSure = sure.press('reset', paint);
    paint();
    if (!isSure) return;
    resetLook(panel.game);
    panel.say(tr('garh.resetDone'));
  });
}

/**
 * The custom camera: a live preview over presets, six sliders and the share code. Its rows are the screen's own kinds,
 * so keys and pads walk them like any other.
 */
import { elById } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { CAM_CUSTOM_DEFAULT, CAM_CUSTOM_KEYS, CAM_CUSTOM_RANGES, type CamField } from '@/player/camera/customCam';
import { a11yState } from '@/shell/a11y/a11yState';
import { fmtNumber } from '@/shell/text/formats';
import { tr, trHtml } from '@/shell/text/texts';
import { action, block, type ChoiceRow, type Row, type SliderRow } from '../rows/rowKinds';
import { mountEntry, PaneView, paintPane } from '../rows/rowViews';
import { renderSettings } from '../settingsEntry';
import { mountCamPreview } from './camPreview';
import { clearCodeMessage, mountCodeRow } from './codeRow';
import { CAM_PRESETS, cameraOf, presetOf, setCamera } from './playerCamera';
import './cameraTexts';
import './cameraPanel.lazy.css';

/**
 * The sign is put in front of the absolute value by hand, so 2 reads +2°, -6 reads −6° with a true
 * minus sign, and 0 stands without a sign.
 */
const degrees = (value: number): string => `${value > 0 ? '+' : value < 0 ? '−' : ''}${Math.abs(value)}°`;

/**
 * The slider counts in tenths: -15 gives the text for left with 1.5 in it. Zero has a text of its
 * own, because neither side would fit it.
 */
function sideways(tenths: number): string {
  if (tenths === 0) return tr('cfg.cam.center');
  return tr(tenths < 0 ? 'cfg.cam.left' : 'cfg.cam.right', { m: fmtNumber(Math.abs(tenths) / 10) });
}

const VALUE_TEXTS: Partial<Record<CamField, (value: number) => string>> = {
  side: sideways,
  pitch: degrees,
  fov: degrees,
};

/** The text that says why a slider has no effect now, if it has none. */
function whyOff({ settings }: Game, field: CamField): string | null {
  // Distance has no effect in the bumper view, and the speed effect has none while motion is
  // reduced. Every other field gets null and stays usable.
  if (field === 'dist' && settings.camView === 'bumper') return 'cfg.cam.noBumper';
  return field === 'speed' && a11yState.reduceMotion ? 'cfg.cam.noMotion' : null;
}

function offsetRow(field: CamField): SliderRow {
  const { min, max, step } = CAM_CUSTOM_RANGES[field];
  return {
    kind: 'slider',
    id: `cam-${field}`,
    label: `cfg.cam.${field}`,
    // The reason takes the place of the usual description. The row is disabled by the same test,
    // so a disabled slider also says why.
    desc: (game) => whyOff(game, field) ?? `cfg.cam.${field}D`,
    disabled: (game) => whyOff(game, field) !== null,
    range: [min, max, step],
    standard: () => CAM_CUSTOM_DEFAULT[field],
    says: VALUE_TEXTS[field],
    get: (game) => cameraOf(game).cam[field],
    set(game, value) {
      // Copies the current record with one field replaced, since setCamera saves a whole record.
      // View and style are not passed on, so they stay as they are.
      setCamera(game, { cam: { ...cameraOf(game).cam, [field]: value } });
      // One slider changes what other rows show: the matching preset and the share code are both
      // worked out from the camera.
      renderSettings(game);
    },
  };
}

const PRESETS_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'cam-presets',
  store: 'cam',
  key: 'preset',
  label: 'cfg.cam.presets',
  options: CAM_PRESETS.map(({ id }) => [id, `cfg.camPre.${id}`]),
  // Nothing stores which preset was picked. It is found by comparing view and values, so moving a
  // slider off a preset's values leaves null, unless the new values match another preset.
  get: (game) => presetOf(cameraOf(game)),
  // An id that is not in the list becomes an empty object, for which setCamera changes nothing.
  set: (game, chosen) => setCamera(game, CAM_PRESETS.find(({ id }) => id === chosen) ?? {}),
};

function resetCamera(game: Game): void {
  // Goes further than the default preset, which has the same view and values but leaves the style
  // alone.
  setCamera(game, { view: 'far', style: 'normal', cam: CAM_CUSTOM_DEFAULT });
  // The message may still speak of a code that was applied before the reset.
  clearCodeMessage();
  showToast(game.hud, trHtml('cfg.cam.reset'));
}

/**
 * The code row moves the focus to the reset button by its id, so the id "cam-reset" must stay the
 * same in both places.
 */
const ROWS: readonly Row[] = [
  action({ desc: 'cfg.cam.intro' }),
  block('cam-preview', mountCamPreview),
  PRESETS_ROW,
  ...CAM_CUSTOM_KEYS.map(offsetRow),
  block('cam-share', mountCodeRow),
  action({}, { id: 'cam-reset', label: 'cfg.reset', press: resetCamera }),
];

export class CameraCustomUi {
  private readonly pane: PaneView;

  constructor(
    private readonly root: HTMLElement,
    game: Game,
  ) {
    this.pane = new PaneView(game);
    mountEntry(this.pane, { title: 'cfg.cam.title', rows: ROWS }, root);
    // The panel paints itself once here, because cameraBlock passes a paint on only to a panel
    // that already exists.
    this.refresh();
  }

  refresh(): void {
    paintPane(this.pane);
    for (const mark of this.root.querySelectorAll<HTMLElement>('.mix-mid')) mark.dataset.label = tr('cfg.cam.def');
    const presets = elById('cam-presets').querySelector('.seg');
    // aria-labelledby takes precedence over aria-label, so it has to go before the label set below
    // can be heard.
    presets?.removeAttribute('aria-labelledby');
    presets?.setAttribute('aria-label', tr('cfg.cam.presetsAria'));
  }
}

/** The sticker editor: up to four copies of a kit's art and of the player's own text, each on a face of the car. */
import { fontArrival, TEXT_BAND } from '@/cars/decals/stickerPlacement';
import { DECAL_FONTS, hasDecalKit, readDecals, type Sticker, writeDecals } from '@/cars/look/decals';
import { LABEL_LENGTH } from '@/cars/look/plateText';
import { decalSurf } from '@/player/model/liveryPreview';
import { tr } from '@/shell/text/texts';
import type { GaragePanel } from '../../panel/GaragePanel';
import type { GarageView, PanelPart } from '../../panel/panelPart';
import { decalHost, type EditorHost } from '../../wiring/editorHosts';
import { type Actions, EditorSheet } from '../EditorSheet';
import type { Editor } from '../editorEntry';
import { LetteringField } from '../LetteringField';
import { OncePerFrame } from '../OncePerFrame';
import { DecalDraft } from './DecalDraft';
import { DecalPad } from './DecalPad';
import { decalBlocks, letteredSet } from './decalMarkup';

/**
 * The kits the car in view can wear. The first is used when the car has none on, and an empty list
 * keeps the editor closed.
 */
type KitsOf = (view: GarageView) => readonly string[];

export function createDecalEditor(panel: GaragePanel, kitsOf: KitsOf): Editor {
  return new DecalEditor(panel, kitsOf);
}

/**
 * Every button press takes one path: the draft is edited, written into the game's look, applied to
 * the car and painted again. A drag takes a shorter one, with a preview for each move and a single
 * apply at its end.
 */
class DecalEditor implements Editor, PanelPart {
  private readonly draft = new DecalDraft();
  private readonly nextFrame = new OncePerFrame();
  private readonly host: EditorHost;
  private readonly sheet: EditorSheet;
  private readonly pad: DecalPad;
  private readonly lettering: LetteringField;

  constructor(
    private readonly panel: GaragePanel,
    private readonly kitsOf: KitsOf,
  ) {
    const words = { name: 'decal', label: tr('gar.dec.editAria'), back: tr('gar.dec.backAria') };
    this.host = decalHost(panel.game);
    // `actions` reads the draft at once, which works because the fields with initial values are
    // set before the constructor's body runs.
    this.sheet = new EditorSheet(panel, words, this.actions());
    this.pad = new DecalPad({ move: (x, y) => this.dragTo(x, y), end: () => this.host.apply(false) });
    this.lettering = new LetteringField(panel.game.account, {
      id: 'decal-text',
      check: 'POST /api/decal/text',
      words: {
        title: tr('gar.dec.text'),
        label: tr('gar.dec.textAria'),
        apply: tr('gar.dec.apply'),
        hint: tr('gar.dec.textHint', { max: LABEL_LENGTH }),
        accepted: `✓ ${tr('gar.dec.textOk')}`,
        empty: tr('gar.dec.errEmpty'),
        terms: tr('gar.dec.errTerms'),
        failed: tr('conta.noServer'),
      },
      take: (text) => this.change(() => this.draft.style({ text })),
    });
    // The names are blocks that `draw` fills anew on each paint. The pad and the lettering field
    // go in as elements of their own, so a paint replaces neither a drag in progress nor
    // half-typed text.
    this.sheet.stack('stickers', this.pad.root, 'placing', this.lettering.root, 'style');
    // A text's box on the pad is as wide as its font makes it.
    for (const { id } of DECAL_FONTS) void fontArrival(id, TEXT_BAND.height).then(() => this.paintPad());
  }

  open(): void {
    const { view } = this.panel;
    const onCar = readDecals(view.look);
    const [firstKit] = this.kitsOf(view);
    if (!firstKit) return;
    // The draft is filled before the sheet hands this part to the panel. On a car without stickers
    // it holds null, so the editor opens switched off but knows which kit "on" should bring.
    this.draft.begin(onCar?.kit ?? firstKit, onCar);
    this.sheet.open(this, '[data-act="turn"]');
  }

  paint(view: GarageView): void {
    // The car in view may have changed to one without kits while the editor was open.
    if (this.kitsOf(view).length === 0) {
      this.panel.closeEditor();
      return;
    }
    const { draft, sheet } = this;
    const { sticker } = draft;
    sheet.draw(decalBlocks(draft));
    // The keys are the action names of the steppers, by which the sheet finds each read-out.
    if (sticker) sheet.showReadOuts({ size: `${sticker.s} cm`, rotate: `${sticker.r}°` });
    this.lettering.show(letteredSet(draft)?.text ?? null);
    this.paintPad();
  }

  /**
   * Names the face of the selected sticker, such as `decalL` for the left flank, or null when
   * there is none.
   */
  focus(): string | null {
    const { sticker } = this.draft;
    return sticker ? `decal${sticker.f.toUpperCase()}` : null;
  }

  close(): void {
    // Hiding the field drops its check, so an answer that arrives after closing no longer reaches
    // the car.
    this.lettering.show(null);
    this.host.flush();
    this.sheet.left();
  }

  private actions(): Actions {
    const { draft } = this;
    /** A step leaves the camera where the player has turned it. */
    const step = (edit: (way: number) => void) => (value: string) => this.step(() => edit(Number(value)));
    // Button values arrive as strings, so indexes and steps are converted where they are used.
    const change = (edit: (value: string) => void) => (value: string) => this.change(() => edit(value));
    return {
      turn: change((state) => draft.turn(state === 'on')),
      select: change((index) => draft.select(Number(index))),
      add: change((kind) => draft.add(kind as Sticker['k'])),
      face: change((face) => draft.edit(() => ({ f: face as Sticker['f'] }))),
      left: step(() => draft.nudge(-1, 0)),
      right: step(() => draft.nudge(1, 0)),
      up: step(() => draft.nudge(0, 1)),
      down: step(() => draft.nudge(0, -1)),
      center: change(() => draft.edit(() => ({ x: 0, y: 0, r: 0 }))),
      size: step((way) => draft.resize(way)),
      // A sticker's angle grows anticlockwise, and the right-hand button turns clockwise.
      rotate: step((way) => draft.rotate(-way)),
      mirror: change(() => draft.edit(({ m }) => ({ m: m ? 0 : 1 }))),
      duplicate: change(() => draft.duplicate()),
      remove: change(() => draft.remove()),
      color: change((color) => draft.style({ color })),
      outline: change((outline) => draft.style(outline ? { outline, outlineOn: true } : { outlineOn: false })),
      font: change((font) => draft.style({ font: Number(font) })),
      reset: change(() => draft.reset()),
      done: () => this.panel.closeEditor(),
    };
  }

  private change(edit: () => void): void {
    this.step(edit);
    // Asked after the edit, since the edit may have selected another sticker or moved this one to
    // another face.
    this.panel.focus(this.focus());
  }

  private step(edit: () => void): void {
    const { look } = this.panel.game;
    // Has to be read before the look is overwritten. The flag passed to `apply` is true only for
    // the edit that gives a bare car its kit; later edits, and switching off, pass false.
    const wasBare = !hasDecalKit(look);
    edit();
    Object.assign(look, writeDecals(this.draft.set));
    this.host.apply(wasBare && hasDecalKit(look));
    this.paint(this.panel.view);
  }

  private dragTo(x: number, y: number): void {
    // A move can still arrive from its frame after the sheet has closed, and must not change the
    // look then.
    if (!this.sheet.visit) return;
    this.draft.moveTo(x, y);
    Object.assign(this.panel.game.look, writeDecals(this.draft.set));
    this.host.preview();
    // Only the pad is drawn again: the read-outs show size and angle, which a drag leaves alone.
    this.paintPad();
  }

  /** A car that is still being built has no measures yet, so the pad asks again until it stands. */
  private paintPad(): void {
    const { player } = this.panel.game;
    this.pad.paint(this.draft, decalSurf(player));
    // Repeats once a frame while a model is wanted, and stops when the pad leaves the page. Calls
    // within one frame share a single waiting repaint, so the loops do not multiply.
    if (player.slot.want && this.pad.root.isConnected) this.nextFrame.ask(() => this.paintPad());
  }
}

/** The pictures that go with a report: one of the game as it was when the form opened, and some of the player's own. */
import { elById, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { prepareImageFile, type ShotImage } from '@/shell/bugShot/imageFile';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import { MOST_PICTURES, PICTURES_KEPT } from './reportRules';

registerTexts({
  'roadmap.shotLbl': 'Print do jogo',
  'roadmap.fileLbl': 'Da galeria',
  'roadmap.rmImg': 'Tirar esta imagem',
  'roadmap.prepImg': 'Preparando a imagem…',
});
// The number in these texts is the one that `attach` and `takeFiles` enforce.
registerTexts(
  { 'roadmap.imgMost': '(opcional, até {most})', 'roadmap.maxImgs': 'No máximo {most} imagens.' },
  { most: MOST_PICTURES },
);
registerTexts({ 'roadmap.imgNote': 'Só a equipe vê. As imagens são apagadas em {days} dias.' }, PICTURES_KEPT);

interface Attachment {
  image: ShotImage;
  /** For its preview. */
  address: string;
  /**
   * Sets the label and the place in the row. `takeShot` removes the earlier one before it attaches
   * another.
   */
  isShot: boolean;
}

/**
 * `attached` is what will be sent, in order, and each change to it ends in `paint`. An entry owns
 * its object URL, which is revoked when the entry goes; otherwise the browser would keep the
 * picture in memory.
 */
export class ReportPictures {
  private attached: Attachment[] = [];
  /** The last picture of the game, attached or not. */
  private shot: ShotImage | null = null;
  /** Counts the pictures that were asked for, so that one that comes late is dropped. */
  private generation = 0;
  private readonly picker = elById<HTMLInputElement>('fb-file');
  private readonly pickButton = elById<HTMLButtonElement>('fb-pick');

  constructor() {
    onClick('fb-shot-add', () => this.attach(this.shot, { isShot: true }));
    onClick('fb-pick', () => this.picker.click());
    this.picker.addEventListener('change', () => void this.takeFiles());
    // Listens on the container because `paint` replaces the thumbnails. The number is an index
    // into `attached` as last painted, so every change of order must be painted.
    onClickIn(elById('fb-thumbs'), '[data-rm]', (button) => this.remove(Number(button.dataset.rm)));
  }

  get images(): ShotImage[] {
    return this.attached.map(({ image }) => image);
  }

  /** @param isWanted asked once it is there: otherwise the player can still add it */
  async takeShot(capture: () => Promise<ShotImage | null>, isWanted: () => boolean): Promise<void> {
    const generation = ++this.generation;
    this.note('');
    const shot = await capture();
    // Another opening, or `clear`, has moved the count on: this picture belongs to a visit that is
    // over.
    if (generation !== this.generation) return;
    this.remove(this.attached.findIndex(({ isShot }) => isShot));
    this.shot = shot;
    if (isWanted()) this.attach(shot, { isShot: true });
    this.paint();
  }

  clear(): void {
    for (const { address } of this.attached) URL.revokeObjectURL(address);
    this.attached = [];
    this.shot = null;
    // Makes a capture or file still being prepared stale, so that it cannot reappear in the
    // emptied list.
    this.generation++;
    this.note('');
    this.paint();
  }

  paint(): void {
    const { attached } = this;
    const isFull = attached.length >= MOST_PICTURES;
    setText(elById('fb-most'), tr('roadmap.imgMost'));
    setHtml(elById('fb-thumbs'), html`${attached.map(thumbHtml)}`);
    setShown(elById('fb-thumbs'), attached.length > 0);
    // Offered when there is a game picture that is not attached and a place is free, for instance
    // after the player removed it.
    setShown(elById('fb-shot-add'), this.shot !== null && !isFull && !attached.some(({ isShot }) => isShot));
    this.pickButton.disabled = isFull;
  }

  /** That of the game stands first. */
  private attach(image: ShotImage | null, { isShot = false } = {}): void {
    // A full list is left as it is without a word. `takeShot` has kept its picture by then, so it
    // can be added once there is room.
    if (!image || this.attached.length >= MOST_PICTURES) return;
    const attachment = { image, isShot, address: URL.createObjectURL(image.blob) };
    if (isShot) this.attached.unshift(attachment);
    else this.attached.push(attachment);
    this.paint();
  }

  private remove(index: number): void {
    // `findIndex` answers -1 when nothing matches, and `splice(-1, 1)` would take out the last
    // picture instead.
    const [gone] = index < 0 ? [] : this.attached.splice(index, 1);
    if (gone) URL.revokeObjectURL(gone.address);
    this.paint();
  }

  private async takeFiles(): Promise<void> {
    // Copied before the reset below, which empties the input's own list. Without that reset,
    // picking the same file again would fire no change event.
    const files = [...(this.picker.files ?? [])];
    this.picker.value = '';
    if (files.length === 0) return;
    const { generation } = this;
    this.pickButton.disabled = true;
    this.note(tr('roadmap.prepImg'));
    let error = '';
    // One at a time, to keep the order of choice. With one place left and two files picked, the
    // first is added and the second ends the loop with the message about the limit.
    for (const file of files) {
      if (this.attached.length >= MOST_PICTURES) {
        error = tr('roadmap.maxImgs');
        break;
      }
      const prepared = await prepareImageFile(file);
      if (generation !== this.generation) return;
      // A file that fails does not stop the others; the last error is the one shown at the end.
      if ('error' in prepared) error = prepared.error;
      else this.attach(prepared);
    }
    this.note(error, error !== '');
    this.paint();
  }

  private note(text: string, isBad = false): void {
    const line = elById('fb-img-msg');
    // Without a message, the line goes back to the standing note on who sees the pictures.
    setText(line, text || tr('roadmap.imgNote'));
    line.classList.toggle('bad', isBad);
  }
}

function thumbHtml({ image, address, isShot }: Attachment, index: number): Markup {
  const label = tr(isShot ? 'roadmap.shotLbl' : 'roadmap.fileLbl');
  // A 4 by 3 picture counts as wide; a square or upright one does not.
  return html`<figure class="fb-thumb ${image.w > image.h && 'fb-thumb-wide'}">
    <img src="${address}" alt="${label}"><figcaption>${label}</figcaption>
    <button type="button" class="fb-thumb-x" data-rm="${index}" aria-label="${tr('roadmap.rmImg')}">${icon('x')}</button>
  </figure>`;
}

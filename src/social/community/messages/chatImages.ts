/** Pictures in the chat: which staff picks to send, and which everybody can look at over the whole page. */
import { dropDialog, openDialog } from '@/base/dom/dialogs';
import { setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { blobToBase64, prepareImageFile } from '@/shell/bugShot/imageFile';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';
import type { ChatMessage } from '../../chat/chatRecords';
import type { PickedImage } from '../channels/ChatChannel';

// Turns a picked file into a picture that can be sent, and shows a received one over the whole
// page. Both sides share one form: base64 data next to its mime type, joined by pictureAddress
// when an img needs a source. The viewer holds a single dialog and the id of its message. Opening
// draws an empty frame and passes the message to take, which fills it at once if the data is
// there, or on a later call when it has come.
registerTexts({
  'soc.cm.imgChat': 'Imagem do chat',
  'soc.cm.close': 'Fechar',
  'sup.imgPrep': 'Não deu para preparar a imagem.',
});

export const pictureAddress = ({ mime, data = '' }: Pick<PickedImage, 'mime'> & { data?: string }): string =>
  `data:${mime};base64,${data}`;

/** The picture, made small enough, or why there is none. */
export async function pickImage(file: File): Promise<PickedImage | { error: string }> {
  const prepared = await prepareImageFile(file);
  if ('error' in prepared) return prepared;
  const { blob, w, h } = prepared;
  // A failed read becomes an empty string, so it ends in the same error text as a picture without
  // data and nothing is thrown from here.
  const data = await blobToBase64(blob).catch(() => '');
  return data ? { data, w, h, mime: blob.type } : { error: tr('sup.imgPrep') };
}

export class ImageViewer {
  private root: HTMLElement | null = null;
  /** The message whose picture is open; empty when none is. */
  private openId = '';

  open(message: ChatMessage): void {
    const close = () => this.close();
    // The dialog before goes first, as root and openId have room for only one.
    this.close();
    this.openId = message.id;
    this.root =
      mountMarkup(html`<div class="support cm-view hidden" role="dialog" aria-modal="true" aria-label="${tr('soc.cm.imgChat')}">
      <img class="hidden" alt="${tr('soc.cm.imgChat')}"><span class="m-skel"></span>
      <button type="button" class="ico-btn" aria-label="${tr('soc.cm.close')}">${icon('x')}</button></div>`);
    this.root.querySelector('button')?.addEventListener('click', close);
    openDialog(this.root, { onEscape: close, onBackdrop: close });
    this.take(message);
  }

  /** The picture has come, or will not. */
  take({ id, im }: ChatMessage, hasFailed = false): void {
    const picture = this.root?.querySelector('img');
    // Data can come for another message, or after closing, when openId is empty: neither may touch
    // the page.
    if (id !== this.openId || !picture) return;
    if (hasFailed) this.close();
    else if (im?.data) {
      picture.src = pictureAddress(im);
      setShown(picture, true);
      picture.nextElementSibling?.remove();
    }
  }

  private close(): void {
    dropDialog(this.root);
    this.root = null;
    this.openId = '';
  }
}

/** The camera's share code: one's own to copy, and a field for somebody else's. */
import { elById, onClick } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, setHtml, setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { encodeCamCode, parseCamCode } from '@/player/camera/camCode';
import { onLangChange, tr, trHtml } from '@/shell/text/texts';
import type { BlockView } from '../rows/rowKinds';
import { paintWords } from '../rows/rowViews';
import { renderSettings } from '../settingsEntry';
import { cameraOf, setCamera } from './playerCamera';

/**
 * An output element is a live region by default. With aria-live off, a screen reader does not
 * announce the code anew each time a slider changes it.
 */
const MARKUP = html`<div class="setting">
  <span class="setting-label" data-words="cfg.cam.code"></span>
  <small class="setting-desc" data-words="cfg.cam.codeD"></small>
  <div class="cam-line">
    <output id="cam-code" aria-live="off" translate="no"></output>
    <button type="button" class="btn" id="cam-copy" data-words="cfg.cam.copy"></button>
  </div>
  <div class="cam-line">
    <input type="text" class="field" id="cam-paste" maxlength="20" autocapitalize="characters" autocomplete="off"
      spellcheck="false" enterkeyhint="go">
    <button type="button" class="btn" id="cam-use" data-words="cfg.cam.use"></button>
  </div>
  <small id="cam-msg" role="status"></small>
</div>`;

export function mountCodeRow(root: HTMLElement, game: Game): BlockView {
  setHtml(root, MARKUP);
  const field = elById<HTMLInputElement>('cam-paste');
  onClick('cam-copy', () => void copyCode(game));
  onClick('cam-use', () => applyPasted(game, field));
  field.addEventListener('keydown', (event) => onFieldKey(event, game, field));
  // The message is kept as finished text, not as a key, so it cannot be translated again and is
  // cleared when the language changes.
  onLangChange(clearCodeMessage);
  return {
    paint() {
      paintWords(root);
      // The placeholder and the spoken label are attributes filled in from here, so they are set
      // anew with each paint.
      field.placeholder = tr('cfg.cam.pastePh');
      field.setAttribute('aria-label', tr('cfg.cam.pasteAria'));
      // Encoded from the current camera at each paint, which is how the code follows the sliders
      // and presets.
      setText(elById('cam-code'), encodeCamCode(cameraOf(game)));
    },
  };
}

/**
 * Leaving out the second argument of say also takes the error look off the message and the field.
 */
export function clearCodeMessage(): void {
  say('');
}

function say(text: string, isError = false): void {
  setText(elById('cam-msg'), text);
  elById('cam-msg').classList.toggle('is-error', isError);
  elById('cam-paste').classList.toggle('bad', isError);
}

/** The menus leave a text field its arrows, but a line of text has no use for up and down. */
function onFieldKey(event: KeyboardEvent, game: Game, field: HTMLInputElement): void {
  if (event.key === 'Enter') applyPasted(game, field);
  else if (event.key === 'ArrowUp') elById('cam-copy').focus();
  else if (event.key === 'ArrowDown') elById('cam-reset').focus();
  else return;
  // Reached for the three handled keys only. Other keys return above and keep their normal effect,
  // so typing and moving sideways in the field still work.
  event.preventDefault();
}

async function copyCode(game: Game): Promise<void> {
  // The code is taken before the wait, so the message names what was handed to the clipboard even
  // if the camera changes meanwhile.
  const code = encodeCamCode(cameraOf(game));
  say(tr((await copyText(code)) ? 'cfg.cam.copied' : 'cfg.cam.noCopy', { code }));
}

function applyPasted(game: Game, field: HTMLInputElement): void {
  const setup = parseCamCode(field.value);
  // A code that cannot be read changes nothing in the camera and stays in the field, where it can
  // be corrected. An empty field gets a different text and the focus.
  if (!setup) {
    const empty = field.value.trim() === '';
    say(tr(empty ? 'cfg.cam.pasteFirst' : 'cfg.cam.bad'), true);
    if (empty) field.focus();
    return;
  }
  setCamera(game, setup);
  renderSettings(game);
  field.value = '';
  // The message shows the code encoded again from what was parsed, not the characters that were
  // typed.
  say(tr('cfg.cam.applied', { code: encodeCamCode(setup) }));
  showToast(game.hud, trHtml('cfg.cam.appliedToast'));
}

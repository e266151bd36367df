/**
 * Typing a password on a phone: an eye that shows it without closing the keyboard, and a live line that says whether
 * the second entry matches the first.
 */
import { html, setHtml } from '@/base/dom/html';
import { drawnIcon, icon } from '@/shell/look/icon';
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import './passwordFields.lazy.css';

registerTexts({
  'pw.show': 'Mostrar senha',
  'pw.diff': 'As senhas não são iguais',
  'pw.same': 'As senhas são iguais',
  'pw.again': 'Digite a senha de novo em Confirmar senha',
});

const EYE = html`<path d="M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12z"/><circle cx="12" cy="12" r="3"/>`;
const STRIKE = html`<path d="M4 20 20 4"/>`;

/** "digitando": the confirmation is still a beginning of the password. "falta": the form was sent without one. */
type MatchState = 'vazio' | 'igual' | 'digitando' | 'diferente' | 'falta';

const MATCH_TEXTS: Partial<Record<MatchState, TextKey>> = { igual: 'pw.same', diferente: 'pw.diff', falta: 'pw.again' };

let idCount = 0;

/** Gives an eye to every password field below `root` that has none yet. */
export function enhancePasswordFields(root: ParentNode): void {
  for (const field of root.querySelectorAll<HTMLInputElement>('input[type="password"]:not([data-pw])')) addEye(field);
}

export function hidePasswords(root: ParentNode = document): void {
  for (const field of root.querySelectorAll<HTMLInputElement>('input[data-pw]')) showPassword(field, false);
}

function addEye(field: HTMLInputElement): void {
  field.dataset.pw = '1';
  field.id ||= `pw-in-${++idCount}`;
  field.classList.add('pw-in');
  // Shown as plain text, a password would be corrected, and learnt, by the keyboard.
  field.setAttribute('autocapitalize', 'off');
  field.setAttribute('autocorrect', 'off');
  field.setAttribute('spellcheck', 'false');

  const eye = Object.assign(document.createElement('button'), { type: 'button', className: 'pw-eye' });
  eye.setAttribute('aria-controls', field.id);
  wrapperOf(field).append(eye);
  paintEye(eye, false);
  bindEye(eye, field);
  field.form?.addEventListener('submit', () => showPassword(field, false), { capture: true });
}

function wrapperOf(field: HTMLInputElement): HTMLElement {
  if (field.parentElement?.classList.contains('pw-wrap')) return field.parentElement;
  const wrapper = Object.assign(document.createElement('span'), { className: 'pw-wrap' });
  field.replaceWith(wrapper);
  wrapper.append(field);
  return wrapper;
}

function bindEye(eye: HTMLElement, field: HTMLInputElement): void {
  let wasTyping = false;
  eye.addEventListener('pointerdown', () => {
    wasTyping = document.activeElement === field;
  });
  eye.addEventListener('mousedown', (event) => event.preventDefault());
  eye.addEventListener('click', (event) => {
    event.preventDefault();
    const { selectionStart, selectionEnd } = field;
    showPassword(field, field.type === 'password');
    if (wasTyping) {
      const putCaretBack = () => field.setSelectionRange(selectionStart, selectionEnd);
      field.focus({ preventScroll: true });
      putCaretBack();
      // Browsers move the caret once more after the field has changed its type.
      setTimeout(putCaretBack);
    }
    wasTyping = false;
  });
}

function showPassword(field: HTMLInputElement, shown: boolean): void {
  const type = shown ? 'text' : 'password';
  if (field.type === type) return;
  field.type = type;
  const eye = field.parentElement?.querySelector<HTMLElement>('.pw-eye');
  if (eye) paintEye(eye, shown);
}

function paintEye(eye: HTMLElement, shown: boolean): void {
  eye.title = tr('pw.show');
  eye.setAttribute('aria-label', eye.title);
  eye.setAttribute('aria-pressed', String(shown));
  setHtml(eye, drawnIcon([EYE, shown && STRIKE]));
}

interface PasswordPair {
  senha: HTMLInputElement;
  confirma: HTMLInputElement;
  /** The line that says whether they match. */
  aviso: HTMLElement;
  /** Only marked, never disabled: a press must still reach the form, which then says what is missing. */
  botao?: HTMLElement;
  /** Whether the confirmation is in use; always, when left out. */
  ativo?: () => boolean;
}

export interface PasswordMatch {
  /** To be called after code has changed the fields. */
  atualizar(): void;
  /** Whether the form may be sent. If not, it shows why and focuses the confirmation. */
  checar(): boolean;
}

function matchState(password: string, confirmation: string, committed: boolean): MatchState {
  if (confirmation === '') return 'vazio';
  if (confirmation === password) return 'igual';
  return !committed && password.startsWith(confirmation) ? 'digitando' : 'diferente';
}

function paintMatch({ confirma, aviso, botao }: PasswordPair, state: MatchState, holdBack: boolean): void {
  botao?.classList.toggle('pw-wait', holdBack);
  if (holdBack) botao?.setAttribute('aria-disabled', 'true');
  else botao?.removeAttribute('aria-disabled');

  // A live line that is rewritten is read out again.
  if (aviso.dataset.state === state) return;
  aviso.dataset.state = state;
  const bad = state === 'diferente' || state === 'falta';
  const key = MATCH_TEXTS[state];
  aviso.classList.toggle('is-bad', bad);
  aviso.classList.toggle('is-ok', state === 'igual');
  confirma.setAttribute('aria-invalid', String(bad));
  setHtml(aviso, key ? html`${icon(bad ? 'x' : 'ok')}${tr(key)}` : html``);
}

export function watchPasswordMatch(pair: PasswordPair): PasswordMatch {
  const { senha, confirma, aviso, ativo = () => true } = pair;
  let sendTried = false;

  function atualizar(): void {
    const committed = sendTried || document.activeElement !== confirma;
    const state = ativo() ? matchState(senha.value, confirma.value, committed) : 'vazio';
    paintMatch(pair, state, ativo() && state !== 'igual');
  }

  function checar(): boolean {
    const state = matchState(senha.value, confirma.value, true);
    if (!ativo() || state === 'igual') return true;
    sendTried = true;
    paintMatch(pair, state === 'vazio' ? 'falta' : state, true);
    confirma.focus();
    return false;
  }

  aviso.id ||= `pw-match-${++idCount}`;
  aviso.classList.add('pw-match');
  aviso.setAttribute('aria-live', 'polite');
  confirma.setAttribute('aria-describedby', aviso.id);
  for (const field of [senha, confirma]) {
    field.addEventListener('input', () => {
      sendTried = false;
      atualizar();
    });
  }
  confirma.addEventListener('blur', atualizar);
  atualizar();
  return { atualizar, checar };
}

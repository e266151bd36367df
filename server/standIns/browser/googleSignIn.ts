// Stands in for Google's sign-in script: the same two operations, and a plain button.
import type { GoogleIdentity } from '@/account/signin/googleScript';
import { askForPerson } from './pretendPerson';

/** The real button words itself too, in the locale that it is given. */
const LABELS: Readonly<Record<string, Record<'continue_with' | 'signin_with', string>>> = {
  pt: { continue_with: 'Continuar com o Google', signin_with: 'Entrar com o Google' },
  en: { continue_with: 'Continue with Google', signin_with: 'Sign in with Google' },
  es: { continue_with: 'Continuar con Google', signin_with: 'Acceder con Google' },
};

/**
 * Each button looks this up when it is clicked, so a later `initialize` also changes buttons
 * already drawn. A sign-in before the first one goes nowhere.
 */
let onCredential: (answer: { credential: string }) => void = () => undefined;

const id: GoogleIdentity = {
  initialize({ callback }) {
    onCredential = callback;
  },
  renderButton(host, { text, width, locale }) {
    // Only the first two letters count: `en-US` gives `en`, while `fr-FR` has no entry and falls
    // back to Portuguese.
    const textContent = (LABELS[locale.slice(0, 2)] ?? LABELS.pt)[text];
    const button = Object.assign(document.createElement('button'), { type: 'button', textContent });
    button.style.cssText = `width: ${width}px; max-width: 100%; height: 44px; border: 1px solid #8e918f; border-radius: 4px;
      background: #131314; color: #e3e3e3; font: 500 15px system-ui; text-align: center`;
    button.addEventListener('click', async () => {
      const person = await askForPerson('google');
      // Without a person the callback is not called, so the page hears nothing of a sign-in that
      // was given up.
      if (person) onCredential({ credential: person.token });
    });
    host.append(button);
  },
};

Object.assign(globalThis, { google: { accounts: { id } } });

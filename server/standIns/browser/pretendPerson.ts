// What both sign-in stand-ins do: ask who the player wants to be, and get a signed token for that person.

const LAST_EMAIL_KEY = 'standIns.email';

export interface PretendPerson {
  token: string;
  email: string;
  givenName: string;
}

/** Null when the question is dismissed. */
export async function askForPerson(provider: 'google' | 'apple', nonce?: string): Promise<PretendPerson | null> {
  const email = await askForEmail(provider === 'google' ? 'Google' : 'Apple');
  // `askForEmail` answers an empty string for every way of closing but Continue.
  if (!email) return null;
  const givenName = email.split(/[@.+]/)[0].replace(/^./, (letter) => letter.toUpperCase());
  const response = await fetch(new URL('./token', import.meta.url), {
    method: 'POST',
    body: JSON.stringify({ provider, email, givenName, nonce }),
  });
  return { token: (await response.json()).token, email, givenName };
}

function askForEmail(providerName: string): Promise<string> {
  const dialog = Object.assign(document.createElement('dialog'), { id: 'stand-in', translate: false });
  dialog.style.cssText =
    'padding: 20px; border: 0; border-radius: 12px; background: #fff; color: #111; font: 16px system-ui';
  // `method="dialog"` makes either button close the dialog without sending anything, and leaves
  // the pressed button's value in `returnValue`. Cancel needs `formnovalidate`, or an empty
  // required field would keep it from closing.
  dialog.innerHTML = `<form method="dialog" style="display: grid; gap: 12px; color-scheme: light">
    <b>${providerName} (stand-in)</b>
    <label>Sign in as <input id="stand-in-email" type="email" required style="padding: 8px"></label>
    <button id="stand-in-go" value="go" style="all: revert; padding: 10px">Continue</button>
    <button id="stand-in-cancel" formnovalidate style="all: revert; padding: 10px">Cancel</button>
  </form>`;
  const field = dialog.querySelector('input') as HTMLInputElement;
  field.value = sessionStorage.getItem(LAST_EMAIL_KEY) ?? 'ana@example.com';
  document.body.append(dialog);
  dialog.showModal();
  return new Promise((resolve) => {
    // Escape closes the dialog too, with `returnValue` still empty, so the promise settles in that
    // case as well. The typed address is remembered even then, for the rest of the tab's session.
    dialog.addEventListener('close', () => {
      dialog.remove();
      sessionStorage.setItem(LAST_EMAIL_KEY, field.value);
      resolve(dialog.returnValue === 'go' ? field.value : '');
    });
  });
}

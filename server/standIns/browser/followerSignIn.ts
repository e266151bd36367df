// The page of the provider at which streamers allow their followers to be counted: who they are, how many follow them,
// and yes or no.
const RETURN_PAGE = '/ponte/tiktok.html';

/**
 * The pattern's backslash is doubled because a template literal would drop a single one.
 * `formnovalidate` lets the player refuse even while the channel is empty or malformed.
 */
const FORM = `
  <style>
    body { max-width: 340px; margin: 12vh auto; padding: 0 16px; background: #131314; color: #e3e3e3; font: 500 15px/1.4 system-ui }
    form, label { display: grid; gap: 8px }
    form { gap: 16px }
    input, button { height: 44px; padding: 0 12px; border: 1px solid #8e918f; border-radius: 4px; background: none; color: inherit; font: inherit }
  </style>
  <form>
    <h1>Uma live de mentira</h1>
    <label>Canal<input name="channel" value="canal_de_teste" pattern="[a-z0-9_]{1,24}" required></label>
    <label>Seguidores (vazio: não informa)<input name="followers" inputmode="numeric" pattern="\\d{0,9}" value="12345"></label>
    <button value="yes">Autorizar</button>
    <button value="no" formnovalidate>Recusar</button>
  </form>`;

document.title = 'Autorizar o Corvena';
document.body.innerHTML = FORM;
document.forms[0].addEventListener('submit', (event) => {
  event.preventDefault();
  const fields = new FormData(document.forms[0]);
  const state = new URLSearchParams(location.search).get('state') ?? '';
  const isAllowed = (event.submitter as HTMLButtonElement | null)?.value !== 'no';
  // With the values as first shown, the code is `channel.canal_de_teste.12345`; without followers
  // it ends in the second dot. The channel's pattern allows no dot, so the parts can be told apart
  // again.
  const answer: Record<string, string> = isAllowed
    ? { code: `channel.${fields.get('channel')}.${fields.get('followers')}` }
    : { error: 'access_denied' };
  // `state` goes back unchanged with either answer, and is empty if the address had none.
  location.assign(`${RETURN_PAGE}?${new URLSearchParams({ ...answer, state })}`);
});

export {};

// The staff's and Support's panels on the real back end.
import { beforeAll, expect, test } from 'vitest';
import { refresh } from '@/account/client/session';
import { elById } from '@/base/dom/elements';
import { TestTalker } from '../../../server/testing/TestTalker';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

/**
 * One back end serves all the tests here, and they build on each other: Ana joins Support in the
 * second test, and the third opens that panel without accepting the terms again. Running the third
 * alone would not find its tabs.
 */
const headless = useHeadlessGame({ account: 'Ana' });
/**
 * Long enough to pass as a reason: 18 letters and signs, where at least 5 are asked for.
 */
const WHY = 'Ofendeu um piloto.';
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
/**
 * A missing element reads as an empty text instead of throwing, so this can be polled while a
 * panel is still being drawn.
 */
const textOf = (selector: string) => find(selector)?.textContent ?? '';

/**
 * Each selector is looked up just before its own click, since an earlier click may have redrawn
 * the panel. A missing element is passed over in silence, so the check that follows has to notice
 * it.
 */
function press(...selectors: string[]): void {
  for (const selector of selectors) find(selector)?.click();
}

/**
 * Setting a value from a script fires no event, so the input event is sent by hand. It bubbles, as
 * typing does, and so reaches listeners on a parent too.
 */
function type(id: string, value: string): void {
  const field = elById<HTMLInputElement>(id);
  field.value = value;
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

// The players acted upon: Beto is silenced and renamed in the first test, Bia silenced in the
// second.
beforeAll(async () => {
  const { backEnd } = headless();
  await Promise.all(['Beto', 'Bia'].map((name) => backEnd.signUp(name)));
});

test('an act is done by the second press on the same words, and a new choice or name asks anew', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  await backEnd.admin('role', 'Ana', 'mod');
  // The role was given on the server, so the client has to fetch its account again before the
  // panel opens.
  await refresh(game.account);
  // Spaces and small letters on purpose: the lookup must still find Beto, whose name the button
  // later shows as it was registered.
  void game.screens.equipe.ui.open(' beto ');
  await drive.until(() => find('#equipe .st-who') !== null);
  // Pressed without a reason, the button must answer with an alert and silence nobody.
  press('#st-mute-');
  expect(textOf('#equipe [role="alert"]')).toContain('Escreva o motivo');
  type('eq-reason', WHY);
  // The first press asks for confirmation, the new term takes that back, and the third press asks
  // again with 24 hours. Had the first press still counted, the third would have sent the act.
  press('#st-mute-', '#st-dur-24h', '#st-mute-');
  expect(textOf('#st-mute-')).toBe('Confirmar: silenciar Beto no chat por 24 horas');
  press('#st-mute-');
  await drive.until(() => textOf('#equipe [data-spoken]').includes('Beto foi silenciado'));
  // The reason must be empty after an act that went through, which is why it is typed again before
  // the rename.
  expect([textOf('.st-facts .on'), elById<HTMLInputElement>('eq-reason').value]).toEqual([
    expect.stringMatching(/^Chat silenciado até .* · Ana$/),
    '',
  ]);
  type('eq-reason', WHY);
  press('#st-rename-', '#st-rename-');
  // The name field must follow the player to the neutral name, or the next act would look for a
  // nickname that is gone.
  await drive.until(() => elById<HTMLInputElement>('eq-name').value.startsWith('Piloto'));
  expect(textOf('#equipe .st-who')).toContain('era Beto');
  game.screens.equipe.inst?.close();
});

test('Support accepts its terms, and silences the name that the button showed', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  await backEnd.admin('support', 'Ana', 'invite');
  void game.screens.suporte.ui.open();
  await drive.until(() => find('#sup-agree') !== null);
  expect(elById<HTMLButtonElement>('sup-accept').disabled).toBe(true);
  press('#sup-agree', '#sup-accept');
  await drive.until(() => textOf('#suporte').includes('Nenhuma denúncia aberta'));

  press('#st-tab-mute');
  // Caio has no account yet. That does no harm, because his name is replaced before the second
  // press.
  type('sup-name', 'Caio');
  type('sup-reason', WHY);
  press('#st-mute-');
  expect(textOf('#st-mute-')).toBe('Confirmar: silenciar Caio no chat por 10 min');
  type('sup-name', 'Bia');
  // This press comes after the name has changed, so it must ask about Bia and not carry out what
  // was asked about Caio.
  press('#st-mute-');
  expect(textOf('#st-mute-')).toBe('Confirmar: silenciar Bia no chat por 10 min');
  press('#st-mute-');
  await drive.until(() => textOf('#suporte [data-spoken]').includes('Bia foi silenciado'));
  await drive.until(() => textOf('.st-found').includes('chat silenciado até'));
  expect(textOf('#st-unmute-')).toBe('Desfazer meu silêncio no chat');
  game.screens.suporte.inst?.close();
});

test('a report comes with the talk around it, and whoever is silenced asks for another look by letter', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  const [caio, duda, admin] = await Promise.all(['Caio', 'Duda', 'Alba'].map((name) => backEnd.signUp(name)));
  const [talker, reader] = [new TestTalker(backEnd, caio), new TestTalker(backEnd, duda)];
  reader.say('alguém corre comigo?');
  talker.say('sai da frente, seu lerdo');
  // The last message that Duda received is Caio's, so the report points at him and her own line
  // comes along as the talk before it.
  await reader.send({ t: 'report', id: reader.last('msg')?.m.id, why: 'ofensa' });
  void game.screens.suporte.ui.open();
  await drive.until(() => find('#suporte') !== null && find('#st-tab-rep') !== null);
  press('#st-tab-rep');
  await drive.until(() => find('#suporte details') !== null);
  expect(textOf('#suporte details').replace(/\s+/g, ' ')).toContain(
    'Conversa (chat Global) Duda alguém corre comigo?Caio sai da frente, seu lerdo',
  );
  press('#suporte [data-st="rmute"]');
  type('sup-reason', WHY);
  // The name is not typed here: the report's button has already brought Caio into the form.
  press('#st-mute-', '#st-mute-');
  await drive.until(() => textOf('#suporte [data-spoken]').includes('Caio foi silenciado'));
  expect(talker.say('oi')).toContain('silenciado');
  game.screens.suporte.inst?.close();

  await backEnd.admin('role', 'Alba', 'admin');
  // A silence on the staff member herself, given by an admin, must pause her Support role, even
  // though it is for voice alone.
  await admin.ok('POST /api/equipe', { act: 'mute', name: 'Ana', kind: 'voz', dur: 'perm', reason: WHY });
  void game.screens.suporte.ui.open();
  await drive.until(() => textOf('#sup-title') === 'Cargo pausado');
  game.screens.suporte.inst?.close();
  void game.screens.mail.ui.open();
  await drive.until(() => textOf('#mail').includes('Você foi silenciado na voz'));
  press('#mail [data-ml="toggle"]', '#mail [data-ml="review"]');
  await drive.until(() => find('#sup-rv-note') !== null);
  type('sup-rv-note', 'Era o meu irmão.');
  press('.st-review .primary');
  await drive.until(() => textOf('#sup-rv-msg').includes('Pedido enviado'));
  press('.st-review .st-close');
  expect(await backEnd.admin('reviews')).toContain('Ana asks for a review: Era o meu irmão.');
  // Granting the review must give the role back, which the panel shows when it is opened anew.
  await backEnd.admin('reviews', '1', 'yes');
  void game.screens.suporte.ui.open();
  await drive.until(() => textOf('#sup-title') === 'Painel do suporte' && find('#st-tab-log') !== null);
  game.screens.suporte.inst?.close();
});

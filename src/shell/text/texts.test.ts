/*
 * Checks the way of a text from its pt-BR wording or a downloaded pack to what the player reads:
 * placeholders, plurals, escaping, numbers and dates, the choice of a language and the fetching of
 * packs. Only the active language and the server's switch are reset after each case. Registered
 * wordings, feature texts and packs already loaded stay in module state, so a case that counts
 * fetches needs a pack name that no earlier case has loaded.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { html } from '@/base/dom/html';
import { BUILD_TAG } from '@/shell/buildSettings';
import { installDevice } from '../../../tests/support/standIns/device';
import { fmtDate, fmtDayMonth, fmtNumber, localeTag } from './formats';
import { effectiveLang, loadFeatureTexts, loadLangPack, pickLang, storeLang } from './languages';
import { onLangChange, registerTexts, setActiveLang, setLangsEnabled, tr, trData, trHtml, trKnown } from './texts';

registerTexts({
  'race.mp.won': '<b>{name}</b> venceu {rival}',
  'race.ent.m.pilots': { one: 'uma volta', other: '{n} voltas' },
});

afterEach(() => {
  setActiveLang('pt-BR', null);
  setLangsEnabled(false);
});

it('fills placeholders once, and picks plurals', () => {
  // Filling is a single pass: the `{rival}` that comes inside the name is not looked up again, and
  // the wording's own stays because no value was given.
  expect(tr('race.mp.won', { name: '$& {rival}' })).toBe('<b>$& {rival}</b> venceu {rival}');
  // Zero takes the "other" form by a rule of its own, as the platform's Portuguese would count it
  // as singular.
  expect([0, 1, 3].map((n) => tr('race.ent.m.pilots', { n }))).toEqual(['0 voltas', 'uma volta', '3 voltas']);
  // Read as a plain number, "1.000" would be 1 and give "uma volta"; the group mark is removed
  // first, which makes it 1000.
  expect(tr('race.ent.m.pilots', { n: '1.000' })).toBe('1.000 voltas');
  expect([trKnown('constructor', 'none'), trKnown('race.ent.m.pilots', 'none', { n: 1 })]).toEqual([
    'none',
    'uma volta',
  ]);
});

it('takes from a rule the numbers that no caller gives, as the language writes them', () => {
  registerTexts({ 'race.goal.get': '{gold} de ouro para {name} em {days} dias' }, { gold: 5000, days: 7 });
  expect(tr('race.goal.get', { name: 'Ana' })).toBe('5.000 de ouro para Ana em 7 dias');
  setActiveLang('en', { 'race.goal.get': '{name} gets {gold} gold' });
  // A caller's value wins over the rule's, so "no" replaces 5,000. Without parameters the rule
  // still fills `{gold}`, and `{name}` stays.
  expect(`${trHtml('race.goal.get', { name: 'Ana', gold: 'no' })} ${tr('race.goal.get')}`).toBe(
    'Ana gets no gold {name} gets 5,000 gold',
  );
});

it('escapes values for markup, but not for plain text', () => {
  expect(tr('race.mp.won', { name: '<i>', rival: 'A&B' })).toBe('<b><i></b> venceu A&B');
  expect(`${trHtml('race.mp.won', { name: '<i>', rival: html`<em>Zé</em>` })}`).toBe(
    '<b>&#60;i&#62;</b> venceu <em>Zé</em>',
  );
});

it('lays a translation over pt-BR', () => {
  installDevice({ navigator: { languages: ['pt-BR', 'en-GB'] } });
  const listener = vi.fn();
  onLangChange(listener);
  const english = { 'race.mp.won': '{name} won', 'dado.hat': 'Hat {n}' };
  setActiveLang('en', english);
  // The same language with the same table object is no change, so the listener is not told twice.
  setActiveLang('en', english);
  expect(listener).toHaveBeenCalledOnce();
  expect([tr('race.mp.won', { name: 'Ana' }), tr('race.ent.m.pilots', { n: 2 })]).toEqual(['Ana won', '2 voltas']);
  // "hat" is found by its id and filled in. "cap" has no translation, so its fallback comes back
  // untouched, placeholder included.
  expect([trData('hat', 'Chapéu', { n: 2 }), trData('cap', 'Boné {n}', { n: 2 })]).toEqual(['Hat 2', 'Boné {n}']);
  expect([localeTag(), fmtNumber(1234.5)]).toEqual(['en-GB', '1,234.5']);
});

it.each(['pt-BR', 'en-US', 'es-419'])('writes numbers as the browser does in %s', (tag) => {
  // Values on both sides of the first grouped thousand, a negative, more than three decimals to
  // round, and one that `String` would write with an exponent.
  const numbers = [0, 999.5, 1000, 1_234_567.125, -45_000, 0.12345, 1e21];
  const written = numbers.map((number) => fmtNumber(number, undefined, tag));
  expect(written).toEqual(numbers.map((number) => number.toLocaleString(tag)));
});

it('writes Brasília days', () => {
  // 01:00 UTC on 1 January is still 22:00 on 31 December in Brasília; only an explicit time zone
  // gives January.
  const newYearInLondon = Date.UTC(2027, 0, 1, 1);
  expect(fmtDayMonth(newYearInLondon)).toBe('31/12');
  expect(fmtDate(newYearInLondon, { month: 'long', timeZone: 'UTC' })).toBe('janeiro');
});

it('picks a language only while the server allows it', () => {
  // Tags are tried in the player's order by their first two letters, whatever the case: "de"
  // matches nothing, so "es-MX" wins before "en-US".
  expect([['fr-FR'], [], ['de', 'es-MX', 'en-US'], ['PT-pt']].map((tags) => pickLang(tags))).toEqual([
    'en',
    'pt-BR',
    'es',
    'pt-BR',
  ]);
  installDevice();
  // The choice is kept while languages are off, and takes effect once the server allows them.
  storeLang('es');
  expect(effectiveLang()).toBe('pt-BR');
  setLangsEnabled(true);
  expect(effectiveLang()).toBe('es');
});

it('fetches a pack once per build, and again after a failure', async () => {
  const storage = installDevice({
    stored: {
      'corvena.i18n.en': { v: 'older', d: { go: 'stale' } },
      'corvena.i18n.es': { v: BUILD_TAG, d: { go: '¡Ya!' } },
    },
  });
  // The number 7 is neither a wording nor an id, so parsing drops it in both places.
  const fetch = vi.fn(async () => Response.json({ go: 'Go!', broken: 7, '@raiz': ['menu', 7] }));
  vi.stubGlobal('fetch', fetch.mockResolvedValueOnce(new Response('', { status: 503 })));
  expect(await loadLangPack('es')).toEqual({ texts: { go: '¡Ya!' }, roots: [] });
  await expect(loadLangPack('en')).rejects.toThrow('503');
  const pack = { texts: { go: 'Go!' }, roots: ['menu'] };
  expect(await Promise.all([loadLangPack('en'), loadLangPack('en')])).toEqual([pack, pack]);
  // One call for the 503 and one shared by the two parallel requests. The Spanish pack bears this
  // build's tag and needs none; the older English one is not used.
  expect(fetch).toHaveBeenCalledTimes(2);
  expect(storage.json('corvena.i18n.en').v).toBe(BUILD_TAG);
});

it('writes the numbers of a translation as the device does', async () => {
  // The key holds a number too, but must stay as it is: the text is looked up by its pt-BR
  // wording.
  const texts = { gold: '2,000 de oro', 'dado.txt.2.000 m': { one: '{n} x 1,000,000 m', other: '4.5 km' } };
  installDevice({
    navigator: { languages: ['es-AR'] },
    stored: { 'corvena.i18n.es.numeros': { v: BUILD_TAG, d: texts } },
  });
  expect((await loadLangPack('es.numeros')).texts).toEqual({
    gold: '2.000 de oro',
    'dado.txt.2.000 m': { one: '{n} x 1.000.000 m', other: '4,5 km' },
  });
});

it("a feature's own texts are fetched in the language of the page, and last through a change", async () => {
  installDevice();
  const fetch = vi.fn(async () => Response.json({ 'dado.road.a': 'A road' }));
  vi.stubGlobal('fetch', fetch);
  // Still in pt-BR, so this fetches nothing.
  await loadFeatureTexts('road');
  setActiveLang('en', {});
  await loadFeatureTexts('road');
  setActiveLang('pt-BR', null);
  // The new table lacks the road's text. It is found among the feature texts, which are kept by
  // language and outlast the switch.
  setActiveLang('en', {});
  expect(trData('road.a', 'Uma estrada')).toBe('A road');
  expect(fetch.mock.calls).toEqual([[expect.stringContaining('/en.road.json')]]);
});

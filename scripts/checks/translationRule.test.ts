/*
 * Builds a tiny project in memory whose translation is complete, then changes one thing at a time
 * and expects the matching complaint. The same project also goes through the language packs, to
 * show what the game would receive.
 */
import { expect, test } from 'vitest';
import { languagePacks } from '../build/textPack';
import { gatherTexts } from '../texts/textCatalogue';
import { translationProblems } from './translationRule';

/**
 * With one argument the Spanish wording equals the English one, for cases where the language makes
 * no difference.
 */
const both = (en: unknown, es = en) => ({ en, es });

/**
 * Some texts here have no translation below and must raise no problem: '12 km/h', the name under
 * translate="no", the key in kbd, and 'Levar', whose element has a data-i18n key.
 */
const PROJECT = {
  'src/shop.ts': "registerTexts({ buy: 'Comprar', left: { one: 'um', other: '<b>{n}</b> ' + 'dias' } });",
  'src/shop.html': `<div id="shop" title="Loja"><p>Meus\n  carros</p><input placeholder="Comprar"><b>12 km/h</b>
    <i translate="no"><u>Zé</u></i><kbd>Esc</kbd><s data-i18n="buy">Levar</s></div>`,
  'src/hats.ts': "const HATS = [hat('cap', 'Boné')];",
  'server/shop.ts': "defineReasons({ poor: 'Faltam {need}.' });",
};
/**
 * The singular of left may drop {n}, but not the tags. The reason poor is known by the key
 * 'srv.poor'.
 */
const KEYS = {
  buy: both('Buy'),
  left: both({ one: '<b>a</b> day', other: '<b>{n}</b> days' }),
  'srv.poor': both('You need {need}.'),
};
const PHRASES = { Loja: both('Shop'), 'Meus carros': both('My cars'), Boné: both('Cap') };

/**
 * An entry set to undefined vanishes in JSON.stringify, which is how a row takes a translation
 * away. Files are spread last, so a row can replace one of the project's own as well as add one.
 */
function project({ keys = {}, phrases = {}, files = {} } = {}) {
  const tables = { 'src/hats.ts': ['HATS'] };
  const translations = JSON.stringify({ keys: { ...KEYS, ...keys }, phrases: { ...PHRASES, ...phrases }, tables });
  return new Map(Object.entries({ ...PROJECT, 'translations/shop.json': translations, ...files }));
}

test('a whole translation passes, and makes packs in which a phrase may borrow from a key', () => {
  expect(translationProblems(project())).toEqual([]);
  const packs = languagePacks(gatherTexts(project()));
  expect(packs['pt-BR']).toMatchObject({
    '@raiz': ['shop'],
    left: { other: '<b>{n}</b> dias' },
    'dado.txt.Loja': 'Loja',
  });
  // 'Comprar' has no phrase entry; its 'Buy' comes from the key buy, which has the same pt-BR
  // wording.
  expect(packs.en).toMatchObject({ 'srv.poor': 'You need {need}.', 'dado.txt.Comprar': 'Buy', 'dado.txt.Boné': 'Cap' });
});

test('a feature that loads its own texts has packs of its own', () => {
  const story = JSON.stringify({ feature: 'road', keys: { 'dado.road.a': both('A', 'La A') } });
  const packs = languagePacks(gatherTexts(project({ files: { 'translations/road.json': story } })));
  expect(packs['es.road']).toEqual({ 'dado.road.a': 'La A' });
  expect(packs.es).not.toHaveProperty(['dado.road.a']);
});

// Each row is a change and a part of the message it must cause. When buy becomes 'Loja' in
// Spanish, for example, that is also a pt-BR phrase, which the page would turn into 'Tienda'.
test.each([
  [{ keys: { 'srv.poor': undefined } }, '"srv.poor" has no translation'],
  [{ phrases: { 'Meus carros': undefined } }, '"Meus carros" has no translation'],
  [{ phrases: { Boné: undefined } }, '"Boné" has no translation'],
  [{ phrases: { Loja: { en: 'Shop' } } }, 'the es wording of "Loja" is missing'],
  [{ keys: { 'srv.poor': both('{need}', '{falta}') } }, 'has [{falta}] in place of [{need}]'],
  [{ keys: { left: both('<b>{n}</b>', '{n}') } }, 'has [{n}] in place of [</b> <b> {n}]'],
  [{ phrases: { Boné: both('Ranking cap') } }, 'the en wording of "Boné" still says "Ranking"'],
  [{ keys: { sell: both('Sell') } }, 'the key "sell" is gone'],
  [{ keys: { buy: both('Buy', 'Loja') }, phrases: { Loja: both('Tienda') } }, 'the es wording of "buy" into "Tienda"'],
  [{ phrases: { Vender: both('Sell') } }, 'the phrase "Vender" is gone'],
  [{ files: { 'translations/road.json': '{ "feature": "road" }' } }, "no module calls loadFeatureTexts('road')"],
  [
    {
      files: { 'src/hats.ts': "const HATS = [numbered('{n} de 3 bonés', 1)];" },
      phrases: { Boné: undefined, '{n} de 3 bonés': both('{n} of 3 caps') },
    },
    'not every number is a placeholder',
  ],
  [{ files: { 'src/a.html': '<p id="a" data-i18n="bye"></p>' } }, '"bye" is not registered'],
  [{ files: { 'src/a.ts': "registerTexts({ buy: 'Já' });" } }, '"buy" is worded otherwise in src/shop.ts'],
  [{ files: { 'src/a.ts': 'registerTexts({ buy: name });' } }, 'literal texts only'],
  [{ files: { 'src/a.html': '<div>Loja</div>' } }, 'needs an id'],
])('%j is named', (change, named) => {
  // The list must hold exactly one problem, so a change that sets off a second complaint fails
  // too.
  expect(translationProblems(project(change)).map(({ what }) => what)).toEqual([expect.stringContaining(named)]);
});

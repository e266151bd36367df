/*
 * Checks how the server's pt-BR answers are reworded in English, and how hours told in Brasília's
 * time move to the player's clock. Each case starts from the same small English table, an en-US
 * device and a clock stopped at `NOW`; these are set up again beforehand because some cases change
 * the language or the switch. The remembered originals are module state that nothing here clears,
 * so they carry over between cases.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { installDevice } from '../../../tests/support/standIns/device';
import { localizeBrtPhrases, nextBrtTime } from './brasiliaTime';
import { phraseKey } from './phrases';
import { serverReasonText, srvOriginal, trBrt, trServerPayload, trServerReason } from './serverTexts';
import { setActiveLang, setLangsEnabled } from './texts';

const ENGLISH = {
  'srv.value': 'It is {v}.',
  'srv.when': 'Until {v@brt}.',
  'srv.tries': { one: 'One try left', other: '{n} tries left' },
  'srvw.gold': '{n} gold',
  'srvw.gems': { one: '{n} diamond', other: '{n} diamonds' },
  [phraseKey('Vitórias')]: 'Wins',
  'quinta.every': 'Meet on {@brt:5 20:00}, not {@brt:soon}',
};
/** A Wednesday, at noon in Brasília. */
const NOW = Date.UTC(2026, 11, 23, 15);
/**
 * Formatters may put a no-break space before "PM". A null comes out as undefined, which the
 * refused reasons below expect.
 */
const plain = (text: string | null) => text?.replace(/\s/g, ' ');

beforeEach(() => {
  installDevice({ navigator: { languages: ['en-US'] } });
  // Four hours behind Brasília, so 02:00 on 25/12 becomes 10:00 PM on 12/24.
  vi.stubEnv('TZ', 'America/Phoenix');
  vi.useFakeTimers({ now: NOW });
  setActiveLang('en', ENGLISH);
  setLangsEnabled(true);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

// A word in a list is translated, but the same word as a bare string stays. Values go in through a
// function, so `$&` is not expanded.
it.each([
  ['value', { v: '1.500' }, 'It is 1,500.'],
  ['value', { v: '2,5' }, 'It is 2.5.'],
  ['value', { v: '1.000 diamantes' }, 'It is 1,000 diamonds.'],
  ['value', { v: '300 de ouro' }, 'It is 300 gold.'],
  ['value', { v: ['Vitórias'] }, 'It is Wins.'],
  ['value', { v: 'Vitórias' }, 'It is Vitórias.'],
  ['value', { v: '{v} $&' }, 'It is {v} $&.'],
  ['value', Object.create({ v: 'inherited' }), undefined],
  ['when', { v: '25/12 às 02:00' }, 'Until 12/24, 10:00 PM.'],
  ['when', { v: '20:00 de 25/12' }, 'Until 12/25, 4:00 PM.'],
  ['when', { v: '01/01/2027' }, 'Until 01/01/2027.'],
  ['when', { v: 'amanhã' }, 'Until amanhã.'],
  ['tries', { n: 1 }, 'One try left'],
  ['tries', { n: '1.000' }, '1,000 tries left'],
  ['constructor', {}, undefined],
])('words the reason %s with %j', (key, params, text) => {
  expect(plain(serverReasonText([key, params]))).toBe(text);
});

it('translates every form of `i18n` in an answer, and nothing in pt-BR', () => {
  // Made anew for each call, since translating rewrites the object in place.
  const answer = () => ({
    error: 'É 1.500.',
    i18n: { error: ['value', { v: '1.500' }] },
    frames: [{ text: 'Resta uma', i18n: ['tries', { n: 1 }] }],
    unknown: { error: 'Novo', i18n: 'newer.than.this.build' },
    news: { titulo: 'Chegou', itens: ['um'], v: 2, i18n: { en: { titulo: 'Out now', itens: ['one'], v: 'x', ok: 1 } } },
  });
  expect(trServerPayload(answer())).toMatchObject({
    error: 'It is 1,500.',
    frames: [{ text: 'One try left' }],
    unknown: { error: 'Novo' },
    news: { titulo: 'Out now', itens: ['one'], v: 2 },
  });
  expect([srvOriginal('It is 1,500.'), srvOriginal('Out now'), srvOriginal()]).toEqual(['É 1.500.', 'Chegou', '']);
  setActiveLang('pt-BR', null);
  expect(trServerPayload(answer())).toEqual(answer());
});

it("remembers only the last 300 of the server's texts", () => {
  // These 301 translations push out whatever earlier cases left and then their own first, so "It
  // is 0." has no original and comes back as it is.
  for (let v = 0; v <= 300; v++) trServerReason(`É ${v}.`, ['value', { v }]);
  expect([srvOriginal('It is 0.'), srvOriginal('It is 1.')]).toEqual(['It is 0.', 'É 1.']);
});

it("puts Brasília's hours on the player's clock", () => {
  expect(plain(trBrt('quinta.every'))).toBe('Meet on Friday 4:00 PM, not {@brt:soon}');
  const market = 'Abre quinta, às 00:00 (Brasília), até domingo, 23:59.';
  expect(plain(localizeBrtPhrases(market))).toBe('Abre Wednesday 8:00 PM, até Sunday 7:59 PM.');
  setLangsEnabled(false);
  expect(localizeBrtPhrases(market)).toBe(market);
  // Thursday 00:00 in Brasília. A millisecond earlier the next opening is this one; at the moment
  // itself it is a week later.
  const opening = Date.UTC(2026, 11, 24, 3);
  expect([opening - 1, opening].map((now) => nextBrtTime(4, 0, 0, now) - opening)).toEqual([0, 7 * 86_400_000]);
});

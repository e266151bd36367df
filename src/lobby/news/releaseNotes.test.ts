/*
 * Feeds raw notes through reading, choosing, filtering and translating, and checks what a player
 * would see. Most cases build their notes with `pick`; the first reads the real file and the last
 * goes through fetch. User agent, language and launch switches are global state that decides the
 * outcome, so each test sets what it needs before asking.
 */
import { readFileSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { GAME_VERSION } from '@/shell/buildSettings';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { setActiveLang } from '@/shell/text/texts';
import { compareVersions, latestRelease, localiseRelease, pickReleaseNotes, readNotes } from './releaseNotes';

const pick = (...versoes: object[]) => pickReleaseNotes([readNotes({ versoes }) ?? expect.unreachable()]);

afterEach(() => {
  // The language lives in a module and outlasts a test, unlike the stubs it has to be put back by
  // hand.
  vi.unstubAllGlobals();
  setActiveLang('pt-BR', null);
});

test("the game's own notes begin with its version, and every item is translated", () => {
  const { versoes } = readNotes(JSON.parse(readFileSync('public/novidades.json', 'utf8'))) ?? expect.unreachable();
  expect(versoes[0].versao).toBe(GAME_VERSION);
  for (const { itens, i18n } of versoes) {
    // localiseRelease falls back to Portuguese when the lengths differ, so a forgotten item would
    // hide the whole translated list.
    expect([i18n.en.itens.length, i18n.es.itens.length]).toEqual([itens.length, itens.length]);
  }
});

test.each([
  ['1.10.0', '1.9.9', 1],
  ['1.0', '1.0.0', 0],
  ['1.0.x', '1.0.0', 0],
  ['1', '1.0.1', -1],
])('%s against %s is %i', (a, b, sign) => {
  expect(Math.sign(compareVersions(a, b))).toBe(sign);
});

test.each([
  ['Mozilla', ['pix', 'android', 'spin', 'rain'], 2],
  ['CorvenaApp CorvenaPlay', ['android', 'spin', 'rain'], 1],
  ['CorvenaApp CorvenaIOS', ['rain'], 1],
])('%s is told only of what it offers', (userAgent, english, releases) => {
  vi.stubGlobal('navigator', { userAgent });
  setActiveLang('en', {});
  const itens = ['Pague com Pix', 'Chegou ao Android', 'Um giro grátis', 'Chuva'];
  const i18n = { en: { itens: ['pix', 'android', 'spin', 'rain'] } };
  // The second release has a single item that stores filter out; emptied, it vanishes, hence 1
  // release instead of 2.
  const { versoes } = pick({ versao: '2', itens, i18n }, { itens: ['Baixar o APK'] }) ?? expect.unreachable();
  expect([localiseRelease(versoes[0]).itens, versoes.length]).toEqual([english, releases]);
});

test('a translation of another length is not used, also when the filter would make the lengths meet', () => {
  vi.stubGlobal('navigator', { userAgent: 'CorvenaApp CorvenaPlay' });
  setActiveLang('en', {});
  // Only 'Chuva' survives the filter. The English list, also one long, would then match and show
  // 'Pix', so keepItems compares lengths before filtering.
  const notes = pick({ titulo: 'Oi', itens: ['Pix', 'Chuva'], i18n: { en: { titulo: 'Hi', itens: ['Pix'] } } });
  expect(notes?.versoes.map(localiseRelease)).toEqual([{ titulo: 'Hi', itens: ['Chuva'] }]);
});

test('a release that waits for a switch shows once the switch is on', () => {
  // A function, because the switches are read anew at every pick.
  const newest = () => pick({ versao: '2', chave: 'biomes' }, { versao: '1' })?.versoes[0].versao;
  expect(newest()).toBe('1');
  applyLaunch({ biomes: true });
  expect(newest()).toBe('2');
});

// On a tie the site wins, being first in the list and the sort being stable.
test.each([
  ['1.4.0', '1.3.0', 'site'],
  ['1.4.0', '1.4.0', 'site'],
  ['1.3.0', '1.4.0', 'app'],
  [null, '1.3.0', 'app'],
])('with %s on the site and %s in the app, the copy of the %s is read', async (site, app, canal) => {
  vi.stubGlobal('navigator', { userAgent: 'CorvenaApp' });
  vi.stubGlobal('fetch', async (address: string) => {
    const [from, versao] = address.startsWith('./') ? ['app', app] : ['site', site];
    return versao ? Response.json({ canal: from, versoes: [{ versao }] }) : new Response('<html>');
  });
  expect((await latestRelease())?.canal).toBe(canal);
});

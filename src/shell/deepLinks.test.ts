// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { CorvenaDeepLink, openLink } from '../../server/standIns/browser/plugins/deepLinkPlugin';
import { listenDeepLinks, parseDeepLink } from './deepLinks';

afterEach(() => vi.unstubAllGlobals());

// Case, outer blanks, spare slashes, query and fragment do not matter. "constructor" would be
// found on a plain object, but not in the map of events.
test.each([
  [' CORVENA://Containers/?n=1#x ', { kind: 'containers' }],
  ['corvena:///ranqueada//', { kind: 'ranqueada' }],
  ['corvena://evento/Dia-Das-Criancas', { kind: 'evento', ev: 'criancas' }],
  ['corvena://evento', null],
  ['corvena://evento/constructor', null],
  ['https://corvena.test/containers', null],
  [undefined, null],
])('%s', (link, place) => {
  expect(parseDeepLink(link)).toEqual(place);
});

test('the iPhone app alone hands over the link that opened it, and later ones', async () => {
  const heard: string[] = [];
  vi.stubGlobal('corvenaShell', { call: async () => CorvenaDeepLink.take() });
  // Opened before anyone listens, so it can be heard only through the `take` that
  // `listenDeepLinks` makes at once.
  openLink('corvena://temporada');
  // The first agent must add nothing to `heard`. `slice(11)` cuts off "CorvenaApp " and leaves the
  // name of the shell.
  for (const userAgent of ['CorvenaApp CorvenaPlay', 'CorvenaApp CorvenaIOS']) {
    vi.stubGlobal('navigator', { userAgent });
    listenDeepLinks(({ kind }) => heard.push(`${userAgent.slice(11)} ${kind}`));
  }
  openLink('corvena://container');
  await vi.waitFor(() => expect(heard).toEqual(['CorvenaIOS ranqueada', 'CorvenaIOS containers']));
});

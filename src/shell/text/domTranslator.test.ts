// @vitest-environment happy-dom
import { beforeEach, expect, it, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { nextFrame } from '@/base/frames';

const PACKS: Record<string, object> = {
  'pt-BR': {
    '@raiz': ['menu', 'shop'],
    garage: 'Garagem',
    play: 'Jogar agora',
    join: 'Entrar',
    enter: 'Participar',
    goal: 'Corrida de {metres} m',
  },
  en: {
    garage: 'Garage',
    play: 'Play now',
    join: 'Sign in',
    enter: 'Join',
    goal: 'A {metres} m race',
    tagged: 'Play <q>now</q>',
  },
  es: { garage: 'Garaje', play: 'Jugar ya', join: 'Iniciar sesión', enter: 'Entrar' },
};
/**
 * "Jogar agora" is broken over lines, so it matches only once normalised. The i marked as not
 * translatable, the kbd and the p outside both roots must keep "Garagem".
 */
const PAGE = `<div id="menu"><b title="Garagem">
  Jogar
  agora </b><i translate="no" title="Garagem">Garagem</i><kbd>Garagem</kbd><u id="label">Garagem</u></div><p>Garagem</p>`;

let answerPack: (lang: string) => Promise<Response>;
const texts = () => [...document.querySelectorAll('b, i, kbd, u, p')].map((node) => node.textContent?.trim());

/**
 * Resetting the modules gives each start fresh state, such as translatorAsked and the page's
 * generation. installLanguages has to run before languageReady, which waits for the step it
 * begins. The texts module returned is the one the translator uses, so activeLang reads the state
 * under test.
 */
async function start(language: string, switchOn = true) {
  vi.resetModules();
  vi.stubGlobal('navigator', { languages: [language] });
  const { applyLaunch } = await import('@/shell/launch/launchConfig');
  const { installLanguages, languageReady } = await import('./languageSwitch');
  installLanguages();
  await languageReady();
  if (switchOn) applyLaunch({ idiomas: true });
  await vi.dynamicImportSettled();
  await nextFrame();
  return { applyLaunch, ...(await import('./texts')) };
}

beforeEach(() => {
  localStorage.clear();
  document.body.replaceWith(Object.assign(document.createElement('body'), { innerHTML: PAGE }));
  answerPack = async (lang) => Response.json(PACKS[lang]);
  // A url that names no pack is passed on as an empty string, which a test can answer as the
  // launch request.
  vi.stubGlobal('fetch', (url: string) => answerPack(url.match(/i18n\/(.+)\.json/)?.[1] ?? ''));
});

it("translates the roots but not players' words, and restores them to the letter", async () => {
  const before = document.body.innerHTML;
  const { applyLaunch } = await start('en-GB');
  expect(texts()).toEqual(['Play now', 'Garagem', 'Garagem', 'Garage', 'Garagem']);
  expect([...document.querySelectorAll<HTMLElement>('[title]')].map(({ title }) => title)).toEqual([
    'Garage',
    'Garagem',
  ]);
  expect(document.documentElement.lang).toBe('en');
  // With the switch off, each text gets back the source held in memories, line breaks included.
  applyLaunch({});
  await vi.waitFor(() => expect(document.body.innerHTML).toBe(before));
  expect(document.documentElement.lang).toBe('pt-BR');
});

it('follows rewritten texts and screens that arrive later, and translates nothing twice', async () => {
  const { applyLaunch, unfilledText } = await start('es-MX');
  // This no longer equals the remembered translation, so it becomes the new source: the later
  // restore must give "Jogar agora", not the first "Garagem".
  (elById('label').firstChild as Text).data = 'Jogar agora';
  document.body.insertAdjacentHTML(
    'beforeend',
    `<div id="shop" class="hidden">Garagem<a>${unfilledText('enter', 0)}</a></div>`,
  );
  await vi.waitFor(() => expect(elById('label').textContent).toBe('Jugar ya'));
  // The shop is translated on arrival although hidden. Its "Entrar" is Spanish already, and stays
  // because dictionaryOf leaves join out.
  expect(elById('shop').textContent).toBe('GarajeEntrar');
  applyLaunch({});
  await vi.waitFor(() => expect(elById('label').textContent).toBe('Jogar agora'));
});

it("also finds a text by its rule's numbers, or a tagged one by its key, that was written before the language came", async () => {
  const { applyLaunch, registerTexts } = await start('en-GB', false);
  // The rule's 3000 fills both wordings, so the dictionary pairs "Corrida de 3.000 m" with "A
  // 3,000 m race".
  registerTexts({ goal: 'Corrida de {metres} m' }, { metres: 3000 });
  (elById('label').firstChild as Text).data = 'Corrida de 3.000 m';
  elById('menu').insertAdjacentHTML('beforeend', '<s id="tagged" data-i18n="tagged"><q>Jogue</q> já</s>');
  applyLaunch({ idiomas: true });
  await vi.waitFor(() => expect(elById('label').textContent).toBe('A 3,000 m race'));
  expect(elById('tagged').innerHTML).toBe('Play <q>now</q>');
});

it('starts in the language of the last visit before the server answers, and in pt-BR without its pack', async () => {
  localStorage.setItem('corvena.idioma.on', '1');
  const remembered = await start('en', false);
  expect(remembered.activeLang()).toBe('en');
  // Only the stored mark had turned languages on, so the onLaunchApplied listener has to notice
  // that and go back to pt-BR.
  remembered.applyLaunch({});
  await vi.waitFor(() => expect(remembered.activeLang()).toBe('pt-BR'));
  expect(localStorage.getItem('corvena.idioma.on')).toBeNull();

  answerPack = async () => new Response('', { status: 404 });
  const failed = await start('es');
  expect(failed.activeLang()).toBe('pt-BR');
  expect(texts()[0]).toContain('Jogar');
  answerPack = async (lang) => Response.json(PACKS[lang]);
  // The active language still differs from the wanted one, so this launch makes translatePage try
  // again.
  failed.applyLaunch({ idiomas: true });
  await vi.waitFor(() => expect(texts()[0]).toBe('Jugar ya'));
});

it('starts a first visit in its language if the server allows that', async () => {
  for (const idiomas of [true, false]) {
    // Without the mark of an earlier visit, startIn must ask peekLaunch.
    localStorage.clear();
    answerPack = async (lang) => Response.json(lang ? PACKS[lang] : { launch: { idiomas } });
    const { activeLang } = await start('en', false);
    expect(activeLang()).toBe(idiomas ? 'en' : 'pt-BR');
  }
});

it('fetches no pack for pt-BR, and ends with the last of two quick switches', async () => {
  const asked: string[] = [];
  let sendEnglish = (): void => {};
  answerPack = async (lang) => {
    asked.push(lang);
    if (lang === 'en') await new Promise<void>((resolve) => (sendEnglish = resolve));
    return Response.json(PACKS[lang]);
  };
  await start('pt-BR');
  expect(asked).toEqual([]);
  const { switchTo } = await import('./domTranslator');
  // English takes the lower generation and its pack is held back until Spanish is installed, so
  // switchTo must drop it on arrival.
  const slow = switchTo('en');
  await switchTo('es');
  sendEnglish();
  await slow;
  expect(elById('label').textContent).toBe('Garaje');
  await switchTo('pt-BR');
});

it('offers the choice while the switch is on, and asks before it ends a race', async () => {
  const { applyLaunch } = await start('pt-BR');
  document.body.insertAdjacentHTML('beforeend', '<div id="pane"></div>');
  (await import('./languageGroup')).mountLanguageGroup(elById('pane'), () => 'Race');
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {});
  // Refusing comes first: it stores nothing and leaves the buttons enabled, so the same one can be
  // clicked again. The single reload expected below belongs to the second click.
  for (const agrees of [false, true]) {
    vi.stubGlobal('confirm', () => agrees);
    document.querySelector<HTMLElement>('[data-lang="es"]')?.click();
    expect(localStorage.getItem('corvena.idioma')).toBe(agrees ? 'es' : null);
  }
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
  expect(localStorage.getItem('corvena.i18n.es')).toContain('Garaje');
  applyLaunch({});
  expect(elById('pane').children).toHaveLength(0);
});

/** Puts the page into the player's language at the start, and follows the server's switch for languages from then on. */
import { sleep } from '@/base/frames';
import { readText, removeKey, writeText } from '@/base/storage';
import { peekLaunch } from '@/shell/launch/launchConfig';
import { onLaunchApplied, onLaunchFlags, switchOn } from '@/shell/launch/launchSwitches';
import { effectiveLang, loadLangPack, PACK_WAIT_MS, wantedLang } from './languages';
import { activeLang, type Lang, langsEnabled, setActiveLang, setLangsEnabled } from './texts';

/** The switch was on the last time. Unlike the cached switch this never expires, so a start need not wait for the server. */
const WAS_ON_KEY = 'corvena.idioma.on';

let translatorAsked = false;
let bootStep: Promise<void> | undefined;

export function installLanguages(): void {
  bootStep = loadLangAtBoot();
  onLaunchApplied(() => {
    if (switchOn('idiomas')) writeText(WAS_ON_KEY, '1');
    else removeKey(WAS_ON_KEY);
    // Where only the mark had turned languages on, "off" is no change of the switch, and nobody would be told.
    if (langsEnabled() && !switchOn('idiomas')) applyLanguageSwitch();
    // The pack could not be fetched. Every answer of the server is a chance to try again.
    else if (activeLang() !== effectiveLang()) translatePage();
  });
  onLaunchFlags(applyLanguageSwitch);
}

/** The boot waits for this, so that what is drawn only once is drawn in the right language. */
export async function languageReady(): Promise<void> {
  await bootStep;
}

async function loadLangAtBoot(): Promise<void> {
  const lang = wantedLang();
  if (lang === 'pt-BR') applyLanguageSwitch();
  else await Promise.race([startIn(lang), sleep(PACK_WAIT_MS)]);
}

/** A first visit asks the server whether it may; the pack is on its way meanwhile. */
async function startIn(lang: Lang): Promise<void> {
  const packLoad = loadLangPack(lang).catch(() => null);
  const isKnown = switchOn('idiomas') || readText(WAS_ON_KEY) === '1';
  if (!isKnown && (await peekLaunch())?.idiomas !== true) return applyLanguageSwitch();
  setLangsEnabled(true);
  translatePage();
  const pack = await packLoad;
  // On a slow line the player may have chosen another language meanwhile.
  if (pack && effectiveLang() === lang) setActiveLang(lang, pack.texts);
}

function applyLanguageSwitch(): void {
  setLangsEnabled(switchOn('idiomas'));
  if (translatorAsked || effectiveLang() !== 'pt-BR') translatePage();
}

/** Without the translator the markup stays in pt-BR, and the game goes on. */
function translatePage(): void {
  translatorAsked = true;
  import('./domTranslator').then(({ switchTo }) => switchTo(effectiveLang())).catch(console.warn);
}

/** The choice of language in the settings. Much is drawn only once, so a new language takes a reload. */
import { onClickIn } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { oneOf } from '@/base/fields';
import { sleep } from '@/base/frames';
import { LANGS, type Lang } from '@/base/languages';
import { onLaunchApplied, onLaunchFlags } from '@/shell/launch/launchSwitches';
import { effectiveLang, loadLangPack, PACK_WAIT_MS, storedLang, storeLang } from './languages';
import { activeLang, langsEnabled, onLangChange, registerTexts, tr } from './texts';
import './languageGroup.lazy.css';

registerTexts({
  'lang.title': 'Idioma',
  'lang.label': 'Idioma do jogo (Language)',
  'lang.desc': 'Automático usa o idioma do aparelho.',
  'lang.auto': 'Automático',
  'lang.reloadRace': 'Trocar o idioma reabre o jogo e esta corrida acaba. Trocar agora?',
  'lang.reloadRoom': 'Trocar o idioma reabre o jogo e tira você da fila ou da sala. Trocar agora?',
});

type Choice = Lang | 'auto';

/** Each in its own language, for a player who cannot read the present one. */
const OWN_WORDS: Record<Lang, { name: string; reloading: string }> = {
  'pt-BR': { name: 'Português (Brasil)', reloading: 'Trocando o idioma: o jogo vai reabrir…' },
  en: { name: 'English', reloading: 'Changing language: the game will restart…' },
  es: { name: 'Español', reloading: 'Cambiando el idioma: el juego se va a reabrir…' },
};
/** Long enough to read the note. */
const RELOAD_AFTER_MS = 400;

/**
 * Keeps the group at the top of the pane for as long as the server allows other languages.
 *
 * @param lostBy what the reload would cost the player, who is asked first
 */
export function mountLanguageGroup(pane: HTMLElement, lostBy: () => 'Race' | 'Room' | null): void {
  const group = Object.assign(document.createElement('section'), { id: 'lang-group', className: 'set-group' });
  let reloadsInto: Lang | null = null;
  const render = (): void => {
    if (!langsEnabled()) group.remove();
    else if (group.parentElement !== pane) pane.prepend(group);
    setHtml(group, groupMarkup(reloadsInto));
  };
  onClickIn(group, '[data-lang]', ({ dataset }) => {
    const choice = oneOf(dataset.lang, LANGS, 'auto');
    if (choice === storedLang()) return;
    const loss = lostBy();
    if (loss && !confirm(tr(`lang.reload${loss}`))) return;
    storeLang(choice);
    reloadsInto = effectiveLang();
    render();
    void reloadInto(reloadsInto);
  });
  for (const listen of [onLangChange, onLaunchApplied, onLaunchFlags]) listen(render);
  render();
}

function groupMarkup(reloadsInto: Lang | null): Markup {
  const button = (choice: Choice): Markup => {
    const isChosen = choice === storedLang();
    const [lang, name] = choice === 'auto' ? [activeLang(), tr('lang.auto')] : [choice, OWN_WORDS[choice].name];
    return html`<button type="button" data-lang="${choice}" lang="${lang}" class="${isChosen && 'active'}"
      aria-pressed="${String(isChosen)}" ${reloadsInto && 'disabled'}>${name}</button>`;
  };
  return html`
    <h3 class="kicker">${tr('lang.title')}</h3>
    <div class="setting">
      <span>${tr('lang.label')}<small>${tr('lang.desc')}</small></span>
      <div class="seg" role="group" aria-label="${tr('lang.title')}">${button('auto')}${LANGS.map(button)}</div>
    </div>
    ${reloadsInto && html`<p role="status" lang="${reloadsInto}">${OWN_WORDS[reloadsInto].reloading}</p>`}`;
}

/** With the packs already on the device, the page comes back in the new language at once. */
async function reloadInto(lang: Lang): Promise<void> {
  if (lang !== 'pt-BR') {
    await Promise.race([Promise.allSettled([loadLangPack('pt-BR'), loadLangPack(lang)]), sleep(PACK_WAIT_MS)]);
  }
  await sleep(RELOAD_AFTER_MS);
  location.reload();
}

/** On an iPhone, a page that lets other apps' music play is muted by the silent switch. This tells the player so. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { DAY_MS } from '@/base/durations';
import { once } from '@/base/loading/once';
import { readText, writeText } from '@/base/storage';
import { isIosApp } from '@/shell/appShell';
import { isIosDevice } from '@/shell/device';
import { registerTexts, tr } from '@/shell/text/texts';
import { isIosAudioShell } from './audioSession';

// Runs when the module loads, so the texts are registered before `buildTip` looks them up.
registerTexts({
  'conta.silentOff': 'Silencioso',
  'conta.silentOn': 'Som',
  'conta.silentTitle': 'Deixe o iPhone no som',
  'conta.silentText':
    'Com esta opção, a chave de silencioso do iPhone deixa o jogo mudo. Deixe a chave no som (sem a faixa laranja) para ouvir o jogo junto com a sua música.',
  'conta.silentAction':
    'No iPhone com botão de Ação, desligue o modo silencioso pelo botão de Ação ou pelo sininho na Central de Controle.',
  'conta.silentNote':
    'No iPhone, deixe a chave de silencioso no som (sem a faixa laranja): no silencioso o jogo fica mudo.',
  'conta.gotIt': 'Entendi',
});

const DISMISSED_KEY = 'corvena.silentTip';
const QUIET_FOR_MS = 30 * DAY_MS;

/**
 * The dialog is built at its first showing, not at load, and the same element is opened again
 * later; its texts are therefore those of the first showing.
 */
const tipDialog = once(buildTip);

/** The iPhone app mixes by its own means, which the switch does not touch. */
export function switchMutesGame(): boolean {
  return (isIosApp() || isIosDevice()) && !isIosAudioShell();
}

/**
 * `forced` passes over the thirty days of quiet but not the device check: where the switch does
 * not mute the game, nothing opens.
 */
export function showSilentTip(forced = false): void {
  // A stored text that gives 0 or NaN fails the `> 0` test below and counts as never dismissed.
  const dismissedAt = Number(readText(DISMISSED_KEY));
  // A dismissal 29 days ago still keeps the tip away; at exactly 30 days the difference is no
  // longer smaller and it opens.
  if (!switchMutesGame() || (!forced && dismissedAt > 0 && Date.now() - dismissedAt < QUIET_FOR_MS)) return;
  openDialog(tipDialog());
}

/**
 * Mounts the dialog with the `hidden` class, leaving `showSilentTip` to open it. The figure draws
 * the same phone twice: the left one gets a stroke across its bell, the right one a tick in a
 * badge below the bell.
 */
function buildTip(): HTMLElement {
  const tip = mountMarkup(html`<div class="support hidden" id="silent-tip" role="dialog" aria-modal="true"
    aria-labelledby="silent-tip-title">
    <div class="dialog">
      <figure class="ss-figure">
        <svg viewBox="0 0 300 150" aria-hidden="true">
          <g transform="translate(22 9)">${phoneSide()}<path class="ss-line" d="M62 40l34 36"/></g>
          <g transform="translate(172 9)" class="ss-on">
            ${phoneSide()}<circle class="ss-badge" cx="79" cy="98" r="12"/><path class="ss-line" d="m73 98 4 5 8-10"/>
          </g>
        </svg>
        <figcaption><span>${tr('conta.silentOff')}</span><span>${tr('conta.silentOn')}</span></figcaption>
      </figure>
      <h2 id="silent-tip-title">${tr('conta.silentTitle')}</h2>
      <p>${tr('conta.silentText')}</p>
      <p><small>${tr('conta.silentAction')}</small></p>
      <div class="acts"><button type="button" class="primary" id="silent-tip-no">${tr('conta.gotIt')}</button></div>
    </div>
  </div>`);
  // The time is stored on this click and not at the showing, so a tip that was only seen can come
  // back at the next call.
  tip.querySelector('button')?.addEventListener('click', () => {
    closeDialog(tip);
    writeText(DISMISSED_KEY, String(Date.now()));
  });
  return tip;
}

/** The phone's side with the switch on silent, and a bell beside it. The style sheet moves the knob. */
function phoneSide(): Markup {
  // The body fills 44 by 132 units from the origin, and the bell lies to its right, around x 64 to
  // 94. The stroke and the badge in `buildTip` use these same coordinates, so moving the bell
  // means moving them too.
  return html`<rect class="ss-body" width="44" height="132" rx="12"/>
    <path class="ss-edge" d="M5 14v104"/>
    <rect class="ss-key" x="17" y="54" width="10" height="26" rx="5"/>
    <rect class="ss-key" x="17" y="88" width="10" height="26" rx="5"/>
    <rect class="ss-slot" x="10" y="18" width="24" height="24" rx="4"/>
    <rect class="ss-stripe" x="12" y="20" width="10" height="20" rx="2"/>
    <rect class="ss-knob" x="24" y="20" width="8" height="20" rx="3"/>
    <path class="ss-line" d="M79 42a10 10 0 0 0-10 10c0 8-3 11-5 13h30c-2-2-5-5-5-13a10 10 0 0 0-10-10zM75 71h8"/>`;
}

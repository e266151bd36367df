/**
 * The lendas' place in the game: which runs may be haunted, when their code is downloaded, and what the game does for
 * them in each step. Everything else of them loads on first use.
 */
import { refresh } from '@/account/client/session';
import { html } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { isPlainRun, placeInRun } from '@/core/gameQueries';
import { RACE_STATES } from '@/core/gameStates';
import { bigPopup, showToast } from '@/hud/race/Notices';
import type { DriveInput } from '@/player/input/DriveInput';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import type { LendaDirector } from './legend/LendaDirector';
import type { GlitchNews, LendaFrame } from './legend/legendRecords';

registerTexts({
  'race.glitch.title': 'Glitch na pista',
  'race.glitch.byAt': '{by} achou uma falha a {km} km daqui',
  'race.glitch.byHere': '{by} achou uma falha bem aqui',
  'race.glitch.at': 'Tem uma falha a {km} km daqui',
  'race.glitch.here': 'Tem uma falha bem aqui',
  'race.glitch.meWin': '<strong>Você saiu primeiro da Glitch!</strong>',
  'race.glitch.tagMine': ' A tag é sua para sempre',
  'race.glitch.otherWin': '<strong>{name}</strong> levou a Glitch',
  'race.glitch.andGems': ' e {n} 💎',
});

const frame: LendaFrame = { d: 0, t: 0, dt: 0, time: 0, px: 0, running: false, tunnel: 0 };

/** At every start: the run may be haunted. */
export function lendaReset(game: Game): void {
  const camada = game.careerRun.crStart?.fase.pista.camada;
  if (camada) void haunt(game, (lendas) => lendas.career(camada.id, camada.de, camada.ate));
  else if (isOrdinaryRun(game) && (switchOn('bioTerror') || switchOn('bioGlitch'))) {
    void haunt(game, (lendas) => lendas.reset(true));
  }
}

/** Matches, lessons, practice, the challenge of the day and the career's own fases are not. */
function isOrdinaryRun(game: Game): boolean {
  return isPlainRun(game) && !game.dailyRun && game.runMode === 'classic';
}

/** `begin` has to wait for the download, and for the start to be done; it is dropped when the run is over by then. */
async function haunt(game: Game, begin: (lendas: LendaDirector) => void): Promise<void> {
  const { run, lenda } = game;
  await lenda.warm();
  if (lenda.inst && game.run === run && game.state !== 'menu') begin(lenda.inst);
}

/** The run is over, and what it has found is told. */
export function leaveLendas(game: Game): void {
  game.lenda.inst?.reset(false);
  obeyLendas(game);
}

/** Once the road is where the car is, and before the sky is painted. */
export function stepLendas(game: Game): void {
  const { lenda, state, run, tick, player, zone } = game;
  if (!lenda.inst || state === 'menu') return;
  frame.d = placeInRun(game);
  frame.t = run.raceTime;
  frame.dt = RACE_STATES.has(state) ? tick.dt : 0;
  frame.time = game.time;
  frame.px = player.x;
  frame.running = state === 'running';
  frame.tunnel = zone.tunnelK;
  lenda.inst.update(frame);
  obeyLendas(game);
}

function obeyLendas({ lenda: { inst }, hud, input }: Game): void {
  hud.quiet = inst?.quiet ?? false;
  input.lookBlocked = inst?.lookBlocked ?? false;
}

/** What the road does not let the player do. */
export function lendaControls({ lenda: { inst } }: Game, controls: DriveInput): void {
  if (!inst) return;
  if (inst.nitroBlocked) controls.boost = false;
  if (inst.brakeBlocked) controls.brake = controls.handbrake = false;
}

/** The relay tells of the glitch zones in this free-roam room. One may close while the lendas are still downloaded. */
export function glitchRoom(game: Game, news: GlitchNews): void {
  if (game.online.mode !== 'free') return;
  if (news.a === 'on') announceZone(game, news);
  else if (news.a === 'win') announceWinner(game, news);
  void haunt(game, (lendas) => {
    if (news.a === 'win') lendas.mpWon(news.k);
    else if (news.a === 'off') lendas.mpOff(news.k);
    else {
      lendas.enterRoom();
      lendas.mpZone(news.k, news.signs, news.start, news.end);
    }
  });
}

function announceZone({ hud, run }: Game, { by, start }: Extract<GlitchNews, { a: 'on' }>): void {
  const km = Math.max(0, Math.round((start - run.distance) / 100) / 10);
  const where = km > 0 ? 'at' : 'here';
  const key = by ? (`race.glitch.by${km > 0 ? 'At' : 'Here'}` as const) : (`race.glitch.${where}` as const);
  bigPopup(hud, tr('race.glitch.title'), tr(key, { by, km: fmtNumber(km) }), 'escape');
}

function announceWinner({ hud, account }: Game, { me, name, gems, tag }: Extract<GlitchNews, { a: 'win' }>): void {
  if (!me) {
    const prize = gems > 0 && trHtml('race.glitch.andGems', { n: gems });
    showToast(hud, html`${trHtml('race.glitch.otherWin', { name })}${prize}`);
    return;
  }
  const prize = gems > 0 && ` · +${gems} 💎`;
  showToast(hud, html`${trHtml('race.glitch.meWin')}${tag && trHtml('race.glitch.tagMine')}${prize}`);
  void refresh(account);
}

/**
 * What a solo run asks of the server and claims from it. The stretches follow from the run's ticket; a glitch zone is
 * granted, block by block, and only to a player who is signed in.
 */
import type { LendaAct } from '@/account/client/runReports';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { isHalloweenEvent } from './halloweenEvent';
import type { LendaDirector, LendaHost, LendaReply } from './LendaDirector';
import { addZone, HauntedStretch, HauntedZone, LENDA_FADE, type LendaRun } from './legendRun';
import { LENDA_TUNING, parseRunTicket, planTerror } from './legendSchedule';

registerTexts({
  'race.lenda.gems': '<strong>+{n} 💎</strong> · a estrada devolveu o que era seu',
  'race.lenda.capped': '<strong>Diamantes</strong> · você já pegou o máximo desta semana',
  'race.lenda.out': '<strong>03:33</strong> · a estrada deixou você sair',
});

const ASK_AFTER_S = 0.4;
const PLANNED_M = 2e6;
/** A block is asked for a little later than the server allows. */
const PEEK_SHORT = 100;

/** In each step of a solo run: the ticket once, and then the next block of road as it comes near. */
export function askAhead(lenda: LendaDirector): void {
  const { run, host } = lenda;
  if (!run.asked && run.last.t > ASK_AFTER_S) {
    run.asked = true;
    void loadTicket(lenda, run);
  }
  const { every, peekLead } = LENDA_TUNING.glitch;
  const isDue = run.last.d >= run.peekK * every - peekLead + PEEK_SHORT;
  if (isDue && !run.peeking && run.ticketStr && switchOn('bioGlitch') && host.loggedIn()) {
    void peek(lenda, run, run.ticketStr);
  }
}

async function loadTicket(lenda: LendaDirector, run: LendaRun): Promise<void> {
  const ticket = await lenda.host.ticket();
  if (lenda.run !== run) return;
  run.ticketStr = ticket;
  if (!switchOn('bioTerror')) return;
  const { rand, at } = parseRunTicket(ticket) ?? { rand: localSeed(), at: Date.now() };
  const planned = planTerror(rand, at, PLANNED_M, isHalloweenEvent());
  run.terror = planned.map((stretch) => new HauntedStretch(stretch, `${ticket ?? 'dev'}|${stretch.start}`));
}

/** Without a ticket the road is haunted all the same, but pays nothing. */
function localSeed(): string {
  const random = Math.floor(Math.random() * 2 ** 31);
  return random.toString(16).padStart(8, '0') + Date.now().toString(16).slice(-8);
}

async function peek({ host }: LendaDirector, run: LendaRun, ticket: string): Promise<void> {
  const k = run.peekK++;
  run.peeking = true;
  const { zone } = await host.api({ act: 'peek', k, ...placeOf(run) }, ticket);
  run.peeking = false;
  // In a run that is over, nobody looks at it any more.
  if (zone?.k === k) addZone(run, new HauntedZone(zone, run.noGems));
}

const placeOf = ({ last }: LendaRun) => ({ d: Math.floor(last.d), t: last.t });

async function claim(host: LendaHost, act: LendaAct, ticket: string, due?: number): Promise<void> {
  tellClaim(host, act.act, await host.api(act, ticket, due));
}

/** What a claim has brought, at once or, after a bad line, long after its run. A duel tells its own end. */
export function tellClaim(host: LendaHost, act: LendaAct['act'], { gems = 0, capped, granted }: LendaReply): void {
  if (gems > 0) host.toast(trHtml('race.lenda.gems', { n: gems }));
  if (capped) host.toast(trHtml('race.lenda.capped'));
  if (granted && act === 'terror') host.toast(trHtml('race.lenda.out'));
}

/** Tells the gems of a zone that the run has left, or of all when it ends. While it may go on, that waits until `due`. */
export function sendGems({ host, run }: LendaDirector, isOver: boolean, due?: number): void {
  if (!run.solo || !run.ticketStr) return;
  for (const haunted of run.glitch) {
    const { zone, got, sent } = haunted;
    if (sent || got === 0 || (!isOver && run.last.d < zone.end + LENDA_FADE)) continue;
    haunted.sent = due === undefined;
    void claim(host, { act: 'gems', k: zone.k, gems: got, ...placeOf(run) }, run.ticketStr, due);
  }
}

/** Claims the stretches that lie behind the player, each once, whether or not it can be paid. */
export function terrorSurvived({ host, run }: LendaDirector): void {
  for (const stretch of run.terror) {
    if (run.last.d < stretch.end + LENDA_FADE || stretch.terrorFail || stretch.terrorSent) continue;
    stretch.terrorSent = true;
    if (run.dev || !run.ticketStr || !switchOn('bioTerror')) continue;
    void claim(host, { act: 'terror', start: stretch.start, ...placeOf(run) }, run.ticketStr);
  }
}

/** Answers whether the duel brought the player something. */
export async function ghostResult(
  { host }: LendaDirector,
  run: LendaRun,
  k: number,
  result: 'win' | 'lose',
  dist: number,
  secs: number,
): Promise<boolean> {
  if (run.dev || !run.ticketStr) return false;
  const { granted = false } = await host.api({ act: 'ghost', k, result, dist, secs, ...placeOf(run) }, run.ticketStr);
  return granted;
}

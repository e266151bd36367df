/**
 * Corvena Live while it runs: it turns what viewers do into effects of the streamer's race, each in its turn, fills the
 * live's goal, and tells the overlay of both.
 */
import { html } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { showToast } from '@/hud/race/Notices';
import { addBoost } from '@/player/carNitro';
import { switchOn } from '@/shell/launch/launchSwitches';
import { dataText } from '@/shell/text/dataTexts';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { EFFECT_LOOKS, FESTIVAL, festivalAlert, type StreamEffect } from '@/site/stream/overlay/effectLooks';
import { streakTier } from '@/site/stream/streamProtocol';
import { streamerProcuradoOn } from '@/site/streamerSwitches';
import { distanceRamp } from '@/track/tuning';
import { liveCall, liveCalm } from '@/traffic/police/liveCommands';
import { EffectQueue, type WaitingEffect } from './EffectQueue';
import { Procurado } from './Procurado';
import { StreamGoal } from './StreamGoal';
import { StreamSession } from './StreamSession';
import { StreamHud } from './sights/StreamHud';
import { StreamSights } from './sights/StreamSights';
import { ViewerPlates } from './sights/ViewerPlates';
import { pointsOf, type ViewerAct } from './viewerActs';

registerTexts({
  'stream.fx.test': 'Simulado',
  'stream.fx.goal': '<strong>Meta completa</strong> · {name}: a pista virou festa',
  'stream.race.hello': '<strong>Corvena Live</strong> · não vale prêmio nem recorde',
});

/** How often the overlay hears of the goal, in seconds. */
const TELL_EVERY_S = 0.5;
/** What a viewer's tuning brings, in bottles. */
const TUNED_NITRO = 0.5;
const SHORTEST_STREAK = 2;

export class LiveRuntime {
  /** The rules of this run, where it has any of its own. */
  proc: Procurado | null = null;
  readonly session: StreamSession;
  private readonly queue = new EffectQueue();
  private goal = new StreamGoal();
  private readonly sights: StreamSights;
  private readonly plates: ViewerPlates;
  private readonly hud = new StreamHud();
  /** A run for the viewers is on the road. */
  private isRunning = false;
  private isPaused = false;
  /** The overlay has not heard of the goal as it is now. */
  private isGoalNews = false;
  private tellIn = 0;

  constructor(private readonly game: Game) {
    this.sights = new StreamSights(game);
    this.plates = new ViewerPlates(game);
    this.session = new StreamSession(game.account, {
      acts: (acts) => this.hear(acts),
      opened: () => this.startLive(),
      joined: (goal) => this.joinOverlay(goal),
    });
  }

  /** There is a session whose viewers could take part. */
  get ready(): boolean {
    return this.session.isOpen;
  }

  raceStart(): void {
    this.endRun();
    this.isRunning = true;
    this.proc = streamerProcuradoOn() ? new Procurado() : null;
    showToast(this.game.hud, trHtml('stream.race.hello'));
  }

  raceEnd(): void {
    this.endRun();
    this.isRunning = false;
  }

  /** In every step of the game, also in the menu. */
  frame(state: GameState, dt: number): void {
    const isRacing = this.isRunning && state === 'running';
    this.setPaused(this.isRunning && state === 'paused');
    if (this.goal.step(dt, isRacing || this.isPaused)) this.changeFestival();
    if (this.isRunning) this.frameRun(dt, isRacing);
    this.sights.frame(dt);
    this.tellIn -= dt;
    if (this.isGoalNews && this.tellIn <= 0) this.tellGoal();
  }

  private frameRun(dt: number, isRacing: boolean): void {
    const effect = isRacing ? this.queue.next(dt) : null;
    if (effect) this.play(effect);
    this.plates.frame();
    this.hud.frame(this.goal, this.proc);
  }

  private endRun(): void {
    this.sights.clear();
    this.plates.clear();
    this.hud.hide();
    this.proc = null;
  }

  /** What comes while nobody races waits for the next start. */
  hear(acts: readonly ViewerAct[]): void {
    for (const act of acts) {
      this.queue.add(act);
      const points = pointsOf(act);
      if (points === 0) continue;
      this.goal.add(points, act.who);
      this.isGoalNews = true;
    }
  }

  private play(waiting: WaitingEffect): void {
    const { who, isTest, streak, isMinor } = waiting;
    const effect = this.setOff(waiting.effect, who);
    if (!effect) {
      this.queue.putBack(waiting);
      return;
    }
    const { what, a, b } = EFFECT_LOOKS[effect];
    if (isMinor) return;
    const badge = streak >= SHORTEST_STREAK ? `x${streak}` : '';
    const test = isTest && html`<small>${tr('stream.fx.test')}</small> `;
    showToast(this.game.hud, html`${test}<strong>${who}</strong> ${dataText(what)}${badge && ` · ${badge}`}`);
    const told = isTest ? `Simulado: ${what}` : what;
    this.session.show({
      alerts: [{ key: effect, a, b, who, what: told, badge, tier: streakTier(streak), big: false }],
    });
  }

  /** Answers what has happened: null when the road has no room for it now, and the police where there is no helicopter. */
  private setOff(effect: StreamEffect, who: string): StreamEffect | null {
    const { game, sights } = this;
    if (effect === 'heli') return this.callHelicopter() ? 'heli' : this.setOff('policia', who);
    if (effect === 'policia') return this.callPolice() ? 'policia' : null;
    if (effect === 'viewer') return game.settings.tagShow === 'none' || this.plates.show(who) ? 'viewer' : null;
    if (effect === 'galaxia') sights.showGalaxy();
    else if (effect === 'fogos') sights.showFireworks();
    else this.tune();
    return effect;
  }

  /** Answers whether there is one to come. */
  private callHelicopter(): boolean {
    const { heli } = this.game;
    if (!switchOn('heli') || !heli) return false;
    heli.summon();
    return true;
  }

  /** Who calls police that cannot come any harder gets a roadblock out of them. */
  private callPolice(): boolean {
    const { police, traffic, player, run, commands } = this.game;
    const answer = liveCall(police, traffic, player, distanceRamp(run.distance));
    if (answer === 'extend' || answer === 'max') commands.procBlitz();
    return answer !== 'busy';
  }

  /** The one effect that helps: nitro, and police who fall back. */
  private tune(): void {
    const { police, traffic, player } = this.game;
    this.sights.showTrail();
    addBoost(player, TUNED_NITRO);
    if (police.status === 'pursuit') liveCalm(police, traffic);
  }

  private changeFestival(): void {
    const isOn = this.goal.phase === 'live';
    this.isGoalNews = true;
    this.tellIn = 0;
    this.sights.setFestival(isOn);
    if (!isOn) return;
    showToast(this.game.hud, trHtml('stream.fx.goal', { name: dataText(FESTIVAL.name) }));
    this.session.show({ alerts: [festivalAlert(this.goal.closedBy)] });
  }

  private setPaused(isPaused: boolean): void {
    if (isPaused === this.isPaused) return;
    this.isPaused = isPaused;
    this.session.show({ paused: isPaused });
  }

  private tellGoal(): void {
    this.isGoalNews = false;
    this.tellIn = TELL_EVERY_S;
    this.session.show({ goal: this.goal.picture() });
  }

  private startLive(): void {
    this.goal = new StreamGoal();
    this.queue.clear();
  }

  /** The server has forgotten the pause of a game that was gone, and knows the goal only of one that had told it. */
  private joinOverlay(shownGoal: unknown): void {
    this.goal.adopt(shownGoal);
    this.session.show({ goal: this.goal.picture(), paused: this.isPaused });
  }
}

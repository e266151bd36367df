/**
 * One attempt at a fase, from the server's leave to drive until its verdict. The server decides what it is worth; the
 * game only tells the result at once. Every late answer is held against the attempt that is under way then.
 */
import { type CareerAnswer, finishCareerRun, prepareCareerRun, startCareerRun } from '@/account/api/career';
import { type Earner, earnerNow, flushRetry } from '@/account/client/retryQueue';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { releasePlayer } from '@/online/queue/releasePlayer';
import { registerTexts, tr } from '@/shell/text/texts';
import { CarreiraRivais } from '../race/CarreiraRivais';
import type { AttemptScreen, CarreiraTentativa } from '../race/careerAttempt';
import type { CarreiraFase, CarreiraResultado } from '../rules/phaseRecord';
import { FUGA_ID, faseById, faseIndex, judgeRun, withAdapt, withCarro } from '../rules/phaseRules';
import { missionName } from './careerNames';
import type { RunOutcome } from './sheets/resultPanel';

registerTexts({
  'carreira.kicker': 'Carreira · Fase {n} · {tipo}',
  'carreira.kickerFuga': 'Carreira · Corrida de fuga · procurado {n}',
  'carreira.startFail': 'Não deu para começar agora.',
});

/** The screen around the attempts. */
interface AttemptPanels {
  /** Shows what the server answers; null when the player has left meanwhile. */
  ask(send: () => Promise<CareerAnswer>): Promise<CareerAnswer | null>;
  onAnswer(reply: CareerAnswer): void;
  showResult(outcome: RunOutcome): void;
  closeSheet(): void;
  open(fase?: string): unknown;
}

export class CareerAttempts implements AttemptScreen {
  /** The fase that was last driven. */
  last = '';
  private readonly run: CarreiraRivais;
  private current: CarreiraTentativa | null = null;
  /** For whom it was prepared. */
  private earner: Earner = { token: '' };
  /** Once it is over. */
  private outcome: RunOutcome | null = null;

  constructor(
    private readonly game: Game,
    private readonly panels: AttemptPanels,
  ) {
    this.run = new CarreiraRivais(game);
  }

  get isUnderWay(): boolean {
    return this.current !== null;
  }

  canStart(): boolean {
    return isBetweenRuns(this.game.state) && releasePlayer(this.game);
  }

  /** Answers null once the race begins, and otherwise what to tell the player, if they are still here. */
  async begin(id: string, isStillWanted: () => boolean): Promise<string | null> {
    const { account, look, commands } = this.game;
    // The result of the fase before may still be waiting, and with it the key to this one.
    await flushRetry(account);
    const earner = earnerNow(account);
    const reply = await this.panels.ask(() => prepareCareerRun(account, id, look.model));
    if (!reply) return '';
    if (!reply.ok || !reply.tentativa) return (!reply.ok && reply.error) || tr('carreira.startFail');
    const { tentativa, nivel = 0, adapt = 1, fx = {}, policia, procurado = 0, pecas = [] } = reply;
    // The wanted level makes an escape longer, and runs on another device may have raised it since the sheet was drawn.
    const fase = faseById(id, procurado);
    if (!fase) return this.drop();
    const driven = withAdapt(withCarro(fase, nivel), adapt);
    await this.run.prepare(driven).catch((error) => console.warn('[carreira] adversários', error));

    // All of this took a while, and the player may be elsewhere by now.
    if (!isStillWanted() || !this.canStart()) return this.drop();
    const attempt: CarreiraTentativa = {
      fase: driven,
      tentativa,
      fx,
      procurado,
      pecas,
      run: this.run,
      screen: this,
      policia: policia ?? { modo: fase.policia.modo, spawnMul: 1, heli: false },
      kicker: kickerOf(fase, procurado),
    };
    this.current = attempt;
    this.earner = earner;
    this.last = fase.id;
    this.outcome = null;
    return commands.beginCareer(attempt) ? null : this.drop();
  }

  go(): void {
    const { current, game, earner } = this;
    if (current) void startCareerRun(game.account, current.tentativa, earner);
  }

  async finish(end: CarreiraResultado['fim']): Promise<void> {
    const { current: attempt, run, panels } = this;
    if (!attempt) return;
    const result = run.result(end);
    this.outcome = { attempt, run: result, verdict: judgeRun(attempt.fase, result), answer: null };
    panels.showResult(this.outcome);
    this.showAnswer(attempt.tentativa, await this.tell(attempt, result));
  }

  /** It may come long after the end of the run, whose result is still on screen. */
  showAnswer(tentativa: string, answer: CareerAnswer): void {
    const { current, outcome, panels } = this;
    if (outcome && current?.tentativa === tentativa) panels.showResult({ ...outcome, answer });
  }

  /** A run that is left on the way counts as given up, unless the line had been crossed. */
  onMenu(): void {
    const { current: attempt, outcome } = this;
    if (attempt && !outcome) void this.tell(attempt, this.run.result('desistiu'));
    this.end();
    this.panels.closeSheet();
  }

  retry(): void {
    const { last } = this;
    this.game.commands.toMenu();
    void this.panels.open(last === FUGA_ID ? undefined : last);
  }

  end(): void {
    this.current = null;
    this.run.clear();
  }

  private drop(): string {
    this.end();
    return tr('carreira.startFail');
  }

  /** By the time of the answer somebody else may have signed in. */
  private async tell({ tentativa }: CarreiraTentativa, run: CarreiraResultado): Promise<CareerAnswer> {
    const { earner, panels } = this;
    const { account } = this.game;
    const answer = await finishCareerRun(account, tentativa, run, earner);
    if (earner.token === account.token) panels.onAnswer(answer);
    return answer;
  }
}

function kickerOf(fase: CarreiraFase, procurado: number): string {
  if (fase.id === FUGA_ID) return tr('carreira.kickerFuga', { n: procurado });
  return tr('carreira.kicker', { n: faseIndex(fase), tipo: missionName(fase) });
}

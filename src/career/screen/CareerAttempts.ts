/**
 * One attempt at a fase, from the server's leave to drive until its verdict. The server decides what it is worth; the
 * game only tells the result at once. Every late answer is held against the attempt that is under way then.
 */
import { type CareerAnswer, prepareCareerRun, startCareerRun } from '@/account/api/career';
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { queueBusy } from '@/online/queue/bar/minimisedQueue';
import { registerTexts, tr } from '@/shell/text/texts';
import { CarreiraRivais } from '../race/CarreiraRivais';
import type { AttemptScreen, CarreiraTentativa } from '../race/careerAttempt';
import type { CarreiraFase, CarreiraResultado } from '../rules/phaseRecord';
import { FUGA_ID, faseIndex, judgeRun, withAdapt, withCarro } from '../rules/phaseRules';
import { missionName } from './careerNames';
import { ResultPost } from './ResultPost';
import type { RunOutcome } from './sheets/resultPanel';

registerTexts({
  'carreira.kicker': 'Carreira · Fase {n} · {tipo}',
  'carreira.kickerFuga': 'Carreira · Corrida de fuga · procurado {n}',
  'carreira.startFail': 'Não deu para começar agora.',
});

/** The start is told again this often, each time after a longer wait. */
const START_RETRIES = { most: 3, waitMs: 1500 } as const;

/** The screen around the attempts. */
interface AttemptPanels {
  onAnswer(reply: CareerAnswer): void;
  showResult(outcome: RunOutcome): void;
  closeSheet(): void;
  open(fase?: string): unknown;
}

export class CareerAttempts implements AttemptScreen {
  readonly post: ResultPost;
  /** The fase that was last driven. */
  last = '';
  private readonly run: CarreiraRivais;
  private current: CarreiraTentativa | null = null;
  private owner = '';
  private isDone = false;
  /** Settles when the server has heard of the start, or is given up. */
  private start: Promise<void> | null = null;

  constructor(
    private readonly game: Game,
    private readonly panels: AttemptPanels,
  ) {
    this.run = new CarreiraRivais(game);
    this.post = new ResultPost(game.account, panels.onAnswer);
  }

  get isUnderWay(): boolean {
    return this.current !== null;
  }

  canStart(): boolean {
    const { state, online } = this.game;
    return isBetweenRuns(state) && !online.match && !queueBusy(this.game);
  }

  /** Answers null once the race begins, and otherwise what to tell the player. */
  async begin(fase: CarreiraFase, isStillWanted: () => boolean): Promise<string | null> {
    const { account, look, commands } = this.game;
    await this.post.flush();
    const reply = await prepareCareerRun(account, fase.id, look.model);
    this.panels.onAnswer(reply);
    if (!reply.ok || !reply.tentativa) return (!reply.ok && reply.error) || tr('carreira.startFail');
    const { tentativa, nivel = 0, adapt = 1, fx = {}, policia, procurado = 0, pecas = [] } = reply;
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
    this.owner = account.user?.name ?? '';
    this.last = fase.id;
    this.isDone = false;
    this.start = null;
    return commands.beginCareer(attempt) ? null : this.drop();
  }

  go(): void {
    if (this.current && !this.start) this.start = this.tellStart(this.current);
  }

  async finish(end: CarreiraResultado['fim']): Promise<void> {
    const { current: attempt, run, owner, panels } = this;
    if (!attempt) return;
    this.isDone = true;
    const result = run.result(end);
    const outcome = { attempt, run: result, verdict: judgeRun(attempt.fase, result) };
    panels.showResult({ ...outcome, answer: null });
    await this.start;
    const answer = await this.post.send(attempt.tentativa, result, owner);
    if (this.current === attempt) panels.showResult({ ...outcome, answer });
  }

  /** A run that is left on the way counts as given up, unless the line had been crossed. */
  onMenu(): void {
    const { current: attempt, isDone, owner, start } = this;
    if (attempt && !isDone) {
      const result = this.run.result('desistiu');
      void Promise.resolve(start).then(() => this.post.send(attempt.tentativa, result, owner));
    }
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

  private async tellStart(attempt: CarreiraTentativa): Promise<void> {
    for (let retry = 1; this.current === attempt; retry++) {
      const reply = await startCareerRun(this.game.account, attempt.tentativa);
      if (reply.ok || !reply.net || retry > START_RETRIES.most) return;
      await sleep(START_RETRIES.waitMs * retry);
    }
  }
}

function kickerOf(fase: CarreiraFase, procurado: number): string {
  if (fase.id === FUGA_ID) return tr('carreira.kickerFuga', { n: procurado });
  return tr('carreira.kicker', { n: faseIndex(fase), tipo: missionName(fase) });
}

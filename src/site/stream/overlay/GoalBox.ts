/** The live's goal on the overlay: how much is collected, and how much of its event is left once it runs in the game. */
import { elById, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { asRecord, isRecord, type RawRecord } from '@/base/fields';
import { STREAM_BOUNDS } from '@/site/stream/streamProtocol';
import { num, numberOr, txt } from './overlayValues';

const NEAR = 0.8;
const USUAL_EVENT_S = 20;

export class GoalBox {
  private phase = '';
  private readonly box = elById('goal');
  private readonly bar = elById('goal-fill');

  /** @param isChosen the streamer wants to see it */
  constructor(private readonly isChosen: boolean) {}

  goal(value: unknown): void {
    const isThere = isRecord(value);
    setShown(this.box, isThere && this.isChosen);
    if (!isThere) this.phase = '';
    if (!isThere || !this.isChosen) return;

    const goal = asRecord(value);
    const need = Math.max(1, numberOr(goal.need, 1));
    const have = Math.max(0, numberOr(goal.have, 0));
    const fill = Math.min(1, have / need);
    const phase = String(goal.phase);
    setText(elById('goal-name'), txt(goal.name, STREAM_BOUNDS.name));
    if (phase === 'build') {
      this.tell(`${Math.floor(fill * 100)}%`, `${num(have)} de ${num(need)} · faltam ${num(Math.max(0, need - have))}`);
      this.fillTo(fill);
    } else if (phase === 'live') {
      this.tell('AGORA!', 'Meta completa: o evento está acontecendo no jogo');
      if (this.phase !== 'live') this.drain(goal);
    } else {
      this.tell('', 'Encerrado. A próxima meta já vai começar.');
      this.fillTo(0);
    }
    this.phase = phase;
    this.box.classList.toggle('near', phase === 'build' && fill >= NEAR);
    this.box.classList.toggle('live-now', phase === 'live');
  }

  private tell(mark: string, caption: string): void {
    setText(elById('goal-mark'), mark);
    setText(elById('goal-caption'), caption);
  }

  private fillTo(share: number): void {
    this.bar.style.transition = '';
    this.bar.style.transform = `scaleX(${share})`;
  }

  /** Full at once; two frames later, when the page has drawn that, it begins to empty. */
  private drain({ dur }: RawRecord): void {
    const seconds = Math.max(1, numberOr(dur, USUAL_EVENT_S));
    this.bar.style.transition = 'none';
    this.bar.style.transform = 'scaleX(1)';
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        if (this.phase !== 'live') return;
        this.bar.style.transition = `transform ${seconds}s linear`;
        this.bar.style.transform = 'scaleX(0)';
      }),
    );
  }
}

/** The card on the summary of a record run that offers to tell the player when somebody beats it. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { track } from '../api/telemetry';
import { whileDisabled } from '../formControls';
import markup from './pushOffer.lazy.html?raw';
import { PUSH_BONUS } from './pushTopics';
import { markPushAsked, pushAskDue, subscribeWebPush } from './webPush';
import './pushOffer.lazy.css';

registerTexts({
  'race.push.ask': 'Quer saber se alguém bater o seu recorde?',
  'race.push.askSub': 'Ative as notificações e a gente te avisa na hora.',
  'race.push.on': 'Notificações ativadas!',
  'race.push.onSub': 'A gente te avisa quando alguém passar seu recorde.',
});
// Registered apart from the others because {gold} and {hours} are filled from `PUSH_BONUS` here;
// `say` passes no values of its own.
registerTexts(
  {
    'race.push.askBonus': 'Ative as notificações e ainda ganhe <b>{gold} de ouro</b> de bônus exclusivo.',
    'race.push.onBonus': 'Seus <b>{gold} de ouro</b> de bônus chegam no correio em {hours} horas.',
  },
  PUSH_BONUS,
);

/**
 * One card serves all races: it is mounted once, and `offer` shows it again when asking is due.
 * Yes leads to `accept`, which turns the question into a confirmation; no hides the card and notes
 * that the player was asked.
 */
export class PushOffer {
  private readonly root = mountMarkup(markup);

  constructor(private readonly game: Game) {
    elById('go-coins').after(this.root);
    onClick('go-push-yes', () => void this.accept());
    onClick('go-push-no', () => {
      markPushAsked();
      track(game.account, 'pushNo');
      this.hide();
    });
  }

  hide(): void {
    setShown(this.root, false);
  }

  async offer(): Promise<void> {
    const { account } = this.game;
    // The state is read after the wait, since the player may have left the summary in the
    // meantime.
    if (!(await pushAskDue(account)) || this.game.state !== 'gameover') return;
    // An earlier `accept` may have left the card in its confirmed look.
    this.root.classList.remove('is-done');
    this.say('race.push.ask', account.user?.pushBonus ? 'race.push.askSub' : 'race.push.askBonus');
    setShown(this.root, true);
    track(account, 'pushAsk');
  }

  private async accept(): Promise<void> {
    const { account } = this.game;
    // Read before subscribing: afterwards the account may already carry the bonus, and the line
    // would no longer promise it.
    const hadBonus = account.user?.pushBonus;
    const failure = await whileDisabled('go-push-yes', subscribeWebPush(account));
    // The reason takes the place of the line, and the card stays in its asking state, so yes can
    // be pressed again.
    if (failure) return setText(elById('go-push-line'), failure);
    track(account, 'pushYes');
    this.root.classList.add('is-done');
    this.say('race.push.on', hadBonus ? 'race.push.onSub' : 'race.push.onBonus');
  }

  private say(titleKey: TextKey, lineKey: TextKey): void {
    setText(elById('go-push-title'), tr(titleKey));
    setHtml(elById('go-push-line'), trHtml(lineKey));
  }
}

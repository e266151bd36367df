/** Reports a player to the staff: first who of the present or the last match, then why. A profile has answered the first. */
import type { BodyOf } from '@/account/accountUser';
import { report } from '@/account/api/company/social';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { onlineName } from '@/online/queue/entrant';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import markup from './reportDialog.lazy.html?raw';
import './reportDialog.lazy.css';

registerTexts({
  'race.rep.who': 'Quem você quer denunciar?',
  'race.rep.what': 'O que {name} fez?',
  'race.rep.nobody': 'Ninguém na sala agora.',
  'race.rep.sent':
    '<strong>Denúncia enviada</strong> · a equipe vai analisar. Para não ouvir mais, silencie a voz de {name} na pausa',
  'race.rep.fail': '<strong>Não deu para enviar</strong> · {text}',
  'race.tryAgainLow': 'tente de novo',
});

type Reason = BodyOf<'POST /api/report'>['reason'];

interface Person {
  id: number;
  name: string;
}

interface Reported {
  name: string;
  /** "perfil" when the two have not just met. */
  mode?: string;
}

export class ReportDialog {
  private readonly root = mountMarkup(markup);
  private readonly players = elById('report-players');
  private readonly reasons = elById('report-reasons');
  /** Whom the open list shows. Somebody who leaves the room meanwhile can still be reported. */
  private listed: Person[] = [];
  private target: Reported | undefined;

  constructor(private readonly game: Game) {
    onClick('report-no', () => this.close());
    onClickIn(this.players, 'button', ({ value }) => {
      this.pick(this.listed.find(({ id }) => id === Number(value)));
    });
    onClickIn(this.reasons, 'button', ({ value }) => void this.send(value as Reason));
  }

  /** @param name who is meant, when that is clear */
  open(name = ''): void {
    this.listed = this.people();
    const rows = this.listed.map(
      ({ id, name }) => html`<button type="button" class="btn" value="${id}" translate="no">${name}</button>`,
    );
    setHtml(this.players, rows.length > 0 ? html`${rows}` : html`<p>${tr('race.rep.nobody')}</p>`);
    this.pick(name ? (this.listed.find((player) => player.name === name) ?? { name, mode: 'perfil' }) : undefined);
    openDialog(this.root, { onEscape: () => this.close(), onBackdrop: () => this.close() });
  }

  private close(): void {
    closeDialog(this.root);
  }

  /** The humans of the match and of the player's car, without the player and whoever bears the same name. */
  private people(): Person[] {
    const { online, rides } = this.game;
    const { id: myId, players } = online.match ?? online.lastMatch ?? { id: 0, players: [] };
    const myName = onlineName(this.game).toLowerCase();
    const riders = rides.mates.filter((mate) => !players.some(({ id }) => id === mate.id));
    return [...players.filter(({ bot }) => !bot), ...riders].filter(
      ({ id, name }) => id !== myId && name.toLowerCase() !== myName,
    );
  }

  private pick(player: Reported | undefined): void {
    this.target = player;
    setShown(this.players, !player);
    setShown(this.reasons, player !== undefined);
    setText(elById('report-step'), player ? tr('race.rep.what', { name: player.name }) : tr('race.rep.who'));
  }

  private async send(reason: Reason): Promise<void> {
    const { game, target } = this;
    if (!target) return;
    this.close();
    const reply = await report(game.account, { target: target.name, reason, mode: target.mode });
    const text = reply.ok ? '' : reply.error || tr('race.tryAgainLow');
    showToast(game.hud, reply.ok ? trHtml('race.rep.sent', { name: target.name }) : trHtml('race.rep.fail', { text }));
  }
}

/** What the pause screen offers in a room: the invitation for a friend, a private room's code, and the report. */
import { leadsToProfile } from '@/account/profile/profileLinks';
import { elById, onClick, onClickIn, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { registerTexts, tr } from '@/shell/text/texts';
import { canModerate, openModerar } from '../match/moderation';
import { onlineName } from '../queue/entrant';
import { sharePriv } from '../queue/roomEntry';
import markup from './pauseRoom.lazy.html?raw';
import { shareInvite } from './roomInvite';
import './pauseRoom.lazy.css';

// Paints the room's part of the pause screen and binds its buttons. The constructor mounts the
// markup before it binds clicks by id; paint then reads the match anew and passes on to the
// staff's block. Nothing about the match is kept here, so what is shown is as old as the last
// paint.
registerTexts({
  'race.priv.named': 'Sala privada · {name}',
  'race.priv.unnamed': 'Sala privada',
  'race.priv.itsCode': 'Código {code}',
  'race.mod.title': 'Moderar jogador',
  'race.mod.nobody': 'Ninguém da sala para moderar agora',
  'race.mod.hint': 'Só a equipe vê. Abre o Painel da equipe com o jogador.',
});

export class PauseRoom {
  constructor(private readonly game: Game) {
    const place = document.querySelector('#pause .pause-extra');
    if (place) mountMarkup(markup, place);
    onClick('btn-invite', () => void shareInvite(game));
    onClick('pause-priv-share', () => void sharePriv(game));
    onClick('btn-report', () => game.screens.report.ui.open());
    // Bound to the block, which stays, because its rows are drawn again at each paint.
    onClickIn(elById('pause-mod'), '[data-mod]', ({ dataset }) => openModerar(game, dataset.mod ?? ''));
  }

  /**
   * Works without a match too: name and code fall back to empty strings, and the invitation, the
   * code and the report are hidden. A private room shows its code in place of the invitation.
   */
  paint(): void {
    const { match } = this.game.online;
    const { name = '', code = '' } = match?.priv ?? {};
    setShown(elById('btn-invite'), match?.room !== undefined && !match.priv);
    setShown(elById('pause-priv'), match?.priv !== undefined);
    setShown(elById('btn-report'), Boolean(match));
    setText(elById('pause-priv-name'), name ? tr('race.priv.named', { name }) : tr('race.priv.unnamed'));
    setText(elById('pause-priv-code'), tr('race.priv.itsCode', { code }));
    this.paintModeration();
  }

  /** For the staff: everybody here who has an account, once each. */
  private paintModeration(): void {
    const { game } = this;
    const isStaff = canModerate(game);
    const block = elById('pause-mod');
    setShown(block, isStaff);
    if (!isStaff) return;
    const { id: myId, players = [] } = game.online.match ?? {};
    // Starting with the player's own name and the empty one makes the loop pass over both as if
    // they were already listed. For Ana, the names "Beto", "beto" and "ana" give one row, "Beto".
    const known = new Set([onlineName(game).toLowerCase(), '']);
    const names = players.flatMap(({ id, bot, guest, name }) => {
      const key = name.toLowerCase();
      // The id finds the player even when the match has them under another name.
      if (id === myId || bot || guest || known.has(key)) return [];
      known.add(key);
      return [name];
    });
    const rows = names.map(
      (name) => html`<li class="row"><b ${leadsToProfile(name)}>${name}</b>
        <button type="button" class="cv-sec" data-mod="${name}" aria-label="${tr('race.mod.aria', { name })}">${tr('race.mod.btn')}</button></li>`,
    );
    redraw(
      block,
      html`<h3>${tr('race.mod.title')}</h3>
        <ul>${rows.length > 0 ? rows : html`<li><p>${tr('race.mod.nobody')}</p></li>`}</ul><small>${tr('race.mod.hint')}</small>`,
    );
  }
}

/** What the pause screen offers in a room: the invitation for a friend, a private room's code, and the report. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { registerTexts, tr } from '@/shell/text/texts';
import { sharePriv } from '../queue/roomEntry';
import markup from './pauseRoom.lazy.html?raw';
import { shareInvite } from './roomInvite';
import './pauseRoom.lazy.css';

registerTexts({
  'race.priv.named': 'Sala privada · {name}',
  'race.priv.unnamed': 'Sala privada',
  'race.priv.itsCode': 'Código {code}',
});

export class PauseRoom {
  constructor(private readonly game: Game) {
    const place = document.querySelector('#pause .pause-extra');
    if (place) mountMarkup(markup, place);
    onClick('btn-invite', () => void shareInvite(game));
    onClick('pause-priv-share', () => void sharePriv(game));
    onClick('btn-report', () => game.screens.report.ui.open());
  }

  paint(): void {
    const { match } = this.game.online;
    const { name = '', code = '' } = match?.priv ?? {};
    setShown(elById('btn-invite'), match?.room !== undefined && !match.priv);
    setShown(elById('pause-priv'), match?.priv !== undefined);
    setShown(elById('btn-report'), Boolean(match));
    setText(elById('pause-priv-name'), name ? tr('race.priv.named', { name }) : tr('race.priv.unnamed'));
    setText(elById('pause-priv-code'), tr('race.priv.itsCode', { code }));
  }
}

/** What the lobby shows of the ranked duel: the player's emblem beside Multiplayer, the drive, and the call for a duo. */
import { rankEmblemSvg } from '@/account/ranking/rankEmblem';
import { rankTierLabel } from '@/account/ranking/rankTierLabel';
import { elById, setShown } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { ensureParty } from '@/group/party/link/partyIdentity';
import { setSquadOpen } from '@/group/squad/squadLobbyFlow';
import { onLaunchApplied, switchOn } from '@/shell/launch/launchSwitches';
import { everyBeats } from '@/shell/serverBeat';
import { fmtInt } from '@/shell/text/formats';
import { onLangChange, registerTexts, tr } from '@/shell/text/texts';
import { PledgeBar } from '../pledge/PledgeBar';
import { refreshRanked } from '../RankedState';
import { openRankedHub } from '../rankedEntry';
import type { RankedView } from '../rankedRecords';
import { DuoBanner } from './DuoBanner';
import './rankedLobby.lazy.css';

registerTexts({
  'lobby.rkSoon': 'Ranqueada em breve{conf}. Abrir',
  'lobby.rkConf': ': {n} de {meta} pilotos confirmados',
  'lobby.rkMine': 'Seu ranque: {ranque}, {pr} PR. Abrir a Ranqueada',
  'lobby.rkLogin': 'Ranqueada: entre na conta para subir de ranque',
});

const EMBLEM_PX = 40;
/**
 * Five minutes.
 */
const REFRESH_MS = 300_000;

/**
 * Holds the emblem button and the duo banner, and draws both from the state kept in `game`; it
 * stores no copy of the view. Whatever changes that state has to lead to `paint`.
 */
export class RankedLobby {
  private readonly button = Object.assign(document.createElement('button'), {
    id: 'btn-rank',
    type: 'button',
    className: 'hidden',
  });
  private readonly duo: DuoBanner;

  constructor(private readonly game: Game) {
    const { ranked } = game;
    this.button.addEventListener('click', () => openRankedHub(game));
    // The Multiplayer button must already be in the page when the lobby is built.
    elById('btn-multiplayer').before(this.button);
    this.duo = new DuoBanner(() => this.callFriend());
    // The listeners are in place before refreshRanked starts, so a change it brings is painted.
    // The constructor does not paint by itself, and the emblem button stays hidden until the first
    // of these calls finds a view.
    ranked.changes.add(() => this.paint());
    onLangChange(() => this.paint());
    onLaunchApplied(() => this.paint());
    new PledgeBar(game);
    void refreshRanked(game);
    // A beat is passed over while the page is hidden or the player is outside the menu, where the
    // emblem would not be looked at.
    everyBeats(REFRESH_MS, () => !document.hidden && game.state === 'menu' && void refreshRanked(game));
  }

  /** Also when the party has changed, and after a match. */
  paint(): void {
    const { ranked, account, party, online } = this.game;
    const { view } = ranked;
    setShown(this.button, view !== null);
    // The row gets its class together with the button's visibility, so the layout never keeps room
    // for an emblem that is hidden.
    elById('mp-row').classList.toggle('has-rank', view !== null);
    if (view) this.paintEmblem(view);
    // No party counts as 0 members and a party of one as 1, and both are alone. From 2 on, or
    // during an online match, the call for a friend goes away.
    const isAlone = !online.match && (party.state?.members.length ?? 0) < 2;
    this.duo.set(switchOn('duoXp') && switchOn('niveis') && account.loggedIn && isAlone);
  }

  private paintEmblem(view: RankedView): void {
    const { me, preview } = view;
    const { button } = this;
    // Dimmed means that the emblem is not the player's own standing: either the season is in
    // preview or there is no `me`.
    button.classList.toggle('is-dim', preview === true || !me);
    button.ariaLabel = labelOf(view);
    // The preview shows the Challenger's emblem as a lure; afterwards a player without `me` gets
    // asfalto with division 3.
    const emblem = preview
      ? rankEmblemSvg('challenger', 0, EMBLEM_PX)
      : rankEmblemSvg(me?.tier ?? 'asfalto', me?.div ?? 3, EMBLEM_PX);
    redraw(button, html`${emblem}`);
  }

  /**
   * Two ways lead to a friend. With the 'squad' switch on, the squad is opened first and then its
   * invitation; with it off, the party screen opens and ensureParty is called after it.
   */
  private async callFriend(): Promise<void> {
    const { game } = this;
    // The click is checked again here, because the banner reflects the last repaint and the game
    // may have moved on since.
    if (game.state !== 'menu' || game.online.match) return;
    if (!switchOn('squad')) {
      game.screens.party.ui.open();
      ensureParty(game);
      return;
    }
    setSquadOpen(game, true);
    await game.screens.squad.ui.openInvite();
  }
}

/**
 * Preview is asked first, so it hides the player's rank even if `me` is there. The text
 * 'lobby.rkConf' starts with its own colon: 120 of 200 gives "Ranqueada em breve: 120 de 200
 * pilotos confirmados. Abrir", and without a pledge the sentence closes cleanly as "Ranqueada em
 * breve. Abrir".
 */
function labelOf({ preview, pledge, me }: RankedView): string {
  if (preview) {
    const conf = pledge ? tr('lobby.rkConf', { n: fmtInt(pledge.n), meta: fmtInt(pledge.goal) }) : '';
    return tr('lobby.rkSoon', { conf });
  }
  if (!me) return tr('lobby.rkLogin');
  return tr('lobby.rkMine', { ranque: rankTierLabel(me.tier, me.div), pr: fmtInt(Math.round(me.pr)) });
}

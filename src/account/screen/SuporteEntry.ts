/** The rows of the profile that lead the staff, and the volunteers of Support, to their panels. */
import { elById, setShown, within } from '@/base/dom/elements';
import { setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { AccountUser } from '../accountUser';
import { suporteGet } from '../api/staff';
import { accountEntry } from './accountEntry';

/** How long the server's word about a player's place in Support is good. */
const KNOWN_MS = 120_000;

/** The states in which there is something to open. */
const NOTES: Readonly<Record<string, string>> = {
  invited: 'Você recebeu um convite da equipe',
  reaccept: 'Os termos mudaram: leia e aceite',
  paused: 'Denúncias, silenciar e relatos',
  active: 'Denúncias, silenciar e relatos',
};

export class SuporteEntry {
  /** Each is made for the first player who may see it. */
  private btn: HTMLElement | null = null;
  private eqBtn: HTMLElement | null = null;
  /**
   * Starts with no player and a time of minus infinity, so the first `ask` goes to the server.
   */
  private known = { player: '', st: '', at: -Infinity };

  constructor(private readonly game: Game) {}

  render(user: AccountUser | null): void {
    this.showEquipe(Boolean(user?.eqRole));
    if (!user || !switchOn('suporte')) this.show('');
    else if (user.tagsOwned.includes('sup')) this.show('active');
    else void this.ask(this.game.account.playerKey);
  }

  private async ask(player: string): Promise<void> {
    const now = performance.now();
    const { known, game } = this;
    // For the same player a reply 90,000 ms old is used again, while at 120,000 ms the server is
    // asked anew.
    if (known.player !== player || now - known.at >= KNOWN_MS) {
      // Written before the request goes out, so that a `render` in the meantime finds a fresh
      // entry and sends no second one. A failed reply also counts as an empty state, kept for the
      // full time.
      this.known = { player, st: '', at: now };
      this.show('');
      const reply = await suporteGet(game.account);
      // The player has changed during the request, so the answer must reach neither the row nor
      // `known`, which may already hold the next player's.
      if (game.account.playerKey !== player) return;
      this.known = { player, st: reply.ok ? reply.state : '', at: performance.now() };
    }
    this.show(this.known.st);
  }

  private show(state: string): void {
    // An empty or unknown state hides the row. Own keys alone count, so an inherited name such as
    // `toString` would not pass for a state.
    const isShown = Object.hasOwn(NOTES, state);
    if (isShown) {
      this.btn ??= entryAfterProfile(this.game, 'suporte', 'Painel do suporte');
      setText(within(this.btn, 'small'), NOTES[state]);
    }
    if (this.btn) setShown(this.btn, isShown);
  }

  private showEquipe(isShown: boolean): void {
    if (isShown) {
      this.eqBtn ??= entryAfterProfile(this.game, 'equipe', 'Painel da equipe');
      setText(within(this.eqBtn, 'small'), 'Silenciar, tirar silêncio e remover nomes');
    }
    if (this.eqBtn) setShown(this.eqBtn, isShown);
  }
}

/**
 * Both rows go directly after the same element, so the one made later stands above the other.
 * `render` deals with Equipe first, which puts Suporte on top when one call makes both.
 */
function entryAfterProfile({ screens }: Game, name: 'suporte' | 'equipe', title: string): HTMLElement {
  const onPress = () => void screens[name].ui.open();
  const row = accountEntry({ id: `acc-${name}`, icon: 'shield', title, note: '', onPress });
  row.translate = false;
  elById('acc-public').after(row);
  return row;
}

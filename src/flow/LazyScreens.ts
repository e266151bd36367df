/** Every screen that is downloaded on first use. A feature opens another's screen through its holder here. */

import { lazyUi } from '@/base/lazyUi';
import type { Game } from '@/core/Game';

export class LazyScreens {
  readonly graphicsPick = lazyUi(
    () => import('@/lobby/home/GraphicsPick'),
    ({ GraphicsPick }) => new GraphicsPick(this.game),
  );

  readonly treinoOptions = lazyUi(
    () => import('@/coach/training/TreinoDialog'),
    ({ TreinoDialog }) => new TreinoDialog(this.game),
  );

  readonly news = lazyUi(
    () => import('@/lobby/news/NewsDialog'),
    ({ NewsDialog }) => new NewsDialog(),
  );

  readonly guides = lazyUi(
    () => import('@/lobby/guides/Guides'),
    ({ Guides }) => new Guides(),
    ['close'],
  );

  readonly account = lazyUi(
    () => import('@/account/screen/AccountUi'),
    ({ AccountUi }) => new AccountUi(this.game.account, this.game.hud),
    ['render', 'showError'],
  );
  readonly pushOffer = lazyUi(
    () => import('@/account/push/PushOffer'),
    ({ PushOffer }) => new PushOffer(this.game),
  );
  readonly tester = lazyUi(
    () => import('@/account/tester/TesterUi'),
    ({ TesterUi }) => new TesterUi(this.game),
  );
  readonly ranking = lazyUi(
    () => import('@/account/ranking/RankingBoards'),
    ({ RankingBoards }) => new RankingBoards(this.game),
  );
  readonly settings = lazyUi(
    () => import('@/settings/SettingsScreen'),
    ({ SettingsScreen }) => new SettingsScreen(this.game),
  );
  readonly controlsEditor = lazyUi(
    () => import('@/settings/controls/editor/HudEditor'),
    ({ HudEditor }) => new HudEditor(this.game),
  );
  readonly garage = lazyUi(
    () => import('@/garage/panel/GaragePanel'),
    ({ GaragePanel }) => new GaragePanel(this.game),
  );
  readonly starter = lazyUi(
    () => import('@/garage/starter/StarterUi'),
    ({ StarterUi }) => new StarterUi(this.game),
  );

  constructor(protected readonly game: Game) {}
}

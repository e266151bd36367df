// What an online race shows before it starts and while it runs: the grid and the mark over a painted road, the flight
// over the grid in the real game.
import { sleep } from '@/base/frames';
import { installAvisos } from '@/hud/alerts/alertLayout';
import { Hud, showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { updateHud } from '@/hud/race/RaceWidgets';
import { ClassicMark } from '@/online/ClassicMark';
import { crownGotToast, crownLostToast } from '@/online/crown/crownMarks';
import { EntradaSplash } from '@/online/entry/EntradaSplash';
import { onMatch } from '@/online/match/matchFlow';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { Drive } from '../../game/Drive';
import { stranger } from '../../game/FullRoom';
import type { Scene, SceneParams } from '../../scene';
import { showBarePage } from '../../screens/backdrop';
import { playerNamed } from '../../screens/players';
import '@/online/entry/entrada.lazy.css';
import { measuredCar } from '../../screens/measuredCar';

/**
 * Shows one of four views around an online race. The flight boots the real game and hands it a
 * made-up match. The splash, the mark and the crown news are built straight onto a bare page,
 * without a running game. Splash and flight take their match from the same `matchOf`, so the same
 * parameters give both the same players.
 */
const STARTS_IN_MS = 5000;
const SETTLES_MS = 700;

/**
 * The match takes the id of the third player, or of the last one if there are fewer: with 16
 * players that is slot 2, with one it is slot 0.
 */
function matchOf(params: SceneParams): MatchRecord {
  const count = params.number('players', 16);
  // Later spreads win, so the named player's fields replace the stranger's, and `slot` always
  // equals the place in the list.
  const players = Array.from({ length: count }, (_, slot) => ({ ...stranger(slot), ...playerNamed(slot), slot }));
  return {
    id: players[Math.min(2, count - 1)].id,
    mode: params.text<MatchRecord['mode']>('mode', 'finish'),
    seed: 1,
    players,
    startIn: STARTS_IN_MS,
    goal: 5000,
    fx: { biomes: true, perf: true },
    prace: params.flag('private') ? { room: 1, name: 'Racha dos amigos', code: 'K7QD' } : undefined,
  };
}

/**
 * Gives the mark and the crown news a race screen to sit on, filled once with fixed values for the
 * car and the distance.
 */
function raceHud(): Hud {
  const hud = new Hud();
  installAvisos();
  showScreen(hud, 'race');
  updateHud(hud, measuredCar({ speed: 59.4, boost: 0.68 }), 3120);
  return hud;
}

function showCrownNews(): void {
  const hud = raceHud();
  showToast(hud, crownGotToast());
  showToast(hud, crownLostToast(playerNamed(0).name));
}

function showMark(role: string): void {
  raceHud();
  const names = { holderName: playerNamed(0).name, survName: playerNamed(6).name };
  // Id 1 goes to `show` as its second argument. `mine` makes it the holder (1 and 3), `chase` the
  // other one (2 and 1), and any other role leaves it out (2 and 3).
  const ids = { holder: role === 'mine' ? 1 : 2, surv: role === 'chase' ? 1 : 3 };
  new ClassicMark().show({ d: 3450, until: 0, in: 8200, ...ids, ...names }, 1);
}

async function flyOverGrid(params: SceneParams): Promise<void> {
  const drive = await Drive.boot(params);
  // Warmed before the match arrives, so the entry screen is ready when `onMatch` sets it off.
  await drive.game.screens.entrada.warm();
  onMatch(drive.game, matchOf(params));
  await drive.until(({ state }) => state === 'countdown');
  await drive.advance(params.number('at', 0.5));
  await drive.draw();
}

export default {
  about:
    'An online race: show (splash, flight, mark, crown), players, mode, private, at (of the flight), role (chase, mine, other)',
  async show(params) {
    const show = params.text('show', 'splash');
    // Returns early because the flight has already been drawn in the game. The bare page and the
    // waits below are for the other views.
    if (show === 'flight') {
      await flyOverGrid(params);
      return;
    }
    await showBarePage();
    await document.fonts.ready;
    if (show === 'mark') showMark(params.text('role', 'chase'));
    else if (show === 'crown') showCrownNews();
    else new EntradaSplash(matchOf(params), STARTS_IN_MS, () => {});
    // Real time, since no game clock runs here. At 700 ms the splash is still well within its 5
    // seconds.
    await sleep(SETTLES_MS);
    // Waited for again, as text added since the first wait may have set off the loading of more
    // fonts.
    await document.fonts.ready;
  },
} satisfies Scene;

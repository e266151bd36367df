// What an online race shows over the page before it starts and while it runs, over a painted road.

import { installAvisos } from '@/hud/alerts/alertLayout';
import { Hud, showScreen } from '@/hud/Hud';
import { updateHud } from '@/hud/race/RaceWidgets';
import { ClassicMark } from '@/online/ClassicMark';
import { EntradaSplash } from '@/online/entry/EntradaSplash';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { stranger } from '../game/FullRoom';
import type { Scene, SceneParams } from '../scene';
import { showBarePage } from '../screens/backdrop';
import { playerNamed } from '../screens/players';
import '@/online/entry/entrada.lazy.css';

/**
 * The `show` parameter picks a builder from SHOWN, which runs on a bare page once the fonts are
 * ready. The splash gets a match record made from the parameters, and the mark gets a HUD of its
 * own with fixed numbers. A short wait then lets either settle, and the fonts are awaited again in
 * case the builder asked for new ones.
 */
const STARTS_IN_MS = 5000;
const SETTLES_MS = 700;
const ME = 4;

function matchOf(params: SceneParams): MatchRecord {
  const count = params.number('players', 16);
  // Later spreads win: the named player's fields replace the stranger's, and `slot` is set last.
  const players = Array.from({ length: count }, (_, slot) => ({ ...stranger(slot), ...playerNamed(slot), slot }));
  return {
    id: Math.min(ME, count + 1),
    mode: params.text<MatchRecord['mode']>('mode', 'finish'),
    seed: 1,
    players,
    startIn: STARTS_IN_MS,
    goal: 5000,
    fx: { biomes: true, perf: true },
    prace: params.flag('private') ? { room: 1, name: 'Racha dos amigos', code: 'K7QD' } : undefined,
  };
}

const SHOWN: Record<string, (params: SceneParams) => void> = {
  splash: (params) => void new EntradaSplash(matchOf(params), STARTS_IN_MS, () => {}),
  mark(params) {
    const hud = new Hud();
    installAvisos();
    showScreen(hud, 'race');
    updateHud(hud, 59.4, 3120, 0.68, false, true);
    // 'chase' makes 1 the survivor and 2 the holder, and 'mine' swaps them. Another role gives 2
    // and 3, so that 1, the number passed last to show(), has neither part.
    const [survivor, holder] = { chase: [1, 2], mine: [2, 1] }[params.text('role', 'chase')] ?? [2, 3];
    const names = { holderName: playerNamed(0).name, survName: playerNamed(6).name };
    new ClassicMark().show({ d: 3450, until: 0, in: 8200, holder, surv: survivor, ...names }, 1);
  },
};

export default {
  about: 'Before and in an online race: show (splash, mark), players, mode, private, role (chase, mine, other)',
  async show(params) {
    await showBarePage();
    await document.fonts.ready;
    SHOWN[params.text('show', 'splash')](params);
    await new Promise((done) => setTimeout(done, SETTLES_MS));
    await document.fonts.ready;
  },
} satisfies Scene;

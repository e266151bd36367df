/*
 * Drives the career's fases in a headless game, several tries each until one is won, and appends a
 * line per try to a log. Environment variables choose the fases, the tries and the share of this
 * process.
 */
import { appendFileSync } from 'node:fs';
import { test } from 'vitest';
import { drivePhase, leavePhase } from '../../../tests/support/careerRaces';
import { useHeadlessGame } from '../../../tests/support/headlessGame';
import { judgeRun } from '../rules/phaseRules';
import { CARREIRA_FASES } from './careerPhases';

const headless = useHeadlessGame();
/**
 * The share counts from 0: `1/4` drives indexes 1, 5, 9 and so on of the chosen list, and the
 * default `0/1` drives all.
 */
const [shard, of] = (process.env.SHARD ?? '0/1').split('/').map(Number);
const only = process.env.ONLY?.split(',');
test('drive', { timeout: 1_200_000 }, async () => {
  const drive = headless();
  const list = only ? CARREIRA_FASES.filter((f) => only.includes(f.id)) : CARREIRA_FASES;
  for (const [i, fase] of list.entries()) {
    if (i % of !== shard) continue;
    for (let a = 1; a <= Number(process.env.TRIES ?? 4); a++) {
      try {
        const r = await drivePhase(drive, fase);
        const v = judgeRun(r.fase, r.result);
        const x = r.result;
        appendFileSync(
          '/tmp/kr/all.log',
          `${fase.id} ${fase.tipo} ${fase.meta} try${a} ${x.fim} ${v.venceu ? 'WON' : 'lost'} e${v.estrelas} pos${v.pos} d${x.d} t${x.t} r${x.raspoes} n${x.nitro} f${x.fugas} riv${x.rivais ?? ''}\n`,
        );
        leavePhase(drive, r);
        if (v.venceu) break;
      } catch (e) {
        // An error uses up a try, and the menu is the way back for the next.
        appendFileSync('/tmp/kr/all.log', `${fase.id} ERROR ${e}\n`);
        drive.game.commands.toMenu();
      }
    }
  }
});

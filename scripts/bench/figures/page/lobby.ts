// A lobby that nobody touches, with a player signed in: its requests, its timers and the script that it runs.
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Measure } from '../../figure';
import { runHeadless } from '../../headlessPrograms';

/**
 * What the features ask for: the people online every 30 seconds, the letters every 90, the news feed every 180, and the
 * rankings, offers and the like once or twice in ten minutes; all of it on one beat.
 */
const REQUESTS_A_MINUTE = 5;
const WAKES_A_MINUTE = 2.5;
/** Clocks that show seconds, the party's and the gamepad's watch, and so on: each runs once a second at most. */
const TIMERS_A_SECOND = 10;
/** Of one core, without drawing. */
const SCRIPT_SHARE = 0.02;

export interface IdleLobby {
  minutes: number;
  /** By path. */
  requests: Record<string, number>;
  /** How often they wake a sleeping modem. */
  wakes: number;
  timers: number;
  scriptMs: number;
}

export default (async () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvena-lobby-'));
  const file = join(folder, 'seen.json');
  await runHeadless('scripts/bench/lobby/idleLobby.ts', [{ LOBBY_FILE: file }]);
  const { minutes, requests, wakes, timers, scriptMs }: IdleLobby = JSON.parse(readFileSync(file, 'utf8'));
  rmSync(folder, { recursive: true });
  for (const [path, times] of Object.entries(requests)) console.log(`  ${times} times in ${minutes} min: ${path}`);
  const asked = Object.values(requests).reduce((sum, times) => sum + times, 0);
  return [
    { name: 'requests', value: asked / minutes, unit: 'a minute', budget: REQUESTS_A_MINUTE },
    { name: 'times that they wake the modem', value: wakes / minutes, unit: 'a minute', budget: WAKES_A_MINUTE },
    { name: 'timers that run', value: timers / minutes / 60, unit: 'a second', budget: TIMERS_A_SECOND },
    { name: 'script, undrawn', value: scriptMs / minutes / 60_000, unit: 'of a core', budget: SCRIPT_SHARE },
  ];
}) satisfies Measure;

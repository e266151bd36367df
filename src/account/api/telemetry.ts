/** What the game tells the server without waiting for an answer: usage events, and recordings of a player's driving. */
import type { SkillSummary } from '@/player/recorders/SkillRecorder';
import type { StyleRun } from '@/player/recorders/StyleRecorder';
import type { AccountClient } from '../AccountClient';
import type { BodyOf } from '../accountUser';
import { call } from '../client/serverCall';

/**
 * This limit goes with the recordings alone; `track` passes none of its own.
 */
const SAMPLE_TIMEOUT_MS = 10_000;

type SampleRoute = 'POST /api/bots/perfil' | 'POST /api/bots/estilo' | 'POST /api/metricas/corrida';

/**
 * Guests are counted too: unlike `sendSample`, this asks for no session.
 */
export function track(account: AccountClient, event: BodyOf<'POST /api/stat'>['e']): void {
  void call(account, 'POST /api/stat', { e: event });
}

/**
 * `Name` ties the body to its route, so a recording with the fields of another route does not
 * compile. Without a session the recording is dropped, not kept for later.
 */
function sendSample<Name extends SampleRoute>(account: AccountClient, name: Name, body: BodyOf<Name>): void {
  if (account.hasSession) void call(account, name, body, { timeoutMs: SAMPLE_TIMEOUT_MS });
}

export function botSkill(account: AccountClient, summary: SkillSummary, sampleId: string): void {
  sendSample(account, 'POST /api/bots/perfil', { s: summary, mid: sampleId });
}

export function botStyle(account: AccountClient, run: StyleRun): void {
  // The spread copies the top level of the run as it is now. Fields assigned to `run` afterwards
  // do not reach this body, but nested objects are still shared.
  sendSample(account, 'POST /api/bots/estilo', { run: { ...run } });
}

export function metricasRun(account: AccountClient, run: StyleRun, day: string): void {
  sendSample(account, 'POST /api/metricas/corrida', { run: { ...run }, dia: day });
}

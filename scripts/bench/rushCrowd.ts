// People who come to play, in a process of their own: each signs in, looks around, drives alone and reports the run.
import { setTimeout as wait } from 'node:timers/promises';
import { addressed } from '@/account/client/routeAddress';
import type { BodyOf, RouteName } from '../../server/api';
import { serveTasks } from './CrowdProcess';
import { percentile } from './figure';
import { nameOf, PASSWORD } from './fullBoards';

/** Each asks ten times beside the sign-in. */
const PEOPLE_A_SECOND = 5;
const RUN_SECONDS = 5;
const DEEDS = { mode: 'classic', nearMisses: 2, escapes: 0, boostTime: 1, bestCombo: 1 } as const;
const [url] = process.argv.slice(2);

export type RushWork = {
  /** So many seconds long somebody comes again and again. Answers how long 99 % had to wait at most, in ms. */
  come(seconds: number): Promise<{ signInMs: number; answerMs: number; requests: number; refused: number }>;
};

const signIns: number[] = [];
const answers: number[] = [];
let refused = 0;

async function ask<Name extends RouteName>(name: Name, body: BodyOf<Name>, token?: string) {
  const { path, ...request } = addressed(name, body, token);
  const start = performance.now();
  const answer = await (await fetch(url + path, request)).json();
  (name === 'POST /api/login' ? signIns : answers).push(performance.now() - start);
  if (!answer.ok) refused++;
  return answer;
}

async function play(name: string): Promise<void> {
  const { token } = await ask('POST /api/login', { name, password: PASSWORD });
  const look = ['GET /api/me', 'GET /api/online', 'GET /api/feed', 'GET /api/earn', 'GET /api/shop'] as const;
  for (const page of look) await ask(page, {}, token);
  await ask('GET /api/leaderboard/:board', { board: 'solo' }, token);
  const { ticket } = await ask('POST /api/progress/start', {}, token);
  await wait(RUN_SECONDS * 1000);
  const result = { ticket, distance: 250, seconds: RUN_SECONDS };
  await ask('POST /api/progress/run', { ...DEEDS, ...result }, token);
  await ask('POST /api/score', result, token);
  await ask('GET /api/daily', {}, token);
}

serveTasks({
  async come(seconds) {
    const people: Promise<void>[] = [];
    while (people.length < seconds * PEOPLE_A_SECOND) {
      people.push(play(nameOf(people.length)));
      await wait(1000 / PEOPLE_A_SECOND);
    }
    await Promise.all(people);
    const requests = answers.length;
    return { signInMs: percentile(signIns, 0.99), answerMs: percentile(answers, 0.99), requests, refused };
  },
} satisfies RushWork);

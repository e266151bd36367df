// A scripted player: a real socket, on which every match that comes is driven to its end and told as a game would tell it.
import { WebSocket } from 'ws';
import { gridSlotBack, gridSlotX } from '@/online/startGrid';
import type { ClientFrame } from '../online/frames/clientFrames';
import type { MatchRecord, ServerFrame } from '../online/frames/serverFrames';
import { RaceRoad } from '../online/race/RaceRoad';
import { SelfDrivingCar } from '../online/race/SelfDrivingCar';
import { SECOND_MS } from '../time/calendar';
import { AdminError } from './adminCommand';

const STEP_MS = 40;
const DRIFT_POINTS_A_SECOND = 60;

type Send = (frame: ClientFrame) => void;

interface Visit {
  url: string;
  greeting: ClientFrame;
  /** Sees every frame, and answers how it ended once it has. */
  hear(frame: ServerFrame, send: Send): string | undefined;
}

/** Answers how it ended. */
export function play({ url, greeting, hear }: Visit): Promise<string> {
  const socket = new WebSocket(url);
  const send: Send = (frame) => socket.send(JSON.stringify(frame));
  let timer: NodeJS.Timeout | undefined;
  let match: MatchRecord | undefined;
  let outcome = 'the socket was closed';
  const end = (how: string) => {
    outcome = how;
    socket.close();
  };
  const drive = (next: MatchRecord) => {
    match = next;
    clearInterval(timer);
    timer = setInterval(driving(match, send), STEP_MS);
  };
  socket.on('open', () => send(greeting));
  socket.on('message', (data) => {
    const frame: ServerFrame = JSON.parse(data.toString());
    if (frame.t === 'match') drive(frame);
    else if (frame.t === 'vai' && match) drive({ ...match, startIn: frame.in });
    const how = hear(frame, send);
    if (how) end(how);
  });
  return new Promise((resolve, reject) => {
    socket.on('error', ({ message }) => reject(new AdminError(`The server at ${url} cannot be reached. ${message}`)));
    socket.on('close', () => {
      clearInterval(timer);
      resolve(outcome);
    });
  });
}

/** Answers the step that drives on to the present. It ends the run once, when a race is over for this car. */
function driving(match: MatchRecord, send: Send): () => void {
  const { id, mode, goal, spawnD, clock = 0, startIn, players, qn } = match;
  const slot = players.find((entry) => entry.id === id)?.slot ?? 0;
  const startD = spawnD ?? gridSlotBack(slot);
  const zeroAt = performance.now() + startIn - clock * SECOND_MS;
  const start = { d: startD, x: gridSlotX(slot), seconds: clock };
  // At the meet there is no traffic.
  const road = new RaceRoad(qn ? { ...match, mode: 'racha' } : match);
  const car = new SelfDrivingCar(road, start, { boldness: Math.random(), random: Math.random });
  const line = qn ? heatLine(qn, send) : (d: number) => goal > 0 && d - startD >= goal;
  let isOut = false;
  return () => {
    const time = (performance.now() - zeroAt) / SECOND_MS;
    if (isOut || time <= 0) return;
    car.driveTo(time);
    const { state } = car;
    const pts = qn?.drift ? Math.round(time * DRIFT_POINTS_A_SECOND) : undefined;
    send({ t: 'state', ...state, p: pts });
    const isOver = line(state.d, time);
    isOut = mode !== 'free' && (state.st === 'crash' || isOver);
    if (isOut) send({ t: 'done', d: state.d, time, reason: isOver ? 'finish' : 'crash', pts });
  };
}

/** Answers whether the heat is over for a car that has come so far, and tells its laps. */
function heatLine({ goal, lap, laps = 0, dur }: NonNullable<MatchRecord['qn']>, send: Send) {
  let [driven, lapFrom] = [0, 0];
  return (d: number, time: number): boolean => {
    if (dur) return time * SECOND_MS >= dur;
    if (!lap) return d >= goal;
    if (d >= (driven + 1) * lap) {
      send({ t: 'lap', k: ++driven, time: time - lapFrom, d });
      lapFrom = time;
    }
    return driven >= laps;
  };
}

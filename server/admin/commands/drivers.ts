// Company for whoever tries online play alone: guests on real sockets, who drive like the computer's drivers.
import { WebSocket } from 'ws';
import { gridSlotBack, gridSlotX } from '@/online/startGrid';
import { type ClientFrame, RACE_MODES } from '../../online/frames/clientFrames';
import type { MatchRecord, ServerFrame } from '../../online/frames/serverFrames';
import { RaceRoad } from '../../online/race/RaceRoad';
import { SelfDrivingCar } from '../../online/race/SelfDrivingCar';
import { SECOND_MS } from '../../time/calendar';
import { type AdminCommand, AdminError, countArgument, oneOfArgument } from '../adminCommand';

const STEP_MS = 40;
const MOST_DRIVERS = 15;

/** Answers the step that drives on to the present. It ends the run once, when a race is over for this car. */
function driving(match: MatchRecord, send: (frame: ClientFrame) => void): () => void {
  const { id, mode, goal, spawnD, clock = 0, startIn, players } = match;
  const slot = players.find((entry) => entry.id === id)?.slot ?? 0;
  const startD = spawnD ?? gridSlotBack(slot);
  const zeroAt = performance.now() + startIn - clock * SECOND_MS;
  const start = { d: startD, x: gridSlotX(slot), seconds: clock };
  const car = new SelfDrivingCar(new RaceRoad(match), start, { boldness: Math.random(), random: Math.random });
  let isOut = false;
  return () => {
    const time = (performance.now() - zeroAt) / SECOND_MS;
    if (isOut || time <= 0) return;
    car.driveTo(time);
    const { state } = car;
    send({ t: 'state', ...state });
    isOut = mode !== 'free' && (state.st === 'crash' || (goal > 0 && state.d - startD >= goal));
    if (isOut) send({ t: 'done', d: state.d, time, reason: state.st === 'crash' ? 'crash' : 'finish' });
  };
}

/** Answers how it ended. */
function play(url: string, name: string, mode: MatchRecord['mode'], size: number): Promise<string> {
  const socket = new WebSocket(url);
  const send = (frame: ClientFrame) => socket.send(JSON.stringify(frame));
  let timer: NodeJS.Timeout | undefined;
  let outcome = 'the socket was closed';
  const end = (how: string) => {
    outcome = how;
    socket.close();
  };
  socket.on('open', () => send({ t: 'queue', mode, size, name, fx: 1, tk: 1, bm: 3, cl: 1 }));
  socket.on('error', (error) => end(error.message));
  socket.on('message', (data) => {
    const frame: ServerFrame = JSON.parse(data.toString());
    if (frame.t === 'match') timer = setInterval(driving(frame, send), STEP_MS);
    else if (frame.t === 'standings' && frame.over) end(`${frame.list[0].name} won`);
    else if (frame.t === 'privErr') end(frame.text);
  });
  return new Promise((resolve) => {
    socket.on('close', () => {
      clearInterval(timer);
      resolve(`${name}: ${outcome}`);
    });
  });
}

export const drivers: AdminCommand = {
  usage: `<how many> free | ${RACE_MODES.join(' | ')} [<size>]`,
  about: 'Scripted guests on the running server: in free roam until Ctrl+C, or for one race with a place left for you.',
  run({ settings }, [howMany, modeName, sizeGiven]) {
    const count = countArgument(howMany);
    if (count < 1 || count > MOST_DRIVERS) throw new AdminError(`From 1 to ${MOST_DRIVERS} drivers.`);
    const mode = oneOfArgument(modeName, ['free', ...RACE_MODES]);
    const size = sizeGiven ? countArgument(sizeGiven) : count + 1;
    const url = `ws://localhost:${settings.port}/?m=${mode}&s=${size}`;
    return Promise.all(Array.from({ length: count }, (_, index) => play(url, `Robô ${index + 1}`, mode, size)));
  },
};

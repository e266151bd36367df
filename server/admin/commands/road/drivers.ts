// Company for whoever tries online play alone: players on real sockets, who drive like the computer's drivers.
import { WebSocket } from 'ws';
import { isOneOf } from '@/base/fields';
import { type ClientFrame, RACE_MODES } from '../../../online/frames/clientFrames';
import type { MatchRecord, ServerFrame } from '../../../online/frames/serverFrames';
import { type AdminCommand, AdminError, countArgument, oneOfArgument } from '../../adminCommand';
import { fillHall, HALLS } from '../../hallDrivers';
import { scriptedAccount } from '../../scriptedAccount';
import { driving, STEP_MS } from '../../scriptedDriving';

const MOST_DRIVERS = { inRace: 15, inHall: 60 } as const;

type Request = Pick<Extract<ClientFrame, { t: 'queue' }>, 'mode' | 'size' | 'token'>;

/** Answers how it ended. */
function play(url: string, name: string, request: Request): Promise<string> {
  const socket = new WebSocket(url);
  const send = (frame: ClientFrame) => socket.send(JSON.stringify(frame));
  let timer: NodeJS.Timeout | undefined;
  let match: MatchRecord | undefined;
  let outcome = 'the socket was closed';
  const end = (how: string) => {
    outcome = how;
    socket.close();
  };
  const drive = (startIn: number) => {
    clearInterval(timer);
    if (match) timer = setInterval(driving({ ...match, startIn }, send), STEP_MS);
  };
  socket.on('open', () => send({ t: 'queue', ...request, name, fx: 1, tk: 1, bm: 3, cl: 1 }));
  socket.on('error', (error) => end(error.message));
  socket.on('message', (data) => {
    const frame: ServerFrame = JSON.parse(data.toString());
    if (frame.t === 'match') {
      match = frame;
      drive(frame.startIn);
      if (frame.rk) send({ t: 'lp' });
    } else if (frame.t === 'vai') drive(frame.in);
    else if (frame.t === 'standings' && frame.over) end(`${frame.list[0].name} won`);
    else if (frame.t === 'privErr' || (frame.t === 'rk' && frame.a === 'err')) end(frame.text);
  });
  return new Promise((resolve) => {
    socket.on('close', () => {
      clearInterval(timer);
      resolve(`${name}: ${outcome}`);
    });
  });
}

export const drivers: AdminCommand = {
  usage: `<how many> free | ranked | ${RACE_MODES.join(' | ')} [<size>], or ${HALLS.join(' | ')} [<id or room>]`,
  about: 'Scripted players on the running server: for one race with a place left for you, elsewhere until Ctrl+C.',
  run(backEnd, [howMany, modeName, sizeGiven]) {
    const count = countArgument(howMany);
    const mode = oneOfArgument(modeName, ['free', 'ranked', ...RACE_MODES, ...HALLS]);
    const most = isOneOf(mode, HALLS) ? MOST_DRIVERS.inHall : MOST_DRIVERS.inRace;
    if (count < 1 || count > most) throw new AdminError(`From 1 to ${most} drivers.`);
    const names = Array.from({ length: count }, (_, index) => `Robô ${index + 1}`);
    if (isOneOf(mode, HALLS)) return fillHall(backEnd, { hall: mode, names, which: sizeGiven });
    const isRanked = mode === 'ranked';
    // Of a duel, the players a side.
    const size = sizeGiven ? countArgument(sizeGiven) : Math.ceil((count + 1) / (isRanked ? 2 : 1));
    const url = `ws://localhost:${backEnd.settings.port}/?m=${mode}&s=${size}`;
    return Promise.all(
      names.map((name) => play(url, name, { mode, size, token: isRanked ? scriptedAccount(backEnd, name) : null })),
    );
  },
};

// Scripted players in a tournament or at the meet. They stay there from race to race.
import { WebSocket } from 'ws';
import { accountByName } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { addEntry, tournamentsSince } from '../group/tournaments/tournaments';
import type { ClientFrame } from '../online/frames/clientFrames';
import type { ServerFrame } from '../online/frames/serverFrames';
import { AdminError } from './adminCommand';
import { scriptedAccount } from './scriptedAccount';
import { driving, STEP_MS } from './scriptedDriving';

export const HALLS = ['tournament', 'meet'] as const;

interface Company {
  hall: (typeof HALLS)[number];
  names: readonly string[];
  /** The tournament's id, or the number of the meet's room. */
  which?: string;
}

/** Answers how it ended for each of them. */
export function fillHall(backEnd: BackEnd, { hall, names, which }: Company): Promise<string[]> {
  const relay = `ws://localhost:${backEnd.settings.port}`;
  if (hall === 'meet') {
    return stayAll(names, (name) => ({
      url: `${relay}/quinta?s=${which ?? 1}`,
      greeting: { t: 'qn', act: 'join', token: scriptedAccount(backEnd, name) },
    }));
  }
  const coming = tournamentsSince(backEnd, Number.POSITIVE_INFINITY).filter(({ state }) => state === 'agendado');
  const tournament = which ? coming.find(({ id }) => id === Number(which)) : coming[0];
  if (!tournament) throw new AdminError('There is no such tournament to come.');
  return stayAll(names, (name) => {
    const token = scriptedAccount(backEnd, name);
    addEntry(backEnd, tournament.id, accountByName(backEnd, name)?.id ?? 0, '');
    return { url: `${relay}/torneio?id=${tournament.id}`, greeting: { t: 'tn', act: 'join', token } };
  });
}

interface Visit {
  url: string;
  greeting: ClientFrame;
}

function stayAll(names: readonly string[], visitOf: (name: string) => Visit): Promise<string[]> {
  return Promise.all(names.map(async (name) => `${name}: ${await stay(visitOf(name))}`));
}

function stay({ url, greeting }: Visit): Promise<string> {
  const socket = new WebSocket(url);
  const send = (frame: ClientFrame) => socket.send(JSON.stringify(frame));
  let timer: NodeJS.Timeout | undefined;
  let outcome = 'the socket was closed';
  const end = (how: string) => {
    outcome = how;
    socket.close();
  };
  socket.on('open', () => send(greeting));
  socket.on('error', (error) => end(error.message));
  socket.on('message', (data) => {
    const frame: ServerFrame = JSON.parse(data.toString());
    if (frame.t === 'match') {
      clearInterval(timer);
      timer = setInterval(driving(frame, send), STEP_MS);
    } else if (frame.t === 'qn') answerMeet(frame, send);
    if ((frame.t === 'tn' || frame.t === 'qn') && frame.ev === 'erro') end(frame.text);
    else if (frame.t === 'tn' && frame.ev === 'fim') end(frame.why ?? 'the tournament is over');
    else if (frame.t === 'qn' && frame.ev === 'saiu') end('the meet is over');
  });
  return new Promise((resolve) => {
    socket.on('close', () => {
      clearInterval(timer);
      resolve(outcome);
    });
  });
}

/** Always in some queue, and always ready. */
function answerMeet(frame: ServerFrame<'qn'>, send: (frame: ClientFrame) => void): void {
  if (frame.ev === 'chamada') send({ t: 'qn', act: 'pronto' });
  else if (frame.ev === 'sala' && !frame.prova && !frame.me.racing && !frame.call?.me && frame.st !== 'fim') {
    const { id } = frame.provas[Math.floor(Math.random() * frame.provas.length)];
    send({ t: 'qn', act: 'fila', prova: id });
  }
}

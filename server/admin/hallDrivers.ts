// Scripted players in a tournament or at the meet. They stay there from race to race.
import { accountByName } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { addEntry, tournamentsSince } from '../group/tournaments/tournaments';
import type { ClientFrame } from '../online/frames/clientFrames';
import type { ServerFrame } from '../online/frames/serverFrames';
import { AdminError } from './adminCommand';
import { relayAddress } from './runningServer';
import { scriptedAccount } from './scriptedAccount';
import { play } from './scriptedDriving';

export const HALLS = ['tournament', 'meet'] as const;

interface Company {
  hall: (typeof HALLS)[number];
  names: readonly string[];
  /** The tournament's id, or the number of the meet's room. */
  which?: string;
}

/** Answers how it ended for each of them. */
export function fillHall(backEnd: BackEnd, { hall, names, which }: Company): Promise<string[]> {
  const relay = relayAddress(backEnd);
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
  return Promise.all(names.map(async (name) => `${name}: ${await play({ ...visitOf(name), hear })}`));
}

function hear(frame: ServerFrame, send: (frame: ClientFrame) => void): string | undefined {
  if (frame.t === 'qn') answerMeet(frame, send);
  if ((frame.t === 'tn' || frame.t === 'qn') && frame.ev === 'erro') return frame.text;
  if (frame.t === 'tn' && frame.ev === 'fim') return frame.why ?? 'the tournament is over';
  return frame.t === 'qn' && frame.ev === 'saiu' ? 'the meet is over' : undefined;
}

/** Always in some queue, and always ready. */
function answerMeet(frame: ServerFrame<'qn'>, send: (frame: ClientFrame) => void): void {
  if (frame.ev === 'chamada') send({ t: 'qn', act: 'pronto' });
  else if (frame.ev === 'sala' && !frame.prova && !frame.me.racing && !frame.call?.me && frame.st !== 'fim') {
    const { id } = frame.provas[Math.floor(Math.random() * frame.provas.length)];
    send({ t: 'qn', act: 'fila', prova: id });
  }
}

// Company for whoever tries online play alone: players on real sockets, who drive like the computer's drivers.
import { isOneOf } from '@/base/fields';
import { type ClientFrame, RACE_MODES } from '../../../online/frames/clientFrames';
import { type AdminCommand, AdminError, countArgument, oneOfArgument } from '../../adminCommand';
import { fillHall, HALLS } from '../../hallDrivers';
import { relayAddress } from '../../runningServer';
import { scriptedAccount } from '../../scriptedAccount';
import { play } from '../../scriptedDriving';

const MOST_DRIVERS = { inRace: 15, inHall: 60 } as const;

type Request = Pick<Extract<ClientFrame, { t: 'queue' }>, 'mode' | 'size' | 'token'>;

/** One race, and how it ended. */
async function race(url: string, name: string, request: Request): Promise<string> {
  const greeting: ClientFrame = { t: 'queue', ...request, name, fx: 1, tk: 1, bm: 3, cl: 1 };
  const outcome = await play({
    url,
    greeting,
    hear(frame, send) {
      if (frame.t === 'match' && frame.rk) send({ t: 'lp' });
      if (frame.t === 'standings' && frame.over) return `${frame.list[0].name} won`;
      return frame.t === 'privErr' || (frame.t === 'rk' && frame.a === 'err') ? frame.text : undefined;
    },
  });
  return `${name}: ${outcome}`;
}

export const drivers: AdminCommand = {
  usage: `<how many> free | ranked | ${RACE_MODES.join(' | ')} [<size>], or ${HALLS.join(' | ')} [<id or room>]`,
  about: 'Scripted players on the running server: for one race with a place left for you, elsewhere until Ctrl+C.',
  run(backEnd, [howMany, modeName, sizeGiven], say) {
    const count = countArgument(howMany);
    const mode = oneOfArgument(modeName, ['free', 'ranked', ...RACE_MODES, ...HALLS]);
    const most = isOneOf(mode, HALLS) ? MOST_DRIVERS.inHall : MOST_DRIVERS.inRace;
    if (count < 1 || count > most) throw new AdminError(`From 1 to ${most} drivers.`);
    const names = Array.from({ length: count }, (_, index) => `Robô ${index + 1}`);
    if (isOneOf(mode, HALLS)) return fillHall(backEnd, { hall: mode, names, which: sizeGiven });
    const isRanked = mode === 'ranked';
    // Of a duel, the players a side.
    const size = sizeGiven ? countArgument(sizeGiven) : Math.ceil((count + 1) / (isRanked ? 2 : 1));
    const url = `${relayAddress(backEnd)}/?m=${mode}&s=${size}`;
    if (isOneOf(mode, RACE_MODES)) say(`Choose this race for ${size} now. In half a minute it begins without you.`);
    return Promise.all(
      names.map((name) => race(url, name, { mode, size, token: isRanked ? scriptedAccount(backEnd, name) : null })),
    );
  },
};

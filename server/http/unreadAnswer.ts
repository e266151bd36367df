// An answer lies in memory until its caller has read it, and a few thousand who ask and never read could fill that.
import type { ServerResponse } from 'node:http';
import { Load, type MemoryRoom } from '../turns/MemoryRoom';

/** To be called before anything is answered. */
export function countUnread(room: MemoryRoom, address: string, response: ServerResponse): void {
  const load = new Load(address, () => response.destroy());
  const look = () => room.hold(load, response.writableLength);
  // A long answer is written piece by piece, and any other with its end.
  const write = response.write.bind(response) as (...piece: unknown[]) => boolean;
  response.write = (...piece: unknown[]) => {
    const mayGoOn = write(...piece);
    look();
    return mayGoOn;
  };
  response.on('drain', look).once('prefinish', look);
  response.once('close', () => room.hold(load, 0));
}

/** Tells the relay and the server with what the player drives, and keeps what the relay tells of the others. */
import { tellPlatform } from '@/account/api/profileSettings';
import type { Game } from '@/core/Game';
import { findRemote } from '../cars/remoteStates';
import { trackPlatform } from '../platformBadges';
import { sendPf } from '../relay/clientMessages';
import type { PlatformCode } from '../relay/relayRecords';

/** Once, at the start. */
export function bindPlatform(game: Game): void {
  const { input, mp, account, online } = game;
  trackPlatform({
    pad: input.pad,
    report(code) {
      if (!code) mp.platform = null;
      else if (code !== mp.platform) sendPf(mp, code);
      if (!code) return;
      tellPlatform(account, code);
      if (online.match) hearPlatform(game, online.match.id, code);
    },
  });
}

export function hearPlatform({ online, remotes }: Game, id: number, code: PlatformCode): void {
  const player = online.match?.players.find((entry) => entry.id === id);
  if (player) player.pf = code;
  findRemote(remotes, id)?.plate.setPf(code);
}

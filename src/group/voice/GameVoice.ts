/**
 * The game's two voice chats: one with the players of the match, who are heard when they are near, and one with the
 * party, wherever its members are. Each is downloaded when it is first joined.
 */
import { type LazyUi, lazyUi } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import type { VoiceChat } from './VoiceChat';
import type { VoiceHost } from './voiceHost';

const holder = (hostOf: () => VoiceHost): LazyUi<VoiceChat> =>
  lazyUi(
    () => import('./VoiceChat'),
    ({ VoiceChat }) => new VoiceChat(hostOf()),
  );

export class GameVoice {
  readonly room: LazyUi<VoiceChat>;
  readonly party: LazyUi<VoiceChat>;
  /** The player has just asked for the microphone, and is told how that went. */
  isAsking = false;
  /** The setting as it was applied last. */
  hears: boolean;
  /** The party, and the player's id in it, whose voices were joined; empty without one. */
  partySeat = '';

  constructor(roomHost: () => VoiceHost, partyHost: () => VoiceHost, hears: boolean) {
    this.room = holder(roomHost);
    this.party = holder(partyHost);
    this.hears = hears;
  }
}

/** Each player is connected to each: in the crowd of a tournament that would be too much for any phone. */
const MOST_PLAYERS = 32;

/** False in Node, and in a few old browsers. */
export const canConnect = (): boolean => typeof RTCPeerConnection === 'function';

/** Whether the players of the match can talk with each other. */
export function hasRoomVoice({ online: { match, watchOnly } }: Pick<Game, 'online'>): boolean {
  return match !== null && !watchOnly && match.players.length <= MOST_PLAYERS && canConnect();
}

/** The buttons in the race, and the list of voices in the pause. They come with the first match. */
export function paintVoice(game: Game): void {
  const { voices } = game.screens;
  if (hasRoomVoice(game) || voices.ready) void voices.ui.paint();
}

/** What the relay client tells the game. Each is one slot, and all that it is given has been parsed. */
import type { RawRecord } from '@/base/fields';
import type { RidersNews } from '@/cockpit/crew/rideCrew';
import type { PassengerAct } from '@/cockpit/passengers/passengerAction';
import type { GhostMsg } from '@/group/ghostDuel/ghostRecords';
import type { MeetMsg } from '@/group/meet/readMeet';
import type { RadioMsg } from '@/group/radio/radioRecords';
import type { RankedMsg, StartMove } from '@/group/ranked/rankedRecords';
import type { TournamentMsg } from '@/group/tournaments/readTournament';
import type { VoiceSignal } from '@/group/voice/voiceSignals';
import type { GlitchNews } from '@/live/legend/legendRecords';
import type { LiveEffect, LiveItemNews } from '@/live/liveRecords';
import type {
  BotStart,
  ChatEvent,
  ClassicMarkInfo,
  MatchRecord,
  PlatformCode,
  PrivateRoom,
  RemoteCarState,
  RoomFullInfo,
  RosterEntry,
  StandingsEntry,
  WinWhy,
} from './relayRecords';

export interface RelayEvents {
  onQueue(count: number, size: number, ready: number, isMeReady: boolean): void;
  onFull(info: RoomFullInfo): void;
  onPrivErr(text: string, code: string, needsPassword: boolean): void;
  /** The lobby of a private race, at every change. */
  onRoom(room: PrivateRoom): void;
  onMatch(match: MatchRecord): void;

  onJoin(player: RosterEntry): void;
  onLeave(id: number): void;
  onPlatform(id: number, code: PlatformCode): void;
  onState(state: RemoteCarState): void;
  /** The room's computer drivers that this client drives from now on; none takes them away. */
  onBot(bots: BotStart[]): void;
  /** A horn with its sound, or the hazard lights with whether they are on. */
  onSig(id: number, kind: 'horn' | 'haz', value: string | boolean): void;
  onYield(car: number, dir: -1 | 1, at: number): void;
  onSay(event: ChatEvent): void;
  /** Who sits in a shared car, and what ends a ride. */
  onRiders(news: RidersNews): void;
  /** Somebody in the player's car does something. It is read by the cockpit, which alone knows what there is to do. */
  onCarAction(action: RawRecord): void;
  /** The player's own came too soon. */
  onCarNo(act: PassengerAct, seconds: number): void;
  /** How many are watching this player. */
  onSpec(count: number): void;
  onStandings(list: StandingsEntry[], over: boolean, winWhy?: WinWhy, winFor?: number): void;
  onClassicMark(mark: ClassicMarkInfo): void;
  onCop(on: boolean): void;
  onPoliceBust(): void;
  /** A friend's race can no longer be watched, or never could. */
  onWatchEnd(text: string, wasRefused: boolean): void;

  /** A search for a duel, its mark or its result. */
  onRanked(msg: Exclude<RankedMsg, { a: 'back' }>): void;
  /** The start of a duel has moved, or stands at last. */
  onGo(move: StartMove): void;
  /** The link to a duel is lost and being restored; it ends in `onRkBack` or `onError`. */
  onRkDrop(): void;
  /** The player is back in the duel, or it was over meanwhile. */
  onRkBack(isFinished: boolean): void;
  onTorneio(msg: TournamentMsg): void;
  onQuinta(msg: MeetMsg): void;
  onFantasma(msg: GhostMsg): void;
  onRadio(msg: RadioMsg): void;
  /** The room's live modifiers, crowns and rights, as `applyLiveState` reads them. */
  onLive(state: RawRecord): void;
  /** Staff or a host fires an effect for all; or the player may not do what they asked for. */
  onLiveFx(effect: LiveEffect): void;
  onLiveErr(text: string): void;
  onLiveItem(news: LiveItemNews): void;
  /** Of a glitch zone on the room's road. */
  onGlitch(news: GlitchNews): void;
  /** Another player's game sets up a voice connection. */
  onRtc(from: number, signal: VoiceSignal): void;

  onNotice(text: string): void;
  /** The player has to accept the terms first. */
  onTerms(): void;
  /** A restart of the relay is announced, or called off. */
  onRestart(inMs: number, isPlanned: boolean): void;
  /** Online play has ended, for good. Only a private race's lobby may be left, and is then returned to. */
  onError(text: string): void;
  /** The link is lost and a rejoin begins. It ends in `onRejoin`, `onRoom`, `onRejoinFail` or `onRoomLost`. */
  onDrop(): void;
  onRejoin(match: MatchRecord): void;
  onRejoinFail(text: string): void;
  onRoomLost(text: string): void;
}

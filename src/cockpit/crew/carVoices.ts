/** Who talks in a shared car: their dolls move their mouths, and a strip over the road names them. */
import type { Game } from '@/core/Game';
import type { VoiceChat } from '@/group/voice/VoiceChat';
import { isMicOn } from '@/online/match/raceVoice';
import type { Mate } from './RideState';

/** Above this level somebody speaks, and for so long after. */
const TALK = { level: 0.01, holdMs: 450 } as const;
const LOOK_EVERY_MS = 120;

/** One in the strip: who, whether they are heard right now, and whether the player has silenced them. */
export interface Speaker {
  /** Empty for the player. */
  name: string;
  id: number;
  talks: boolean;
  /** Silenced; of the player, that the microphone is off. */
  off: boolean;
}

/** In every step of a match. */
export function syncCarVoice(game: Game): void {
  const { rides, voice, party, screens, cockpit } = game;
  const room = voice.room.inst;
  const group = voice.party.inst;
  const { mates } = rides;
  const isActive = mates.length > 0 && (room?.live === true || group?.live === true);
  if (!isActive && !screens.crew.inst?.showsVoices) return;
  const now = performance.now();
  const members = party.state?.members ?? [];
  for (let n = 0; n < mates.length; n++) {
    const mate = mates[n];
    let level = room?.level(mate.id) ?? 0;
    for (let m = 0; m < members.length && group?.live; m++) {
      if (members[m].name === mate.name) level = Math.max(level, group.level(members[m].id));
    }
    if (level > TALK.level) mate.talksUntil = now + TALK.holdMs;
  }
  if (now - rides.voicesAt < LOOK_EVERY_MS) return;
  rides.voicesAt = now;
  const speakers = isActive ? speakersIn(game, now) : [];
  cockpit?.setTalking(new Set(speakers.filter(({ talks }) => talks).map(({ id }) => id)));
  void screens.crew.ui.paintVoices(speakers);
}

function speakersIn(game: Game, now: number): Speaker[] {
  const { rides, voice, online } = game;
  const chats = [voice.room.inst, voice.party.inst];
  const talks = chats.some((chat) => chat?.live && chat.speakingNow());
  const me = { name: '', id: online.match?.id ?? 0, talks, off: !isMicOn(game) };
  return [me, ...rides.mates.map((mate) => speakerOf(mate, voice.room.inst, now))];
}

function speakerOf({ id, name, talksUntil }: Mate, room: VoiceChat | undefined, now: number): Speaker {
  const off = room?.live === true && (room.deaf || room.isSilenced(id));
  return { id, name, talks: talksUntil > now, off };
}

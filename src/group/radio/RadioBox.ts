/** The push-to-talk radio of a match: its sound, its controls, and what each needs of the game. */
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import { sendRadio } from '@/online/relay/clientMessages';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { isIosApp } from '@/shell/appShell';
import { voiceEcho } from '@/sound/world/muffleStage';
import { blockedVoices } from '../voice/voicePrefs';
import { RadioBoxAudio } from './RadioBoxAudio';
import { RadioBoxUi } from './RadioBoxUi';
import { isRadioMuted } from './radioMutes';
import type { RadioMsg } from './radioRecords';

/** Also by a block; and in the iPhone app, whose voice is silenced is silenced on the radio too. */
function isSilenced({ screens }: Game, name: string): boolean {
  const isBlocked = screens.community.inst?.isBlocked(name) === true;
  return isBlocked || isRadioMuted(name) || (isIosApp() && blockedVoices().has(name.toLowerCase()));
}

export class RadioBox {
  private readonly audio: RadioBoxAudio;
  private readonly ui: RadioBoxUi;
  private match: MatchRecord | null = null;

  constructor(private readonly game: Game) {
    this.audio = new RadioBoxAudio({
      // Players hear each other on a real device only, where the context is a live one.
      context: () => game.audio.context as AudioContext | null,
      echo: () => voiceEcho(game.audio),
      settings: () => {
        const { voiceVolume, radioHear, radioBeep } = game.settings;
        return { volume: voiceVolume, hears: radioHear, beep: radioBeep };
      },
      isMuted: (id) => isSilenced(game, this.nameOf(id)),
      onTalkers: (ids) => this.ui.showTalkers(ids),
      onTalk: () => this.ui.paint(),
      onDenied: (why, text) => this.ui.tellDenied(why, text),
    });
    this.ui = new RadioBoxUi(game, this.audio, (id) => this.nameOf(id));
  }

  /** Ties the radio to the match that is on, or to none. */
  sync(match: MatchRecord | null): void {
    if (match !== this.match) {
      this.match = match;
      this.audio.setLink(match && ((packet) => sendRadio(this.game.mp, packet)));
      this.ui.forgetRoom();
    }
    this.ui.setLinked(match !== null);
  }

  receive(msg: RadioMsg): void {
    this.audio.receive(msg);
  }

  applyVolume(): void {
    this.audio.applyVolume();
  }

  refreshMutes(): void {
    this.audio.refreshMutes();
    this.ui.paint();
  }

  /** Called every frame. */
  gameState(state: GameState): void {
    this.audio.setDriving(state === 'crashing' || state === 'busted', state === 'running' || state === 'countdown');
  }

  /** Whether the pad's button is down, likewise. */
  pad(held: boolean): void {
    this.ui.pad(held);
  }

  /** Empty for the computer's drivers, and for whoever has left. */
  private nameOf(id: number): string {
    return this.match?.players.find((player) => player.id === id && !player.bot)?.name ?? '';
  }
}

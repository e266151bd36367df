/**
 * The live-stream mode as the run knows it: whether this run is one, and by which rules. What viewers do to it happens in
 * the runtime, which is downloaded when the streamer first opens the mode.
 */
import { registerTexts } from '@/shell/text/texts';
import { streamerAvailable } from '@/site/streamerSwitches';
import type { LiveRuntime } from './LiveRuntime';
import type { Procurado } from './Procurado';

registerTexts({ 'race.live.unranked': 'Corvena Live · corrida fora do ranking e sem prêmios' });

export class StreamerMode {
  /** The next start is such a run. It stays set through the run, so that "again" is one too. */
  armed = false;
  active = false;
  rt: LiveRuntime | null = null;

  get proc(): Procurado | null {
    return this.active && this.rt ? this.rt.proc : null;
  }

  /** At every start. Answers whether this run is one for the viewers. */
  begin(allowed: boolean): boolean {
    const isReady = streamerAvailable() && this.rt?.ready === true;
    if (this.active && !(this.armed && allowed && isReady)) this.toMenu();
    this.armed &&= isReady;
    this.active = this.armed && allowed;
    if (this.active) this.rt?.raceStart();
    return this.active;
  }

  /** The run is over, and its summary shows. */
  result(): void {
    this.rt?.raceEnd();
  }

  toMenu(): void {
    if (!this.active) return;
    this.active = this.armed = false;
    this.rt?.raceEnd();
  }
}

/**
 * The large odometer under the speed, for players who want their distance seen. Whole kilometres are text and the
 * rest are rolling digits. Its look climbs a tier every 10 km, and it freezes on the distance at which a run ends.
 */
import { setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { clamp, lerp } from '@/base/maths';
import { gfxLite } from '@/render/quality/liteFlags';
import { isCalm } from '@/shell/a11y/a11yState';
import type { Settings } from '@/shell/settings/settings';
import { activeLang, registerTexts, tr } from '@/shell/text/texts';
import type { Beat } from '@/sound/music/MusicTrackPlayer';
import { CounterShows } from './CounterShows';
import { LAST_TIER, TIER_KM } from './counterTiers';
import { DigitRoller, SNAP_EASING } from './DigitRoller';
import markup from './distCounter.lazy.html?raw';
import './distCounter.lazy.css';
import './counterTiers.lazy.css';

registerTexts({ 'race.hud.dcNear': 'raspão' });

/** The last tier grows wilder at each of these. */
const LEVELS_FROM_KM = [100, 150, 200, 300, 500] as const;
const FULL_GLOW_KM = 100;

const TICK_EASING = 'cubic-bezier(0.45, 0, 0.4, 1)';
const HUNDREDS_STEP = { ms: 320, easing: 'cubic-bezier(0.25, 1.35, 0.4, 1)', mostDigits: 2 } as const;
const SAMPLE_EVERY_MS = { full: 250, lite: 330 } as const;
/** In m/s: anything outside is a stop or a jump. The wheels run `leadS` ahead, which is when they will be seen. */
const SPEED = { least: 0.5, most: 250, newShare: 0.6, leadS: 0.05 } as const;
/** Any faster, the metres would be a grey blur. */
const METRE_WHEEL = { mostDigitsPerS: 30, easesAtSpeed: 40 } as const;
const BEAT = { usualBpm: 140, leastBpm: 60, mostBpm: 200, syncEveryMs: 2000 } as const;
const ON_THE_BEAT = ['dc-beat', 'dc-beat-big', 'dc-thump', 'dc-wob'];

export class DistCounter {
  readonly el: HTMLElement;
  private readonly metric: boolean;
  /** The thousands mark between kilometres and metres, or the decimal mark. */
  private readonly sep: string;
  private readonly kilometres: Element;
  private readonly hundreds = new DigitRoller('dc-d1');
  private readonly tens: DigitRoller;
  private readonly metres: DigitRoller | null;
  private readonly shows: CounterShows;

  /** Whole tens of metres of the last input, and whole hundreds on show. */
  private want = 0;
  private shownHd = -1;
  /** What the low wheels stand at; -1 while they spin. */
  private stillM = -1;
  private lead = -1;
  private sampledAt = 0;
  private sampledM = 0;
  private speed = 0;
  private live = false;
  private wasLive = false;
  private locked = false;
  private tier = -1;
  private level = -1;
  private bpm: number = BEAT.usualBpm;
  private beatSyncAt = -Infinity;

  constructor(
    parent: Element,
    readonly unit: Settings['distUnit'] = 'm',
  ) {
    this.metric = unit === 'm';
    this.sep = this.metric === (activeLang() === 'en') ? ',' : '.';
    this.tens = new DigitRoller('dc-d2', this.metric ? TICK_EASING : SNAP_EASING);
    this.metres = this.metric ? new DigitRoller('dc-d3', null, Infinity) : null;

    this.el = mountMarkup(markup, parent);
    parent.prepend(this.el);
    this.el.classList.toggle('dc-m', this.metric);
    const [kilometres, separator, unitLabel] = this.el.querySelectorAll('.dc-num > *');
    this.kilometres = kilometres;
    setText(separator, this.sep);
    setText(unitLabel, unit.toUpperCase());
    setText(this.el.getElementsByTagName('small')[0], tr('race.hud.dcNear'));
    unitLabel.before(...[this.hundreds, this.tens, this.metres].flatMap((roller) => roller?.box ?? []));
    this.shows = new CounterShows(this.el);
    this.reset();
  }

  /** On every step. `live` is true while the car is being driven. */
  set(distanceM: number, live: boolean): void {
    const metres = Math.max(0, distanceM) || 0;
    const tens = Math.floor(metres / 10);
    if (tens < this.want - 1 || (tens === 0 && this.want > 0)) this.reset();
    this.want = tens;
    if (live !== this.live) this.setLive(live, metres);
    if (this.locked) return;

    const hd = Math.floor(tens / 10);
    if (hd !== this.shownHd) this.paintHd(hd, false);
    this.setLead(metres);
    const now = performance.now();
    if (now - this.sampledAt < SAMPLE_EVERY_MS[gfxLite() ? 'lite' : 'full']) return;
    this.sampleSpeed(metres, now);
    this.turnWheels(metres);
  }

  /** For a pause, which hides the wheels. They turn again with the next samples of the speed. */
  rest(): void {
    this.setLow(this.sampledM);
  }

  near(count: number): void {
    this.shows.combo(count, isCalm());
  }

  /** Null while no music with a known beat plays. */
  beat(beat: Beat | null): void {
    if (this.tier !== LAST_TIER || this.locked) return;
    const bpm = beat ? clamp(beat.bpm, BEAT.leastBpm, BEAT.mostBpm) : BEAT.usualBpm;
    if (bpm !== this.bpm) this.el.style.setProperty('--dc-beat', `${(60 / bpm).toFixed(4)}s`);
    this.bpm = bpm;
    const now = performance.now();
    if (!beat || now - this.beatSyncAt < BEAT.syncEveryMs) return;
    this.beatSyncAt = now;
    for (const animation of this.el.getAnimations({ subtree: true })) {
      const { animationName } = animation as CSSAnimation;
      if (ON_THE_BEAT.includes(animationName)) animation.currentTime = (beat.phase * 60_000) / bpm;
    }
  }

  destroy(): void {
    this.tens.settle();
    this.metres?.settle();
    this.el.remove();
  }

  private setLive(live: boolean, metres: number): void {
    this.live = live;
    this.wasLive ||= live;
    if (live) this.setLocked(false);
    else if (this.wasLive && this.want > 0) {
      this.showAtRest(metres);
      this.setLocked(true);
      this.shows.freeze(isCalm());
    }
  }

  private setLocked(locked: boolean): void {
    this.locked = locked;
    this.el.classList.toggle('dc-lock', locked);
  }

  private reset(): void {
    this.want = this.speed = this.sampledM = 0;
    // A counter that starts anew while the car is driven must still freeze at the next crash.
    this.wasLive = this.live;
    this.setLocked(false);
    this.shows.endCombo();
    this.shownHd = -1;
    this.showAtRest(0);
  }

  private showAtRest(metres: number): void {
    this.paintHd(Math.floor(metres / 100), true);
    this.setLow(metres);
    this.setLead(metres);
  }

  private sampleSpeed(metres: number, now: number): void {
    const seconds = (now - this.sampledAt) / 1000;
    const measured = seconds < 1 ? (metres - this.sampledM) / seconds : 0;
    const speed = measured >= SPEED.least && measured <= SPEED.most ? measured : 0;
    this.speed = speed > 0 && this.speed > 0 ? lerp(this.speed, speed, SPEED.newShare) : speed;
    this.sampledAt = now;
    this.sampledM = metres;
  }

  private turnWheels(metres: number): void {
    const { speed } = this;
    if (speed <= 0 || isCalm()) {
      if (Math.floor(metres) !== this.stillM) this.setLow(metres);
      return;
    }
    this.stillM = -1;
    const ahead = metres + SPEED.leadS * speed;
    this.tens.spin((ahead / 10) % 10, speed / 100);
    const digitsPerS = METRE_WHEEL.mostDigitsPerS * (1 - Math.exp(-speed / METRE_WHEEL.easesAtSpeed));
    this.metres?.spin(ahead % 10, Math.min(speed, digitsPerS) / 10);
  }

  private setLow(metres: number): void {
    this.stillM = Math.floor(metres);
    this.tens.set(Math.floor(metres / 10) % 10);
    this.metres?.set(this.stillM % 10);
  }

  /** Dims the zeros in front. */
  private setLead(metres: number): void {
    const lead = !this.metric || metres >= 100 ? 0 : metres >= 10 ? 1 : 2;
    if (lead === this.lead) return;
    this.lead = lead;
    this.el.classList.toggle('dc-lz1', lead >= 1);
    this.el.classList.toggle('dc-lz2', lead === 2);
  }

  /** `hd` is whole hundreds of metres. A forced paint neither rolls nor celebrates. */
  private paintHd(hd: number, forced: boolean): void {
    const before = this.shownHd;
    this.shownHd = hd;
    const rolls = !forced && hd > before && hd - before <= HUNDREDS_STEP.mostDigits && !isCalm();
    if (rolls) this.hundreds.go(hd % 10, HUNDREDS_STEP.ms, HUNDREDS_STEP.easing);
    else this.hundreds.set(hd % 10);

    const km = Math.floor(hd / 10);
    const kmBefore = Math.floor(before / 10);
    if (km === kmBefore) return;
    setText(this.kilometres, this.metric ? String(km).replace(/\B(?=(\d{3})+$)/g, this.sep) : String(km));
    this.el.classList.toggle('dc-sub', this.metric && km === 0);
    this.el.style.setProperty('--dc-g', Math.min(1, km / FULL_GLOW_KM).toFixed(2));
    this.setTier(km);
    if (!forced && km > kmBefore) this.shows.milestone(km, this.tier === LAST_TIER, this.level, isCalm());
  }

  private setTier(km: number): void {
    const { classList } = this.el;
    const tier = Math.min(LAST_TIER, Math.floor(km / TIER_KM));
    const level = LEVELS_FROM_KM.filter((from) => km >= from).length;
    if (tier !== this.tier) {
      classList.remove(`t${this.tier}`);
      classList.add(`t${tier}`);
      this.tier = tier;
    }
    if (level !== this.level) {
      classList.remove(`l${this.level}`);
      if (level > 0) classList.add(`l${level}`);
      this.level = level;
      this.beatSyncAt = -Infinity;
    }
  }
}

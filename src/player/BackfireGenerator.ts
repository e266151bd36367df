/** Decides when the exhaust pops and spits flame: on the launch limiter, after a lift or a nitro burn, and on shifts. */
import { lerp } from '@/base/maths';
import { drawWithin } from '@/base/seededGenerators';
import type { Settings } from '@/shell/settings/settings';
import { type BackfireFrame, type Bang, EngineChanges, Overrun } from './backfire/bangs';
import { EcuState, updateEcu } from './backfire/ecuBackfire';

const LAUNCH = { power: [0.6, 1], gap: [0.08, 0.24] } as const;
const POPS = {
  soft: { liftSeconds: [0.8, 1.3], releaseSeconds: 0.3, gap: [0.1, 0.3], flameChance: 0.6 },
  hard: { liftSeconds: [1.4, 2.2], releaseSeconds: 0.5, gap: [0.05, 0.16], flameChance: 0.85 },
} as const;
const OVERRUN = {
  afterLift: [0.03, 0.1],
  afterRelease: 0.02,
  power: [0.7, 1],
  lastPower: 0.35,
  cutFromSeconds: 0.6,
} as const;
const SHIFT_POWER = [0.6, 0.85] as const;

export class BackfireGenerator {
  /** The code of the fitted ECU kit, "0" for none; set before each update. */
  ecu = '0';
  readonly bangs: Bang[] = [];
  readonly overrun = new Overrun();
  readonly ecuState = new EcuState();
  changes = new EngineChanges();
  launchTimer = 0;

  /** The settings are the game's live record. */
  constructor(readonly settings: Readonly<Pick<Settings, 'threeStep' | 'pops' | 'liftFlames'>>) {}

  reset(): void {
    this.changes = new EngineChanges();
    this.launchTimer = this.overrun.left = 0;
    this.ecuState.shotIn = null;
  }

  /** The bangs of this step, in a list that the next update empties. */
  update(dt: number, frame: BackfireFrame): readonly Bang[] {
    this.bangs.length = 0;
    this.changes.read(frame);
    if (frame.launch) this.overrun.left = 0;
    if (updateEcu(this, dt, frame)) return this.bangs;
    if (frame.launch) this.launch(dt);
    else this.drive(dt);
    return this.bangs;
  }

  /** Whoever fires a launch bang sets `launchTimer` for the next. */
  launchDue(dt: number): boolean {
    this.launchTimer -= dt;
    return this.launchTimer <= 0;
  }

  private launch(dt: number): void {
    if (!this.settings.threeStep || !this.launchDue(dt)) return;
    this.bangs.push({ power: drawWithin(Math.random, LAUNCH.power), flame: true, sound: true, source: 'launch' });
    this.launchTimer = drawWithin(Math.random, LAUNCH.gap);
  }

  private drive(dt: number): void {
    const { changes, overrun } = this;
    const { liftFlames, pops } = this.settings;
    const style = pops === 'hard' ? POPS.hard : POPS.soft;
    if (changes.nitroReleased) overrun.start(style.releaseSeconds, OVERRUN.afterRelease);
    else if (changes.lifted)
      overrun.start(drawWithin(Math.random, style.liftSeconds), drawWithin(Math.random, OVERRUN.afterLift));
    else if (changes.pulling) overrun.cutIfLongerThan(OVERRUN.cutFromSeconds);

    if (overrun.advance(dt)) {
      const flame = liftFlames && Math.random() < style.flameChance;
      const power = lerp(OVERRUN.lastPower, 1, overrun.strength) * drawWithin(Math.random, OVERRUN.power);
      if (flame || pops !== 'off') this.bangs.push({ power, flame, sound: pops !== 'off', source: 'lift' });
      overrun.nextPop = drawWithin(Math.random, style.gap);
    }
    if (pops === 'hard' && changes.shiftedUp) {
      this.bangs.push({ power: drawWithin(Math.random, SHIFT_POWER), flame: liftFlames, sound: true, source: 'shift' });
    }
  }
}

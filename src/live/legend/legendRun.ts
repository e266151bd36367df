/**
 * What one run, or one stay in a free-roam room, knows of its haunted road. The next one gets a new record, so that
 * whatever arrives late for this one finds it gone.
 */
import type { GlitchZone, GlitchZoneProp, LendaProp, TerrorStretch } from './legendRecords';
import { buildGlitchSigns } from './scenery/glitchSigns';
import { buildGlitchZone } from './scenery/glitchZone';
import { buildTerrorStretch } from './scenery/terrorStretch';

/** Metres over which a lenda comes and goes, before its start and after its end. */
export const LENDA_FADE = 260;
/** In metres: where the scenery stands before and after its piece of road, and how near a zone silences a stretch. */
const STANDS = { before: 1200, after: 400, signsAfter: 200 } as const;
const ZONE_MARGIN = 1500;

/** The moments of a stretch in which something appears, each only once. */
export type ScareMark = 'h1' | 'h2' | 'h3' | 'p1';

/** What scenery has to know before it is built. */
export interface Surroundings {
  /** Fewer things. */
  low(): boolean;
  /** There is a tunnel at this distance of the run. */
  isRoofed(d: number): boolean;
}

/** A piece of scenery, which stands from one place of the run to another. */
export class Scenery<Prop extends LendaProp = LendaProp> {
  /** While it stands. It is hidden until its shaders are ready. */
  prop: Prop | null = null;

  constructor(
    readonly from: number,
    readonly to: number,
    readonly build: (around: Surroundings) => Prop,
    /** The traffic turns into ghosts there, and the tunnels are cursed. */
    readonly isTerror = false,
  ) {}
}

export class HauntedStretch implements TerrorStretch {
  readonly start: number;
  readonly end: number;
  readonly scenery: Scenery;
  readonly scares = new Set<ScareMark>();
  /** The player has crashed in it; or has left it behind. */
  terrorFail = false;
  terrorSent = false;
  /** A glitch zone is too near: nothing of the stretch is seen or heard. */
  isCovered = false;

  constructor({ start, end }: TerrorStretch, seed: string) {
    this.start = start;
    this.end = end;
    const build = (around: Surroundings) =>
      buildTerrorStretch(start, end - start, seed, around.low(), (into) => around.isRoofed(start + into));
    this.scenery = new Scenery(start - STANDS.before, end + STANDS.after, build, true);
  }
}

export class HauntedZone {
  readonly signs: Scenery;
  readonly scenery: Scenery<GlitchZoneProp>;
  /** Gems picked up; and whether they have been told, after which no more count. */
  got = 0;
  sent = false;
  /** When the room was last told that the player is out, on the game's clock; and whether it knows who was first. */
  mpSent = Number.NEGATIVE_INFINITY;
  mpDone = false;
  duelDone = false;

  constructor(
    readonly zone: GlitchZone,
    noGems: boolean,
    /** What the room calls it. */
    readonly mpKey = '',
  ) {
    const { signs, start, end } = zone;
    const { before, after, signsAfter } = STANDS;
    this.signs = new Scenery(signs - before, start + signsAfter, () => buildGlitchSigns(zone));
    this.scenery = new Scenery(start - before, end + after, (around) => buildGlitchZone(zone, around.low(), noGems));
  }
}

export class LendaRun {
  /** A solo run drives the layer. */
  solo = false;
  /** A free-roam room drives the layer. Between runs nobody does. */
  mp = false;
  /** A career fase has fixed its one haunted piece, and the server is asked nothing. */
  dev = false;
  noGems = false;
  terror: HauntedStretch[] = [];
  glitch: HauntedZone[] = [];

  ticketStr: string | null = null;
  /** The ticket has been asked for. */
  asked = false;
  /** The next 10 km of road to ask the server about, and whether an answer is on its way. */
  peekK = 3;
  peeking = false;
  /** Distance and race time of the latest step that was driven. */
  readonly last = { d: 0, t: 0 };
}

export function addZone(run: LendaRun, zone: HauntedZone): void {
  run.glitch.push(zone);
  const { signs, end } = zone.zone;
  for (const stretch of run.terror) {
    stretch.isCovered ||= stretch.start < end + ZONE_MARGIN && stretch.end > signs - ZONE_MARGIN;
  }
}

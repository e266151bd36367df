/**
 * What the game keeps of the weekly meet ("Quinta Corvena"): the room that the player is in, the venue that stands
 * beside the road, and the heat under way. `meetRoom` hears the room, `meetVenues` places the venues, `meetRace` runs
 * the heats, and `pitBackdrop` is the pit behind the menu.
 */
import { LazyModule } from '@/base/loading/LazyModule';
import type { MeetLink } from '@/online/relay/roomLinks';
import type { CameraOverride } from '@/player/camera/CameraRig';
import type { MeetRoad } from '@/road/route/meetRoads';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import type { PitCams, PitCrowd, VenueSet, ZeroFireworks } from '@/scenery/venues/venueKit';
import type { Trial, VenueZone } from './meetPlaces';
import type { MeetRoom, PitEntry } from './meetRecords';

/** The venues paint signs, and need their letters. */
async function loadVenueKit() {
  const kit = await import('@/scenery/venues/venueKit');
  await kit.postoFontsReady();
  return kit;
}

export type VenueKit = Awaited<ReturnType<typeof loadVenueKit>>;

/** The pit in the place of the menu's usual backdrop. */
export class PitBackdrop {
  on = false;
  /** The road that was laid for it, by its key. */
  key = '';
  route: RouteGenerator | null = null;
  shot: CameraOverride | null = null;
  /** The player's look as the room knows it, as text, and the seconds until it is compared again. */
  lookSent = '';
  lookIn = 0;
}

export class QuintaGlue {
  sala: MeetRoom | null = null;
  /** The room that the player is just leaving, which may still be telling how it stands. */
  leaving: MeetLink | null = null;
  /** The line was lost since the room last told how it stands. */
  wasCut = false;
  /** What is driven in its pit's venue, and the road there. */
  trial: Trial | null = null;
  road: MeetRoad | null = null;
  pit: PitEntry[] = [];
  readonly backdrop = new PitBackdrop();
  /** The pit's camera frames the player's own car, and not the whole yard. */
  near = false;

  readonly kit = new LazyModule(loadVenueKit);
  /** By place, length and tier, for as long as the player stays in the room. */
  readonly venues = new Map<string, VenueSet>();
  /** The one in the scene, and the trial that it was placed for. */
  venue: VenueSet | null = null;
  placedFor: Trial | null = null;
  crowd: PitCrowd | null = null;
  cams: PitCams | null = null;
  fogos: ZeroFireworks | null = null;
  batchOn = false;

  /** The roadside that the venue keeps for itself; `zonesLap` repeats it on a circuit. */
  zones: readonly VenueZone[] = [];
  zonesKey = '';
  zonesLap = 0;
  /** The metres of road by which the world is ahead of the race's distance. */
  off = 0;

  /** Laps that the player has driven in this heat. */
  lapK = 0;
  /** The race time at the last line, and the seconds of each lap. */
  lapT0 = 0;
  lapTimes: number[] = [];
  /** Seconds until the next fireworks may go up. */
  fogosCd = 0;
  /** The others who spin on the spot; refilled every step. */
  readonly spinning: number[] = [];
  /** The pit's camera watches the cars go by. */
  pinned = false;
}

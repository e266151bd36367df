/** What the makers of a cabin's pieces hand to one another while one cabin is built. */
import type { Color, Group, Material, Texture, Vector3 } from 'three';
import type { CabinFrame } from '@/cars/cabin/cabinFrame';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import type { SeamLine } from '../cabinShapes';
import type { InteriorChoice } from './interiorChoice';
import type { CabinDetail, CabinGlow } from './interiorRecords';
import type { DashSurface } from './parts/dash/dashSurface';

/** How finely a cabin is modelled. */
export interface DetailCounts {
  /** Stations across the dashboard. */
  across: number;
  /** Points of a dashboard band's profile. */
  prof: number;
  /** Around a tube. */
  seg: number;
  /** Along the steering wheel's rim. */
  path: number;
  /** Stations along a door. */
  door: number;
  /** Stations of a seat's cushion. */
  seat: number;
}

export interface CabinPalette {
  leather: Material;
  insert: Material;
  trim: Material;
  plastic: Material;
  dashLeather: Material;
  darkPlastic: Material;
  headliner: Material;
  carpet: Material;
  piano: Material;
  alu: Material;
  grille: Material;
  shell: Material;
  thread: Material;
  led: Material;
}

/** Kept by all that stands between the doors. */
export interface CabinWidths {
  /** Half the width of a seat, and of the centre console. */
  seatHalf: number;
  consoleHalf: number;
  /** The doors' stretch along the car. */
  doorFrontZ: number;
  doorRearZ: number;
}

/** Everything is in the cabin's frame, before the stance is added. */
export interface InteriorContext {
  readonly spec: CarSpec;
  readonly choice: InteriorChoice;
  readonly detail: CabinDetail;
  readonly counts: Readonly<DetailCounts>;
  readonly layout: CabinFrame;
  readonly root: Group;
  /** Raised by the stance; every piece hangs below it. */
  readonly inner: Group;
  readonly palette: Readonly<CabinPalette>;
  readonly dash: DashSurface;
  readonly widths: Readonly<CabinWidths>;
  /** The strips' colour, linear, at full strength. */
  readonly ledColor: Color;
  readonly ledLines: Vector3[][];
  readonly glows: CabinGlow[];
  readonly seams: SeamLine[];
  /** This cabin's own, freed with it. */
  readonly materials: Material[];
  readonly textures: Texture[];
}

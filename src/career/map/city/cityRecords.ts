/** What the map gives to the city's builder, and what it gets back to put into its scene. */
import type { BufferGeometry } from 'three';
import type { Random } from '@/base/seededGenerators';
import type { FacadeBuilder, FlatBuilder, PieceBuilder } from '@/career/map/meshes/meshBuilders';
import type { RegionKey } from '../../rules/mapRegions';

/** A stretch of road with a city beside it. */
export interface CitySpot {
  /** The depth of its middle. */
  readonly z: number;
  readonly reg: RegionKey;
  /** The index of its fase. */
  readonly i: number;
}

export interface CityOptions {
  readonly fases: readonly CitySpot[];
  /** The length of a spot, and where the land beside the road begins. */
  readonly step: number;
  readonly inner: number;
  readonly low: boolean;
  readonly roadX: (z: number) => number;
  readonly offX: (z: number, side: number, d: number) => number;
  readonly ang: (z: number) => number;
  readonly rnd: Random;
  /** Whether the sea is there, on that side. */
  readonly praia: (z: number, side: number, margin: number) => boolean;
  /** How high a house may stand under the camera's way. */
  readonly capAt: (x: number, z: number) => number;
}

/** Sedan, hatch, suv, two vans, police. */
export type CarKind = 0 | 1 | 2 | 3 | 4 | 5;

export interface CityCar {
  readonly x: number;
  readonly z: number;
  readonly ry: number;
  readonly cor: number;
  readonly tipo: CarKind;
}

export interface CityTree {
  readonly x: number;
  readonly z: number;
  /** Its scale. */
  readonly s: number;
  /** The colour. */
  readonly c: number;
}

export interface CityLamp {
  readonly x: number;
  readonly z: number;
  readonly ry: number;
  /** The colour. */
  readonly c: number;
}

/** Light on the ground. */
export interface LightPool {
  readonly x: number;
  readonly z: number;
  /** The width in metres. */
  readonly s: number;
  /** The colour. */
  readonly c: number;
}

/** Everything that the city consists of. */
export interface City {
  readonly fachadas: FacadeBuilder;
  readonly pecas: PieceBuilder;
  /** Pieces that shine by themselves. */
  readonly luzes: PieceBuilder;
  readonly chao: FlatBuilder;
  readonly pintura: FlatBuilder;
  readonly carros: readonly CityCar[];
  readonly arvores: readonly CityTree[];
  readonly postes: readonly CityLamp[];
  readonly pocas: readonly LightPool[];
  /** Signs that already stand in their places. */
  readonly letreiros: readonly BufferGeometry[];
}

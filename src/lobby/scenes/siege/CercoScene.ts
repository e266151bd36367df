/**
 * The siege behind the menu: at night, on the forecourt of a petrol station, two police cars and a helicopter have the
 * player's car surrounded. Its frame is the station's, with the car at the origin and its nose toward the street.
 */
import {
  type Box3,
  type BufferGeometry,
  Group,
  type Material,
  Mesh,
  MeshLambertMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
  type Texture,
  type Vector3,
} from 'three';
import { clamp } from '@/base/maths';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { litMaterial, solidMaterial } from '@/scenery/venues/postoMaterials';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import type { BackdropFrame, BackdropScene } from '../backdropScene';
import { USUAL_CAR } from './carBox';
import { SiegeCamera, updateCamera } from './film/siegeCamera';
import { FilmSet } from './film/siegeFraming';
import { stationObstacles, withGap } from './film/siegeObstacles';
import { flareAt, SiegeHeli } from './SiegeHeli';
import { SiegePolice } from './SiegePolice';
import { type Footprint, SiegeGround, type SirenSpot } from './siegeGround';
import type { SiegeParts } from './siegeStation';

const LONGEST_STEP_S = 0.1;
const GROUND = { sizeM: 110, z: -4, repeats: 18 } as const;
/** Dark and a little warm under the blue night, so that every pool of light stands out. */
const CONCRETE = { tint: 0xd0c8ba, reflection: 0.45, plainTint: 0xf4ecdf } as const;
const SHADOW = { width: 1.55, length: 1.3 } as const;

export class CercoScene implements BackdropScene {
  readonly root = new Group();
  readonly cam = new SiegeCamera();
  /** The name of the shot that is running, and the scene's clock in seconds. */
  shot = '';
  time = 0;
  /** How far the searchlight has turned into the camera, 0 to 1. */
  flareK = 0;
  readonly filmSet = new FilmSet();
  readonly ground: SiegeGround;
  readonly police: SiegePolice;
  readonly heli: SiegeHeli | null;
  private readonly owned = new OwnedResources();
  /** The car's box as it was last laid out for. */
  private boxKey = '';

  constructor(
    readonly tier: VenueTier,
    { atlas, conc, structGeo, lightGeo, cops }: SiegeParts,
    /** The searchlight never turns into the camera. */
    private readonly soft = false,
  ) {
    const rich = isRich(tier);
    conc.repeat.setScalar(GROUND.repeats);
    for (const texture of [atlas, conc]) this.owned.tex.add(texture);
    this.ground = new SiegeGround(atlas);
    this.police = new SiegePolice(cops);
    this.heli = tier === 'micro' ? null : new SiegeHeli(tier === 'low');

    const concrete = new PlaneGeometry(GROUND.sizeM, GROUND.sizeM).rotateX(-Math.PI / 2).translate(0, 0, GROUND.z);
    this.root.name = 'cerco';
    this.root.add(
      this.mesh(concrete, concreteMaterial(conc, rich)),
      this.mesh(structGeo, solidMaterial(rich)),
      this.mesh(lightGeo, litMaterial(atlas)),
      this.ground.blobs,
      this.ground.addMesh,
    );
    if (this.heli) this.root.add(this.heli.group);
    this.filmSet.obstacles.push(...stationObstacles());
    this.placeCar(USUAL_CAR);
  }

  get copCars(): Group[] {
    return this.police.cars.map(({ group }) => group);
  }

  get heliPos(): Vector3 | null {
    return this.heli?.position ?? null;
  }

  get sweep(): number {
    return this.heli?.sweep ?? 0;
  }

  get red(): number {
    return this.police.red;
  }

  get blue(): number {
    return this.police.blue;
  }

  /** `parked` are the cars beside the player's, which only throw shadows. */
  placeCar(box: Box3, parked: readonly Footprint[] = []): void {
    const { min, max } = box;
    const places = parked.flatMap(({ x, z, w, l, ry }) => [x, z, w, l, ry]);
    const key = [min.x, min.z, max.x, max.y, max.z, ...places].map((metres) => metres.toFixed(2)).join();
    if (key === this.boxKey) return;
    this.boxKey = key;
    const { car, carObstacles } = this.filmSet;
    car.fit(box);
    const { carC, carW, carL } = car;
    const cars: Footprint[] = [{ x: carC.x, z: carC.z, w: carW, l: carL, ry: 0 }, ...parked];
    const shadows = cars.map((car) => ({ ...car, w: SHADOW.width * car.w, l: SHADOW.length * car.l }));
    const spots: SirenSpot[] = [];
    const bodies = [box.clone()];
    this.police.park(car, shadows, spots, bodies);
    carObstacles.splice(0, Infinity, ...bodies.map(withGap));
    this.ground.lay(shadows, spots);
  }

  update(frame: BackdropFrame): void {
    this.animate(frame, this.cam);
    this.shot = updateCamera(this.cam, this.time, frame.calm, this.filmSet, frame);
  }

  /** All that moves but the camera. */
  animate(frame: BackdropFrame, cam: CameraOverride): void {
    const { police, filmSet } = this;
    const { dt, calm, photo } = frame;
    this.time += clamp(dt, 0, LONGEST_STEP_S);
    police.flash(this.time, frame, cam.pos);
    this.ground.paintSirens(police.red, police.blue);
    this.flareK = calm || photo || this.soft ? 0 : flareAt(this.time);
    this.heli?.update(this.time, frame, filmSet.car.carC, cam, this.flareK);
  }

  dispose(): void {
    this.root.removeFromParent();
    for (const part of [this.owned, this.ground, this.police, this.heli]) part?.dispose();
  }

  private mesh(geometry: BufferGeometry, material: Material): Mesh {
    this.owned.geo.add(geometry);
    this.owned.mat.add(material);
    return new Mesh(geometry, material);
  }
}

/** The rich one is smooth enough to reflect the night. */
function concreteMaterial(map: Texture, rich: boolean): Material {
  if (!rich) return new MeshLambertMaterial({ map, color: CONCRETE.plainTint });
  return new MeshStandardMaterial({ map, color: CONCRETE.tint, roughness: 0.3, envMapIntensity: CONCRETE.reflection });
}

/**
 * What shows under the open lid: a furnished hollow with the player's things in it, sunk into the shown car. It carries
 * its own light, so the garage gets no more lamps; and when it goes, the car is as it was.
 */
import {
  AdditiveBlending,
  type BufferGeometry,
  Color,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type MeshStandardMaterial,
  PlaneGeometry,
  type Texture,
  Vector3,
} from 'three';
import { clamp, lerp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { radialTexture } from '@/render/textures/GradTex';
import type { TrunkStuff, TrunkTab } from '../trunkStuff';
import { buildHinges, GasStruts } from './LidHardware';
import { ShellOpening } from './shellOpening';
import { DECK_INSET, deckHeights } from './trunkDeck';
import type { TrunkLid } from './trunkLid';
import { arrangeProps, mergeProps, type TrunkScene, type TrunkTemplates } from './trunkProps';
import { buildTub, type TrunkBox } from './trunkTub';

export { loadTrunkModels } from './trunkProps';

export interface TrunkInteriorOptions {
  /** On weak graphics the trunk has no spot, no struts, no hinges and fewer keys. */
  low: boolean;
  /** The light is there at once. */
  calm: boolean;
}

const FIT = {
  shortest: 0.24,
  narrowest: 0.3,
  depth: 0.3,
  lowestFloor: 0.42,
  shallowest: 0.16,
  above: 0.025,
  lidM: 0.016,
} as const;
const BARE_METAL = new Color(0.2, 0.2, 0.22);
/**
 * Openness may overshoot 1 a little, for a lid that swings past its stop; the struts cap it at 1
 * themselves.
 */
const MOST_OPEN = 1.05;
const LIGHT = { from: 0.12, over: 0.55, fadeInMs: 400 } as const;
const POOL = { colour: [1.3, 1, 0.62], opacity: 0.42, aside: 0.12, along: 0.45, longer: 1.3, liftM: 0.004 } as const;
const SPOT = { colour: [0.55, 0.24, 1], opacity: 0.5, openFrom: 0.9, rate: 6, calmRate: 30, liftM: 0.006 } as const;
const SPOT_WIDTH = 1.6;
const SPOT_RADIUS: Readonly<Record<TrunkTab, number>> = { pecas: 0.3, visual: 0.4, carros: 0.3, extras: 0.25 };
const INVISIBLE = 0.01;
/** Under the shut lid all of it lies a little lower, or its seal would show where the body is rounder than the lid. */
const SUNK = { depthM: 0.02, until: 0.06 } as const;

/** The hollow that fits under the lid, if any does. */
export function fitTrunkBox(lid: TrunkLid): TrunkBox | null {
  const { deck } = lid;
  // The narrowest half-width of the deck decides, so that straight walls fit along its whole
  // length.
  const half = DECK_INSET.share * Math.min(...deck.hw);
  const [z0, z1] = [deck.zFront + DECK_INSET.front, deck.zRear - DECK_INSET.rear];
  if (z1 - z0 < FIT.shortest || half < FIT.narrowest) return null;
  const heights = deckHeights(deck, (x, z) => lid.heightAt(x, z));
  if (heights.length === 0) return null;
  const lowest = Math.min(...heights);
  // The floor lies 0.3 under the lowest point of the deck but never under 0.42. A lowest point of
  // 0.8 gives a floor at 0.5; one of 0.55 gives 0.42, which leaves only 0.13 and so no trunk.
  const yB = Math.max(FIT.lowestFloor, lowest - FIT.depth);
  if (lowest - yB < FIT.shallowest) return null;
  // The walls reach above the highest point of the deck, while the room for things is measured
  // from the lowest, less the lid's thickness: 0.8 - 0.016 - 0.5 = 0.284.
  return { x0: -half, x1: half, z0, z1, yB, yT: Math.max(...heights) + FIT.above, roomM: lowest - FIT.lidM - yB };
}

/**
 * Made through create, furnished by setStuff, then driven by setOpen on each frame until dispose.
 * Everything but the hinges hangs in one group in the car's frame; the hinges hang on the lid's
 * pivot to turn with it. The materials ignore the scene's lamps, so setOpen makes light and dark
 * by scaling their colours.
 */
export class TrunkInterior {
  private readonly group = Object.assign(new Group(), { name: 'trunk-interior' });
  /**
   * Frees the geometries, materials and textures put into it. The props' geometries stay out,
   * since they are replaced during the trunk's life, and the struts free their own.
   */
  private readonly own = new OwnedResources();
  private readonly solidMat = new MeshBasicMaterial({ vertexColors: true, side: DoubleSide });
  private readonly glowMat = new MeshBasicMaterial({ vertexColors: true, toneMapped: false });
  private readonly shell: ShellOpening;
  private readonly pool: Mesh<PlaneGeometry, MeshBasicMaterial>;
  private readonly spot: Mesh<PlaneGeometry, MeshBasicMaterial> | null = null;
  private readonly struts: GasStruts | null = null;
  private readonly hinges: Mesh | null = null;
  private readonly born = performance.now();
  private props: Mesh[] = [];
  private zones: TrunkScene['zones'] | null = null;
  private zone: TrunkTab | null = null;
  /**
   * The last furnished contents as JSON, so an equal but newly made object causes no rebuild.
   */
  private stuffKey = '';
  private spotK = 0;
  private disposed = false;

  /** Null when the deck is too small or too shallow to hold anything. */
  static create(
    car: BuiltCar,
    lid: TrunkLid,
    templates: TrunkTemplates,
    options: TrunkInteriorOptions,
  ): TrunkInterior | null {
    // The fit is checked before anything touches the car, so a refusal leaves nothing to undo.
    const box = fitTrunkBox(lid);
    return box && new TrunkInterior(car, lid, templates, options, box);
  }

  private constructor(
    car: BuiltCar,
    lid: TrunkLid,
    private readonly templates: TrunkTemplates,
    private readonly options: TrunkInteriorOptions,
    readonly box: TrunkBox,
  ) {
    const texture = this.softDot();
    this.addTub(car, lid);
    this.pool = this.addLight(texture, POOL.colour);
    this.layPool();
    if (!options.low) {
      this.spot = this.addLight(texture, SPOT.colour);
      this.struts = new GasStruts(lid, box);
      this.group.add(this.struts.mesh);
      this.hinges = buildHinges(lid, box, this.solidMat);
      // Only the geometry is registered here; the material is the shared solid one, registered
      // below.
      this.own.geo.add(this.hinges.geometry);
      lid.pivot.add(this.hinges);
    }
    for (const material of [this.solidMat, this.glowMat]) this.own.mat.add(material);
    this.shell = new ShellOpening(car, lid, box);
    car.group.add(this.group);
    lid.hideBase();
  }

  /** Furnishes the trunk anew when what the player owns has changed. */
  setStuff(stuff: TrunkStuff): void {
    const key = JSON.stringify(stuff);
    if (this.disposed || key === this.stuffKey) return;
    this.stuffKey = key;
    this.clearProps();
    const scene = arrangeProps(stuff, this.box, this.options.low);
    this.zones = scene.zones;
    // The new arrangement may have moved the zones, so the spot is laid again for the tab already
    // chosen.
    this.focus(this.zone);
    // One merged mesh for each material: first what is lit like the tub, then what glows. A part
    // with no geometry gets no mesh.
    for (const material of [this.solidMat, this.glowMat]) {
      const geometry = mergeProps(scene, this.templates, material === this.glowMat);
      if (geometry) this.props.push(this.add(geometry, material));
    }
  }

  /** Lights what the tab is about. */
  focus(zone: TrunkTab | null): void {
    // The zone is kept even before there are things to light, and setStuff applies it later. On
    // null the spot stays where it is, so that setOpen can fade it out in place.
    this.zone = zone;
    if (!this.spot || !zone || !this.zones) return;
    const [x, , z] = this.zones[zone];
    const side = SPOT_WIDTH * SPOT_RADIUS[zone];
    // The spot lies 2 mm above the pool of light, so the two patches never share a plane and
    // flicker.
    this.spot.position.set(x, this.box.yB + SPOT.liftM, z);
    this.spot.scale.set(side, 1, side);
  }

  /** In the car's frame, for the camera; without a zone the middle of the trunk. */
  zonePoint(zone: TrunkTab | null): Vector3 {
    if (zone && this.zones) return new Vector3(...this.zones[zone]);
    const { x0, x1, yB, yT, z0, z1 } = this.box;
    return new Vector3(x0 + x1, yB + yT, z0 + z1).divideScalar(2);
  }

  /** Every frame, with the lid's openness. */
  setOpen(openness: number, dt = 0.016): void {
    if (this.disposed) return;
    const k = clamp(openness, 0, MOST_OPEN);
    // Dark until 0.12 and full from 0.67; at 0.395 the light is at half.
    const light = clamp((k - LIGHT.from) / LIGHT.over, 0, 1);
    // A trunk built under an open lid brightens over 400 ms instead of popping in: after 100 ms it
    // has a quarter of its light. Calm skips this.
    const fadeIn = this.options.calm ? 1 : Math.min(1, (performance.now() - this.born) / LIGHT.fadeInMs);
    if (k > 0) this.shell.clipAll();
    // Shut, the group lies 0.02 low; at 0.03 open it lies 0.01 low, and from 0.06 on it is in
    // place. The hinges are not in the group and don't sink.
    this.group.position.y = -SUNK.depthM * Math.max(0, 1 - k / SUNK.until);
    this.solidMat.color.setScalar((0.35 + 0.95 * light) * fadeIn);
    this.glowMat.color.setScalar((0.5 + 0.5 * light) * fadeIn);
    this.pool.material.opacity = POOL.opacity * light * fadeIn;
    this.pool.visible = light > INVISIBLE;
    this.fadeSpot(this.zone !== null && k > SPOT.openFrom ? 1 : 0, dt);
    this.struts?.update(k);
  }

  /** Before the lid is disposed. */
  dispose(): void {
    // A second call does nothing, and the flag also stops setOpen, setStuff and the tub's render
    // hook.
    if (this.disposed) return;
    this.disposed = true;
    this.shell.restore();
    this.group.removeFromParent();
    // The hinges hang on the lid, so taking the group out of the car leaves them behind.
    this.hinges?.removeFromParent();
    this.struts?.dispose();
    this.clearProps();
    this.own.dispose();
  }

  private softDot(): Texture {
    const texture = radialTexture(64, [
      [0, 'rgba(255,255,255,1)'],
      [0.4, 'rgba(255,255,255,0.4)'],
      [1, 'rgba(255,255,255,0)'],
    ]);
    this.own.tex.add(texture);
    return texture;
  }

  /**
   * Culling is off, so the tub's render hook runs even with its bounds out of view. The geometry
   * is not registered: each caller must see to its disposal.
   */
  private add<M extends Material, G extends BufferGeometry>(geometry: G, material: M): Mesh<G, M> {
    const mesh = new Mesh(geometry, material);
    mesh.frustumCulled = false;
    this.group.add(mesh);
    return mesh;
  }

  private addTub(car: BuiltCar, lid: TrunkLid): void {
    // A car without paint meshes, or whose material has no colour, gets bare metal.
    const paint = car.paintMeshes.at(0)?.material as MeshStandardMaterial | undefined;
    const geometry = buildTub(this.box, (x, z) => lid.heightAt(x, z), paint?.color ?? BARE_METAL);
    this.own.geo.add(geometry);
    const tub = this.add(geometry, this.solidMat);
    tub.name = 'trunk-tub';
    // The hook runs just before the tub is drawn, which is where the shell gets hold of the
    // renderer.
    tub.onBeforeRender = (engine) => {
      if (!this.disposed) this.shell.follow(engine);
    };
  }

  /** A patch of light on the floor, dark at first. */
  private addLight(map: Texture, colour: readonly [number, number, number]): Mesh<PlaneGeometry, MeshBasicMaterial> {
    const material = new MeshBasicMaterial({
      map,
      color: new Color(...colour),
      blending: AdditiveBlending,
      transparent: true,
      depthWrite: false,
      opacity: 0,
    });
    // The unit plane is laid flat, facing up, so its scale in x and z is its size in metres.
    const light = this.add(new PlaneGeometry().rotateX(-Math.PI / 2), material);
    light.visible = false;
    this.own.geo.add(light.geometry);
    this.own.mat.add(material);
    return light;
  }

  private layPool(): void {
    const { x0, x1, yB, z0, z1 } = this.box;
    // With a hollow 1 m wide, centred on 0, the pool's middle is at x -0.12. It is longer than the
    // hollow, so its faded rim falls beyond the ends.
    this.pool.position.set((x0 + x1) / 2 - POOL.aside * (x1 - x0), yB + POOL.liftM, lerp(z0, z1, POOL.along));
    this.pool.scale.set(x1 - x0, 1, POOL.longer * (z1 - z0));
  }

  private fadeSpot(target: number, dt: number): void {
    if (!this.spot) return;
    // Each frame covers a share of the remaining way: 0.016 s at rate 6 takes 9.6 %. The cap at 1
    // keeps a long frame from overshooting the target.
    this.spotK += (target - this.spotK) * Math.min(1, dt * (this.options.calm ? SPOT.calmRate : SPOT.rate));
    this.spot.material.opacity = SPOT.opacity * this.spotK;
    this.spot.visible = this.spotK > INVISIBLE;
  }

  private clearProps(): void {
    // splice empties the list while handing over its meshes, so none is disposed twice. The
    // materials stay, as the tub and the next props use them.
    for (const mesh of this.props.splice(0)) {
      mesh.removeFromParent();
      mesh.geometry.dispose();
    }
  }
}

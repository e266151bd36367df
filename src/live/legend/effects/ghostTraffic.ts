/** The traffic of a terror stretch, which the player drives through, and the ghost that overtakes. */
import { Material, Mesh, MeshBasicMaterial, MeshLambertMaterial } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { materialMarks } from '@/render/marks';
import { LANE_WIDTH } from '@/track/tuning';
import { dressMesh, undressMesh } from '@/traffic/looks/meshOverrides';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import type { LendaDirector } from '../LendaDirector';
import type { LendaFrame } from '../legendRecords';
import { alwaysDrawn } from '../scenery/propKit';
import { carSilhouette } from '../scenery/propShapes';

const OPACITY = { calm: 0.2, least: 0.14, swing: 0.12 } as const;
const PASSER = { fromZ: 14, toZ: -40, speed: 20 } as const;

/** Faint where it faces the eye, bright and bluish along its outline. */
const RIM = /* glsl */ `
float ghostRim = 1.0 - abs( dot( normalize( vViewPosition ), normalize( normal ) ) );
ghostRim *= ghostRim;
outgoingLight += vec3( 0.32, 0.45, 0.62 ) * ghostRim;
diffuseColor.a = clamp( diffuseColor.a * ( 0.35 + 2.4 * ghostRim ), 0.0, 0.85 );
`;

function makeGhostMaterial(): MeshLambertMaterial {
  const material = new MeshLambertMaterial({
    color: 0x9fb4cc,
    emissive: 0x1a2a3c,
    transparent: true,
    opacity: OPACITY.calm,
    depthWrite: false,
  });
  material.onBeforeCompile = function (this: Material, shader, renderer) {
    Material.prototype.onBeforeCompile.call(this, shader, renderer);
    shader.fragmentShader = shader.fragmentShader.replace('#include <opaque_fragment>', `${RIM}$&`);
  };
  material.customProgramCacheKey = () => 'lenda-ghost-rim';
  materialMarks(material).ownCompile = true;
  return material;
}

/** One for every ghost. */
export const ghostMaterial = makeGhostMaterial();

/** For glass, glows and shadows: a ghost has none. */
const nothing = new MeshBasicMaterial({ visible: false });
materialMarks(nothing).noBatch = true;

interface GhostPart {
  mesh: Mesh;
  look: Material;
}

export class GhostTraffic {
  /** The cars that are ghosts, and what each of their meshes wears for it. */
  readonly ghosted = new Map<TrafficVehicle, readonly GhostPart[]>();
  /** The one that overtakes: made on first need, hidden afterwards. */
  passer: Mesh | null = null;
}

function partsOf({ build }: TrafficVehicle): GhostPart[] {
  return meshesUnder(build.group).map((mesh) => {
    const [own] = [mesh.material].flat();
    return { mesh, look: own.transparent ? nothing : ghostMaterial };
  });
}

/** In every step, since the game goes on switching the cars' lamps, and others join the traffic. */
export function ghostify({ ghosts: { ghosted }, host }: LendaDirector, { time }: LendaFrame): void {
  const wave = 0.5 + 0.5 * Math.sin(3.1 * time) * Math.sin(1.7 * time);
  ghostMaterial.opacity = host.calm() ? OPACITY.calm : OPACITY.least + OPACITY.swing * wave;
  const cars = host.cars();
  for (let i = 0; i < cars.length; i++) {
    const parts = getOrMake(ghosted, cars[i], partsOf);
    for (let part = 0; part < parts.length; part++) dressMesh(parts[part].mesh, 'ghost', parts[part].look);
  }
}

/** Whoever turns solid around the player, or right ahead, stays harmless until the player is clear of it. */
export function unghost({ ghosts: { ghosted } }: LendaDirector): void {
  if (ghosted.size === 0) return;
  for (const [car, parts] of ghosted) {
    car.ghostHold = true;
    for (const { mesh } of parts) undressMesh(mesh, 'ghost');
  }
  ghosted.clear();
}

/** Hidden, for its shader to be compiled before it is seen. */
export function passingGhost({ ghosts, host }: LendaDirector): Mesh {
  if (!ghosts.passer) {
    ghosts.passer = alwaysDrawn(new Mesh(carSilhouette('sedan'), ghostMaterial));
    ghosts.passer.visible = false;
    host.scene.add(ghosts.passer);
  }
  return ghosts.passer;
}

/** A ghost comes from behind, one lane nearer to the middle of the road. */
export function spawnPasser(lenda: LendaDirector, { px }: LendaFrame): void {
  const ghost = passingGhost(lenda);
  ghost.position.set(px > 0 ? px - LANE_WIDTH : px + LANE_WIDTH, 0, PASSER.fromZ);
  ghost.visible = true;
}

/** In every step; it drives on when the stretch ends. */
export function updatePasser({ ghosts: { passer } }: LendaDirector, { dt }: LendaFrame): void {
  if (!passer?.visible) return;
  passer.position.z -= PASSER.speed * dt;
  passer.visible = passer.position.z >= PASSER.toZ;
}

export function dropPasser({ ghosts: { passer } }: LendaDirector): void {
  if (passer) passer.visible = false;
}

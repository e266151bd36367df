/*
 * Renders traffic cars on a night road, either every body of the table on its own lane or a single
 * one at the origin from a named view. A row of the table and the scene's flags go through litCar,
 * which returns a finished car; the scene then places it and aims the camera. The headlights take
 * their place from the camera, so the camera has to be set first. The road and the headlights are
 * made once for the module and added to the stage's scene before its one frame is drawn.
 */
import { Mesh, MeshStandardMaterial, PlaneGeometry, SpotLight, type Vector3Tuple } from 'three';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { makeTrafficCar, setBrakeLamps, type TrafficCar, type TrafficModelKind } from '@/cars/traffic/trafficCars';
import { setTrafficFar } from '@/cars/traffic/trafficLod';
import { renderFrame } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { updateSky } from '@/scenery/sky/SkyEnvironment';
import { laneX } from '@/track/tuning';
import { TRAFFIC_PAINTS } from '@/traffic/looks/trafficPaints';
import type { Scene, SceneParams } from '../../scene';
import { nightStage } from '../../scenery/nightStage';

/** Kind, van variant and paint of each body, and its lane and z when all are shown. */
const BODIES = {
  sedan: ['sedan', 0, TRAFFIC_PAINTS[1], 1, -7],
  hatch: ['hatch', 0, TRAFFIC_PAINTS[6], 2, -4],
  suv: ['suv', 0, TRAFFIC_PAINTS[5], 0, -5],
  van: ['van', 0, TRAFFIC_PAINTS[0], 2, -24],
  carrier: ['van', 1, TRAFFIC_PAINTS[4], 0, -22],
  pickup: ['van', 2, TRAFFIC_PAINTS[0], 3, -6],
  police: ['police', 0, 0, 1, -30],
  truck: ['truck', 0, TRAFFIC_PAINTS[6], 3, -21],
} satisfies Record<string, [TrafficModelKind, number, number, number, number]>;
type Body = keyof typeof BODIES;

/** Where the camera stands for a car of ordinary size. */
const VIEWS = {
  rear: [1.2, 2.2, 9],
  rearQuarter: [-6, 2.2, 8],
  side: [11, 1.4, 0],
  front: [5.5, 1.9, -8.5],
} satisfies Record<string, Vector3Tuple>;
/**
 * The positions in VIEWS suit a car of this length, and other lengths scale them.
 */
const ORDINARY_LENGTH = 4.6;

const asphalt = new Mesh(
  new PlaneGeometry(200, 400).rotateX(-Math.PI / 2),
  new MeshStandardMaterial({ color: 0x2b2d33, roughness: 0.85 }),
);
/** The headlights of a car that stands where the camera is. */
const headlights = new SpotLight(0xfff1d6, 30, 90, 0.55, 0.8, 1.3);

/**
 * Uses only the first three entries of the row. Lane and z matter just when all bodies are shown,
 * so they are applied by the caller.
 */
function litCar(body: Body, params: SceneParams): TrafficCar {
  const [kind, variant, paint] = BODIES[body];
  const car = makeTrafficCar(kind, paint, variant);
  if (car.siren) animateSiren(car.siren, true, 0);
  setBrakeLamps(car, params.flag('brake'));
  // Visibility is written either way, so without the flag the left blinkers are hidden. The right
  // ones are not touched here.
  for (const lamp of car.blinkL) lamp.visible = params.flag('blink');
  setTrafficFar(car, params.flag('far'));
  return car;
}

export default {
  about: 'Traffic at night: body (one, or "all" on the road), view, tier, and the flags brake, blink, far',
  reusable: true,
  async show(params) {
    await Promise.all([loadSimplifier(), document.fonts.ready]);
    const { renderer, env } = await nightStage(params.text<RenderTier>('tier', 'high'));
    const { scene, camera } = renderer;
    const body = params.text<Body | 'all'>('body', 'all');
    if (body === 'all') {
      for (const [name, [, , , lane, z]] of Object.entries(BODIES)) {
        scene.add(
          litCar(name as Body, params)
            .group.translateX(laneX(lane))
            .translateZ(z),
        );
      }
      camera.position.set(0, 2.9, 7);
      camera.lookAt(0, 1, -14);
    } else {
      const car = litCar(body, params);
      // The power is a little below one, so a longer car pushes the camera back by slightly less
      // than its length asks and still looks larger. At twice the ordinary length the factor is
      // about 1.87.
      const size = (car.length / ORDINARY_LENGTH) ** 0.9;
      scene.add(car.group);
      // The numbers are copied into the camera's own vector before they are scaled, so VIEWS keeps
      // its values for the next picture.
      camera.position.fromArray(VIEWS[params.text<keyof typeof VIEWS>('view', 'rear')]).multiplyScalar(size);
      camera.lookAt(0, 0.75 * size, 0);
    }
    camera.zoom = body === 'all' ? 1.3 : 3.4;
    // A new zoom has no effect in three until the projection matrix is computed again.
    camera.updateProjectionMatrix();
    // Takes x and z from the camera but a lower, fixed height. The light's target is left at the
    // origin, so the beam points there from wherever the camera stands.
    headlights.position.copy(camera.position).setY(1.1);
    scene.add(asphalt, headlights);
    updateSky(env, 0);
    renderFrame(renderer);
    // Read after the frame, since these are the counts of what was just drawn.
    return { calls: renderer.frameInfo.calls, triangles: renderer.frameInfo.triangles };
  },
} satisfies Scene;

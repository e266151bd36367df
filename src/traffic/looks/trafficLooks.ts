/** Shows a traffic record on its model: place, level of detail, paint, brake lights and blinkers. */
import { randPick } from '@/base/maths';
import { plainPaintMat } from '@/cars/paint/carMaterials';
import { applyTrafficShade } from '@/cars/traffic/fogThinning';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { setBrakeLamps } from '@/cars/traffic/trafficCars';
import { updateTrafficLod } from '@/cars/traffic/trafficLod';
import type { Side } from '@/track/routeModel';
import { undressMesh } from './meshOverrides';
import { TRAFFIC_PAINTS } from './trafficPaints';
import type { TrafficVehicle } from './trafficTypes';

export function placeModel({ build, x, z }: TrafficVehicle): void {
  build.group.position.set(x, 0, z);
  updateTrafficLod(build, z);
}

export function setBraking(car: TrafficVehicle, braking: boolean): void {
  car.braking = braking;
  setBrakeLamps(car.build, braking);
}

export function setBlinker({ build: { blinkL, blinkR } }: TrafficVehicle, dir: Side, on: boolean): void {
  for (let nth = 0; nth < blinkL.length; nth++) blinkL[nth].visible = on && dir < 0;
  for (let nth = 0; nth < blinkR.length; nth++) blinkR[nth].visible = on && dir > 0;
}

/** Ends a lane change, finished or not, and its blinker with it. */
export function endLaneChange(car: TrafficVehicle): void {
  car.laneChange = null;
  setBlinker(car, 1, false);
}

/** Cars on the right of the road flash in opposition to those on the left. */
export function setSiren({ build, x }: TrafficVehicle, on: boolean, time = 0): void {
  if (build.siren) animateSiren(build.siren, on, time, x > 0 ? 1 : 0);
}

/** Makes a pooled model look like a new car, whatever happened to it on its last trip. */
export function refreshModel(car: TrafficVehicle): void {
  if (car.kind !== 'police') {
    const paint = plainPaintMat(randPick(TRAFFIC_PAINTS));
    for (const mesh of car.build.paintMeshes) mesh.material = paint;
  } else for (const mesh of car.build.paintMeshes) undressMesh(mesh, 'paint');
  setBraking(car, false);
  setSiren(car, false);
  car.build.group.rotation.set(0, 0, 0);
  applyTrafficShade(car.build);
  placeModel(car);
}

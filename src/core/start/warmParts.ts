/**
 * Stand-ins for what a race shows and the menu does not, placed out of view to have their shaders compiled. Traffic is
 * drawn in batches only: `trafficWarmup` makes those ready.
 */
import { BoxGeometry, Group, InstancedMesh, type Material, Mesh, MeshLambertMaterial, type Object3D } from 'three';
import { once } from '@/base/loading/once';
import { livery } from '@/cars/build/liveryLoader';
import { hazardMat } from '@/cars/effects/HazardLamps';
import { warmLaser } from '@/cars/effects/laserBeam';
import { warmNeonFx } from '@/cars/effects/neonFx';
import { blinkerMat, brakeMat, headOffMat, sirenMats, tailOffMat } from '@/cars/paint/lampMaterials';
import { phaseMaterial } from '@/player/model/wornModel';
import { effectSamples } from '@/render/effects/effectSamples';
import { registerRoadDetail } from '@/scenery/materials/roadDetail';
import { switchOn } from '@/shell/launch/launchSwitches';
import { blitzWarmGroup } from '@/traffic/police/blitzPieces';

/** Under the road and ahead of the camera: inside its view for culling, and hidden all the same. */
export const OUT_OF_SIGHT = { y: -30, z: -40 } as const;

const sampleBox = once(() => new BoxGeometry(0.1, 0.1, 0.1));

const carLightSamples = once(() => new Group().add(warmLaser(), warmNeonFx()));

/** As an avenue's lawns are: a race that begins early draws them on their own until their batches are ready. */
const lawnMaterial = once(() => registerRoadDetail(new MeshLambertMaterial(), 'grass'));

/** Materials that only appear when something happens: a brake, a blinker, a siren, lights going off. */
function materialSampler(): Object3D {
  const materials: Material[] = [
    brakeMat,
    blinkerMat,
    hazardMat,
    ...Object.values(sirenMats),
    headOffMat,
    tailOffMat,
    phaseMaterial,
    lawnMaterial(),
  ];
  const meshes = materials.map((material) => new Mesh(sampleBox(), material));
  return new Group().add(...meshes, new InstancedMesh(sampleBox(), phaseMaterial, 1));
}

/** Of what was downloaded on demand. They are compiled as they arrive, and with all the others after a change of tier. */
export const lateSamples: (() => Object3D)[] = [];

/** Each builds one part, so that a slow device can take them one at a time. */
export function warmParts(): (() => Object3D)[] {
  return [
    materialSampler,
    carLightSamples,
    ...(livery.module && switchOn('perso2') ? [livery.module.liverySamples] : []),
    blitzWarmGroup,
    effectSamples,
    ...lateSamples,
  ];
}

export function warmGroupOfParts(): Group {
  const group = new Group().add(...warmParts().map((build) => build()));
  group.position.set(0, OUT_OF_SIGHT.y, OUT_OF_SIGHT.z);
  return group;
}

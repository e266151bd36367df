/** The light that a car throws beyond its lamps: the halo behind it, the streaks on the road, and its underglow. */
import { Color, Mesh, PlaneGeometry } from 'three';
import type { BuildContext } from '@/cars/build/buildContext';
import type { BuiltCar } from '@/cars/build/builtCar';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { NEONS } from '@/cars/cosmetics/lights';
import { themeIndex } from '@/cars/effects/neonFx';
import { addLampReflection } from '@/cars/geometry/shapes/plateAndReflection';
import { tailGlowMat } from '@/cars/paint/lampMaterials';

const GLOW = { widthShare: 1.9, heightM: 1.1, behindM: 0.12, fallbackY: 0.8 } as const;
const REFLECTION_WIDTH_SHARE = 0.95;

/** In a material of its own, since each car brightens its halo as it brakes. */
export function addTailGlow({ spec, measures, body }: BuildContext): Mesh {
  const y = spec.tail.at(0)?.y ?? spec.pods?.rear.lamp?.y ?? GLOW.fallbackY;
  const glow = new Mesh(new PlaneGeometry(GLOW.widthShare * spec.width, GLOW.heightM), tailGlowMat.clone());
  glow.position.set(0, y, measures.profile.rearZ(y) + GLOW.behindM);
  body.add(glow);
  return glow;
}

export function addRoadReflection({ spec, root }: BuildContext): Mesh {
  const reflection = addLampReflection(root, REFLECTION_WIDTH_SHARE * spec.width, spec.length / 2);
  // The strips are shared with the traffic, and the car's owner will dispose what it finds here.
  reflection.geometry = reflection.geometry.clone().translate(...reflection.position.toArray());
  // They turn about the car's centre, so that one rotation keeps them on the road when the body pitches.
  reflection.position.set(0, 0, 0);
  return reflection;
}

export function neonOf(neon: string): Pick<BuiltCar, 'neonColor' | 'neonRgb' | 'neonFx'> {
  return {
    neonColor: neon === 'off' ? null : new Color(colorEntry(NEONS, neon).hex),
    neonRgb: neon === 'rgb',
    neonFx: themeIndex(neon),
  };
}

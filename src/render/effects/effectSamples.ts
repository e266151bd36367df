/** One of everything that the effects make only when it is first seen: flames, flame bits and the parts of trails. */
import { Color, Group, Mesh } from 'three';
import { once } from '@/base/loading/once';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { BoltPool } from '@/render/trails/BoltPool';
import { ghostMaterial } from '@/render/trails/GhostPool';
import { GlitchBlocks } from '@/render/trails/GlitchBlocks';
import { TrailParticles } from '@/render/trails/TrailParticles';
import { TrailRibbons } from '@/render/trails/TrailRibbons';

/**
 * For compiling their shaders ahead. They are kept for good: a program is freed with its last material, and a trail
 * is built anew whenever the car changes into its race copy.
 */
export const effectSamples = once(() => {
  const color = new Color();
  const strips = [{ cap: 2, life: 1, color }];
  const bolts = new BoltPool(1, color).mesh;
  return new Group().add(
    new ExhaustFx([{ x: 0, y: 0, z: 0, r: 0.05 }]).group,
    new TrailRibbons(strips).mesh,
    new TrailRibbons(strips, true).mesh,
    new TrailParticles({ cap: 1 }).obj,
    new TrailParticles({ cap: 1, size: 3 }).obj,
    new TrailParticles({ cap: 1, streak: true }).obj,
    new GlitchBlocks().mesh,
    new Mesh(bolts.geometry, ghostMaterial()),
    bolts,
  );
});

/** The tunnels of a terror stretch: a red glow far ahead, and one lamp that dies as the car comes near. */
import { AdditiveBlending, BoxGeometry, Group, Mesh, MeshBasicMaterial, Sprite, SpriteMaterial } from 'three';
import { clamp } from '@/base/maths';
import { radialTexture } from '@/render/textures/GradTex';
import type { LendaDirector } from '../LendaDirector';
import type { LendaFrame } from '../legendRecords';
import { lendaHash } from '../legendSchedule';
import { alwaysDrawn } from '../scenery/propKit';

const SHOWS_FROM = 0.05;
const RED = { at: [-3.2, 2.2, -150], size: 2.2, opacity: 0.35, swing: 0.2 } as const;
const LAMP = { x: 3.2, y: 9.3, firstZ: -120, passedZ: 4, againZ: -160, spread: 120, mostStep: 60 } as const;
/** Metres ahead at which it is out, and over which it goes out. */
const DIES = { at: 25, over: 60 } as const;
const GLOW = { calm: 0.5, usual: 0.6 } as const;

export class CursedTunnel {
  /** Made on first need, hidden afterwards. */
  group: Group | null = null;
  readonly red = new SpriteMaterial({
    color: 0xff1a0a,
    blending: AdditiveBlending,
    transparent: true,
    depthWrite: false,
    fog: false,
  });
  /** The fog of a stretch would swallow it before it has died. */
  readonly lampMat = new MeshBasicMaterial({ color: 0, fog: false });
  readonly lamp = alwaysDrawn(new Mesh(new BoxGeometry(0.35, 0.08, 3.4), this.lampMat));
  lampZ: number = LAMP.firstZ;
  /** The distance at which it was last seen. */
  prevD = 0;
}

/** Hidden, for its shaders to be compiled before it is seen. */
export function tunnelGroup({ tunnelFx, host }: LendaDirector): Group {
  if (tunnelFx.group) return tunnelFx.group;
  const { red, lamp } = tunnelFx;
  red.map = radialTexture(32, [
    [0, 'rgba(255, 255, 255, 1)'],
    [1, 'rgba(255, 255, 255, 0)'],
  ]);
  const glow = alwaysDrawn(new Sprite(red));
  glow.position.set(...RED.at);
  glow.scale.setScalar(RED.size);
  tunnelFx.group = new Group().add(glow, lamp);
  tunnelFx.group.visible = false;
  host.scene.add(tunnelFx.group);
  return tunnelFx.group;
}

/** `curse` is how cursed it is, from 0 to 1. */
export function cursedTunnel(lenda: LendaDirector, frame: LendaFrame, curse: number): void {
  if (curse < SHOWS_FROM) {
    hideTunnel(lenda);
    return;
  }
  const { tunnelFx, host } = lenda;
  const group = tunnelGroup(lenda);
  if (!group.visible) tunnelFx.prevD = frame.d;
  group.visible = true;
  tunnelFx.red.opacity = (RED.opacity + RED.swing * Math.sin(0.8 * frame.time)) * curse;
  moveLamp(tunnelFx, frame.d);
  shineLamp(tunnelFx, frame.time, curse, host.calm());
}

function moveLamp(tunnel: CursedTunnel, d: number): void {
  tunnel.lampZ += clamp(d - tunnel.prevD, 0, LAMP.mostStep);
  tunnel.prevD = d;
  if (tunnel.lampZ > LAMP.passedZ) tunnel.lampZ = LAMP.againZ - LAMP.spread * lendaHash(`lamp${Math.floor(d)}`);
  tunnel.lamp.position.set(LAMP.x, LAMP.y, tunnel.lampZ);
}

function shineLamp({ lampMat, lampZ }: CursedTunnel, time: number, curse: number, calm: boolean): void {
  const isOut = Math.sin(23 * time) + Math.sin(9.1 * time) > 0.6;
  const level = calm ? GLOW.calm : isOut ? 0 : GLOW.usual;
  lampMat.color.setRGB(1.2, 0.85, 0.45).multiplyScalar(level * curse * clamp((-lampZ - DIES.at) / DIES.over, 0, 1));
}

export function hideTunnel({ tunnelFx: { group } }: LendaDirector): void {
  if (group) group.visible = false;
}

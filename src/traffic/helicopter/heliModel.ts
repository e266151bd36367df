/** The police helicopter as it is drawn: one body with one material, two blurred rotors, and the blinking of its lights. */
import {
  Color,
  DoubleSide,
  Group,
  Material,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  MeshStandardMaterial,
  type Texture,
  Vector2,
  Vector3,
} from 'three';
import { once } from '@/base/loading/once';
import { ignoreForks, ignoringForks } from '@/render/bend/ignoreForks';
import { fillRect, withStops } from '@/render/textures/brush';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { heliGeometry, LAMP_AT, LIVERY_ROWS } from './heliBody';

/** Radians per second. The blades turn against their blur, as a camera sees them. */
const SPIN = { rotor: 31, blades: -44, tail: 70 } as const;
const LIVERY = { width: 256, dark: '#10141f', band: '#e8edf5', stripe: '#1b3f9a', ink: '#0b1530' } as const;
const ROTOR_BLUR = {
  size: 128,
  /** Opacity by share of the radius. */
  rings: [
    [0, 0],
    [0.18, 0.35],
    [0.7, 0.22],
    [0.93, 0.5],
    [1, 0],
  ],
  tipArc: 0.5,
  color: 0x8b95a6,
  opacity: 0.55,
} as const;
const ROTOR_ORDER = 2;

/** In each period a light is lit during these windows of seconds. */
// biome-ignore format: a table
const FLASHES = {
  barRed:  { period: 0.6, windows: [[0, 0.06], [0.1, 0.16]],   lit: 9,   dark: 0.18 },
  barBlue: { period: 0.6, windows: [[0.3, 0.36], [0.4, 0.46]], lit: 9,   dark: 0.18 },
  beacon:  { period: 1,   windows: [[0, 0.15]],                lit: 4.5, dark: 0.25 },
  strobe:  { period: 1.4, windows: [[0, 0.05], [0.14, 0.19]],  lit: 6,   dark: 0.12 },
} as const;
const CALM = { barLeast: 0.5, barSwell: 2.2, barRate: 1.3, beacon: 2.4, beaconRate: 1.6, strobe: 1.6 } as const;

const GLOW_DECLARATIONS = /* glsl */ `
attribute vec3 heliEmis;
attribute float heliBlink;
uniform vec3 uHeliBeacon;
uniform vec3 uHeliStrobe;
uniform vec2 uHeliGiro;
varying vec3 vHeliGlow;
`;

// From far away the light bar covers few pixels and the fog eats its glow, so there it burns brighter.
const GLOW_STAGE = /* glsl */ `
float heliFar = clamp( length( mvPosition.xyz ) / 50.0, 1.0, 4.0 );
vHeliGlow = heliEmis * (
  heliBlink > 3.5 ? vec3( uHeliGiro.y * heliFar ) :
  heliBlink > 2.5 ? vec3( uHeliGiro.x * heliFar ) :
  heliBlink > 1.5 ? uHeliStrobe :
  heliBlink > 0.5 ? uHeliBeacon : vec3( 1.0 )
);
$&`;

function liveryTexture(): Texture {
  const { width } = LIVERY;
  const [canvas, context] = makeCanvas(width, LIVERY_ROWS.all);
  const painted = LIVERY_ROWS.all - LIVERY_ROWS.white;
  fillRect(context, '#fff', 0, 0, width, LIVERY_ROWS.all);
  fillRect(context, LIVERY.dark, 0, 0, width, painted);
  fillRect(context, LIVERY.band, 0, 14, width, 36);
  fillRect(context, LIVERY.stripe, 0, 44, width, 6);
  context.fillStyle = LIVERY.ink;
  context.font = 'bold 30px Arial, sans-serif';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.fillText('POLÍCIA', width / 2, painted / 2);
  return atlasTexture(canvas);
}

function rotorTexture(): Texture {
  const { size, rings, tipArc } = ROTOR_BLUR;
  const [canvas, context] = makeCanvas(size, size);
  const centre = size / 2;
  const blur = context.createRadialGradient(centre, centre, 4, centre, centre, centre);
  const stops = rings.map(([at, alpha]) => [at, `rgba(255,255,255,${alpha})`] as const);
  fillRect(context, withStops(blur, stops), 0, 0, size, size);
  context.strokeStyle = 'rgba(255,255,255,0.18)';
  context.lineWidth = 2;
  for (let blade = 0; blade < 4; blade++) {
    const angle = (blade * Math.PI) / 2;
    context.beginPath();
    context.arc(centre, centre, centre - 2, angle, angle + tipArc);
    context.stroke();
  }
  return atlasTexture(canvas);
}

function heliBodyMaterial(livery: Texture, beacon: Color, strobe: Color, giro: Vector2): Material {
  const finish = { roughness: 0.4, metalness: 0.2 };
  const material = new MeshStandardMaterial({ ...finish, vertexColors: true, map: livery, emissiveMap: livery });
  material.emissive.set(0xffffff);
  material.customProgramCacheKey = () => 'heli-body3';
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    ignoreForks(shader);
    shader.uniforms.uHeliBeacon = { value: beacon };
    shader.uniforms.uHeliStrobe = { value: strobe };
    shader.uniforms.uHeliGiro = { value: giro };
    shader.vertexShader = GLOW_DECLARATIONS + shader.vertexShader.replace('#include <fog_vertex>', GLOW_STAGE);
    shader.fragmentShader = `varying vec3 vHeliGlow;\n${shader.fragmentShader}`.replace(
      '#include <emissivemap_fragment>',
      'totalEmissiveRadiance = vHeliGlow;\n$&',
    );
  };
  return material;
}

/** Shared by every helicopter, so that they all blink in step for three uniform writes. */
export const heliMaterials = once(() => {
  const beacon = new Color(4, 0.25, 0.2);
  const strobe = new Color(4, 4, 4);
  /** The red and the blue half of the light bar. */
  const giro = new Vector2(1, 0);
  const { color, opacity } = ROTOR_BLUR;
  const disc = new MeshBasicMaterial({
    map: rotorTexture(),
    color,
    opacity,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
  });
  return {
    beacon,
    strobe,
    giro,
    body: heliBodyMaterial(liveryTexture(), beacon, strobe, giro),
    disc: ignoringForks(disc),
    blade: ignoringForks(new MeshLambertMaterial({ color: 0x0d0f14 })),
  };
});

export interface HeliModel {
  /** Takes the place and the yaw; `body` inside it takes pitch and roll. */
  root: Group;
  body: Group;
  rotor: Mesh;
  /** The blades, which the lite model lacks, and the tail rotor: not worth drawing from far away. */
  detail: Group;
  blades: Mesh | null;
  tailRotor: Mesh;
  /** The searchlight's place on the body. */
  lampAt: Vector3;
}

/** The model owns no geometry and no material, so there is nothing to dispose. */
export function buildHeliModel(lite: boolean): HeliModel {
  const geometry = heliGeometry(lite);
  const materials = heliMaterials();
  const rotor = new Mesh(geometry.disc, materials.disc).translateY(0.42);
  const blades = lite ? null : new Mesh(geometry.blades, materials.blade).translateY(0.4);
  const tailRotor = new Mesh(geometry.tail, materials.disc);
  tailRotor.position.set(0.16, 0.05, 7.05);
  rotor.renderOrder = tailRotor.renderOrder = ROTOR_ORDER;

  const detail = new Group().add(tailRotor);
  if (blades) detail.add(blades);
  const body = new Group().add(new Mesh(geometry.body, materials.body), rotor, detail);
  const root = new Group().add(body);
  root.name = 'heli';
  // The bend draws it far from where the library believes it to be.
  root.traverse((object) => {
    object.frustumCulled = false;
  });
  return { root, body, rotor, detail, blades, tailRotor, lampAt: new Vector3(...LAMP_AT) };
}

function flashLevel({ period, windows, lit, dark }: (typeof FLASHES)[keyof typeof FLASHES], time: number): number {
  const moment = time % period;
  for (const window of windows) if (moment >= window[0] && moment < window[1]) return lit;
  return dark;
}

export function spinRotors({ rotor, tailRotor, blades }: HeliModel, dt: number): void {
  rotor.rotation.y += SPIN.rotor * dt;
  tailRotor.rotation.x += SPIN.tail * dt;
  if (blades) blades.rotation.y += SPIN.blades * dt;
}

/** Sets the lights of every helicopter. With `smooth` the bar swells instead of flashing; with `calm` nothing flashes. */
export function heliLightBar(time: number, calm: boolean, smooth = calm): void {
  const { giro, beacon, strobe } = heliMaterials();
  const red = 0.5 + 0.5 * Math.sin(CALM.barRate * time);
  if (smooth) giro.set(CALM.barLeast + CALM.barSwell * red, CALM.barLeast + CALM.barSwell * (1 - red));
  else giro.set(flashLevel(FLASHES.barRed, time), flashLevel(FLASHES.barBlue, time));

  if (calm) beacon.setRGB(CALM.beacon * (0.75 + 0.25 * Math.sin(CALM.beaconRate * time)), 0.15, 0.12);
  else beacon.setRGB(1, 0.06, 0.05).multiplyScalar(flashLevel(FLASHES.beacon, time));
  strobe.setScalar(calm ? CALM.strobe : flashLevel(FLASHES.strobe, time));
}

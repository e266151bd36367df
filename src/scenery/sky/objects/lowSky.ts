/**
 * The plain night of low quality in one draw: dome, ground, moon and stars as a single mesh coloured per vertex. The
 * ordinary objects come back whenever the sky has more to show.
 */
import { BufferGeometry, Color, Float32BufferAttribute, MathUtils, Mesh, Object3D, Triangle, Vector3 } from 'three';
import type { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { skyColorAt } from '@/scenery/sky/skyColors';
import { SKY_LAYOUT } from '@/scenery/sky/skyTuning';
import { asBackdrop, type SkyMesh, starBrightness } from './skyObjects';
import { GLOW_STOPS } from './skyTextures';

/** The moon is a fan whose rings repeat the stops of its sprite. */
const LOW_MOON_RINGS = GLOW_STOPS.moon;
const LOW_MOON_SEGMENTS = 20;
const GROUND_VERTICES = SKY_LAYOUT.ground.sides + 2;
const MOON_VERTICES = 1 + (LOW_MOON_RINGS.length - 1) * LOW_MOON_SEGMENTS;
const GROUND_FOG = 0.85;

/** A star is a quad of about two pixels, on a screen of this field of view. */
const SCREEN = { fovDeg: 56, fallbackHeightPx: 400, rebuildAtChange: 0.15 } as const;
/** What the colours are painted from. The fog colour comes first: it changes most, and repaints least. */
const SNAPSHOT = { size: 19, fogEnd: 3 } as const;
const LOW_SKY_TOLERANCE = 0.0001;

export class LowSky {
  readonly mesh: SkyMesh;
  screenHeightPx: number = SCREEN.fallbackHeightPx;
  /** The screen height and the moon size that the geometry was built for; 0 before its first use. */
  lowH = 0;
  builtMoonScale = 0;
  /** The index at which the star quads begin. */
  lowBase = 0;
  /** What the sky is now, and what it was when last painted. */
  readonly lowNow = new Float64Array(SNAPSHOT.size);
  readonly lowLast = new Float64Array(SNAPSHOT.size);

  constructor({ skyMesh, group }: SkyEnvironment) {
    this.mesh = asBackdrop(new Mesh(new BufferGeometry(), skyMesh.material));
    this.mesh.visible = false;
    group.add(this.mesh);
    if (typeof window === 'undefined') return;
    const measure = () => {
      this.screenHeightPx = window.innerHeight > 0 ? window.innerHeight : SCREEN.fallbackHeightPx;
    };
    window.addEventListener('resize', measure);
    measure();
  }
}

/** Triangles that all turn their back on the origin, as the dome's material wants. */
class Surface {
  readonly points: Vector3[] = [];
  readonly index: number[] = [];

  triangle(a: number, b: number, c: number, facing: Vector3): void {
    const normal = Triangle.getNormal(this.points[a], this.points[b], this.points[c], new Vector3());
    if (normal.dot(facing) >= 0) this.index.push(a, b, c);
    else this.index.push(a, c, b);
  }
}

/** The direction to a point of the sky, and the two that span the picture there. */
function frameAt(point: Vector3) {
  const facing = point.clone().normalize();
  const right = facing.clone().cross(Object3D.DEFAULT_UP).normalize();
  const up = right.clone().cross(facing);
  return { facing, offset: (x: number, y: number) => point.clone().addScaledVector(right, x).addScaledVector(up, y) };
}

function addDome(surface: Surface, dome: BufferGeometry): void {
  const { position } = dome.attributes;
  for (let i = 0; i < position.count; i++) surface.points.push(new Vector3().fromBufferAttribute(position, i));
  surface.index.push(...(dome.index?.array ?? []));
}

function addGround(surface: Surface): void {
  const { radius, y, sides } = SKY_LAYOUT.ground;
  const down = new Vector3(0, -1, 0);
  const centre = surface.points.push(new Vector3(0, y, 0)) - 1;
  for (let side = 0; side <= sides; side++) {
    const rim =
      surface.points.push(new Vector3().setFromCylindricalCoords(radius, (2 * Math.PI * side) / sides, y)) - 1;
    if (side > 0) surface.triangle(centre, rim - 1, rim, down);
  }
}

function addMoon(surface: Surface, at: Vector3, size: number): void {
  const { facing, offset } = frameAt(at);
  const centre = surface.points.push(at.clone()) - 1;
  const vertex = (ring: number, step: number) =>
    ring === 0 ? centre : centre + 1 + (ring - 1) * LOW_MOON_SEGMENTS + (step % LOW_MOON_SEGMENTS);
  for (let ring = 1; ring < LOW_MOON_RINGS.length; ring++) {
    const radius = (LOW_MOON_RINGS[ring][0] * size) / 2;
    for (let step = 0; step < LOW_MOON_SEGMENTS; step++) {
      const angle = (2 * Math.PI * step) / LOW_MOON_SEGMENTS;
      surface.points.push(offset(radius * Math.cos(angle), radius * Math.sin(angle)));
    }
    for (let step = 0; step < LOW_MOON_SEGMENTS; step++) {
      surface.triangle(vertex(ring - 1, step), vertex(ring, step), vertex(ring, step + 1), facing);
      if (ring > 1)
        surface.triangle(vertex(ring - 1, step), vertex(ring, step + 1), vertex(ring - 1, step + 1), facing);
    }
  }
}

function addStars(surface: Surface, stars: BufferGeometry, screenHeightPx: number): void {
  const { position } = stars.attributes;
  const half = Math.tan(MathUtils.degToRad(SCREEN.fovDeg / screenHeightPx)) * SKY_LAYOUT.starRadius;
  for (let i = 0; i < position.count; i++) {
    const { facing, offset } = frameAt(new Vector3().fromBufferAttribute(position, i));
    const first = surface.points.length;
    surface.points.push(offset(-half, -half), offset(half, -half), offset(half, half), offset(-half, half));
    surface.triangle(first, first + 1, first + 2, facing);
    surface.triangle(first, first + 2, first + 3, facing);
  }
}

function buildLowSky({ skyMesh, moonSprite, starsPts }: SkyEnvironment, low: LowSky): void {
  const surface = new Surface();
  addDome(surface, skyMesh.geometry);
  addGround(surface);
  addMoon(surface, moonSprite.position, moonSprite.scale.x);
  low.lowBase = surface.index.length;
  addStars(surface, starsPts.geometry, low.screenHeightPx);

  low.mesh.geometry.dispose();
  low.mesh.geometry = new BufferGeometry()
    .setFromPoints(surface.points)
    .setAttribute('color', new Float32BufferAttribute(3 * surface.points.length, 3))
    .setIndex(surface.index);
  low.lowH = low.screenHeightPx;
  low.builtMoonScale = moonSprite.scale.x;
  low.lowLast.fill(Infinity);
}

function takeSnapshot({ fog, colors, weather, starsPts, moonSprite }: SkyEnvironment, now: Float64Array): void {
  fog.color.toArray(now, 0);
  colors.top.toArray(now, 3);
  colors.horizon.toArray(now, 6);
  starsPts.material.color.toArray(now, 9);
  moonSprite.material.color.toArray(now, 12);
  now[15] = weather.overcast;
  now[16] = weather.flash;
  now[17] = starsPts.material.opacity;
  now[18] = moonSprite.material.opacity;
}

function changedSincePaint({ lowNow, lowLast }: LowSky, from: number, to: number): boolean {
  for (let i = from; i < to; i++) if (Math.abs(lowNow[i] - lowLast[i]) > LOW_SKY_TOLERANCE) return true;
  return false;
}

const shade = new Color();
const light = new Color();

function fillVertices(low: LowSky, first: number, count: number, { r, g, b }: Color): void {
  const { color } = low.mesh.geometry.attributes;
  for (let i = first; i < first + count; i++) color.setXYZ(i, r, g, b);
}

/** The sky with `light` laid over it. Low quality draws straight to the screen, where sprites blend in sRGB. */
function litSkyAt(env: SkyEnvironment, height: number, opacity: number): Color {
  return skyColorAt(env, height, shade).convertLinearToSRGB().lerp(light, opacity).convertSRGBToLinear();
}

/** Every point shines over the sky behind it: over one colour, the halo would be a disc before the horizon's glow. */
function paintMoon(env: SkyEnvironment, low: LowSky, first: number): void {
  const { position: centre, material } = env.moonSprite;
  const { position } = low.mesh.geometry.attributes;
  const distance = centre.length();
  const { r, g, b } = material.color;
  light.setRGB(Math.min(1, r), Math.min(1, g), Math.min(1, b)).convertLinearToSRGB();
  for (let point = 0; point < MOON_VERTICES; point++) {
    const glow = LOW_MOON_RINGS[Math.ceil(point / LOW_MOON_SEGMENTS)][1];
    const height = position.getY(first + point) / distance;
    fillVertices(low, first + point, 1, litSkyAt(env, height, glow * material.opacity));
  }
}

function paintStars(env: SkyEnvironment, low: LowSky, first: number): void {
  const { geometry, material } = env.starsPts;
  const { position } = geometry.attributes;
  light.copy(material.color).convertLinearToSRGB();
  for (let star = 0; star < position.count; star++) {
    const height = position.getY(star) / SKY_LAYOUT.starRadius;
    fillVertices(low, first + 4 * star, 4, litSkyAt(env, height, material.opacity * starBrightness(star)));
  }
}

function lowPaint(env: SkyEnvironment, low: LowSky): void {
  takeSnapshot(env, low.lowNow);
  const moreThanFog = changedSincePaint(low, SNAPSHOT.fogEnd, SNAPSHOT.size);
  if (!moreThanFog && !changedSincePaint(low, 0, SNAPSHOT.fogEnd)) return;
  low.lowLast.set(low.lowNow);

  const { color } = low.mesh.geometry.attributes;
  const domeColors = env.skyMesh.geometry.attributes.color;
  color.array.set(domeColors.array);
  // It goes on from fields and water that the same fog has swallowed.
  shade.setHex(SKY_LAYOUT.ground.color).lerp(env.fog.color, GROUND_FOG);
  fillVertices(low, domeColors.count, GROUND_VERTICES, shade);
  if (moreThanFog) {
    paintMoon(env, low, domeColors.count + GROUND_VERTICES);
    paintStars(env, low, domeColors.count + GROUND_VERTICES + MOON_VERTICES);
  }
  color.needsUpdate = true;
}

/** Without a night theme there are no shooting stars, bright stars or drawn moon either. */
function plainSky({ night, bioCfg, skyFx, bioFx, lenda }: SkyEnvironment): boolean {
  return !night && !bioCfg && !skyFx.busy && !bioFx.busy && !lenda.lendaHide && lenda.lendaTint === 0;
}

/** Shows the merged sky or the ordinary one, and keeps the merged one up to date while it shows. */
export function syncLowSky(env: SkyEnvironment, low: LowSky): void {
  const plain = plainSky(env);
  low.mesh.visible = plain;
  env.skyFull.visible = !plain;
  if (!plain) return;
  const resized = Math.abs(low.screenHeightPx - low.lowH) > SCREEN.rebuildAtChange * low.lowH;
  if (resized || env.moonSprite.scale.x !== low.builtMoonScale) buildLowSky(env, low);
  low.mesh.geometry.setDrawRange(0, low.lowBase + 6 * env.starsPts.geometry.drawRange.count);
  lowPaint(env, low);
}

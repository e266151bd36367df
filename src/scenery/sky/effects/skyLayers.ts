/** The effects that only hang in the sky and fade: nebulae, the milky way, aurora, constellations, moon and beacon. */
import {
  BufferGeometry,
  CylinderGeometry,
  LineSegments,
  type Material,
  Mesh,
  Points,
  Sprite,
  type SpriteMaterial,
  Vector3,
} from 'three';
import type { Random } from '@/base/seededGenerators';
import { CONSTELLATIONS, constellationStars, skyDir } from '@/scenery/sky/objects/skyShapes';
import {
  beaconTexture,
  milkyTexture,
  moonDiscTexture,
  nebulaTexture,
  softDotTexture,
} from '@/scenery/sky/objects/skyTextures';
import type { NightSky } from '@/scenery/sky/skyThemes';
import { PLAIN_NIGHT, SKY_LAYOUT } from '@/scenery/sky/skyTuning';
import { auroraMaterial, glowBand, glowLines, glowPoints, glowSprite, solidSprite } from './skyMaterials';

/** One object of a night's effects. */
export interface SkyLayer {
  object:
    | Mesh<BufferGeometry, Material>
    | Points<BufferGeometry, Material>
    | LineSegments<BufferGeometry, Material>
    | Sprite;
  order: number;
  /** Its strength when fully faded in. Without one, `animate` looks after the opacity. */
  strength?: number;
  /** `fade` runs from 0 to 1 as the night's effects come in. */
  animate?(seconds: number, dt: number, fade: number): void;
}

/** What a night's effects are built for. */
export interface SkyConditions {
  /**
   * Builds cheaper layers, with fewer stars, segments and ribbons.
   */
  low: boolean;
  /** Nothing may move. */
  calm: boolean;
  /** Nothing may flash. */
  photo: boolean;
  /**
   * Layers draw from it one after another, so an extra draw in one changes what later ones get
   * from the same generator.
   */
  random: Random;
}

/** Back to front; the dome is at -10. */
export const SKY_ORDER = { clouds: -9, curtains: -8, figures: -7, bodies: -6, airborne: -5 } as const;

const NEBULA = {
  strength: 0.55,
  distance: 740,
  clouds: [
    { azimuth: -18, elevation: 20, width: 930, height: 620 },
    { azimuth: 30, elevation: 13, width: 690, height: 460 },
  ],
} as const;
/**
 * The arc is centred on pi, which is the -z direction in three.js cylinder coordinates. The stars
 * lie 7 m inside the band.
 */
const MILKY_WAY = {
  radius: 735,
  height: 300,
  from: 0.68 * Math.PI,
  arc: 0.64 * Math.PI,
  tilt: [0.32, 0, -0.42, 'YXZ'],
  stars: { radius: 728, spread: 110, color: 0xe4ecff, strength: 0.85, lowShare: 0.4 },
} as const;
const AURORA_HEIGHT = 300;
const AURORA_RIBBONS = [
  { radius: 760, arc: 0.8 * Math.PI, turn: 0, y: 150, seed: 0, strength: 0.85 },
  { radius: 735, arc: 0.65 * Math.PI, turn: 0.35, y: 175, seed: 3.7, strength: 0.6 },
] as const;
const FIGURE_LINES = { color: 0x9fb4ff, strength: 0.22 } as const;
const BEACON = { azimuth: 14, elevation: 21, distance: 740, size: 64 } as const;
/** The drawn moon hangs just in front of its halo. */
const MOON_DISC_NEARER = 0.985;

/**
 * The position is copied, so the caller's vector stays its own.
 */
function sprite(material: SpriteMaterial, at: Vector3, width: number, height = width): Sprite {
  const made = new Sprite(material);
  made.position.copy(at);
  made.scale.set(width, height, 1);
  return made;
}

function nebulaLayers({ nebula }: NightSky): SkyLayer[] {
  if (!nebula) return [];
  // Both clouds share this material, and so also its opacity; they can't be faded apart.
  const material = glowSprite(nebula.color, nebulaTexture());
  return NEBULA.clouds.map(({ azimuth, elevation, width, height }) => ({
    object: sprite(material, skyDir(azimuth, elevation, NEBULA.distance), width, height),
    order: SKY_ORDER.clouds,
    strength: NEBULA.strength * nebula.k,
  }));
}

function milkyStarLayer(count: number, color: number, { low, random }: SkyConditions): SkyLayer {
  const { radius, spread, strength, lowShare } = MILKY_WAY.stars;
  const stars = Array.from({ length: Math.round(count * (low ? lowShare : 1)) }, () => {
    const angle = MILKY_WAY.from + MILKY_WAY.arc * random();
    // Three draws added together give a bell-shaped spread: stars gather along the middle of the
    // band, thin out to both sides, and stay within 165 m of it.
    const height = (random() + random() + random() - 1.5) * spread;
    // These coordinates measure the angle as `CylinderGeometry` does, so the same `from` and `arc`
    // put the stars over the band.
    return new Vector3().setFromCylindricalCoords(radius, angle, height);
  });
  const object = new Points(new BufferGeometry().setFromPoints(stars), glowPoints(color, low ? 1.3 : 1.15, null));
  return { object, order: SKY_ORDER.curtains, strength };
}

function milkyLayers({ milky, milkyStars, stars }: NightSky, conditions: SkyConditions): SkyLayer[] {
  if (!milky) return [];
  const { low } = conditions;
  const { radius, height, from, arc, tilt } = MILKY_WAY;
  // One height segment and no caps: only the curved strip is wanted.
  const band = new CylinderGeometry(radius, radius, height, low ? 24 : 48, 1, true, from, arc);
  const object = new Mesh(band, glowBand(milky.tint, milkyTexture(low)));
  const layers: SkyLayer[] = [{ object, order: SKY_ORDER.clouds, strength: Math.min(1, milky.k) }];
  if (milkyStars) layers.push(milkyStarLayer(milkyStars, stars ?? MILKY_WAY.stars.color, conditions));
  // Band and stars get the same tilt. Turning just one would slide the stars off the band.
  for (const layer of layers) layer.object.rotation.set(...tilt);
  return layers;
}

function auroraLayers({ aurora }: NightSky, { low, calm }: SkyConditions): SkyLayer[] {
  if (!aurora) return [];
  // Low quality keeps the first ribbon only. Each is centred on -z and then shifted by `turn`; the
  // height is baked into the geometry, so the mesh itself stays at the origin.
  return AURORA_RIBBONS.slice(0, low ? 1 : 2).map(({ radius, arc, turn, y, seed, strength }) => {
    const ribbon = new CylinderGeometry(
      radius,
      radius,
      AURORA_HEIGHT,
      low ? 32 : 64,
      1,
      true,
      Math.PI - arc / 2 + turn,
      arc,
    );
    // Each ribbon has its own material, since seed and strength differ. `uK` starts at 0, so
    // nothing shows until the strength is written to it.
    const material = auroraMaterial(aurora.a, aurora.b, seed);
    return {
      object: new Mesh(ribbon.translate(0, y, 0), material),
      order: SKY_ORDER.curtains,
      strength: strength * aurora.k,
      animate(seconds) {
        // When calm the clock stays at 0, which freezes the curtain but leaves it visible.
        if (!calm) material.uniforms.uT.value = seconds;
      },
    };
  });
}

function constellationLayers({ constellations, stars }: NightSky, { low }: SkyConditions): SkyLayer[] {
  if (!constellations) return [];
  const figures = CONSTELLATIONS.map(constellationStars);
  // Star numbers in `lines` count within their own figure, so they are looked up there before
  // everything is flattened. `LineSegments` then joins the points in pairs: first to second, third
  // to fourth. An odd number of entries in one figure would mispair all that follow.
  const lineEnds = CONSTELLATIONS.flatMap(({ lines }, figure) => lines.flat().map((star) => figures[figure][star]));
  const dots = glowPoints(stars ?? PLAIN_NIGHT.brightStars, low ? 4 : 5, softDotTexture());
  const points = new Points(new BufferGeometry().setFromPoints(figures.flat()), dots);
  const lines = new LineSegments(new BufferGeometry().setFromPoints(lineEnds), glowLines(FIGURE_LINES.color));
  return [
    { object: points, order: SKY_ORDER.figures, strength: 1 },
    { object: lines, order: SKY_ORDER.figures, strength: FIGURE_LINES.strength },
  ];
}

function moonDiscLayers({ moonDisc }: NightSky): SkyLayer[] {
  if (!moonDisc) return [];
  // Scaling a fresh vector keeps the direction and leaves the shared layout untouched.
  const at = new Vector3(...SKY_LAYOUT.moonAt).multiplyScalar(MOON_DISC_NEARER);
  // The disc doesn't use the additive glow material, which could only brighten the halo and never
  // draw a darker part over it.
  const object = sprite(solidSprite(moonDisc.tint, moonDiscTexture(moonDisc.phase)), at, moonDisc.size);
  return [{ object, order: SKY_ORDER.bodies, strength: 1 }];
}

function beaconLayers({ beacon }: NightSky): SkyLayer[] {
  // Compared with `undefined` because the beacon is a colour number, and 0 is a valid colour.
  if (beacon === undefined) return [];
  const { azimuth, elevation, distance, size } = BEACON;
  const object = sprite(glowSprite(beacon, beaconTexture()), skyDir(azimuth, elevation, distance), size);
  return [{ object, order: SKY_ORDER.bodies, strength: 1 }];
}

export function hangingLayers(night: NightSky, conditions: SkyConditions): SkyLayer[] {
  // Each maker returns an empty list when the night lacks its effect, so a night with none of them
  // gives an empty list here too.
  const makers = [nebulaLayers, milkyLayers, auroraLayers, constellationLayers, moonDiscLayers, beaconLayers];
  return makers.flatMap((make) => make(night, conditions));
}

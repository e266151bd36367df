/** A strip of lava along each edge of the road, with embers that rise from it. */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  CanvasTexture,
  DynamicDrawUsage,
  Group,
  Mesh,
  MeshBasicMaterial,
  PlaneGeometry,
  Points,
  PointsMaterial,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { randRange } from '@/base/maths';
import { markRange } from '@/render/effects/particles';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { a11yState } from '@/shell/a11y/a11yState';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { drawnCount, softDot } from './fxLook';

/** Metres. The strip moves on by whole blocks, and its picture by as much, so that the lava lies still on the road. */
const STRIP = { blockM: 48, blocks: 7, widthM: 1.7, besideM: 0.7, y: 0.05, tileM: 20 } as const;
/**
 * Seven blocks of 48 m make 336 m. At the start of a block the strip spans z from -288 to 48, and
 * just before the next one it has slid to nearly -240 to 96, so neither end comes near the player
 * at z = 0.
 */
const STRIP_M = STRIP.blockM * STRIP.blocks;
const FLOW_PER_S = 0.02;
const GLOW = { color: [1.5, 1.15, 0.9], pulse: 0.12, rate: 1.6 } as const;

const EMBERS = {
  count: 180,
  fewest: 20,
  size: 0.32,
  color: [2.4, 0.95, 0.25],
  besideM: 1.5,
  far: -140,
  near: 6,
  behind: 10,
  highestM: 4.5,
  rise: [0.8, 2.6],
  drift: 0.4,
  calmSpeed: 0.4,
  opacity: { usual: 0.9, soft: 0.5 },
} as const;

const PICTURE = { width: 64, height: 256, blobs: 46, cracks: 10, crackSteps: 5 } as const;

/**
 * The picture repeats along the strip, so a blob must match across its two ends. With y = 250 and
 * a radius of 20 it spills 14 pixels past the bottom; the copy shifted by -256 is centred on -6
 * and fills those 14 rows at the top.
 */
function paintBlob(context: CanvasRenderingContext2D): void {
  const [x, y, radius] = [randRange(0, PICTURE.width), randRange(0, PICTURE.height), randRange(6, 22)];
  // What leaves the picture at one end comes in at the other.
  for (const shift of [-PICTURE.height, 0, PICTURE.height]) {
    const glow = context.createRadialGradient(x, y + shift, 0, x, y + shift, radius);
    glow.addColorStop(0, 'rgba(255,236,120,0.95)');
    glow.addColorStop(0.35, 'rgba(255,140,20,0.85)');
    glow.addColorStop(1, 'rgba(160,20,0,0)');
    context.fillStyle = glow;
    context.fillRect(x - radius, y + shift - radius, 2 * radius, 2 * radius);
  }
}

/**
 * Relies on the line width and colour that lavaTexture sets beforehand. Each step goes 6 to 22
 * pixels down, so a crack runs along the road: five steps make 30 to 110 pixels, about 2.3 to 8.6
 * m where 256 pixels cover 20 m.
 */
function paintCrack(context: CanvasRenderingContext2D): void {
  let [x, y] = [randRange(0, PICTURE.width), randRange(0, PICTURE.height)];
  context.beginPath();
  context.moveTo(x, y);
  for (let step = 0; step < PICTURE.crackSteps; step++) {
    x += randRange(-10, 10);
    y += randRange(6, 22);
    context.lineTo(x, y);
  }
  context.stroke();
}

function lavaTexture(): CanvasTexture {
  const [canvas, context] = makeCanvas(PICTURE.width, PICTURE.height);
  context.fillStyle = '#5a0c00';
  context.fillRect(0, 0, PICTURE.width, PICTURE.height);
  for (let blob = 0; blob < PICTURE.blobs; blob++) paintBlob(context);
  context.lineWidth = 2;
  context.strokeStyle = 'rgba(30,4,0,0.7)';
  for (let crack = 0; crack < PICTURE.cracks; crack++) paintCrack(context);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.wrapS = texture.wrapT = RepeatWrapping;
  // 336 / 20 gives 16.8 repeats along the strip and one across it. Both directions have to wrap,
  // because layStrip shifts the picture in both.
  texture.repeat.set(1, STRIP_M / STRIP.tileM);
  return texture;
}

function stripGeometry(): BufferGeometry {
  // Once turned flat, the top of each plane points to -z, so the picture's v grows ahead, which
  // layStrip counts on. The inner edge lies at 0.7 - 0.85 = -0.15 m from the road's edge, a slight
  // overlap that leaves no gap.
  const sides = [-1, 1].map((side) =>
    new PlaneGeometry(STRIP.widthM, STRIP_M, 1, STRIP.blocks)
      .rotateX(-Math.PI / 2)
      .translate(side * (ROAD_HALF_WIDTH + STRIP.besideM), 0, 0),
  );
  return mergeGeometries(sides);
}

export class LavaRoad {
  readonly group = new Group();
  private readonly strip: Mesh<BufferGeometry, MeshBasicMaterial>;
  private readonly lava = lavaTexture();
  private readonly embers: Points<BufferGeometry, PointsMaterial>;
  private readonly places = new BufferAttribute(new Float32Array(EMBERS.count * 3), 3).setUsage(DynamicDrawUsage);
  private readonly rises = new Float32Array(EMBERS.count);
  private readonly drifts = new Float32Array(EMBERS.count);
  private t = 0;

  constructor() {
    // The negative offset pulls the strip towards the camera in the depth test, so that it does
    // not flicker against ground at almost the same height.
    const surface = new MeshBasicMaterial({
      map: this.lava,
      toneMapped: false,
      polygonOffset: true,
      polygonOffsetFactor: -2,
      polygonOffsetUnits: -2,
    });
    this.strip = new Mesh(stripGeometry(), surface);
    this.strip.position.y = STRIP.y;
    this.strip.renderOrder = -1;
    this.strip.frustumCulled = false;

    const spark = new PointsMaterial({
      map: softDot(),
      size: EMBERS.size,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
      toneMapped: false,
    });
    spark.color.setRGB(...EMBERS.color);
    this.embers = new Points(new BufferGeometry().setAttribute('position', this.places), spark);
    // The bounding sphere is worked out once from the positions and would not follow the embers as
    // they move.
    this.embers.frustumCulled = false;
    // Starting heights of up to 4 m spread the first embers out as if they had been rising for a
    // while; later ones start at 0.
    for (let i = 0; i < EMBERS.count; i++) this.spawn(i, randRange(0, 4));

    this.group.name = 'live-lava';
    this.group.add(this.strip, this.embers);
    this.update(0, 0, 0);
  }

  private spawn(i: number, y: number): void {
    const side = Math.random() < 0.5 ? -1 : 1;
    const x = side * (ROAD_HALF_WIDTH + randRange(0, EMBERS.besideM));
    this.places.setXYZ(i, x, y, randRange(EMBERS.far, EMBERS.near));
    this.rises[i] = randRange(EMBERS.rise[0], EMBERS.rise[1]);
    this.drifts[i] = randRange(-EMBERS.drift, EMBERS.drift);
  }

  /** `worldM` is the place on the road that the world is streamed for. */
  update(dt: number, delta: number, worldM: number): void {
    this.t += dt;
    this.layStrip(worldM);
    this.stirEmbers(dt, delta);
  }

  private layStrip(worldM: number): void {
    const { strip, lava, t } = this;
    const passedM = Math.floor(worldM / STRIP.blockM) * STRIP.blockM;
    // For worldM = 100, passedM is 96 and z is 4 + 48 - 168 = -116. At 144 the strip springs back
    // from almost -72 to -120, and the offset below moves on by 48 / 20 = 2.4 repeats, which hides
    // the spring.
    strip.position.z = worldM - passedM + STRIP.blockM - STRIP_M / 2;
    // Reduced motion stops only the sideways flow. The shift along the road has to stay, or the
    // picture would jump at every new block.
    lava.offset.set(a11yState.reduceMotion ? 0 : (FLOW_PER_S * t) % 1, (passedM / STRIP.tileM) % 1);
    const isStill = a11yState.photo || a11yState.reduceMotion;
    // The sine swings red between 1.32 and 1.68 in about 3.9 seconds.
    const glow = isStill ? 1 : 1 + GLOW.pulse * Math.sin(GLOW.rate * t);
    strip.material.color.setRGB(GLOW.color[0] * glow, GLOW.color[1] * glow, GLOW.color[2] * glow);
  }

  private stirEmbers(dt: number, delta: number): void {
    const { places, rises, drifts, embers } = this;
    const { array } = places;
    // At the lowest settings with reduced motion the density is 0.3 * 0.5 * 0.6 = 0.09, which
    // would leave 16 embers, so the floor of 20 applies. Those beyond the count keep their places
    // until they are drawn again.
    const drawn = drawnCount(EMBERS.count, EMBERS.fewest);
    const moves = dt * (a11yState.reduceMotion ? EMBERS.calmSpeed : 1);
    for (let i = 0; i < drawn; i++) {
      const at = i * 3;
      array[at] += drifts[i] * moves;
      array[at + 1] += rises[i] * moves;
      // Not slowed by reduced motion: this is the player's own driving, and the embers have to
      // pass with the road.
      array[at + 2] += delta;
      if (array[at + 1] > EMBERS.highestM || array[at + 2] > EMBERS.behind) this.spawn(i, 0);
    }
    markRange(places, 0, drawn * 3);
    embers.geometry.setDrawRange(0, drawn);
    embers.material.opacity = a11yState.photo ? EMBERS.opacity.soft : EMBERS.opacity.usual;
  }
}

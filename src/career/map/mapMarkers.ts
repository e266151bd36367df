/** The fases' markers on the road, the gates between the chapters, and the stars above. */
import {
  BufferGeometry,
  Color,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  InstancedMesh,
  type Material,
  Matrix4,
  MeshBasicMaterial,
  PlaneGeometry,
  Points,
  PointsMaterial,
  Quaternion,
  TorusGeometry,
  Vector3,
} from 'three';
import { seededXorshift } from '@/base/seededGenerators';
import { radialTexture } from '@/render/textures/GradTex';
import type { CarreiraMap3d, CarreiraMapNode, NodeState } from './CarreiraMap3d';
import { addMerged, asPainted, glow, OVER_ROAD } from './meshes/mapObjects';
import { PieceBuilder } from './meshes/meshBuilders';
import { ang } from './roadCurve';

const STATE_COLOURS: Readonly<Record<NodeState, number>> = {
  done: 0x8b3dff,
  cur: 0xb690ff,
  open: 0x9aa0aa,
  lock: 0x23262b,
};
/**
 * The factor darkens only the plinth of a locked boss; the beam above it keeps the full red.
 */
const BOSS = { colour: 0xe3262f, lockedK: 0.35 } as const;

/**
 * A current boss takes the boss factor alone, not the product of both. A locked boss is 1.35 wide
 * and 1.35 × 0.7 = 0.945 high.
 */
const PLINTH = { boss: 1.35, current: 1.12, lockedHeight: 0.7 } as const;
const HALO = { current: 13, usual: 9, y: 0.07, doneK: 0.55, none: 0.001 } as const;
/**
 * This opacity holds until `animate` in mapCamera sets its own, which swings between 0.06 and
 * 0.12. On a low or calm map it stays.
 */
const BEAM = { radius: [0.25, 1.5], height: 34, opacity: 0.1 } as const;

const GATE = { frame: 0x2a2e33, strip: 0x8b3dff, futureFrame: 0x3a1216, futureStrip: 0x7a1a20 } as const;
const STARS = { seed: 77, count: 320, colour: 0xcfd8ff, px: 1.6, width: 520, y: 70, height: 120, nearZ: 40 } as const;

/**
 * Scratch objects, overwritten for each instance. That works because `setMatrixAt` and
 * `setColorAt` copy the numbers into the mesh's buffers at once.
 */
const NO_TURN = new Quaternion();
const scale = new Vector3();
const position = new Vector3();
const matrix = new Matrix4();
const tint = new Color();

const isBoss = ({ f }: CarreiraMapNode): boolean => f.marco === 'chefe';

/**
 * Each `y` is the middle of a piece: the lowest disc, 0.42 high at 0.21, ends at 0.42, where the
 * next one begins. The instance's tint multiplies these colours, so the white rings show it in
 * full and the dark discs only faintly.
 */
function* plinthGeometry(): Generator<void, BufferGeometry> {
  const pieces = new PieceBuilder();
  const disc = (top: number, bottom: number, height: number, y: number, colour: number) =>
    pieces.add(new CylinderGeometry(top, bottom, height, 32).translate(0, y, 0), colour);
  // A torus is made standing up, so it has to be laid flat before it is lifted; the other way
  // round the turn would swing it off its height.
  const ring = (radius: number, tube: number, y: number) =>
    pieces.add(new TorusGeometry(radius, tube, 4, 40).rotateX(Math.PI / 2).translate(0, y, 0), 0xffffff);
  disc(2.55, 2.85, 0.42, 0.21, 0x2a2b31);
  disc(2.3, 2.55, 0.12, 0.48, 0x3a3b42);
  ring(2.42, 0.11, 0.5);
  disc(2, 2, 0.06, 0.55, 0x8c8c8c);
  ring(1.35, 0.05, 0.59);
  ring(2.86, 0.06, 0.04);
  return (yield* pieces.geometry()) ?? new BufferGeometry();
}

function haloTexture() {
  return radialTexture(
    128,
    [
      [0, 'rgba(255,255,255,0)'],
      [0.62, 'rgba(255,255,255,0.05)'],
      [0.8, 'rgba(255,255,255,0.9)'],
      [0.9, 'rgba(255,255,255,0.25)'],
      [1, 'rgba(255,255,255,0)'],
    ],
    { srgb: false },
  );
}

function addMarkers<Paint extends Material>(
  map: CarreiraMap3d,
  geometry: BufferGeometry,
  material: Paint,
): InstancedMesh<BufferGeometry, Paint> {
  const mesh = map.own(new InstancedMesh(map.own(geometry), map.own(asPainted(material)), map.stages.length));
  // The instances lie along the whole road and are placed only later, so bounds for the mesh as
  // one could hide markers that are in view.
  mesh.frustumCulled = false;
  map.scene.add(mesh);
  return mesh;
}

export function* buildMarkers(map: CarreiraMap3d): Generator<void> {
  if (map.stages.length === 0) return;
  map.plinths = addMarkers(map, yield* plinthGeometry(), new MeshBasicMaterial({ vertexColors: true }));
  const halo = new PlaneGeometry(1, 1).rotateX(-Math.PI / 2);
  map.halos = addMarkers(map, halo, glow({ map: map.own(haloTexture()), ...OVER_ROAD }));
  const [top, bottom] = BEAM.radius;
  const beam = new CylinderGeometry(top, bottom, BEAM.height, 20, 1, true).translate(0, BEAM.height / 2, 0);
  map.beams = addMarkers(map, beam, glow({ opacity: BEAM.opacity, side: DoubleSide, fog: false }));
  // Has to come last: `paintMarkers` does nothing until all three meshes exist.
  paintMarkers(map);
}

function place(mesh: InstancedMesh, index: number, at: Vector3, y: number, size: number, height: number): void {
  position.copy(at).y = y;
  mesh.setMatrixAt(index, matrix.compose(position, NO_TURN, scale.set(size, height, size)));
}

/** Shows the states of the fases as they are now. */
export function paintMarkers({ nodes, stages, plinths, halos, beams, window }: CarreiraMap3d): void {
  if (!plinths || !halos || !beams) return;
  // Plinths and halos keep one instance per stage, in the same order. Beams are packed instead:
  // with the current fase at 1 and a boss at 4, they take instances 0 and 1 and the count ends at
  // 2.
  plinths.count = halos.count = stages.length;
  beams.count = 0;
  stages.forEach(({ p }, i) => {
    const node = nodes[i];
    const boss = isBoss(node);
    const [current, locked] = [node.st === 'cur', node.st === 'lock'];
    const size = boss ? PLINTH.boss : current ? PLINTH.current : 1;

    place(plinths, i, p, 0, size, size * (locked ? PLINTH.lockedHeight : 1));
    if (locked && boss) tint.setHex(BOSS.colour).multiplyScalar(BOSS.lockedK);
    else tint.setHex(STATE_COLOURS[node.st]);
    plinths.setColorAt(i, tint);

    // A locked fase still fills its slot, with a halo too small to see, so that halo `i` stays
    // with fase `i`. A boss that is open gets 9 × 1.35 = 12.15.
    const reach = locked ? HALO.none : (current ? HALO.current : HALO.usual) * size;
    place(halos, i, p, HALO.y, reach, 1);
    // Being current wins over being a boss, here and for the beam.
    tint.setHex(current ? STATE_COLOURS.cur : boss ? BOSS.colour : STATE_COLOURS.done);
    if (node.st === 'done') tint.multiplyScalar(HALO.doneK);
    halos.setColorAt(i, tint);

    if (!current && !boss) return;
    place(beams, beams.count, p, 0, 1, 1);
    beams.setColorAt(beams.count, tint.setHex(current ? STATE_COLOURS.cur : BOSS.colour));
    beams.count++;
  });
  for (const mesh of [plinths, halos, beams]) window.addInstanced(mesh);
}

export function* buildGates(map: CarreiraMap3d): Generator<void> {
  const pieces = new PieceBuilder();
  for (const { p, futuro } of map.gates) {
    const place = { x: p.x, z: p.z, ry: ang(map, p.z) };
    const colour = futuro ? GATE.futureFrame : GATE.frame;
    // The posts stand from the ground up to 8, and the crossbar covers 7.4 to 8.6. The strip is a
    // little deeper than the bar and the posts, so it shows on both faces of the gate.
    for (const side of [-5.7, 5.7]) pieces.boxAt(place, { size: [0.7, 8, 0.7], colour, middle: [side, 4, 0] });
    pieces.boxAt(place, { size: [12.8, 1.2, 0.9], colour, middle: [0, 8, 0] });
    const strip = futuro ? GATE.futureStrip : GATE.strip;
    pieces.boxAt(place, { size: [12, 0.18, 0.95], colour: strip, middle: [0, 7.3, 0] });
  }
  yield* addMerged(map, yield* pieces.geometry(), new MeshBasicMaterial({ vertexColors: true }));
}

export function buildSky(map: CarreiraMap3d): void {
  const { seed, count, colour, px, width, y, height, nearZ } = STARS;
  const random = seededXorshift(seed);
  // The stars reach past the end of the road: for a curve of 1000 they lie between z 40 and −1260.
  // The fixed seed gives the same sky each time.
  const depth = map.curve.getLength() + 300;
  const positions = Array.from({ length: count }, () => [
    width * (random() - 0.5),
    y + height * random(),
    nearZ - depth * random(),
  ]);
  const geometry = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(positions.flat(), 3));
  const material = new PointsMaterial({ color: colour, size: px, sizeAttenuation: false, fog: false });
  map.scene.add(new Points(map.own(geometry), map.own(material)));
}

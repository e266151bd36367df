/** The deep tunnel's tube: its shell and lights, what hangs in it, its emergency niches and its two mouths. */
import { randRange } from '@/base/maths';
import { lightPoolDisc } from '@/render/effects/groundLights';
import { MID_Z } from '@/road/chunk/roadShapes';
import type { PieceContext } from '@/road/pieces/pieceContext';
import { addWallWash, every, LANE_CENTRE_X, ledgeFaces } from '@/road/pieces/roadFurniture';
import { type Biomas3PartName, biomas3Part } from '@/road/stretches/biomeModels';
import { addValleyTree, ORIGIN, yawOnSide } from '@/road/stretches/stretchFittings';
import { downhillKit } from '@/road/stretches/stretchKits';
import { type Point, TIER } from '@/scenery/chunk/ChunkBuilder';
import { innerFace } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { facingRoad } from '@/scenery/kit/kitGeometry';
import { type Massif, massifGeometry, massifHeight } from '@/scenery/props/massif';
import { ridgeGeometry } from '@/scenery/props/ridge';
import { CHUNK_LENGTH, SIDES, type Side } from '@/track/routeModel';
import { addTrenchRoad, addTrenchScenery } from './trench';
import { addPortalFace, TUNNEL_PROFILE, tunnelKit, tunnelShell, vaultHeightAt, vaultRib } from './tunnelKit';

const TAPE = { x: 8.42, y: 6.1 } as const;
const FITTING_X = 3.6;
const FAN = { x: 3.4, z: -22, underVault: 1.6 } as const;
const SIGNAL = { z: -30, underVault: 0.9 } as const;
/** The slope that the portal is set into. Its foot lies below the streets beside the trench, however deep that is. */
const HILLSIDE: Massif = { wallHeight: 26, footY: 12, cutFromX: 22, halfWidth: 150, rise: 30, depth: 150 };
/**
 * The z given here also sets how far mountainBehindPortal lets the spurs reach forward.
 */
const MOUNTAIN = { radius: 120, height: 130, seed: 0.37, at: [-10, 83, -110] } as const;
const OTHER_TUBE_X = -30;

/**
 * Outside the tube the chunk is a trench, handled elsewhere for both halves. Inside it, the shell,
 * niche and mouths go into the road half, whose key holds role and the niche's side. Equipment
 * goes into the scenery half, because only that one keeps the chunk's parity and variant.
 */
export function decorateTunnel(piece: PieceContext): void {
  const { c, part } = piece;
  if (!c.tunnel) {
    if (part === 'pista') addTrenchRoad(piece);
    else addTrenchScenery(piece);
  } else if (part === 'cenario') {
    addEquipment(piece);
  } else {
    addTube(piece);
    if (c.role === 'b3-nicho') addNiche(piece, c.sign);
    if (c.role === 'b3-boca') addEntrance(piece);
    // The exit face stands 1.5 m before the far end of the chunk, whereas the entrance stands at
    // its start.
    if (c.role === 'b3-saida') addPortalFace(piece, tunnelKit().projetado, 1.5 - CHUNK_LENGTH);
  }
}

/** The named parts, or null unless the model file has them all. */
function partsOf(...names: Biomas3PartName[]) {
  const parts = names.map(biomas3Part);
  return parts.every((part) => part !== null) ? parts : null;
}

function addTube(piece: PieceContext): void {
  const { b, k, K, emax } = piece;
  const { painel, abobada, fita } = tunnelKit();
  const { walls, vault } = tunnelShell();
  for (const wall of walls) b.add(wall, painel, ORIGIN);
  b.add(vault, abobada, ORIGIN);
  for (const side of SIDES) {
    const edge = emax(side);
    // The extra 5 cm pushes the walkway into the wall, so no gap shows along the joint.
    const walkway = TUNNEL_PROFILE.half - edge + 0.05;
    b.box([walkway, 0.3, CHUNK_LENGTH], k.concreteLight, [side * (edge + walkway / 2), 0.15, MID_Z], {
      faces: ledgeFaces(side),
    });
    // Centred 5 mm inside the kerb and 2 cm thick, the strip shows its inner face 15 mm in front
    // of the concrete, which keeps the two from sharing a plane.
    b.box([0.02, 0.2, CHUNK_LENGTH], K.yellow, [side * (edge - 0.005), 0.15, MID_Z], { faces: innerFace(side) });
    b.box([0.14, 0.12, CHUNK_LENGTH], fita, [side * TAPE.x, TAPE.y, MID_Z]);
    b.box([0.3, 0.1, CHUNK_LENGTH], k.dark, [side * (TAPE.x + 0.12), TAPE.y + 0.12, MID_Z]);
    for (const z of every(8)) {
      b.atTier(TIER.mid, () => b.box([0.04, 0.08, 0.3], fita, [side * (TUNNEL_PROFILE.half - 0.02), 1.3, z]));
      // The height is taken from the vault at this x, so the lamp follows the curve if FITTING_X
      // or the profile changes.
      b.box([0.5, 0.1, 2.4], fita, [side * FITTING_X, vaultHeightAt(FITTING_X) - 0.12, z]);
      addWallWash(piece, k.tunnelPool, [9, 7], [side * (TUNNEL_PROFILE.half - 0.06), 3.9, z], facingRoad(side));
    }
  }
  b.atTier(TIER.mid, () => {
    for (const z of every(8, 0)) b.add(vaultRib(), painel, [0, 0, z]);
  });
  // Light on the road is laid down once per 24 m, a third as often as the lamps overhead.
  for (const z of every(24, 4)) b.add(lightPoolDisc(11.4, 9), k.tunnelPool, [0, 0.03, z]);
}

function addEquipment(piece: PieceContext): void {
  const { b, k, c } = piece;
  const side = c.even ? 1 : -1;
  if (c.even) for (const fanSide of SIDES) addJetFan(piece, fanSide * FAN.x);
  // Variant is (2 * mold + even) % 3, which is 1 only for mold 0 on an even chunk. Signals
  // therefore always share a chunk with fans, and their z of -30 keeps them clear of the fans at
  // -22.
  if (c.variant === 1) for (const x of LANE_CENTRE_X) addLaneSignal(piece, x);
  b.box([0.06, 0.32, 1.1], tunnelKit().verde, [side * (TUNNEL_PROFILE.half - 0.04), 2.8, -12]);
  b.box([0.14, 0.8, 0.6], k.hydrant, [side * (TUNNEL_PROFILE.half - 0.08), 0.7, -36]);
}

function addJetFan({ b, k }: PieceContext, x: number): void {
  const at: Point = [x, vaultHeightAt(x) - FAN.underVault, FAN.z];
  const fan = partsOf('tn_ventilador', 'tn_ventilador_boca');
  if (fan) {
    b.add(fan[0], k.dark, at);
    b.add(fan[1], tunnelKit().breu, at);
  } else {
    b.box([1.2, 1.2, 3.6], k.metal, at);
    // The rod runs from the fan's centre up to the vault, 1.6 m in all; its lowest 0.6 m is hidden
    // inside the box.
    b.box([0.1, FAN.underVault, 0.1], k.dark, [x, at[1] + FAN.underVault / 2, FAN.z]);
  }
}

/** A green arrow that points down at an open lane. */
function addLaneSignal({ b, k }: PieceContext, x: number): void {
  const { verde } = tunnelKit();
  const y = vaultHeightAt(x) - SIGNAL.underVault;
  // The housing's face is 0.1 m in front of its centre and the arrow is 0.04 m thick, so at 0.12 m
  // its back rests exactly on that face.
  const faceZ = SIGNAL.z + 0.12;
  b.box([0.75, 0.75, 0.2], k.dark, [x, y, SIGNAL.z]);
  b.box([0.06, SIGNAL.underVault, 0.06], k.dark, [x, y + SIGNAL.underVault / 2, SIGNAL.z]);
  b.box([0.1, 0.4, 0.04], verde, [x, y + 0.06, faceZ]);
  // Opposite rolls raise the outer ends of both barbs, so they meet in a V at the foot of the
  // stem.
  for (const barb of SIDES) b.box([0.28, 0.09, 0.04], verde, [x + 0.09 * barb, y - 0.14, faceZ], { roll: 0.75 * barb });
}

function addNiche({ b, k }: PieceContext, side: Side): void {
  const { breu, verde } = tunnelKit();
  const { half } = TUNNEL_PROFILE;
  const niche = partsOf('tn_nicho', 'tn_nicho_fundo', 'tn_nicho_sos');
  if (niche) {
    // The materials must stay in the order of the names above: surround, back, emergency box.
    [k.concreteLight, breu, verde].forEach((material, n) => {
      b.add(niche[n], material, [side * half, 0.3, MID_Z], { yaw: yawOnSide(side) });
    });
  } else {
    // The panel's lower edge is at 1.75 - 1.45 = 0.3 m, the top of the walkway, which is also the
    // height at which the model is placed.
    b.box([0.05, 2.9, 3.4], breu, [side * (half - 0.02), 1.75, MID_Z]);
    b.box([0.3, 1, 0.7], verde, [side * (half - 0.15), 1.65, MID_Z + 1]);
  }
}

function addEntrance(piece: PieceContext): void {
  const { b, k } = piece;
  const { projetado, fita, breu } = tunnelKit();
  const portal = partsOf('tn_portal', 'tn_portal_aro');
  if (portal) {
    b.add(portal[0], projetado, ORIGIN);
    b.add(portal[1], k.concrete, ORIGIN);
  } else {
    addPortalFace(piece, projetado, 0);
  }
  b.box([2 * TUNNEL_PROFILE.half, 0.25, 0.3], fita, [0, 10.7, 1.75]);
  for (const side of SIDES) addWallWash(piece, k.tunnelPool, [12, 22], [side * 5, 14, 1.3]);
  // Two floodlights flank this mouth and the third stands beyond the other tube, which shares the
  // one at -14.8. Their lit faces look down the road toward the portal.
  for (const x of [-14.8, 14.8, -43.8]) {
    b.box([0.8, 0.5, 0.5], k.dark, [x, 0.6, 4]);
    b.box([0.6, 0.3, 0.06], fita, [x, 0.7, 3.72]);
  }
  b.box([2 * TUNNEL_PROFILE.half, 12, 0.5], breu, [OTHER_TUBE_X, 6, -6]);
  every(10, 8).forEach((z, n) => {
    b.box([0.4, 0.1, 1.6], fita, [OTHER_TUBE_X + (n % 2 === 0 ? -3 : 3), 9.4, z]);
  });
  addMountain(piece);
}

function addMountain(piece: PieceContext): void {
  const { b, K, low } = piece;
  b.add(massifGeometry(HILLSIDE), downhillKit().mataChao, ORIGIN);
  for (let trees = low ? 6 : 18; trees > 0; trees--) {
    const [x, z] = [randRange(-65, 40), -randRange(1, 46)];
    // The height comes from the same HILLSIDE that shapes the ground mesh, so the trees keep their
    // footing when the slope is changed.
    addValleyTree(piece, [x, massifHeight(HILLSIDE, x, z), z], randRange(1.2, 2));
  }
  b.add(kitGeometry('tunnelMountain', mountainBehindPortal), K.ridge, MOUNTAIN.at);
}

/** Its spurs would hang over the trench; they are drawn back into the hillside. */
function mountainBehindPortal() {
  const mountain = ridgeGeometry(MOUNTAIN.radius, MOUNTAIN.height, MOUNTAIN.seed, 28, 6);
  mountain.computeBoundingBox();
  const reach = mountain.boundingBox?.max.z ?? MOUNTAIN.radius;
  // The mountain stands at z -110, so a reach of 104 m brings its front to z -6. A reach of 120 m
  // would be scaled by 104 / 120, about 0.87; a shorter one stays as it is, because the factor
  // never exceeds 1.
  return mountain.scale(1, 1, Math.min(1, (-MOUNTAIN.at[2] - 6) / reach));
}

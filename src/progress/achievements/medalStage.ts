/** The medal in 3D: it turns into view once, with a glint along its rim, and then stands still. */
import {
  AdditiveBlending,
  BufferAttribute,
  type BufferGeometry,
  DoubleSide,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  RingGeometry,
} from 'three';
import type { Markup } from '@/base/dom/html';
import { easeOutBack, easeOutCubic } from '@/base/easing';
import { clamp } from '@/base/maths';
import { isUnderName, meshesOf } from '@/render/stage/modelFiles';
import { createStudio, disposeStudio, noPost, type Studio3D } from '@/render/stage/Studio3D';
import { drawStudio, fitCanvas } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { glowMaterial, loadTemplates, solidMaterial } from '@/render/stage/stageModels';
import { iconTexture } from '@/scenery/stages/stageKit';
import type { StageOptions } from '@/scenery/stages/stageOptions';
import { TIER_HEX } from './achievementGroups';

const MODEL_URL = new URL('./medalha.glb', import.meta.url).href;
/**
 * `standMedal` finds the parts by these names and gives each its own material. They must match the
 * names inside the model, for a mesh under none of them keeps the material it came with.
 */
const PARTS = { rim: 'medalha_aro_tint', face: 'medalha_face', lamps: 'medalha_luz' } as const;
const FOG_DENSITY = 0.0001;
const VIEW = { fov: 32, from: { x: 0, y: 0.04, z: 1.1 } } as const;
/**
 * The narrow lens from far off flattens the perspective and frames the medal tighter: at the
 * centre half the height is 4.9 × tan 3° ≈ 0.26, against 1.1 × tan 16° ≈ 0.32 in `VIEW`.
 */
const STILL_VIEW = { fov: 6, from: { x: 0, y: 0.02, z: 4.9 } } as const;
/**
 * The times count in seconds from the start and overlap. `endS` has to lie after the nod at 1.95
 * and the ring at 0.945 + 0.7 = 1.645, or they would be cut off midway.
 */
const SPIN = { turnS: 1.35, growS: 0.45, nodS: 1.95, endS: 2.25, turns: 0.75, nod: 0.12, smallest: 0.62 } as const;
const GLINT = { rest: 1.1, most: 1.6 } as const;
const RING = {
  inner: 0.3,
  outer: 0.33,
  sides: 6,
  behind: 0.05,
  fromS: 0.945,
  forS: 0.7,
  grows: 1.5,
  glow: 0.85,
} as const;

/**
 * What `play` moves on each frame: the model itself, and the light whose strength makes the glint.
 */
interface Medal {
  node: Object3D;
  rim: { intensity: number };
}

/** Null without a GPU context. Rejects when the model cannot be had. */
export async function openMedal(
  host: HTMLElement,
  tier: number,
  glyph: Markup,
  { quality, calm, photo }: StageOptions,
): Promise<Studio3D | null> {
  const stage = createStudio(host, { quality, calm, photo, transparent: true }, 'am-canvas');
  if (!stage) return null;
  try {
    // A basic material takes no light, so the picture on the face keeps its colours while the rim
    // glints. Both sides are drawn because the turn shows the medal from behind.
    const face = new MeshBasicMaterial({
      map: stage.tex(await iconTexture(glyph.toString(), TIER_HEX[tier])),
      side: DoubleSide,
    });
    const medal = await standMedal(stage, tier, stage.mat(face));
    aim(stage, VIEW);
    // A photo gets no ring, and `play` leaves that step out when it is handed null.
    play(stage, medal, photo ? null : addRing(stage, tier));
    return stage;
  } catch (error) {
    // The caller never receives this stage, so it has to be disposed of here. The error goes on to
    // the card, which logs it and keeps its still picture.
    disposeStudio(stage);
    throw error;
  }
}

/**
 * Shared by the live medal and the still, which differ just in the material of the face. It throws
 * when the model lacks its node, and both callers then dispose of the stage.
 */
async function standMedal(stage: Studio3D, tier: number, face: Material): Promise<Medal> {
  noPost(stage);
  const { rim } = lightNight(stage, FOG_DENSITY);
  stage.base.side = DoubleSide;
  const node = (await loadTemplates(stage, MODEL_URL)).get('medalha');
  if (!node) throw new Error('A medalha não está no modelo.');
  const color = TIER_HEX[tier];
  const tinted = solidMaterial(stage, { color, side: DoubleSide, key: 'aro' });
  const lamps = glowMaterial(stage, color);
  lamps.side = DoubleSide;
  for (const mesh of meshesOf(node)) {
    if (isUnderName(mesh, PARTS.rim)) mesh.material = tinted;
    else if (isUnderName(mesh, PARTS.lamps)) mesh.material = lamps;
    else if (isUnderName(mesh, PARTS.face)) {
      mesh.material = face;
      spreadPicture(mesh.geometry);
    }
  }
  stage.scene.add(node);
  return { node, rim };
}

/** The model has no picture of its own, and so no place for one: it fills the face from edge to edge. */
function spreadPicture(face: BufferGeometry): void {
  // three.js leaves `boundingBox` null until it is computed.
  face.computeBoundingBox();
  const { boundingBox: box, attributes } = face;
  if (!box) return;
  // Two numbers for each vertex, u and v side by side.
  const places = new Float32Array(2 * attributes.position.count);
  for (let vertex = 0; vertex < attributes.position.count; vertex++) {
    // Maps the width of the face to 0 to 1: on a face from −0.2 to 0.2, a vertex at 0.1 gets 0.3 /
    // 0.4 = 0.75. The next line does the same with the height.
    places[2 * vertex] = (attributes.position.getX(vertex) - box.min.x) / (box.max.x - box.min.x);
    places[2 * vertex + 1] = (attributes.position.getY(vertex) - box.min.y) / (box.max.y - box.min.y);
  }
  // `uv` is the attribute by which three.js places a material's `map`, and the 2 tells it to read
  // the numbers in pairs.
  face.setAttribute('uv', new BufferAttribute(places, 2));
}

/**
 * Six segments make the ring a hexagon. It starts invisible, and `play` gives it size and opacity.
 * Additive blending brightens what lies behind it, and without depth writing it hides nothing
 * drawn later.
 */
function addRing(stage: Studio3D, tier: number): Mesh<RingGeometry, MeshBasicMaterial> {
  const look = { color: TIER_HEX[tier], blending: AdditiveBlending, transparent: true, opacity: 0, depthWrite: false };
  const ring = new Mesh(
    stage.geo(new RingGeometry(RING.inner, RING.outer, RING.sides)),
    stage.mat(new MeshBasicMaterial(look)),
  );
  ring.rotation.z = Math.PI / 4;
  ring.position.z = -RING.behind;
  stage.scene.add(ring);
  return ring;
}

/**
 * The view is set inside `onLayout`, so that a later layout restores it, and is called once here
 * for the first one. A new `fov` has no effect in three.js until the projection matrix is updated.
 */
function aim(stage: Studio3D, { fov, from }: typeof VIEW | typeof STILL_VIEW): void {
  stage.onLayout = () => {
    fitCanvas(stage);
    stage.camera.fov = fov;
    stage.camera.position.copy(from);
    stage.camera.lookAt(0, 0, 0);
    stage.camera.updateProjectionMatrix();
  };
  stage.onLayout();
}

function play(stage: Studio3D, { node, rim }: Medal, ring: ReturnType<typeof addRing> | null): void {
  const startedAt = performance.now();
  stage.busy = true;
  stage.onFrame = (_dt, now) => {
    // The time of a frame can lie slightly before `startedAt`, and a negative value would turn the
    // medal past its starting pose.
    const seconds = Math.max(0, now - startedAt) / 1000;
    const turned = Math.min(1, seconds / SPIN.turnS);
    // Starts at −270 degrees, three quarters of a turn away, and comes to 0, facing the camera, as
    // the easing reaches 1.
    node.rotation.y = (1 - easeOutBack(turned)) * -2 * Math.PI * SPIN.turns;
    // Half a sine wave: the medal tips by up to 0.12 radians at 0.975 s and is upright again at
    // 1.95 s.
    node.rotation.x = Math.sin(Math.min(1, seconds / SPIN.nodS) * Math.PI) * SPIN.nod;
    node.scale.setScalar(SPIN.smallest + (1 - SPIN.smallest) * easeOutCubic(seconds / SPIN.growS));
    // The sine is positive in the first and last third of the turn, which gives two glints, and
    // the last factor weakens the second. At one sixth of the turn the light is about 2.4, at five
    // sixths about 1.4, and at the end it rests at 1.1.
    rim.intensity = GLINT.rest + GLINT.most * Math.max(0, Math.sin(3 * Math.PI * turned)) * (1 - turned);
    if (ring) {
      // Runs from 0 to 1 between 0.945 s and 1.645 s. Halfway, the ring has 1.75 times its size
      // and an opacity of 0.425, and outside that span it is invisible.
      const spread = clamp((seconds - RING.fromS) / RING.forS, 0, 1);
      ring.scale.setScalar(1 + RING.grows * spread);
      ring.material.opacity = spread > 0 && spread < 1 ? (1 - spread) * RING.glow : 0;
    }
    // However few frames a slow device draws, the last shows the medal at rest.
    const wasTurning = stage.busy;
    // The first frame after 2.25 s has already set the final pose and still answers true. The
    // frames after it answer false.
    stage.busy = seconds <= SPIN.endS;
    return wasTurning;
  };
}

/** The medal of a grade without a glyph, as the address of a picture. The game ships the files that a script made so. */
export async function stillDataUrl(tier: number, size = 192): Promise<string> {
  const host = document.createElement('div');
  // Hidden by `visibility` and not by `display`, because the host must keep its size in the
  // layout.
  host.style.cssText = `position:fixed;visibility:hidden;width:${size}px;height:${size}px`;
  document.body.append(host);
  const stage = createStudio(host, { quality: 'high', calm: true, photo: true, transparent: true });
  try {
    if (!stage) throw new Error('Sem contexto 3D para a medalha.');
    // One pixel for each CSS pixel, so that the picture does not depend on the screen of the
    // machine that makes it.
    stage.renderer.setPixelRatio(1);
    await standMedal(stage, tier, glowMaterial(stage, 0xffffff, false));
    aim(stage, STILL_VIEW);
    // Drawn directly before the canvas is read, with no await between, since a WebGL canvas may
    // lose its contents once the browser has shown the frame.
    drawStudio(stage);
    return stage.renderer.domElement.toDataURL('image/png');
  } finally {
    if (stage) disposeStudio(stage);
    host.remove();
  }
}

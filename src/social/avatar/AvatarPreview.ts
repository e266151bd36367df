/**
 * The doll on its turntable: a small renderer of its own beside the game's, which lives as long as the editor is open.
 */
import {
  CylinderGeometry,
  DirectionalLight,
  Group,
  HemisphereLight,
  Mesh,
  MeshStandardMaterial,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three';
import { onLostPicture } from '@/base/dom/lostPicture';
import { buildFigure } from '@/cars/figures/buildFigure';
import type { DollLook } from '@/cars/figures/dollLook';
import type { FigureRig } from '@/cars/figures/FigureRig';
import { shutMouth } from '@/cars/figures/head/mouth';
import { FIGURE_HIP_M, standUp } from '@/cars/figures/legPose';
import { trackRendererRefs } from '@/render/stage/rendererRefs';

const LENS = { fov: 32, near: 0.1, far: 20 } as const;
const CAMERA = { y: 0.5, aimY: 0.32, nearest: 2.5, wide: 2.1, aspect: 1.1 } as const;
/** The camera is set for a bust. Standing at this size, with the soles here, the doll is in the picture from hat to shoes. */
const STANDING = { scale: 0.71, solesY: -0.27, plateM: 0.24 } as const;
const ARMS = { out: 0.08, elbow: 0.14 } as const;
const TURN = { start: 0.35, perS: 0.7, perPx: 0.012 } as const;
/**
 * Caps the step of the spin after a pause. Coming back after 2 s turns the doll by 0.7 × 0.05 =
 * 0.035 rad, not by 1.4.
 */
const LONGEST_FRAME_S = 0.05;
const UNSIZED_PX = 300;
const MOST_PIXEL_RATIO = 2;

export class AvatarPreview {
  private readonly renderer: WebGLRenderer;
  private readonly refs: ReturnType<typeof trackRendererRefs>;
  private readonly scene = new Scene();
  private readonly camera = new PerspectiveCamera(LENS.fov, 1, LENS.near, LENS.far);
  private readonly turntable = new Group();
  private readonly plate = new Mesh(
    new CylinderGeometry(STANDING.plateM, STANDING.plateM, 0.02, 48),
    new MeshStandardMaterial({ color: 0x2b2f31, roughness: 0.8 }),
  );
  private figure: FigureRig | null = null;
  private angle: number = TURN.start;
  private drag: { x: number } | null = null;
  /**
   * A still doll is drawn only when this is set. Whatever changes the picture without the spin has
   * to set it.
   */
  private dirty = true;
  private readonly size = { width: 0, height: 0 };
  private last = performance.now();
  private frame = 0;
  private readonly unwatch: () => void;

  /** Throws when the device has no GPU context to spare. */
  constructor(
    private readonly canvas: HTMLCanvasElement,
    private spinning: boolean,
  ) {
    this.renderer = new WebGLRenderer({ canvas, antialias: true, alpha: true });
    this.refs = trackRendererRefs(this.renderer);
    // Clear alpha 0, together with `alpha: true`, lets the page show behind the doll.
    this.renderer.setClearColor(0x000000, 0);
    // A screen with a ratio of 3 is drawn at 2, which saves more than half of the pixels.
    this.renderer.setPixelRatio(Math.min(MOST_PIXEL_RATIO, devicePixelRatio || 1));
    const lamp = new DirectionalLight(0xffffff, 2.2);
    lamp.position.set(-1.2, 2, 2);
    // The plate is 0.02 thick and placed by its middle. Half of that below the soles puts its top
    // exactly under the shoes.
    this.plate.position.y = STANDING.solesY - 0.01;
    this.turntable.add(this.plate);
    this.scene.add(new HemisphereLight(0xdfe6ff, 0x30283c, 1.5), lamp, this.turntable);
    this.followPointer();
    this.unwatch = onLostPicture(canvas, () => (this.dirty = true));
    this.frame = requestAnimationFrame(this.onFrame);
  }

  show(look: DollLook): void {
    // Every look gets a new figure. The old one is released first; the turntable and its angle
    // stay, so the doll does not jump when a choice is made.
    this.dropFigure();
    const figure = buildFigure(look);
    const { root, armL, armR, mouth } = figure;
    standUp(figure);
    shutMouth(mouth);
    armL.shoulder.rotation.z = -ARMS.out;
    armR.shoulder.rotation.z = ARMS.out;
    for (const { elbow } of [armL, armR]) elbow.rotation.x = ARMS.elbow;
    root.scale.setScalar(STANDING.scale);
    // Scaling works around the root, so the height of the hip has to be scaled too: the soles then
    // stay at `solesY` whatever the scale is.
    root.position.y = STANDING.solesY + FIGURE_HIP_M * STANDING.scale;
    // A figure looks away from the camera.
    root.rotation.y = Math.PI;
    this.turntable.add(root);
    this.figure = figure;
    this.dirty = true;
  }

  dispose(): void {
    // The loop stops first, so that no frame draws with what is released below.
    cancelAnimationFrame(this.frame);
    this.unwatch();
    this.dropFigure();
    this.plate.geometry.dispose();
    this.plate.material.dispose();
    this.renderer.renderLists.dispose();
    this.refs.release();
    this.renderer.dispose();
    // Gives the GPU context back at once instead of waiting for the garbage collector. A browser
    // allows only a limited number of them, and the editor can be opened many times.
    this.renderer.forceContextLoss();
  }

  private dropFigure(): void {
    this.figure?.root.removeFromParent();
    this.figure?.dispose();
    this.figure = null;
  }

  private followPointer(): void {
    const { canvas } = this;
    canvas.addEventListener('pointerdown', ({ clientX, pointerId }) => {
      // The first touch ends the spin for good; from then on the doll turns only by hand.
      this.spinning = false;
      this.drag = { x: clientX };
      // Moves go on arriving when the pointer leaves the canvas, and so does its release.
      canvas.setPointerCapture(pointerId);
    });
    canvas.addEventListener('pointermove', ({ clientX }) => {
      if (!this.drag) return;
      // Each event adds only its own step, since `drag.x` moves along. A drag of 100 px turns the
      // doll by 1.2 rad.
      this.angle += (clientX - this.drag.x) * TURN.perPx;
      this.drag.x = clientX;
      this.dirty = true;
    });
    for (const type of ['pointerup', 'pointercancel']) canvas.addEventListener(type, () => (this.drag = null));
  }

  private readonly onFrame = (now: number): void => {
    // Asked for before the early returns below, which would otherwise end the loop.
    this.frame = requestAnimationFrame(this.onFrame);
    const dt = Math.min(LONGEST_FRAME_S, (now - this.last) / 1000);
    this.last = now;
    if (document.hidden) return;
    if (this.spinning) this.angle += TURN.perS * dt;
    // Has to run before the check of `dirty`, because a new size sets it.
    this.fitCanvas();
    if (!this.spinning && !this.dirty) return;
    this.dirty = false;
    this.turntable.rotation.y = this.angle;
    this.renderer.render(this.scene, this.camera);
  };

  private fitCanvas(): void {
    const { canvas, camera, renderer, size } = this;
    const width = canvas.clientWidth || UNSIZED_PX;
    const height = canvas.clientHeight || UNSIZED_PX;
    if (size.width === width && size.height === height) return;
    size.width = width;
    size.height = height;
    // With false, three.js leaves the canvas's style alone, and the page's layout goes on deciding
    // its size.
    renderer.setSize(width, height, false);
    camera.aspect = width / height;
    // A narrow canvas moves the camera back so that the sides fit. An aspect of 1 gives 2.1 / 1,
    // and the nearest distance of 2.5 holds; an aspect of 0.5 gives 2.1 / 0.55, about 3.8.
    camera.position.set(
      0,
      CAMERA.y,
      Math.max(CAMERA.nearest, CAMERA.wide / Math.min(1, camera.aspect * CAMERA.aspect)),
    );
    camera.lookAt(0, CAMERA.aimY, 0);
    camera.updateProjectionMatrix();
    // Setting the size has emptied the canvas, so even a still doll must be drawn again.
    this.dirty = true;
  }
}

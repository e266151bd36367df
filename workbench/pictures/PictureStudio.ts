// Photographs one small thing at a time against nothing, for the pictures of items.
import {
  ACESFilmicToneMapping,
  Box3,
  DirectionalLight,
  HemisphereLight,
  Mesh,
  type Object3D,
  PerspectiveCamera,
  Scene,
  Vector3,
  type Vector3Tuple,
  WebGLRenderer,
} from 'three';
import { RoomEnvironment } from 'three/addons/environments/RoomEnvironment.js';
import { bakeEnv } from '@/render/surfaces/envMaps';
import { makeCanvas } from '@/render/textures/canvasTextures';

export interface Size {
  width: number;
  height: number;
}

export interface View {
  /** The direction from the subject to the camera. */
  from: Vector3Tuple;
  at: Vector3Tuple;
  /** How many metres the picture's width takes in. */
  span: number;
}

/** Drawn this many times larger than it is kept, for smooth edges. */
const OVERSAMPLING = 2;
const DISTANCE_IN_SPANS = 4;
const MARGIN = 1.06;

export class PictureStudio {
  private readonly renderer = new WebGLRenderer({ alpha: true, antialias: true });
  private readonly scene = new Scene();
  private readonly camera = new PerspectiveCamera();
  private readonly key = new DirectionalLight(0xffffff, 1.6);

  constructor() {
    this.renderer.toneMapping = ACESFilmicToneMapping;
    this.scene.environment = bakeEnv(this.renderer, new RoomEnvironment(), 128, undefined, 0.04);
    this.scene.environmentIntensity = 0.8;
    this.scene.add(this.key, new HemisphereLight(0xdfe6ff, 0x30303a, 0.8));
  }

  /** With `onBlack`, for flames: they add light, and need something to add it to. */
  photograph(subject: Object3D, view: View, { width, height }: Size, onBlack = false): HTMLCanvasElement {
    const { renderer, scene, camera } = this;
    this.aim(view, width / height);
    renderer.setSize(width * OVERSAMPLING, height * OVERSAMPLING, false);
    renderer.setClearColor(0x000000, onBlack ? 1 : 0);
    scene.add(subject);
    renderer.render(scene, camera);
    scene.remove(subject);
    return resized(renderer.domElement, { width, height });
  }

  private aim({ from, at, span }: View, aspect: number): void {
    const { camera, key } = this;
    const distance = span * DISTANCE_IN_SPANS;
    camera.position
      .fromArray(from)
      .setLength(distance)
      .add(new Vector3(...at));
    camera.lookAt(...at);
    const fov = (2 * Math.atan(span / aspect / 2 / distance) * 180) / Math.PI;
    Object.assign(camera, { fov, aspect, near: distance / 20, far: distance * 8 }).updateProjectionMatrix();
    key.position.set(-0.5, 0.9, 1).applyQuaternion(camera.quaternion);
  }
}

/** The view from this side in which the whole subject just fits. */
export function wholeView(subject: Object3D, from: Vector3Tuple, { width, height }: Size): View {
  const eye = new PerspectiveCamera();
  eye.position.fromArray(from);
  eye.lookAt(0, 0, 0);
  const toEye = eye.quaternion.clone().invert();
  const seen = new Box3();
  const corner = new Vector3();
  subject.updateWorldMatrix(true, true);
  subject.traverseVisible((node) => {
    if (!(node instanceof Mesh)) return;
    for (let vertex = 0; vertex < node.geometry.attributes.position.count; vertex++) {
      seen.expandByPoint(node.localToWorld(node.getVertexPosition(vertex, corner)).applyQuaternion(toEye));
    }
  });
  const { x, y } = seen.getSize(new Vector3());
  const at = seen.getCenter(new Vector3()).applyQuaternion(eye.quaternion).toArray();
  return { from, at, span: MARGIN * Math.max(x, (y * width) / height) };
}

export function resized(picture: HTMLCanvasElement, { width, height }: Size): HTMLCanvasElement {
  const [canvas, brush] = makeCanvas(width, height);
  brush.imageSmoothingQuality = 'high';
  brush.drawImage(picture, 0, 0, width, height);
  return canvas;
}

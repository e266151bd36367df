/**
 * Draws a straight road and a few cars on a 2D canvas, through a camera rig of its own. The framing is the race's,
 * and it costs no second 3D scene.
 */
import { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { aimAtOpenRoad, CameraRig, setAspect, setCustom, setStyle } from '@/player/camera/CameraRig';
import type { CamSetup } from '@/player/camera/customCam';
import { LANE_COUNT, LANE_WIDTH, ROAD_EDGE_X, ROAD_HALF_WIDTH } from '@/track/tuning';
import { fillQuad, newQuad, type Quad } from './flatPolygons';
import { type Face, PreviewCars, paintFaces } from './previewCars';

const SKY = { top: '#05060b', glow: '#1d1636', ground: '#0d0e12', bottom: '#0a0b0e', horizonM: 3000 } as const;
/** Slabs are a little longer than their step, or hairlines would show between them. */
const ROAD = { colour: '#1f2026', fromZ: 20, toZ: -420, stepM: 12, slabM: 12.2, fogPerM: 0.0085 } as const;
const LINES = { colour: '#d8d2c4', edgeM: 0.16, edgeAlpha: 0.75, dashM: 0.14, dashLengthM: 4, dashAlpha: 0.6 } as const;
const WALL = { colour: '#4a4d57', bottom: 0.45, top: 0.8 } as const;
const TAIL_LIGHT = { colour: '#ff2a3c', leastAlpha: 0.35 } as const;
const USUAL_ACCENT = '#8b3dff';

export interface DemoDrive {
  x: number;
  steer: number;
  speed: number;
  boost: number;
  /** How much road has passed. */
  scrollM: number;
}

/**
 * Scratch objects shared by all the drawing below, so that a frame doesn't allocate them anew.
 * Whatever is in them holds only until the next helper writes to them.
 */
const quad = newQuad();
const point = new Vector3();

/**
 * The opacity left at a distance: at z -100 it is exp(-0.85), about 0.43. Anything level with z 0
 * or behind it stays at 1.
 */
const fogAt = (z: number): number => Math.exp(ROAD.fogPerM * Math.min(0, z));
const farthestFirst = (a: Face, b: Face): number => b.distance - a.distance;

/**
 * The setters only change the rig or the car's colours; nothing shows until the next `draw`. A 2D
 * canvas has no depth buffer, so what is painted later covers what came before, and the order
 * inside `draw` decides what hides what.
 */
export class CamPreviewPainter {
  private readonly rig = new CameraRig(1);
  readonly camera = this.rig.camera;
  private readonly cars = new PreviewCars();
  /**
   * Null when the canvas gives no 2D context. The camera is still aimed then, but nothing is
   * painted.
   */
  private readonly pen: CanvasRenderingContext2D | null;

  constructor(canvas: HTMLCanvasElement) {
    this.pen = canvas.getContext('2d');
  }

  setAspect(aspect: number): void {
    setAspect(this.rig, aspect);
  }

  setCamera({ view, style, cam }: CamSetup): void {
    this.rig.view = view;
    setStyle(this.rig, style);
    setCustom(this.rig, cam);
  }

  /**
   * Takes only a colour of six hex digits, so a short one such as #fff gives the usual accent.
   */
  setAccent(colour: string): void {
    paintFaces(this.cars.own, /^#[\da-f]{6}$/i.test(colour) ? colour : USUAL_ACCENT);
  }

  draw(drive: DemoDrive): void {
    const { pen } = this;
    // Everything below is projected through this camera, so it has to be aimed first. It is aimed
    // even without a pen, because `camera` can be read from outside.
    aimAtOpenRoad(this.rig, drive, drive.boost);
    if (!pen) return;
    this.drawSky(pen);
    // The slabs stay where they are, since one plain colour shows no movement. Only the dashes and
    // the traffic follow the scroll.
    for (let z = ROAD.fromZ; z > ROAD.toZ; z -= ROAD.stepM) this.drawSlab(pen, z);
    // The dashes repeat every 12 m, so the remainder is enough: 30 m of road shifts them by 6.
    this.drawDashes(pen, drive.scrollM % ROAD.stepM);
    this.cars.moveTraffic(drive.scrollM);
    this.drawCars(pen);
  }

  private drawSky(pen: CanvasRenderingContext2D): void {
    const { width, height } = pen.canvas;
    // Projected y runs from -1 at the bottom to 1 at the top, and becomes a share of the height
    // from the top: 0.2 gives 0.4. The clamp is needed because `addColorStop` throws outside 0 to
    // 1, which a steeply tilted camera would cause.
    const horizon = clamp((1 - point.set(0, 0, -SKY.horizonM).project(this.camera).y) / 2, 0, 1);
    const sky = pen.createLinearGradient(0, 0, 0, height);
    sky.addColorStop(0, SKY.top);
    // Two stops at the same place make a hard edge between sky and ground.
    sky.addColorStop(horizon, SKY.glow);
    sky.addColorStop(horizon, SKY.ground);
    sky.addColorStop(1, SKY.bottom);
    // The previous frame may have left the pen half transparent.
    pen.globalAlpha = 1;
    pen.fillStyle = sky;
    pen.fillRect(0, 0, width, height);
  }

  private drawSlab(pen: CanvasRenderingContext2D, z: number): void {
    const fog = fogAt(z);
    pen.globalAlpha = fog;
    pen.fillStyle = ROAD.colour;
    this.drawOnRoad(pen, 0, 2 * ROAD_EDGE_X, z, ROAD.slabM);
    pen.fillStyle = WALL.colour;
    for (let side = -1; side <= 1; side += 2) {
      // An upright edge this time, so the sweep gives a standing wall and not a strip on the
      // ground.
      quad[0].set(side * ROAD_EDGE_X, WALL.bottom, z);
      quad[1].set(side * ROAD_EDGE_X, WALL.top, z);
      this.drawAhead(pen, ROAD.slabM);
    }
    pen.globalAlpha = fog * LINES.edgeAlpha;
    pen.fillStyle = LINES.colour;
    for (let side = -1; side <= 1; side += 2) this.drawOnRoad(pen, side * ROAD_HALF_WIDTH, LINES.edgeM, z, ROAD.slabM);
  }

  private drawDashes(pen: CanvasRenderingContext2D, shiftM: number): void {
    pen.fillStyle = LINES.colour;
    for (let z = ROAD.fromZ + shiftM; z > ROAD.toZ; z -= ROAD.stepM) {
      pen.globalAlpha = fogAt(z) * LINES.dashAlpha;
      // Lines lie only between lanes, so there is one fewer than there are lanes. The road's own
      // edges are drawn with the slabs.
      for (let lane = 1; lane < LANE_COUNT; lane++) {
        this.drawOnRoad(pen, lane * LANE_WIDTH - ROAD_HALF_WIDTH, LINES.dashM, z, LINES.dashLengthM);
      }
    }
  }

  private drawOnRoad(pen: CanvasRenderingContext2D, x: number, widthM: number, z: number, lengthM: number): void {
    quad[0].set(x - widthM / 2, 0, z);
    quad[1].set(x + widthM / 2, 0, z);
    this.drawAhead(pen, lengthM);
  }

  /** The strip that the edge in the first two corners sweeps along the road. */
  private drawAhead(pen: CanvasRenderingContext2D, lengthM: number): void {
    // `copy` returns the corner it wrote to, so the subtraction moves that corner and leaves the
    // near one alone. Corner 2 lies beyond 1 and 3 beyond 0, which keeps the four in order around
    // the outline.
    quad[2].copy(quad[1]).z -= lengthM;
    quad[3].copy(quad[0]).z -= lengthM;
    fillQuad(pen, this.camera, quad);
  }

  private drawCars(pen: CanvasRenderingContext2D): void {
    const { faces } = this.cars;
    // The distances must all be fresh before the sort, which compares nothing else. They depend on
    // both the aimed camera and the moved traffic.
    for (const face of faces) face.distance = this.toCamera(face).length();
    for (const face of faces.sort(farthestFirst)) {
      // A face whose normal points away from the camera, or that is seen edge-on, is skipped. Its
      // lamps are skipped with it.
      if (this.toCamera(face).dot(face.normal) <= 0) continue;
      pen.globalAlpha = fogAt(face.origin.z);
      pen.fillStyle = face.fill;
      this.drawOfBox(pen, face.corners, face.origin);
      // Lamps shine through the fog. At z -300 a face has faded to about 0.08, but its lamps keep
      // 0.35; near the camera they have the face's own opacity.
      pen.globalAlpha = Math.max(TAIL_LIGHT.leastAlpha, pen.globalAlpha);
      pen.fillStyle = TAIL_LIGHT.colour;
      for (const lamp of face.lamps) this.drawOfBox(pen, lamp, face.origin);
    }
  }

  /**
   * The way from the face's centre to the camera. It is the shared `point`, so the result must be
   * used before the next call.
   */
  private toCamera({ origin, centre }: Face): Vector3 {
    return point.copy(this.camera.position).sub(origin).sub(centre);
  }

  private drawOfBox(pen: CanvasRenderingContext2D, corners: Quad, origin: Vector3): void {
    // The corners are stored relative to the origin and are added into the scratch quad, so the
    // face itself stays unchanged for the next frame.
    for (let i = 0; i < quad.length; i++) quad[i].addVectors(corners[i], origin);
    fillQuad(pen, this.camera, quad);
  }
}

/** The finish line of a career fase: a checkered strip under a gantry, two boards before it, and purple smoke. */
import {
  BoxGeometry,
  CanvasTexture,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  NearestFilter,
  type Object3D,
  PlaneGeometry,
  SRGBColorSpace,
} from 'three';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { GateSmoke } from './gateSmoke';

/**
 * Reaches 2 m past the road's edge on both sides.
 */
const WIDTH = 2 * ROAD_HALF_WIDTH + 4;
const STRIP = {
  lengthM: 3,
  y: 0.03,
  opacity: 0.92,
  cells: [24, 3],
  cellPx: 8,
  dark: '#101114',
  light: '#f3efe6',
} as const;
/**
 * The beam is centred on the post tops, so it spans 6.05 to 6.75 m in height, and its 20 m end
 * just outside the posts.
 */
const GANTRY = { x: 9.6, post: [0.6, 6.4, 0.6], beam: [20, 0.7, 0.8], beamY: 6.4, colour: 0x24282c } as const;
/**
 * The banner's top, at 6.125 m, overlaps the beam. At 0.42 m from the middle it hangs 2 cm clear
 * of the beam's faces, which are 0.4 m out; any closer than those and the beam would cover its
 * upper edge.
 */
const BANNER = { width: 11.4, height: 1.55, y: 5.35, fromBeam: 0.42 } as const;
/**
 * `perSecond` counts changes of colour, so a full blink from pale to pale takes two thirds of a
 * second.
 */
const LIGHTS = { size: [19, 0.12, 0.12], y: 5.98, pale: 0xb690ff, purple: 0x8b3dff, perSecond: 3 } as const;
/**
 * The order of `before` also decides which half of the sign texture a board shows: 500 left, 200
 * right.
 */
const BOARDS = { width: 3.2, height: 1.5, post: 2.4, postWidth: 0.12, x: 9.6, before: [500, 200] } as const;
const SIGN = {
  width: 512,
  height: 256,
  band: 8,
  blocks: [6, 4],
  blockPx: 16,
  purple: '#8b3dff',
  gold: '#f3c552',
} as const;
const FONT = 'italic 800 {px}px "Barlow Condensed", sans-serif';
/** In metres from the line, on the way there and behind it. */
const SHOWN = { from: 650, to: 120 } as const;

type Brush = CanvasRenderingContext2D;

function checker(brush: Brush, x: number, y: number, [columns, rows]: readonly [number, number], cell: number): void {
  for (let column = 0; column < columns; column++) {
    for (let row = 0; row < rows; row++) {
      brush.fillStyle = (column + row) % 2 === 0 ? STRIP.dark : STRIP.light;
      brush.fillRect(x + column * cell, y + row * cell, cell, cell);
    }
  }
}

/**
 * `x` and `y` are the middle of the text, and its colour is whatever fill the brush has at the
 * time.
 */
function letter(brush: Brush, text: string, px: number, x: number, y: number): void {
  brush.font = FONT.replace('{px}', String(px));
  brush.textAlign = 'center';
  brush.textBaseline = 'middle';
  brush.fillText(text, x, y);
}

function stripTexture(): CanvasTexture {
  const [columns, rows] = STRIP.cells;
  const [canvas, brush] = makeCanvas(columns * STRIP.cellPx, rows * STRIP.cellPx);
  checker(brush, 0, 0, STRIP.cells, STRIP.cellPx);
  const texture = new CanvasTexture(canvas);
  // Keeps the edges of the 8-pixel cells sharp when they are stretched over metres of road.
  texture.magFilter = NearestFilter;
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** The banner in the upper half, both boards in the lower one. */
function signTexture(): CanvasTexture {
  const { width, height, band, blocks, blockPx, purple, gold } = SIGN;
  const half = height / 2;
  const [canvas, brush] = makeCanvas(width, height);
  brush.fillStyle = '#08090a';
  brush.fillRect(0, 0, width, height);
  // Centres the blocks in the upper half: (128 - 4 * 16) / 2 = 32 pixels from the top.
  const top = (half - blocks[1] * blockPx) / 2;
  checker(brush, 0, top, blocks, blockPx);
  checker(brush, width - blocks[0] * blockPx, top, blocks, blockPx);
  brush.fillStyle = purple;
  brush.fillRect(0, 0, width, band);
  brush.fillRect(0, half - band, width, band);
  brush.fillStyle = '#ffffff';
  letter(brush, 'CHEGADA', 76, width / 2, half / 2);
  // The fill turns gold as well, for the figures on the boards, so the white title has to be drawn
  // before this.
  brush.strokeStyle = brush.fillStyle = gold;
  brush.lineWidth = 6;
  BOARDS.before.forEach((metres, index) => {
    // The inset of 3 is half the line width, which keeps each frame inside its own half and out of
    // the neighbouring board.
    brush.strokeRect((index * width) / 2 + 3, half + 3, width / 2 - 6, half - 6);
    letter(brush, `${metres} m`, 64, ((index + 0.5) * width) / 2, half * 1.5);
  });
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** A plane that shows a part of the sign's texture, in shares of it from its lower left corner. */
function signPlane(width: number, height: number, u: readonly [number, number], v: readonly [number, number]) {
  const plane = new PlaneGeometry(width, height);
  const { uv } = plane.attributes;
  // A plane of one segment has only 0 and 1 as coordinates, so they can pick from the pairs: with
  // `v` as [0.5, 1], a lower corner gets 0.5 and an upper one 1.
  for (let i = 0; i < uv.count; i++) uv.setXY(i, u[uv.getX(i)], v[uv.getY(i)]);
  return plane;
}

export class CarreiraChegada {
  readonly group = new Group();
  private readonly smoke: GateSmoke;
  private readonly lights: Mesh<BoxGeometry, MeshBasicMaterial> | null = null;
  /**
   * Kept in a field because disposing a material does not dispose its texture. The constructor
   * relies on this order.
   */
  private readonly textures = [stripTexture(), signTexture()];
  private time = 0;

  constructor(
    readonly meta: number,
    low: boolean,
  ) {
    this.group.name = 'carreira-chegada';
    this.smoke = new GateSmoke(low);
    const [strip, sign] = this.textures;
    const steel = new MeshBasicMaterial({ color: GANTRY.colour });
    const signs = new MeshBasicMaterial({ map: sign });
    this.addStrip(strip);
    this.addGantry(steel, signs);
    for (const [index, metres] of BOARDS.before.entries()) this.addBoard(steel, signs, index, metres);
    if (!low) {
      this.lights = this.add(
        new Mesh(new BoxGeometry(...LIGHTS.size), new MeshBasicMaterial({ color: LIGHTS.purple })),
        0,
        LIGHTS.y,
      );
    }
    this.group.add(this.smoke.points);
    // Stays hidden until `frame` finds the player near enough.
    this.group.visible = false;
  }

  /** Until it is seen again it costs nothing. `calm`: nothing blinks, and the smoke drifts. */
  frame(dt: number, playerDistance: number, calm: boolean): void {
    const ahead = this.meta - playerDistance;
    this.group.visible = ahead < SHOWN.from && ahead > -SHOWN.to;
    if (!this.group.visible) return;
    // The group moves, not the player: with the line at 700 m and 100 m driven it stands at z =
    // -600, and after the line z turns positive.
    this.group.position.z = -ahead;
    // Counted only while in view, so blinking and smoke pause when the gate is hidden.
    this.time += dt;
    const pale = !calm && Math.floor(this.time * LIGHTS.perSecond) % 2 === 0;
    this.lights?.material.color.setHex(pale ? LIGHTS.pale : LIGHTS.purple);
    this.smoke.update(dt, calm);
  }

  /** The player has crossed the line. */
  burst(): void {
    this.smoke.burst();
  }

  dispose(): void {
    this.group.removeFromParent();
    this.group.traverse((node) => {
      // The smoke is made of points, not a mesh, so it is skipped here and disposes its own parts
      // below.
      if (!(node instanceof Mesh)) return;
      node.geometry.dispose();
      (node.material as Material).dispose();
    });
    this.smoke.dispose();
    for (const texture of this.textures) texture.dispose();
  }

  /** The road bends in the shader, so a piece may be in view although its true place is not. */
  private add<Piece extends Object3D>(piece: Piece, x: number, y: number, z = 0): Piece {
    piece.position.set(x, y, z);
    piece.frustumCulled = false;
    this.group.add(piece);
    return piece;
  }

  private addStrip(map: CanvasTexture): void {
    // The paint is see-through, so it writes no depth, and its render order puts it after other
    // transparent things of order 0.
    const paint = new MeshBasicMaterial({ map, transparent: true, opacity: STRIP.opacity, depthWrite: false });
    const plane = new PlaneGeometry(WIDTH, STRIP.lengthM).rotateX(-Math.PI / 2);
    this.add(new Mesh(plane, paint), 0, STRIP.y).renderOrder = 1;
  }

  private addGantry(steel: Material, signs: Material): void {
    const [, postHeight] = GANTRY.post;
    for (const side of [-1, 1]) {
      this.add(new Mesh(new BoxGeometry(...GANTRY.post), steel), side * GANTRY.x, postHeight / 2);
      const banner = new Mesh(signPlane(BANNER.width, BANNER.height, [0, 1], [0.5, 1]), signs);
      // One banner on each face of the beam; the one on the far side is turned round, or its text
      // could not be read from there.
      this.add(banner, 0, BANNER.y, side * BANNER.fromBeam).rotation.y = side < 0 ? Math.PI : 0;
    }
    this.add(new Mesh(new BoxGeometry(...GANTRY.beam), steel), 0, GANTRY.beamY);
  }

  private addBoard(steel: Material, signs: Material, index: number, before: number): void {
    const { width, height, post, postWidth, x } = BOARDS;
    // Positive z is the side the player comes from, so `before` serves directly as the offset from
    // the line.
    this.add(new Mesh(new BoxGeometry(postWidth, post, postWidth), steel), x, post / 2, before);
    const face = new Mesh(signPlane(width, height, [index / 2, (index + 1) / 2], [0, 0.5]), signs);
    // The face stands on top of its post: 2.4 + 0.75 puts its middle at 3.15 m.
    this.add(face, x, post + height / 2, before);
  }
}

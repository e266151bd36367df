/** Draws one car of the landing page's garage: its meshes, their colours, the floor and the glow of its lamps. */
import type { CarFile, CarMesh, Finish, FinishRole } from './carFile';
import { VERTEX } from './carFile';
import { CAR_SHADERS, FLOOR_SHADERS, GLOW_SHADERS } from './carShaders';

export type Triple = readonly [number, number, number];
type Context = WebGLRenderingContext | WebGL2RenderingContext;

/**
 * The car's meshes fill slots 0 to 2, the quad of the floor and the glow only slot 0, so both
 * names can share it.
 */
const ATTRIBUTES = { aPosition: 0, aNormal: 1, aFinish: 2, aCorner: 0 } as const;
const CORNERS = new Float32Array([-1, -1, 1, -1, -1, 1, 1, 1]);

/** A mesh on the GPU, with the finishes of its file. */
export interface Piece {
  vertices: WebGLBuffer;
  corners: WebGLBuffer;
  count: number;
  /**
   * Four numbers for each finish, in the file's order: the colour's three and the opacity. Finish
   * 2 begins at index 8.
   */
  colours: Float32Array;
  finishes: Float32Array;
  file: CarFile;
}

export interface View {
  /** Column by column. */
  matrix: Float32Array;
  eye: Triple;
}

export interface Light {
  /** Of the lamps along the walls, and of the underglow. */
  tone: Triple;
  neon: Triple;
  /** How much the paint changes with the angle. */
  shimmer: number;
}

class Program {
  readonly program: WebGLProgram;
  private readonly places = new Map<string, WebGLUniformLocation | null>();

  constructor(
    private readonly gl: Context,
    shaders: { vertex: string; fragment: string },
  ) {
    this.program = gl.createProgram();
    for (const [type, source] of [
      [gl.VERTEX_SHADER, shaders.vertex],
      [gl.FRAGMENT_SHADER, shaders.fragment],
    ] as const) {
      const shader = gl.createShader(type);
      if (!shader) throw new Error('The 3D context is gone.');
      gl.shaderSource(shader, source);
      gl.compileShader(shader);
      gl.attachShader(this.program, shader);
    }
    // Slots take effect only at linking, so they are bound first. A name that a shader lacks does
    // no harm.
    for (const [name, place] of Object.entries(ATTRIBUTES)) gl.bindAttribLocation(this.program, place, name);
    gl.linkProgram(this.program);
    // A shader that failed to compile also fails the link, so this one check catches both.
    if (!gl.getProgramParameter(this.program, gl.LINK_STATUS)) {
      throw new Error(gl.getProgramInfoLog(this.program) ?? 'A shader does not link.');
    }
  }

  /**
   * Uniforms go to the program in use, so this has to run before any other value is written for a
   * draw.
   */
  use(view: View, values: Readonly<Record<string, number | readonly number[]>>): void {
    const { gl } = this;
    gl.useProgram(this.program);
    gl.uniformMatrix4fv(this.at('uView'), false, view.matrix);
    gl.uniform3fv(this.at('uEye'), view.eye);
    for (const [name, value] of Object.entries(values)) this.set(name, value);
  }

  set(name: string, value: number | readonly number[]): void {
    const place = this.at(name);
    if (typeof value === 'number') this.gl.uniform1f(place, value);
    else if (value.length === 2) this.gl.uniform2fv(place, value);
    else this.gl.uniform3fv(place, value);
  }

  at(name: string): WebGLUniformLocation | null {
    const known = this.places.get(name);
    // A null is kept as well: the program has no such uniform, WebGL ignores writes to it, and it
    // is not looked up again.
    if (known !== undefined) return known;
    const place = this.gl.getUniformLocation(this.program, name);
    this.places.set(name, place);
    return place;
  }
}

/**
 * One picture is begin, the mirrored car, the floor, the upright car, then the glows. The methods
 * lean on the state left by the one before: the floor blends as drawCar has set it, and its
 * clearing of the depth needs the depth mask that drawCar turned on.
 */
export class CarPainter {
  private readonly gl: Context;
  private readonly car: Program;
  private readonly floor: Program;
  private readonly glow: Program;
  private readonly quad: WebGLBuffer;

  constructor(private readonly canvas: HTMLCanvasElement) {
    const wishes: WebGLContextAttributes = { antialias: true, alpha: true, premultipliedAlpha: true };
    const gl: Context | null = canvas.getContext('webgl2', wishes) ?? canvas.getContext('webgl', wishes);
    // Version 1 needs the extension for cars of more than 65,536 vertices.
    if (!gl || (!('drawBuffers' in gl) && !gl.getExtension('OES_element_index_uint'))) throw new Error('No 3D here.');
    this.gl = gl;
    this.car = new Program(gl, CAR_SHADERS);
    this.floor = new Program(gl, FLOOR_SHADERS);
    this.glow = new Program(gl, GLOW_SHADERS);
    this.quad = this.upload(gl.ARRAY_BUFFER, CORNERS);
    gl.enable(gl.BLEND);
  }

  add(file: CarFile, { vertices, corners }: CarMesh): Piece {
    const { gl } = this;
    const { finishes } = file.head;
    return {
      vertices: this.upload(gl.ARRAY_BUFFER, vertices),
      corners: this.upload(gl.ELEMENT_ARRAY_BUFFER, corners),
      count: corners.length,
      colours: Float32Array.from(finishes.flatMap(({ colour, opacity }) => [...colour, opacity])),
      finishes: Float32Array.from(finishes.flatMap(finishNumbers)),
      file,
    };
  }

  remove({ vertices, corners }: Piece): void {
    this.gl.deleteBuffer(vertices);
    this.gl.deleteBuffer(corners);
  }

  /** Leaves out the triangles in whose place parts have come. */
  leaveOut(piece: Piece, all: Uint32Array, replaced: ReadonlySet<number>): void {
    // The replaced numbers count triangles of the mesh's full list, so `all` must be that list and
    // not one already shortened. With 9 corners and triangle 1 replaced, corners 3 to 5 go and 6
    // remain. An empty set brings everything back.
    const kept = all.filter((_, corner) => !replaced.has(Math.floor(corner / 3)));
    this.gl.bindBuffer(this.gl.ELEMENT_ARRAY_BUFFER, piece.corners);
    this.gl.bufferData(this.gl.ELEMENT_ARRAY_BUFFER, kept, this.gl.STATIC_DRAW);
    // drawElements reads this many corners, and the buffer may just have become shorter.
    piece.count = kept.length;
  }

  recolour(piece: Piece, role: FinishRole, finish: Partial<Finish>): void {
    for (const [number, original] of piece.file.head.finishes.entries()) {
      if (original.role !== role) continue;
      // Starts from the file's finish, not the one worn now, so whatever the new finish leaves out
      // returns to the original. The changed arrays reach the GPU at the next drawCar.
      const worn = { ...original, ...finish };
      piece.colours.set([...worn.colour, worn.opacity], 4 * number);
      piece.finishes.set(finishNumbers(worn), 4 * number);
    }
  }

  begin(): void {
    const { gl, canvas } = this;
    gl.viewport(0, 0, canvas.width, canvas.height);
    // A clear skips the depth while its mask is off, and drawFloor and drawGlow leave it off.
    gl.depthMask(true);
    gl.clearColor(0, 0, 0, 0);
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
  }

  /** `mirror` is 1, or −1 for the picture in the floor. */
  drawCar(view: View, light: Light, mirror: 1 | -1, pieces: readonly (readonly [Piece, Float32Array])[]): void {
    const { gl, car } = this;
    gl.enable(gl.DEPTH_TEST);
    gl.depthMask(true);
    // This blending takes colours already multiplied by their opacity, as the canvas was asked to
    // expect them.
    gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
    car.use(view, { uMirror: mirror, uTone: light.tone, uNeon: light.neon, uShimmer: light.shimmer });
    for (const attribute of [0, 1, 2]) gl.enableVertexAttribArray(attribute);
    for (const [piece, place] of pieces) {
      gl.bindBuffer(gl.ARRAY_BUFFER, piece.vertices);
      gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, piece.corners);
      // A pointer keeps the buffer bound at that moment, so the vertices are bound first.
      // Positions arrive as whole numbers, while normals are scaled so that 127 becomes 1.
      gl.vertexAttribPointer(ATTRIBUTES.aPosition, 3, gl.SHORT, false, VERTEX.bytes, 0);
      gl.vertexAttribPointer(ATTRIBUTES.aNormal, 3, gl.BYTE, true, VERTEX.bytes, VERTEX.normalAt);
      gl.vertexAttribPointer(ATTRIBUTES.aFinish, 1, gl.UNSIGNED_BYTE, false, VERTEX.bytes, VERTEX.finishAt);
      gl.uniformMatrix4fv(car.at('uPlace'), false, place);
      gl.uniform4fv(car.at('uColours'), piece.colours);
      gl.uniform4fv(car.at('uFinishes'), piece.finishes);
      // Without a paint finish this is −1, which is no finish's number.
      car.set(
        'uPaint',
        piece.file.head.finishes.findIndex(({ role }) => role === 'paint'),
      );
      gl.drawElements(gl.TRIANGLES, piece.count, gl.UNSIGNED_INT, 0);
    }
    // Slot 0 stays on for the quad. The others would go on pointing at a piece's vertices, which
    // remove may delete.
    for (const attribute of [1, 2]) gl.disableVertexAttribArray(attribute);
  }

  /** `half` is half the car's width and length. */
  drawFloor(view: View, light: Light, half: readonly [number, number]): void {
    const { gl } = this;
    // The car stands on the floor, whatever its mirrored picture has left in the depth.
    gl.clear(gl.DEPTH_BUFFER_BIT);
    // The floor writes no depth, so it cannot hide parts of the car drawn after it.
    gl.depthMask(false);
    this.floor.use(view, { uTone: light.tone, uNeon: light.neon, uHalf: half });
    this.drawQuad();
  }

  /** `size` is a share of half the picture's height, at one metre from the eye. */
  drawGlow(view: View, middle: Triple, size: number, glow: Triple): void {
    const { gl, canvas } = this;
    gl.depthMask(false);
    gl.blendFunc(gl.ONE, gl.ONE);
    // The width is scaled by the picture's proportions to keep the glow round: at 1600 by 800
    // pixels, size 0.1 gives 0.05 and 0.1, which is 40 pixels of either half.
    this.glow.use(view, { uMiddle: middle, uSize: [(size * canvas.height) / canvas.width, size], uGlow: glow });
    this.drawQuad();
  }

  private drawQuad(): void {
    const { gl } = this;
    gl.bindBuffer(gl.ARRAY_BUFFER, this.quad);
    gl.enableVertexAttribArray(ATTRIBUTES.aCorner);
    gl.vertexAttribPointer(ATTRIBUTES.aCorner, 2, gl.FLOAT, false, 0, 0);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
  }

  private upload(
    target: number,
    bytes: Float32Array<ArrayBuffer> | Uint8Array<ArrayBuffer> | Uint32Array<ArrayBuffer>,
  ): WebGLBuffer {
    const buffer = this.gl.createBuffer();
    this.gl.bindBuffer(target, buffer);
    this.gl.bufferData(target, bytes, this.gl.STATIC_DRAW);
    return buffer;
  }
}

/**
 * Both add and recolour take this order, so a finish keeps its layout in uFinishes when it
 * changes. A missing `lit` counts as 0.
 */
function finishNumbers({ metal, rough, coat, lit }: Finish): number[] {
  return [metal, rough, coat, Number(lit ?? false)];
}

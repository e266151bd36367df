// Makes the software GPU stand in for other drivers.
import type { SceneParams } from '../scene';

const PARALLEL_COMPILE = 'KHR_parallel_shader_compile';
const MULTI_DRAW = 'WEBGL_multi_draw';
const COMPLETION_STATUS_KHR = 0x91b1;
const COMPILES_IN_MS = 50;
/**
 * Matches by prefix, so drawArraysInstanced is caught as well, while the anchored clear$ spares
 * clearColor and drawBuffers keeps working.
 */
const DRAW_CALLS = /^(draw(Arrays|Elements)|multiDraw|clear$|blitFramebuffer)/;

/** When each program of the page was handed to the driver. */
const linkedAt = new Map<WebGLProgram, number>();

function skipDrawCalls(prototype: object): void {
  for (const name of Object.getOwnPropertyNames(prototype)) {
    if (DRAW_CALLS.test(name)) Reflect.set(prototype, name, () => {});
  }
}

/** Before the boot. */
export function poseAsDriver(params: SceneParams): void {
  const { prototype } = WebGL2RenderingContext;
  // Taken before the prototype is overwritten, since the replacements below call these and would
  // otherwise call themselves.
  const { getExtension, getProgramParameter, linkProgram } = prototype;
  const parallel = params.flag('parallel');
  const raster = params.flag('raster', true);
  const multiDraw = params.flag('multidraw', true);
  if (!raster) skipDrawCalls(prototype);
  Object.assign(prototype, {
    linkProgram(this: WebGL2RenderingContext, program: WebGLProgram) {
      linkedAt.set(program, performance.now());
      linkProgram.call(this, program);
    },
    getExtension(this: WebGL2RenderingContext, name: string) {
      if (parallel && name === PARALLEL_COMPILE) return { COMPLETION_STATUS_KHR };
      if (!multiDraw && name === MULTI_DRAW) return null;
      const extension = Reflect.apply(getExtension, this, [name]);
      // The multi-draw calls live on the extension's own prototype, which is reached only through
      // an extension object, so they are silenced here and not with the rest.
      if (!raster && extension && name === MULTI_DRAW) skipDrawCalls(Object.getPrototypeOf(extension));
      return extension;
    },
    getProgramParameter(this: WebGL2RenderingContext, program: WebGLProgram, name: number) {
      if (name !== COMPLETION_STATUS_KHR) return getProgramParameter.call(this, program, name);
      // Answers by the clock without asking the driver: a program linked at 1000 ms is unfinished
      // until just after 1050 ms. One never linked counts from time zero.
      return performance.now() - (linkedAt.get(program) ?? 0) > COMPILES_IN_MS;
    },
  });
}

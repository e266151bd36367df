// Plays a driver that compiles in the background, which a browser drawing in software does not have and most phones do.
import { BoxGeometry, DirectionalLight, Mesh, MeshStandardMaterial } from 'three';
import { programIdOf, programsOf } from '@/render/engineInternals';
import { renderFrame } from '@/render/GameRenderer';
import { bakeNightEnv } from '@/render/surfaces/envMaps';
import {
  parallelShaders,
  prepareObject,
  prewarmAsync,
  touchPrograms,
  untouchedPrograms,
} from '@/render/warmup/shaderWarmup';
import { probeRenderer } from './probeRenderer';

/**
 * The query that KHR_parallel_shader_compile adds to getProgramParameter. It answers at once
 * whether a link is done, while other queries wait for the link to end.
 */
const COMPLETION_STATUS_KHR = 0x91b1;
const PATIENT_MS = 600_000;

/** Every program is "still compiling" while `busy` is set. Asking for its uniforms then would stall a real driver. */
function backgroundDriver(canvas: HTMLCanvasElement) {
  // A canvas hands out the same context object on each later request for webgl2, so the renderer
  // made on this canvas afterwards gets the methods replaced here.
  const gl = canvas.getContext('webgl2');
  if (!gl) throw new Error('No WebGL 2');
  const driver = { busy: true, polls: 0, stalls: 0, links: 0 };
  // Taken from the prototype because the replacements become properties of `gl` itself. Calling
  // `gl.linkProgram` inside its own replacement would recurse without end.
  const { getExtension, getProgramParameter, linkProgram } = WebGL2RenderingContext.prototype;
  Object.assign(gl, {
    getExtension: (name: string) =>
      name === 'KHR_parallel_shader_compile' ? { COMPLETION_STATUS_KHR } : Reflect.apply(getExtension, gl, [name]),
    // A status query counts as a poll and is answered from `busy` alone. Another query still
    // reaches the driver, but while `busy` is set it counts as a stall.
    getProgramParameter(program: WebGLProgram, name: number) {
      if (name === COMPLETION_STATUS_KHR) driver.polls++;
      else if (driver.busy) driver.stalls++;
      return name === COMPLETION_STATUS_KHR ? !driver.busy : getProgramParameter.call(gl, program, name);
    },
    linkProgram(program: WebGLProgram) {
      driver.links++;
      linkProgram.call(gl, program);
    },
  });
  return driver;
}

export async function checkWarmup() {
  const canvas = document.createElement('canvas');
  const driver = backgroundDriver(canvas);
  const renderer = probeRenderer({ aa: 4, bloom: true, ssr: 1, grade: true, cine: true, mblur: true }, canvas);
  const { scene, renderer: engine } = renderer;

  /** Keeps the driver busy through some polls, then lets it finish. Answers the programs linked after that. */
  async function outwait(work: Promise<unknown>) {
    let finished = false;
    void work.then(() => {
      finished = true;
    });
    // The wait ends at 20 polls beyond the count so far, or when the work finishes, whichever
    // comes first. Work that finishes here did so without waiting for the driver.
    const polledEnough = driver.polls + 20;
    while (driver.polls < polledEnough && !finished) await new Promise(requestAnimationFrame);
    // The fields are evaluated in order, so `links` is read after touchPrograms has run and links
    // made by that call do not count as late.
    const early = { finishedEarly: finished, touchedEarly: touchPrograms(renderer), links: driver.links };
    // The driver is freed before the await, since the work may be waiting for it. It stays free
    // for touchPrograms, so those queries are not stalls, and is busy again for the next piece of
    // work.
    driver.busy = false;
    await work;
    touchPrograms(renderer);
    driver.busy = true;
    return {
      finishedEarly: early.finishedEarly,
      touchedEarly: early.touchedEarly,
      linkedLate: driver.links - early.links,
    };
  }

  const baking = bakeNightEnv(engine);
  const environment = await outwait(baking);
  scene.environment = await baking;
  scene.add(new DirectionalLight());
  const post = await outwait(prewarmAsync(renderer, scene, PATIENT_MS));
  const crate = new Mesh(new BoxGeometry().translate(0, 0, -4), new MeshStandardMaterial());
  renderer.idleWarm = true;
  const object = await outwait(prepareObject(renderer, crate, PATIENT_MS));

  // Taken after the three waits, so the difference returned as `linkedInFrame` holds just what was
  // linked from here on.
  const { links } = driver;
  let discards = 0;
  Object.assign(engine.getContext(), { invalidateFramebuffer: () => discards++ });
  scene.add(crate);
  // Changed only now, so a program that wet road needs and the warm-up did not link would show up
  // in `linkedInFrame`.
  renderer.roadWet = 1;
  renderFrame(renderer);
  return {
    parallel: parallelShaders(renderer),
    waits: [environment, post, object],
    stalls: driver.stalls,
    linkedInFrame: driver.links - links,
    untouched: untouchedPrograms(renderer),
    knowsProgram: programsOf(engine).some((program) => program.id === programIdOf(engine, crate.material)),
    discards,
  };
}

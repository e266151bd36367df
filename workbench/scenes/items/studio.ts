// A menu's small 3D stage with one ball of each surface kind, lamps for its bloom, and the petrol station in miniature.
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  CylinderGeometry,
  Float32BufferAttribute,
  Group,
  Mesh,
  SphereGeometry,
  TorusGeometry,
  Vector3,
} from 'three';
import '@/shell/page/pageStyles';
import { installWorldBend } from '@/render/bend/installWorldBend';
import type { RenderTier } from '@/render/pixelRatio';
import { createStudio, disposeStudio, type Studio3D, studioStats, studiosAlive } from '@/render/stage/Studio3D';
import { compileNext, drawStudio, fitCanvas } from '@/render/stage/stageFrames';
import { castShadows, lightNight } from '@/render/stage/stageLights';
import { addStatic, flatten, glowMaterial, loadTemplates, solidMaterial } from '@/render/stage/stageModels';
import { addPmat } from '@/render/surfaces/pmatMaterial';
import { POSTO_LAMP_GAIN } from '@/scenery/stages/result/postoModel';
import { aimCamera } from '@/scenery/stages/stageKit';
import type { Scene } from '../../scene';
import { emptyPage } from '../../stage';

/**
 * Furnishes a small stage with generated sample shapes and a scaled-down model, and draws it once.
 * `visit` does the whole round, from creating the studio to the draw, and hands the stage to its
 * caller, who decides whether it is disposed. `show` runs and disposes the visits asked for,
 * noting the studios alive after each, then makes one more that stays and is measured.
 */
const MODEL_URL = new URL('../../../src/scenery/stages/posto.glb', import.meta.url).href;
// biome-ignore format: colour, roughness and metalness, in the order of the kinds
const SAMPLES = [[0xc92a1e, 0.4, 0], [0xe0b040, 0.3, 1], [0x9a6234, 0.7, 0], [0x30343c, 0.9, 0], [0x8d8a84, 0.9, 0], [0x2fb6d8, 0.1, 0], [0xc8a878, 0.9, 0]] as const;

/**
 * Changes the shape in place: a vertex colour and the surface values are added before the stage
 * takes the geometry over. Without `pmat`, as for the ring, `addPmat` gets undefined.
 */
function painted(stage: Studio3D, shape: BufferGeometry, colour: number, pmat?: [number, number, number]) {
  // Each vertex gets the same three components, so a shape of 8 vertices ends up with 24 numbers,
  // matching the item size of 3.
  const colours = Array.from({ length: shape.getAttribute('position').count }, () => new Color(colour).toArray());
  addPmat(shape.setAttribute('color', new Float32BufferAttribute(colours.flat(), 3)), pmat);
  return stage.geo(shape);
}

function addSamples(stage: Studio3D): void {
  const smooth = solidMaterial(stage, { smooth: true });
  SAMPLES.forEach(([colour, roughness, metalness], kind) => {
    // The fourth ball stands at x = 0 and the outer ones at -2.25 and 2.25. Lifting them by their
    // radius makes them rest on y = 0. The offset is baked into the geometry, so the meshes stay
    // at the origin.
    const ball = new SphereGeometry(0.3, 32, 16).translate(0.75 * (kind - 3), 0.3, 1.6);
    // The place in SAMPLES is passed on as the third surface value, so reordering the samples
    // changes their kinds.
    stage.scene.add(new Mesh(painted(stage, ball, colour, [roughness, metalness, kind]), smooth));
  });
  // The heights fit together: the floor's top is at -0.2, where the plinth begins, and the
  // plinth's top is at 0, where the balls rest.
  const floor = painted(stage, new BoxGeometry(40, 0.1, 40).translate(0, -0.25, 0), 0x3a3a42, [0.9, 0, 4]);
  const plinth = painted(stage, new CylinderGeometry(3.4, 3.5, 0.2, 48).translate(0, -0.1, 0), 0x4a4e58, [0.4, 0.8, 1]);
  // A torus is built standing upright, so a quarter turn lays it flat around the plinth's upper
  // edge, just outside its radius of 3.4.
  const ring = painted(stage, new TorusGeometry(3.42, 0.02, 4, 64).rotateX(Math.PI / 2), 0x9b5cff);
  addStatic(
    stage,
    new Group().add(new Mesh(floor, stage.base), new Mesh(plinth, stage.base), new Mesh(ring, glowMaterial(stage))),
  );
}

async function addMiniature(stage: Studio3D): Promise<void> {
  const templates = await loadTemplates(stage, MODEL_URL);
  // Keeps the nodes with 'base' or 'luz' anywhere in their name; the rest of the model is left
  // out.
  const parts = [...templates].filter(([name]) => /base|luz/.test(name)).map(([, node]) => node);
  const { base, glow } = flatten(stage, new Group().add(...parts));
  const lamps = glowMaterial(stage, new Color().setScalar(POSTO_LAMP_GAIN / 2));
  const miniature = new Group().add(new Mesh(base, stage.base), new Mesh(glow, lamps));
  miniature.scale.setScalar(0.19);
  miniature.position.set(-1.9, 0, 3.6);
  miniature.rotation.y = Math.PI + 0.35;
  stage.scene.add(miniature);
}

async function visit(host: HTMLElement, quality: RenderTier): Promise<Studio3D> {
  const stage = createStudio(host, { quality, postAA: true });
  if (!stage) throw new Error('No GPU context for the stage.');
  lightNight(stage);
  addSamples(stage);
  // Awaited here so that the shadows, the compiling and the draw below find the miniature in the
  // scene.
  await addMiniature(stage);
  castShadows(stage, new Vector3(), 4, 1024);
  stage.camera.position.set(0, 2.2, 7.5);
  aimCamera({ camera: stage.camera, ...fitCanvas(stage) }, new Vector3(0, 0.4, 0), { x: 0, y: 0 });
  // The work happens in the condition: `compileNext` is called until its answer is truthy, and
  // only then is the stage drawn. The loop does not yield, so the page stands still meanwhile.
  while (!compileNext(stage));
  drawStudio(stage);
  return stage;
}

export default {
  about: 'A model on the small stage of the menus: quality, and visits (stages opened and closed before it)',
  async show(params) {
    installWorldBend();
    const host = emptyPage();
    const quality = params.text<RenderTier>('quality', 'high');
    const left: ReturnType<typeof studiosAlive>[] = [];
    for (let visits = params.number('visits', 0); visits > 0; visits--) {
      // The count follows the disposal, so it shows what a closed visit leaves behind.
      disposeStudio(await visit(host, quality));
      left.push(studiosAlive());
    }
    return { shown: studioStats(await visit(host, quality)), left };
  },
} satisfies Scene;

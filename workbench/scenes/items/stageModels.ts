// What the stages are furnished with, one model beside the other on a small stage.
import { Group, Vector3 } from 'three';
import '@/shell/page/pageStyles';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { createStudio, disposeStudio, type Studio3D } from '@/render/stage/Studio3D';
import { drawStudio, fitCanvas } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { addStatic, loadTemplates } from '@/render/stage/stageModels';
import { CONTAINERS_MODEL_URL, GARAGE_MODEL_URL, PRIZES_MODEL_URL } from '@/scenery/stages/stageOptions';
import type { Scene } from '../../scene';
import { emptyPage } from '../../stage';

/**
 * Lines up named nodes of one model file along the x axis and places the camera so that the row
 * fits the canvas. The loop that places the nodes also adds up the width in `right`, which the
 * framing afterwards needs together with the canvas size. The stage outlives `show`, since the
 * scene is reusable, and the next showing disposes it before creating its own. An unknown node
 * name stops the scene with an error.
 */
const FILES: Record<string, string> = {
  premios: PRIZES_MODEL_URL,
  garagem: GARAGE_MODEL_URL,
  containers: CONTAINERS_MODEL_URL,
  selos: new URL('../../../src/shop/showcase/selos.glb', import.meta.url).href,
};
/** As the stages open them. */
const LIDS = [
  { ending: '_porta', turn: [0, -1.95, 0], lift: 0 },
  { ending: 'presente_tampa', turn: [-0.7, 0, 0.35], lift: 0.55 },
  { ending: 'pacote_tampa', turn: [-1.1, 0, 0], lift: 0.25 },
  { ending: 'cubo_tampa', turn: [-0.9, 0, 0], lift: 0.3 },
  { ending: 'mochila_tampa', turn: [-1.75, 0, 0], lift: 0 },
  { ending: 'caixote_tampa', turn: [-1.95, 0, 0], lift: 0 },
  { ending: '_porta_e', turn: [0, -2.05, 0], lift: 0 },
  { ending: '_porta_d', turn: [0, 2.05, 0], lift: 0 },
] satisfies { ending: string; turn: [number, number, number]; lift: number }[];

let stage: Studio3D | null = null;

export default {
  about:
    'Models of the stages: file (premios, garagem, containers, selos), nodes (with + between them), yaw, pitch, open, glow',
  reusable: true,
  async show(params) {
    installWorldBend();
    if (stage) disposeStudio(stage);
    stage = createStudio(emptyPage(), { quality: 'high', postAA: true });
    if (!stage) throw new Error('No GPU context for the stage.');
    lightNight(stage, 0);
    const templates = await loadTemplates(stage, FILES[params.text('file', 'premios')]);
    const row = new Group();
    let right = 0;
    // Splits at a space too, because a plus sign in a query string is commonly read as one.
    for (const name of params.text('nodes', 'cofre_p+cofre_m+cofre_g+cofre_l').split(/[ +]/)) {
      const node = templates.get(name);
      if (!node) throw new Error(`There is no "${name}"`);
      if (params.flag('open')) {
        node.traverse((part) => {
          // The match is on the end of the name, so a part ending in '_porta_e' does not count as
          // '_porta' and gets its own turn.
          const lid = LIDS.find(({ ending }) => part.name.endsWith(ending));
          if (!lid) return;
          // The turn replaces the part's rotation, in radians, while the lift is added to the
          // height it already has.
          part.rotation.fromArray(lid.turn);
          part.position.y += lid.lift;
        });
      }
      const width = params.number('gap', 1.1);
      node.position.x = right;
      node.rotation.set(params.number('pitch', 0), params.number('yaw', 0.4), 0);
      right += width;
      row.add(node);
    }
    const { W, H } = fitCanvas(stage);
    // Four nodes at the default gap give 4.4, more than the 2.13 that a height of 1.2 needs on a
    // 1600 by 900 canvas. A single node gives 1.1, so there the height decides.
    const span = Math.max(right, (params.number('height', 1.2) * W) / H);
    // `right` lies one gap past the last node. With four nodes that one stands at 3.3, so the
    // middle is 1.65.
    const middle = new Vector3((right - params.number('gap', 1.1)) / 2, params.number('middle', 0.45), 0);
    addStatic(stage, row, Number.parseInt(params.text('glow', '5fe3ff'), 16));
    // The field of view is vertical and in degrees, so dividing by 360 gives half of it in
    // radians. Its tangent times the aspect ratio covers half the width: at 90 degrees on a square
    // canvas, a span of 4.4 needs a distance of 2.2.
    const distance = span / 2 / Math.tan(Math.atan(Math.tan((stage.camera.fov * Math.PI) / 360) * (W / H)));
    stage.camera.position.copy(middle).add(new Vector3(0, 0.22 * distance, distance));
    stage.camera.lookAt(middle);
    stage.camera.updateProjectionMatrix();
    drawStudio(stage);
  },
} satisfies Scene;

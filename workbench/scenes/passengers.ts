// Dolls on one seat of a real cabin, side by side: what they act out, or what they wear.
import {
  AmbientLight,
  Color,
  DirectionalLight,
  PerspectiveCamera,
  Scene as Stage,
  Vector3,
  type WebGLRenderer,
} from 'three';
import { runSync } from '@/base/slicedJobs';
import { planSeats, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { buildInterior } from '@/cockpit/interior/buildInterior';
import { factoryInterior } from '@/cockpit/interior/interiorChoice';
import { buildRearBench } from '@/cockpit/interior/parts/rearBench';
import { Passenger } from '@/cockpit/passengers/doll/Passenger';
import { updateDoll } from '@/cockpit/passengers/doll/updateDoll';
import { DOLL_ACTS, type DollAct } from '../people/dollActs';
import { dressedDolls } from '../people/dressedDolls';
import type { Scene, SceneParams } from '../scene';
import { plainRenderer } from '../stage';

/** The hardest of all cars. */
const SEATS: Readonly<Record<string, string>> = { narrow: 'besouro.front', low: 'onca.front', rear: 'falke8.rearL' };
/**
 * A fixed step, so the time a doll has lived depends on the parameters and not on how fast the
 * machine draws.
 */
const FRAME_S = 1 / 60;
/** From the hip: how far ahead the cabin is cut open, and what the camera looks at through the cut. */
const VIEWS = {
  front: { turn: 0, cutM: 0.6, toY: 0.36, fov: 30 },
  half: { turn: 0.7, cutM: 0.5, toY: 0.36, fov: 30 },
  face: { turn: 0.15, cutM: 0.6, toY: 0.62, fov: 11 },
} as const;
/**
 * The deepest cut for a seat that has another ahead of it. The front view asks for 0.6 and gets
 * 0.36 there, which puts the near plane at 2.2 - 0.36 = 1.84 m.
 */
const REAR_CUT_M = 0.36;
/**
 * From the camera to the point it looks at. The near plane lies at this distance less the cut, so
 * a cut must stay smaller than this.
 */
const AWAY_M = 2.2;

/**
 * One picture of the sheet. The act is a function that is called once with the doll, after it has
 * settled.
 */
interface Cell {
  look: DollLook;
  act: DollAct;
}

/**
 * Looks for the sheet among the acts first and among the dressed dolls second. Acts are all played
 * by the one look made from the seed; clothes are shown by dolls that do `nothing`. A name found
 * in neither gives an empty list.
 */
function cellsOf(params: SceneParams): Cell[] {
  const sheet = params.text('sheet', 'emotes');
  const look = dollLookFromSeed(params.text('seed', 'carona|Ana'));
  // Here `all` gives a flat array and a single sheet gives a record; Object.values below reads
  // both alike.
  const acts = sheet === 'all' ? Object.values(DOLL_ACTS).flatMap(Object.values<DollAct>) : DOLL_ACTS[sheet];
  if (acts) return Object.values(acts).map((act) => ({ look, act }));
  return (dressedDolls(sheet) ?? []).map((worn) => ({ look: worn, act: DOLL_ACTS.others.nothing }));
}

/**
 * Builds the car's cabin at once, without slices, and puts it on a lit stage of its own. A role
 * that the car does not have falls back on its first seat.
 */
function buildCabin(model: string, role: string): { stage: Stage; seat: SeatSpot; root: Stage['children'][number] } {
  const spec = CAR_SPECS[model];
  const { root, layout } = runSync(buildInterior(spec, false, factoryInterior(spec), 'mid'));
  const { seats } = planSeats(spec, layout);
  const seat = seats.find((one) => one.role === role) ?? seats[0];
  const stage = new Stage();
  stage.background = new Color(0x5a6472);
  const lamp = new DirectionalLight(0xfff2e0, 2);
  lamp.position.set(-1, 2, -3);
  stage.add(root, new AmbientLight(0xffffff, 1.6), lamp);
  // The bench is set at the hip of the chosen seat, so that a doll in the back has something under
  // it.
  if (seat.frontSeat) root.add(buildRearBench(layout, seat.hip.z, seat.hip.y, 0xf03a3a).group);
  return { stage, seat, root };
}

/**
 * Draws one cell, counted from the top left. The renderer measures y from the bottom, hence the
 * subtraction: cell 7 of 5 columns is column 2, row 1, and with rows of 200 in a window of 800 its
 * lower edge is at 800 - 2 * 200 = 400.
 */
function drawCell(renderer: WebGLRenderer, nth: number, columns: number, rows: number, draw: (aspect: number) => void) {
  const width = Math.floor(innerWidth / columns);
  const height = Math.floor(innerHeight / rows);
  const box = [(nth % columns) * width, innerHeight - (Math.floor(nth / columns) + 1) * height, width, height] as const;
  renderer.setViewport(...box);
  renderer.setScissor(...box);
  draw(width / height);
}

export default {
  about:
    'Dolls on a seat: sheet=all|emotes|dances|reactions|gags|props|others, or hair|tops|special|masks|details; seat=narrow|low|rear|model.role, view=front|half|face, at (seconds), pull (sideways), seed, columns',
  reusable: true,
  show(params) {
    const wanted = params.text('seat', 'narrow');
    // A short name is looked up first; anything else is read as model.role itself, so
    // `besouro.front` means the same as `narrow`.
    const [model, role] = (SEATS[wanted] ?? wanted).split('.');
    const { stage, seat, root } = buildCabin(model, role);
    const view = VIEWS[params.text<keyof typeof VIEWS>('view', 'front')];
    const cells = cellsOf(params);
    // More columns than rows, to suit a wide window: 10 cells give the root of 16, so 4 columns,
    // and 3 rows.
    const columns = params.number('columns', Math.ceil(Math.sqrt(cells.length * 1.6)));
    const signals = { speedK: 0.4, latG: params.number('pull', 0) };
    const renderer = plainRenderer();
    // Keeps the clearing before each render inside its own cell; otherwise only the last doll
    // would be left in the picture.
    renderer.setScissorTest(true);
    // The filter also does the drawing: its callback plays and draws a cell, then keeps it if the
    // doll reports itself broken.
    const broken = cells.filter(({ look, act }, nth) => {
      const doll = new Passenger(look, seat, undefined, 0, { headed: true });
      root.add(doll.rig.root);
      root.updateMatrixWorld(true);
      // Half a second to settle on the seat, so that the act starts from rest and not from the
      // pose the doll was built in.
      for (let time = 0; time < 0.5; time += FRAME_S) updateDoll(doll, FRAME_S, signals);
      act(doll);
      for (let time = 0; time < params.number('at', 0.9); time += FRAME_S) updateDoll(doll, FRAME_S, signals);
      drawCell(renderer, nth, columns, Math.ceil(cells.length / columns), (aspect) => {
        // The cabin is cut open by the near plane alone: whatever lies closer to the camera than
        // AWAY_M - cut is not drawn.
        const cut = seat.frontSeat ? Math.min(REAR_CUT_M, view.cutM) : view.cutM;
        const camera = new PerspectiveCamera(view.fov, aspect, AWAY_M - cut, 20);
        // The height is scaled by the doll's own fit, so smaller and larger dolls are framed
        // alike.
        const target = new Vector3(0, view.toY * doll.fit, 0).add(seat.hip);
        camera.position
          .set(-seat.side * Math.sin(view.turn), 0, -Math.cos(view.turn))
          .multiplyScalar(AWAY_M)
          .add(target);
        camera.lookAt(target);
        renderer.render(stage, camera);
      });
      // The dolls share one seat, so each has to leave before the next sits down.
      doll.rig.root.removeFromParent();
      doll.dispose();
      return doll.broken;
    });
    renderer.setScissorTest(false);
    return { cells: cells.length, broken: broken.length };
  },
} satisfies Scene;

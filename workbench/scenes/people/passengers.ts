// Dolls on one seat of a real cabin, side by side: what they act out, or what they wear.
import { AmbientLight, Color, DirectionalLight, type Group, PerspectiveCamera, Scene as Stage, Vector3 } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { planSeats, type SeatSpot } from '@/cars/cabin/seatPlan';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { type DollLook, dollLookFromSeed } from '@/cars/figures/dollLook';
import { buildInterior } from '@/cockpit/interior/buildInterior';
import { factoryInterior } from '@/cockpit/interior/interiorChoice';
import { buildRearBench } from '@/cockpit/interior/parts/rearBench';
import { type DriverGrip, Passenger } from '@/cockpit/passengers/doll/Passenger';
import { updateDoll } from '@/cockpit/passengers/doll/updateDoll';
import { makeGrip } from '@/cockpit/passengers/wheelGrip';
import { DOLL_ACTS, type DollAct } from '../../people/dollActs';
import { dressedDolls } from '../../people/dressedDolls';
import type { Scene, SceneParams } from '../../scene';
import { drawIntoCell, plainRenderer } from '../../stage';

/** The hardest of all cars. */
const SEATS: Readonly<Record<string, string>> = { narrow: 'besouro.front', low: 'onca.front', rear: 'falke8.rearL' };
/**
 * Simulated time moves by this much however long a frame really takes, so `at` means the same on a
 * slow machine.
 */
const FRAME_S = 1 / 60;
/** From the hip: how far ahead the cabin is cut open, and what the camera looks at through the cut. */
const VIEWS = {
  front: { turn: 0, cutM: 0.6, toY: 0.36, fov: 30 },
  half: { turn: 0.7, cutM: 0.5, toY: 0.36, fov: 30 },
  face: { turn: 0.15, cutM: 0.6, toY: 0.62, fov: 11 },
} as const;
type View = (typeof VIEWS)[keyof typeof VIEWS];
/** Up to the seat ahead; and beyond the steering wheel. */
const CUTS = { rear: 0.36, driver: 0.95 } as const;
/**
 * The camera's distance from its target, and the measure the cuts are taken from: a cut of 0.6
 * puts the near plane at 1.6 m.
 */
const AWAY_M = 2.2;
/**
 * Lived through before the act, about 30 steps of FRAME_S.
 */
const SETTLE_S = 0.5;

/**
 * Who sits there and what is done; one cell becomes one picture.
 */
interface Cell {
  look: DollLook;
  act: DollAct;
}

/**
 * A sheet is either acts or clothes. For acts the look is the same throughout and comes from the
 * seed; for clothes the looks differ and the act is `nothing`. Acts are tried first, and an
 * unknown name ends in no cells.
 */
function cellsOf(params: SceneParams): Cell[] {
  const sheet = params.text('sheet', 'emotes');
  const look = dollLookFromSeed(params.text('seed', 'carona|Ana'));
  const acts = sheet === 'all' ? Object.values(DOLL_ACTS).flatMap(Object.values<DollAct>) : DOLL_ACTS[sheet];
  if (acts) return Object.values(acts).map((act) => ({ look, act }));
  return (dressedDolls(sheet) ?? []).map((worn) => ({ look: worn, act: DOLL_ACTS.others.nothing }));
}

/**
 * Built once and shared by the whole sheet. Only the doll in the seat changes from cell to cell,
 * so whatever playCell adds to the root has to be taken out again.
 */
interface Cabin {
  stage: Stage;
  root: Group;
  seat: SeatSpot;
  /**
   * Made for any seat, but handed over only to a doll that reports itself the driver.
   */
  grip: DriverGrip;
}

/**
 * Runs the sliced building job to its end, because the scene draws without waiting. The grip is
 * made from the wheel and layout of this very cabin, so the driver's hands match what is drawn.
 */
function buildCabin(model: string, role: string): Cabin {
  const spec = CAR_SPECS[model];
  const { root, layout, wheel } = runSync(buildInterior(spec, false, factoryInterior(spec), 'mid'));
  const { seats } = planSeats(spec, layout);
  // A role that this car lacks gives its first seat instead of an error.
  const seat = seats.find((one) => one.role === role) ?? seats[0];
  const stage = new Stage();
  stage.background = new Color(0x5a6472);
  const lamp = new DirectionalLight(0xfff2e0, 2);
  lamp.position.set(-1, 2, -3);
  stage.add(root, new AmbientLight(0xffffff, 1.6), lamp);
  // Adds a bench at the hip's height and depth, for seats that have another one ahead.
  if (seat.frontSeat) root.add(buildRearBench(layout, seat.hip.z, seat.hip.y, 0xf03a3a).group);
  return { stage, root, seat, grip: makeGrip(wheel, layout) };
}

/** Sits down, calms down, and has acted for a while. */
function playCell({ root, seat, grip }: Cabin, { look, act }: Cell, seconds: number, pull: number): Passenger {
  const doll = new Passenger(look, seat, undefined, 0, { headed: true });
  // Has to be set before the first update, so that the driver settles with the grip already known.
  if (doll.isDriver) doll.driverGrip = grip;
  root.add(doll.rig.root);
  // Brings the matrices of cabin and doll up to date after the doll was added, before the first
  // update runs.
  root.updateMatrixWorld(true);
  const live = (span: number) => {
    for (let time = 0; time < span; time += FRAME_S) updateDoll(doll, FRAME_S, { speedK: 0.4, latG: pull });
  };
  live(SETTLE_S);
  // Called once; the updates that follow carry the movement on, so `seconds` picks the moment that
  // is seen.
  act(doll);
  live(seconds);
  return doll;
}

/**
 * Looks level at the doll from AWAY_M and opens the cabin with the near plane. The height looked
 * at follows the doll's fit, so different sizes are framed alike.
 */
function cameraAt({ fit, seat }: Passenger, { turn, cutM, toY, fov }: View, aspect: number): PerspectiveCamera {
  // The wheel is asked about first: the driver's cut of 0.95 replaces the view's own and gives a
  // near plane at 1.25 m. A seat behind another takes the smaller of 0.36 and the view's cut, and
  // the others take the view's.
  const cut = seat.wheel ? CUTS.driver : seat.frontSeat ? Math.min(CUTS.rear, cutM) : cutM;
  const camera = new PerspectiveCamera(fov, aspect, AWAY_M - cut, 20);
  const target = new Vector3(0, toY * fit, 0).add(seat.hip);
  // With no turn the camera is straight ahead, on the negative z side. A turn moves it sideways,
  // against the sign of the seat's side, and the distance stays the same where that side is 1 or
  // -1.
  camera.position
    .set(-seat.side * Math.sin(turn), 0, -Math.cos(turn))
    .multiplyScalar(AWAY_M)
    .add(target);
  camera.lookAt(target);
  return camera;
}

export default {
  about:
    'Dolls on a seat: sheet=all|emotes|dances|reactions|gags|props|others, or hair|tops|special|masks|details; seat=narrow|low|rear|model.role, view=front|half|face, at (seconds), pull (sideways), seed, columns',
  reusable: true,
  show(params) {
    const wanted = params.text('seat', 'narrow');
    // Short names go through the table; others must already have the form model.role.
    const [model, role] = (SEATS[wanted] ?? wanted).split('.');
    const cabin = buildCabin(model, role);
    const view = VIEWS[params.text<keyof typeof VIEWS>('view', 'front')];
    const cells = cellsOf(params);
    // The factor favours width: 10 cells give 4 columns and 3 rows, and 40 give 8 columns and 5
    // rows.
    const columns = params.number('columns', Math.ceil(Math.sqrt(cells.length * 1.6)));
    const rows = Math.ceil(cells.length / columns);
    const renderer = plainRenderer();
    let broken = 0;
    for (const [nth, cell] of cells.entries()) {
      const doll = playCell(cabin, cell, params.number('at', 0.9), params.number('pull', 0));
      // drawIntoCell is an argument here, so it has run before the render starts, and the aspect
      // it returns shapes the camera.
      renderer.render(cabin.stage, cameraAt(doll, view, drawIntoCell(renderer, nth, columns, rows)));
      if (doll.broken) broken++;
      // The seat must be empty before the next cell, or two dolls would be drawn in one place.
      doll.rig.root.removeFromParent();
      doll.dispose();
    }
    // Left on, it would confine later drawing with this renderer to a single cell.
    renderer.setScissorTest(false);
    return { cells: cells.length, broken };
  },
} satisfies Scene;

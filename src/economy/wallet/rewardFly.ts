/** A reward as real coins and gems that burst from a point and fly into the wallet, on a stage that lives a second. */
import { InstancedMesh, MathUtils, Object3D, Vector3 } from 'three';
import { elementCenter } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import { easeOutCubic } from '@/base/easing';
import { sleep } from '@/base/frames';
import { randRange } from '@/base/maths';
import { createStudio, disposeStudio, type Studio3D } from '@/render/stage/Studio3D';
import { compileStudio, fitCanvas } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { flatten, loadTemplates } from '@/render/stage/stageModels';
import { settledWithin } from '@/render/warmup/timeLimit';
import { PRIZES_MODEL_URL, type StageOptions } from '@/scenery/stages/stageOptions';
import { isShown, raceHudLive } from '@/shell/menu/motionGates';
import type { Currency } from '../currency';

export interface RewardFly extends StageOptions {
  gold?: number;
  gems?: number;
  /** In screen pixels; a little below the middle by default. */
  from?: { x: number; y: number };
  /** Instead of the wallet. */
  to?: Element | null;
}

interface Payload {
  currency: Currency;
  count: number;
  target: Element;
}

/** The pieces of one currency. Lengths are the stage's. */
interface Flock {
  mesh: InstancedMesh;
  target: Element;
  from: Vector3;
  to: Vector3;
  /** One screen pixel. */
  px: number;
  pieces: { burst: Vector3; delayS: number; spin: number; landed: boolean }[];
}

const TEMPLATES = { gold: 'moeda', gems: 'diamante' } as const;
const PIECES = { least: 4, most: 12, perDigit: 2, sizePx: 30, modelSize: 0.26 } as const;
const VIEW = { fov: 30, distance: 10, light: 2.6, sourceDown: 0.55 } as const;
const START = { scatterX: 60, scatterY: 30, liftPx: 40, everyS: 0.045, jitterS: 0.04, spin: 6 } as const;
/** Shares of one piece's flight: it grows, bursts outwards, and then travels while it shrinks. */
const FLIGHT = { seconds: 0.85, grown: 0.12, burst: 0.25, travels: 0.2, shrinks: 0.45, arcPx: 60 } as const;
const TUMBLE = { tilt: 0.4, perSecond: 7 } as const;
const END = { lingerMs: 60, latestMs: 3000 } as const;

let flying = false;
const pose = new Object3D();

/** One at a time. It never fails: without it, the number is there all the same. */
export async function flyRewards(fly: RewardFly): Promise<void> {
  const { quality, calm, photo } = fly;
  const payloads = payloadsOf(fly);
  if (flying || calm || quality === 'low' || payloads.length === 0) return;
  flying = true;
  const layer = mountMarkup(html`<div class="st3-fly" aria-hidden="true"></div>`, document.body);
  const stage = createStudio(layer, { quality, calm, photo, transparent: true }, 'st3-fly-canvas');
  if (stage) {
    // A slow download must not use up the flight's own time.
    const flocks: Flock[] = [];
    await settledWithin(
      prepare(stage, payloads, fly.from).then((ready) => flocks.push(...ready)),
      END.latestMs,
    );
    await settledWithin(untilLanded(stage, flocks), END.latestMs);
    await sleep(END.lingerMs);
    disposeStudio(stage);
  }
  layer.remove();
  flying = false;
}

function payloadsOf(fly: RewardFly): Payload[] {
  return (['gold', 'gems'] as const).flatMap((currency) => {
    const amount = fly[currency] ?? 0;
    const target = (fly.to ? [fly.to] : [...document.querySelectorAll(`.wallet-chip .w-${currency}`)]).find(isInView);
    if (!(amount > 0) || !target) return [];
    const count = Math.min(PIECES.most, Math.round(PIECES.least + PIECES.perDigit * Math.log10(amount)));
    return [{ currency, count, target }];
  });
}

function isInView(element: Element): boolean {
  const { width, top, bottom } = screenBox(element);
  return width > 0 && top >= 0 && bottom <= innerHeight && isShown(element);
}

async function prepare(stage: Studio3D, payloads: readonly Payload[], from: RewardFly['from']): Promise<Flock[]> {
  const templates = await loadTemplates(stage, PRIZES_MODEL_URL);
  if (stage.closed) return [];
  const { W, H, px, toStage } = setView(stage);
  const source = toStage(from ?? { x: W / 2, y: VIEW.sourceDown * H });
  const flocks = payloads.flatMap(({ currency, count, target }): Flock[] => {
    const template = templates.get(TEMPLATES[currency]);
    const shape = template && flatten(stage, template).base;
    const goal = elementCenter(target);
    if (!shape || !goal) return [];
    const mesh = Object.assign(new InstancedMesh(shape, stage.base, count), { frustumCulled: false, visible: false });
    stage.scene.add(mesh);
    return [{ mesh, target, from: source, to: toStage(goal), px, pieces: scatter(count, px) }];
  });
  await compileStudio(stage);
  return flocks;
}

/** The camera looks straight at the plane z = 0, so that a point of the screen has its place on it. */
function setView(stage: Studio3D) {
  const { hemi, key } = lightNight(stage);
  hemi.intensity = key.intensity = VIEW.light;
  const { W, H } = fitCanvas(stage);
  stage.camera.fov = VIEW.fov;
  stage.camera.position.set(0, 0, VIEW.distance);
  stage.camera.updateProjectionMatrix();
  const px = (2 * VIEW.distance * Math.tan(MathUtils.degToRad(VIEW.fov / 2))) / H;
  const toStage = ({ x, y }: { x: number; y: number }) => new Vector3((x - W / 2) * px, (H / 2 - y) * px, 0);
  return { W, H, px, toStage };
}

function scatter(count: number, px: number): Flock['pieces'] {
  const { scatterX, scatterY, liftPx, everyS, jitterS, spin } = START;
  return Array.from({ length: count }, (_, index) => ({
    burst: new Vector3(randRange(-scatterX, scatterX), randRange(-scatterY, scatterY) + liftPx, 0).multiplyScalar(px),
    delayS: everyS * index + randRange(0, jitterS),
    spin: randRange(0, spin),
    landed: false,
  }));
}

/** Ends early when the player has set off on the next run. */
function untilLanded(stage: Studio3D, flocks: readonly Flock[]): Promise<void> {
  let seconds = 0;
  stage.busy = true;
  return new Promise((resolve) => {
    stage.onFrame = (dt) => {
      seconds += dt;
      let airborne = 0;
      for (const flock of flocks) airborne += moveFlock(flock, seconds);
      if (airborne === 0 || raceHudLive()) {
        stage.onFrame = undefined;
        resolve();
      }
      return true;
    };
  });
}

/** Answers how many pieces have yet to land. */
function moveFlock({ mesh, target, from, to, px, pieces }: Flock, seconds: number): number {
  let airborne = 0;
  for (let index = 0; index < pieces.length; index++) {
    const piece = pieces[index];
    const progress = (seconds - piece.delayS) / FLIGHT.seconds;
    if (progress < 1) airborne++;
    else if (!piece.landed) markHit(target);
    piece.landed = progress >= 1;

    const travel = Math.max(0, (progress - FLIGHT.travels) / (1 - FLIGHT.travels));
    const grown = progress > 0 && !piece.landed ? Math.min(1, progress / FLIGHT.grown) : 0;
    pose.position.copy(from).addScaledVector(piece.burst, easeOutCubic(progress / FLIGHT.burst));
    pose.position.lerp(to, travel ** 2).y += Math.sin(travel * Math.PI) * FLIGHT.arcPx * px;
    pose.rotation.set(TUMBLE.tilt, TUMBLE.perSecond * seconds + piece.spin, 0);
    pose.scale.setScalar(((PIECES.sizePx * px) / PIECES.modelSize) * (1 - FLIGHT.shrinks * travel ** 2) * grown);
    pose.updateMatrix();
    mesh.setMatrixAt(index, pose.matrix);
  }
  mesh.visible = mesh.instanceMatrix.needsUpdate = true;
  return airborne;
}

function markHit(target: Element): void {
  target.classList.remove('st3-hit');
  // Reading the layout lets the animation start again.
  screenBox(target);
  target.classList.add('st3-hit');
}

/**
 * The slide itself: a two-wheel car with tyre curves, weight transfer and a handbrake, integrated at a fixed rate, and
 * the assists that make it drivable with two buttons.
 */
import { approach, clamp, damp, lerp, msToKmh, smoothstep } from '@/base/maths';
import type { DriftModel, DriftModelFrame } from '../DriftModel';
import { DEG, GRAVITY, DRIFT_MODEL_TUNING as T, tyreCurve, wrapAngleOnce } from '../driftModelTuning';

const CAR = T.carro;
const WHEELBASE = CAR.a + CAR.b;
const WEIGHT = CAR.massa * GRAVITY;
const FRONT_PEAK = T.pneuFrente.picoGraus * DEG;
const REAR_PEAK = T.pneuTras.picoGraus * DEG;
const STEERING_LOCK = T.esterco.maxGraus * DEG;

const RELEASE_FULL_BELOW_STEER = 0.06;
/** From this much counter-steer assist on, the front tyres are kept near their peak. */
const STRONG_ASSIST = 0.5;
const DRIVE = { mostOfGrip: 0.98, overpowered: 0.75 } as const;
const SWING = { fullAtSteer: 0.7, fromAssist: 0.2, fullAssist: 0.5, from: -8 * DEG, until: T.troca.ate * DEG } as const;
const DRIFT_SHARE = { from: 5 * DEG, full: 20 * DEG } as const;
const LIMITER = { softFrom: 0.75, hardMargin: 2 * DEG } as const;

export class SlideMotion {
  /** Direction of travel against the road, positive to the left. */
  theta = 0;
  /** Slip angle from the heading to the direction of travel, and its rate. */
  beta = 0;
  bdot = 0;
  /** Yaw rate. */
  r = 0;
  /** Front wheel angle. */
  delta = 0;
  /** Weight moved to the rear axle, in newtons. */
  wt = 0;
  /** Handbrake, 0 to 1. */
  hb = 0;
  /** Front and rear slip as multiples of the peak slip. */
  slipF = 0;
  slipR = 0;
  latAcc = 0;
  drag = 0;
  /** The slide is being thrown over to the other side. */
  swinging = false;
  /** Seconds since the model engaged. */
  armT = 0;
}

/** What driver and assists ask for; the same through all sub-steps of one step. */
class Demand {
  h = 0;
  speed = 0;
  steer = 0;
  steerSide = 1;
  /** How far the driver has let go, 0 to 1. */
  release = 0;
  counterSteer = 0;
  yawDamping = 0;
  swing = 0;
  rearCapacity = 1;
  angleLimit = 0;
  hardLimit = false;
  wheelTurnPerStep = 0;
  thetaWanted = 0;
  thetaLimit = 0;
  thetaPull = 0;
}

/** Forces of one sub-step. */
class Forces {
  front = 0;
  rear = 0;
  swingWeight = 0;
  /** How fast the direction of travel turns. */
  pathRate = 0;
}

const demand = new Demand();
const forces = new Forces();

function travelDirection(frame: DriftModelFrame): number {
  return Math.atan2(-(frame.vx - frame.curve), Math.max(frame.speed, 1));
}

export function engageSlide(model: DriftModel, frame: DriftModelFrame): void {
  stopSlide(model);
  model.engaged = true;
  model.motion.theta = travelDirection(frame);
}

export function stopSlide(model: DriftModel): void {
  const { motion } = model;
  model.engaged = model.drifting = model.spin360 = motion.swinging = false;
  motion.beta = motion.bdot = motion.r = motion.delta = 0;
  motion.slipF = motion.slipR = motion.latAcc = motion.drag = motion.armT = 0;
}

/** While the tyres grip the model only keeps up with the car, so that a drift starts without a jolt. */
export function followGrip(model: DriftModel, frame: DriftModelFrame): void {
  shiftLoads(model, frame, frame.dt);
  model.motion.theta = travelDirection(frame);
}

export function integrateSlide(model: DriftModel, frame: DriftModelFrame): void {
  const { motion } = model;
  // Without the allowance, rounding would give a step of exactly n sub-steps one more.
  const subSteps = Math.max(1, Math.ceil(frame.dt / T.passo - 1e-9));
  demand.h = frame.dt / subSteps;
  readDemand(model, frame);
  motion.drag = motion.latAcc = 0;
  for (let i = 0; i < subSteps; i++) {
    shiftLoads(model, frame, demand.h);
    steerFrontTyres(motion);
    gripRearTyres(motion, model.drifting);
    sumForces(motion, subSteps);
    turnBody(motion);
    turnPath(motion, frame.touching);
  }
}

function readDemand(model: DriftModel, frame: DriftModelFrame): void {
  const assist = T.ajudas[model.assist];
  const { speed, steer } = frame;
  const lock = Math.abs(steer);
  const letGo = 1 - smoothstep(RELEASE_FULL_BELOW_STEER, T.aborta.volante, lock);
  demand.speed = speed;
  demand.steer = steer;
  demand.steerSide = steer > 0 ? 1 : -1;
  demand.release = Math.max(letGo, frame.brake ? T.aborta.freio : 0) * assist.soltar;
  demand.counterSteer = lerp(assist.contra, 1, demand.release);
  demand.yawDamping = assist.amortecedor * (1 - demand.release);
  demand.angleLimit = angleLimit(model, frame);
  demand.hardLimit = assist.limiteDuro;

  const swingAssist = clamp((assist.contra - SWING.fromAssist) / (SWING.fullAssist - SWING.fromAssist), 0, 1);
  demand.swing = smoothstep(T.troca.volante, SWING.fullAtSteer, lock) * swingAssist;

  const drive = driveDemand(model, frame) * (1 - T.aborta.tracao * demand.release);
  demand.rearCapacity = Math.sqrt(1 - Math.min(drive, DRIVE.mostOfGrip) ** 2) * (drive > 1 ? DRIVE.overpowered : 1);

  const assistedRate = msToKmh(speed) > T.correcaoAlta.deKmh ? T.correcaoAlta.fator : 1;
  demand.wheelTurnPerStep = T.esterco.velocidade * lerp(1, assistedRate, demand.counterSteer) * demand.h;

  const share = model.drifting ? 1 : smoothstep(DRIFT_SHARE.from, DRIFT_SHARE.full, Math.abs(model.motion.beta));
  const wantedVx = steer * frame.lat * lerp(1, T.curva.ladoNoDrift, share);
  demand.thetaLimit = Math.atan((T.curva.ladoMax * frame.lat) / Math.max(speed, 1));
  demand.thetaWanted = clamp(Math.atan2(-wantedVx, speed), -demand.thetaLimit, demand.thetaLimit);
  demand.thetaPull = T.curva.puxar * assist.intencao;
}

function driveDemand(model: DriftModel, frame: DriftModelFrame): number {
  if (frame.brake) return 0;
  if (model.gestures.clutchT > 0) return T.tracao.clutch;
  return frame.boosting ? T.tracao.nitro : T.tracao.acelerador * frame.pedal;
}

/** The tail swings out opposite the nose, so that is the side where it needs room. */
function angleLimit(model: DriftModel, frame: DriftModelFrame): number {
  const { folga, fator } = T.emparelhado;
  const clearanceM = model.heading > 0 ? frame.sideR : frame.sideL;
  const tightening = (clearanceM < folga ? fator : 1) * (frame.wallGap < folga ? fator : 1);
  return T.ajudas[model.assist].limiteGraus * DEG * tightening;
}

function shiftLoads({ gestures, motion }: DriftModel, frame: DriftModelFrame, h: number): void {
  const accel = (frame.speed - frame.speed0) / frame.dt;
  const most = T.peso.limite * WEIGHT;
  const transfer = clamp((CAR.altura / WHEELBASE) * CAR.massa * accel * T.peso.escala, -most, most);
  motion.wt = damp(motion.wt, transfer, 1 / T.peso.tempo, h);
  motion.hb = damp(motion.hb, gestures.hbHeld ? 1 : 0, 1 / T.freioDeMao.tempo, h);
}

/** The angle between the car's axis and the way that a point on it moves, `aheadM` before the centre of mass. */
function flowAngle({ beta, r }: SlideMotion, aheadM: number): number {
  return Math.atan2(demand.speed * Math.sin(beta) + aheadM * r, demand.speed * Math.cos(beta));
}

function steerFrontTyres(motion: SlideMotion): void {
  const flow = flowAngle(motion, CAR.a);
  let wanted = lerp(-demand.steer * STEERING_LOCK, flow - demand.steer * FRONT_PEAK, demand.counterSteer);
  if (demand.counterSteer >= STRONG_ASSIST) {
    wanted = clamp(wanted, flow - T.frenteNoPico * FRONT_PEAK, flow + T.frenteNoPico * FRONT_PEAK);
  }
  motion.delta = approach(motion.delta, clamp(wanted, -STEERING_LOCK, STEERING_LOCK), demand.wheelTurnPerStep);

  const slip = wrapAngleOnce(motion.delta - flow);
  const load = Math.max(0, (CAR.b / WHEELBASE) * WEIGHT - motion.wt);
  forces.front = Math.sign(slip) * tyreCurve(Math.abs(slip), T.pneuFrente) * load;
  motion.slipF = Math.abs(slip) / FRONT_PEAK;
}

function gripRearTyres(motion: SlideMotion, drifting: boolean): void {
  const slideWithSteer = motion.beta * demand.steerSide;
  if (demand.swing === 0 || slideWithSteer >= SWING.until || !drifting) motion.swinging = false;
  else if (slideWithSteer < SWING.from) motion.swinging = true;
  forces.swingWeight = motion.swinging ? demand.swing * (1 - smoothstep(0, SWING.until, slideWithSteer)) : 0;

  const slip = -flowAngle(motion, -CAR.b);
  const load = Math.max(0, (CAR.a / WHEELBASE) * WEIGHT + motion.wt);
  const grip = lerp(1, T.freioDeMao.aderencia, motion.hb) * lerp(1, T.troca.traseira, forces.swingWeight);
  forces.rear = Math.sign(slip) * tyreCurve(Math.abs(slip), T.pneuTras) * load * demand.rearCapacity * grip;
  motion.slipR = Math.abs(slip) / REAR_PEAK;
}

function sumForces(motion: SlideMotion, subSteps: number): void {
  const { beta, delta } = motion;
  const across = forces.front * Math.cos(delta - beta) + forces.rear * Math.cos(beta);
  const along = forces.front * Math.sin(beta - delta) + forces.rear * Math.sin(beta);
  forces.pathRate = across / (CAR.massa * demand.speed);
  motion.latAcc += across / CAR.massa / subSteps;
  motion.drag += Math.max(0, -along / CAR.massa) / subSteps;
}

function turnBody(motion: SlideMotion): void {
  const { angleLimit: limit, h } = demand;
  const { ganho, k, maxGiro } = T.aborta;
  const slipRate = forces.pathRate - motion.r;
  const tyres = (CAR.a * forces.front * Math.cos(motion.delta) - CAR.b * forces.rear) / CAR.inercia;
  const straightening = clamp(ganho * demand.release * (slipRate + k * motion.beta), -maxGiro, maxGiro);
  const swinging = -T.troca.giro * forces.swingWeight * demand.steerSide;
  const overLimit = Math.max(0, Math.abs(motion.beta) - LIMITER.softFrom * limit);
  const limiting = T.limitadorForca * overLimit * Math.sign(motion.beta);

  motion.r += (tyres + demand.yawDamping * slipRate + straightening + swinging + limiting) * h;
  motion.beta += (forces.pathRate - motion.r) * h;

  const hardStop = limit + LIMITER.hardMargin;
  if (!demand.hardLimit || Math.abs(motion.beta) <= hardStop) return;
  motion.beta = Math.sign(motion.beta) * hardStop;
  if ((forces.pathRate - motion.r) * motion.beta > 0) motion.r = forces.pathRate;
}

/** On a highway the car must still go where it is steered, so the tyres bend its path only a little. */
function turnPath(motion: SlideMotion, touching: number): void {
  const { theta } = motion;
  const offWall = -theta * touching > 0 ? T.curva.muro * theta : 0;
  const rate = T.curva.kLat * forces.pathRate + demand.thetaPull * (demand.thetaWanted - theta) - offWall;
  motion.theta = clamp(theta + rate * demand.h, -demand.thetaLimit, demand.thetaLimit);
}

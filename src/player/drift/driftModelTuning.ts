/** Every number of the tyre model and its score. Angles are radians unless a key says `Graus`; speeds are m/s. */
import { lerp, smoothstep } from '@/base/maths';

export const DEG = Math.PI / 180;
export const GRAVITY = 9.81;

/** The help that a kind of input device gets. */
export type DriftAssistId = 'toque' | 'controle' | 'volante';

interface Tyre {
  /** Grip rises to `aderenciaPico` at this slip angle, then sinks to `plato` by `platoGraus`. */
  picoGraus: number;
  aderenciaPico: number;
  plato: number;
  platoGraus: number;
}

const SWITCHES: Readonly<{
  /** Drifts may also start from the handbrake, a brake stab or a flick. */
  semNitro: boolean;
  /** A double tap on the brake pulls the handbrake. */
  freioDeMaoCelular: boolean;
  /** A double tap on the nitro kicks the clutch. */
  clutchKick: boolean;
  /** A spin-out loses the points, or also counts as a crash. */
  rodada: 'perde' | 'batida';
}> = { semNitro: true, freioDeMaoCelular: false, clutchKick: false, rodada: 'perde' };

export const DRIFT_MODEL_TUNING = {
  ...SWITCHES,
  passo: 1 / 240,
  /** Below this speed the model lets go. */
  velMin: 9,
  /** Speed lost per unit of tyre drag. */
  perdaVelocidade: 0.6,
  toqueDuplo: 0.28,

  /** `a` and `b` are the distances of the front and the rear axle from the centre of mass. */
  carro: { massa: 1300, a: 1.2, b: 1.4, altura: 0.5, inercia: 2200 },
  pneuFrente: { picoGraus: 8, aderenciaPico: 1.1, plato: 0.85, platoGraus: 25 },
  pneuTras: { picoGraus: 7, aderenciaPico: 1, plato: 0.75, platoGraus: 25 },
  /** Weight transfer: scale, limit as a share of the weight, time constant. */
  peso: { escala: 0.38, limite: 0.35, tempo: 0.15 },
  /** Handbrake: rear grip left, braking in m/s², time constant. */
  freioDeMao: { aderencia: 0.4, freada: 6, tempo: 0.06 },
  /** Share of the rear grip that the engine asks for. */
  tracao: { nitro: 0.95, acelerador: 0.55, clutch: 1.25, clutchTempo: 0.2 },
  /** Share of the acceleration that a sliding car keeps. */
  tracaoNoDrift: 0,
  tracaoNoDriftNitro: 0.35,
  esterco: { maxGraus: 55, velocidade: 6 },
  /** The direction of travel: turn by lateral force, limit, pull toward the steer, steer kept in a drift, wall. */
  curva: { kLat: 0.2, ladoMax: 1.3, puxar: 5, ladoNoDrift: 0.45, muro: 10 },

  ajuda: { celular: 'toque', teclado: 'toque', controle: 'controle', volante: 'volante' },
  /**
   * `contra`: counter-steer done for the driver. `limiteGraus`: greatest slide, a hard stop with `limiteDuro`.
   * `amortecedor`: yaw damping. `intencao`: how much the car goes where it is steered. `soltar`: how much letting go
   * straightens it.
   */
  ajudas: {
    toque: { contra: 1, limiteGraus: 40, limiteDuro: true, amortecedor: 2.5, intencao: 1, soltar: 1 },
    controle: { contra: 0.5, limiteGraus: 50, limiteDuro: true, amortecedor: 2, intencao: 0.6, soltar: 1 },
    volante: { contra: 0.2, limiteGraus: 70, limiteDuro: false, amortecedor: 1, intencao: 0.3, soltar: 0.5 },
  },
  frenteNoPico: 1.15,
  correcaoAlta: { deKmh: 200, fator: 0.7 },
  /** Straightening when the steer is released or the brake pressed. */
  aborta: { volante: 0.35, freio: 0.8, tracao: 0.9, ganho: 14, k: 5, maxGiro: 30 },
  /** Swinging the slide over to the other side. */
  troca: { volante: 0.3, giro: 14, ate: 20, traseira: 0.55 },
  limitadorForca: 40,
  /** A car or wall this close tightens the angle limit. */
  emparelhado: { folga: 1.2, fator: 0.6 },

  entrada: {
    velMin: 14,
    volante: 0.3,
    toqueFreio: 0.4,
    flickVolante: 0.5,
    flickTempo: 0.35,
    flickVelMin: 20,
    desiste: 1.2,
  },
  /** Where a slide begins to count as a drift, and where it has settled. */
  liga: { inicioGraus: 11.5, fimGraus: 5.7, giroFim: 0.4 },
  rodadaGraus: 90,
  rodadaPerda: 0.3,

  giro360: {
    velMin: 25,
    volante: 0.85,
    toqueDuplo: 0.3,
    anguloGraus: 15,
    segurarCel: 0.2,
    acel: 24,
    freia: 100,
    picoMin: 7.5,
    picoMax: 11.5,
    embalo: 2.5,
    fechaRad: 2,
    fimW: 0.9,
    volanteMais: 0.2,
    volanteMenos: 0.15,
    max: 2.2,
    perda: 0.18,
    pontos: 300,
    espera: 10,
  },

  pontos: {
    porSegundo: 100,
    zeroGraus: 12,
    cheioDeGraus: 35,
    cheioAteGraus: 50,
    altoGraus: 60,
    altoFator: 0.85,
    velBaixaKmh: 90,
    velBaixaFator: 0.6,
    velAltaKmh: 250,
    velAltaFator: 1.4,
    estabilidade: 0.2,
    multMax: 5,
    multCada: 2,
    tavexoFolga: 1.5,
    tavexoPontos: 250,
    muroFolga: 1.5,
    muroFator: 1.5,
    corrente: 2,
    guardar: 1.5,
  },
  /** Bottles per hundred points, most per chain, paid per second. */
  nitro: { porCem: 0.01, maxCorrente: 0.35, entra: 0.2 },
  /** A clean exit; each level is seconds of drift and the seconds of boost they earn. */
  saida: {
    minTempo: 1.5,
    minGraus: 15,
    niveis: [
      [1.5, 0.6],
      [3, 1.2],
      [5, 2],
    ],
  },
  visual: { giro: 0.25, fovMais: 2, fovMult: 3, fumacaDe: 0.6, rolar: 0.05, mergulhar: 0.04 },
} as const;

/** A tyre's grip at a slip angle of 0 or more radians. */
export function tyreCurve(slip: number, tyre: Tyre): number {
  const ofPeak = slip / (tyre.picoGraus * DEG);
  if (ofPeak <= 1) return tyre.aderenciaPico * ofPeak * (2 - ofPeak);
  return lerp(tyre.aderenciaPico, tyre.plato, smoothstep(tyre.picoGraus * DEG, tyre.platoGraus * DEG, slip));
}

/** Brings an angle that is at most one turn off into (−π, π]. */
export function wrapAngleOnce(angle: number): number {
  if (angle > Math.PI) return angle - 2 * Math.PI;
  return angle <= -Math.PI ? angle + 2 * Math.PI : angle;
}

/**
 * The biomes that a highway can pass through: the pieces each is made of, their lane plans, and the order they come
 * in. A sequence makes its draws in the order written here, and every seeded route depends on that order.
 * Their skies are in scenery/sky/biomeSky.
 */
import { type BiomeId, opposite, type Range, type Side, type SidePair } from '@/track/routeModel';
import { chance, randomSign } from './draws';

/**
 * In metres. `isSqueeze` asks for a loss of 0.75, so wide to std (2.0) and std to narrow (0.8)
 * count as squeezes, while std to curb and curb to narrow (0.4 each) do not. Changing one width
 * can add or remove warnings.
 */
export const SHOULDER_WIDTHS = { wide: 3.4, std: 1.4, curb: 1, narrow: 0.6 } as const;
const { wide, std, curb, narrow } = SHOULDER_WIDTHS;

export interface BiomePiece {
  label: string;
  chunks: Range;
  /** Always the shortest length, without a draw. */
  fixed?: boolean;
  /** The shoulders of each chunk. */
  plan(count: number, sign: Side): SidePair[];
  /** What chunk `k` of a body of `body` chunks holds; nothing special when undefined. */
  role?(k: number, body: number, sign: Side): string | undefined;
  /** Without its side, which is the piece's sign. */
  curve?: Range;
  hill?: number;
  traffic: number;
  trucks?: number;
  tunnel?: boolean;
  /**
   * Metres climbed per metre of road, negative for a drop. `b3Block` multiplies it by the
   * segment's length: -0.09 over 100 m loses 9 m. A piece without it counts as level, unless
   * `close` is set.
   */
  grade?: number;
  /** The altitude is back at 0 where this piece ends. */
  close?: boolean;
}

/** A piece, and the side that it turns to or is mirrored to. */
export type PieceTurn = readonly [piece: string, sign: Side];

export interface BiomeDef {
  id: BiomeId;
  name: string;
  pieces: Readonly<Record<string, BiomePiece>>;
  /**
   * Every biome draws at least one side here, so a second call for the same insert could answer
   * another road and would shift the draws after it. The piece names must be keys of `pieces`; as
   * plain strings they are not checked by the types.
   */
  sequence(tougeOn: boolean): PieceTurn[];
  /** One of these names all the tunnel pieces of an insert. */
  tunnelNames?: readonly string[];
}

/** The biomes that climb or drop. */
export const B3_BIOMES: readonly BiomeId[] = ['descida', 'tunel', 'ponte'];

/** The names of the biomes' tunnels, which follow the word "Túnel". */
export const BIOME_TUNNEL_NAMES: readonly string[] = ['da Serra', 'do Pinhal', 'Boa Esperança', 'das Araucárias'];

function rows(count: number, left: number, right: number): SidePair[] {
  return Array.from({ length: count }, () => [left, right]);
}

/** The plan of a piece whose shoulders never change. */
export function steady(left: number, right: number): BiomePiece['plan'] {
  return (count) => rows(count, left, right);
}

/** A steady plan whose shoulders change sides with the piece's sign. */
function mirrored(left: number, right: number): BiomePiece['plan'] {
  return (count, sign) => (sign > 0 ? rows(count, left, right) : rows(count, right, left));
}

export function roleAt(chunk: number, role: string): BiomePiece['role'] {
  return (k) => (k === chunk ? role : undefined);
}

/**
 * Indexed by chunk. The list ends at chunk 6 and the piece is fixed at 9 chunks, so 7 and 8 fall
 * through to 'acel'.
 */
const EXIT_ROLES = ['', 'gore0', 'gore', 'gore', 'gore', 'gore9', 'juncao'];

const velmir: BiomeDef = {
  id: 'velmir',
  name: 'Av. Velmir',
  pieces: {
    comercio: { label: 'Comércio', chunks: [5, 7], plan: steady(curb, std), curve: [0, 1 / 900], traffic: 1.15 },
    reta: {
      label: 'Reta',
      chunks: [10, 12],
      // With 10 chunks the right side gets one std, seven wide and two narrow. Below 3 chunks the
      // plan would have more rows than the piece has chunks.
      plan: (n) => [[curb, std], ...rows(n - 3, curb, wide), ...rows(2, curb, narrow)],
      traffic: 1.05,
      trucks: 1.7,
    },
    saidaBR: {
      label: 'Saída da BR',
      chunks: [9, 9],
      fixed: true,
      plan: steady(std, std),
      curve: [0, 1 / 1100],
      traffic: 0.8,
      role: (k) => EXIT_ROLES.at(k) ?? 'acel',
    },
    viaduto: {
      label: 'Sob o viaduto',
      chunks: [4, 4],
      plan: steady(narrow, narrow),
      traffic: 1,
      role: (k) => ['approach', 'deck'].at(k),
    },
    corredor: {
      label: 'Corredor central',
      chunks: [8, 10],
      plan: (n) => [...rows(n - 2, wide, narrow), ...rows(2, curb, std)],
      traffic: 1.1,
      // In a body of 8 this is chunk 6. With an equal n that is also the first row where the plan
      // gives up its wide left shoulder, so the 2 here and the 2 in the plan belong together.
      role: (k, body) => (k === body - 2 ? 'station' : undefined),
    },
  },
  sequence() {
    // The opening's side is drawn only when the opening comes. The closing side is drawn even for
    // 'reta', which ignores it, so that choice does not change the number of draws.
    const opening: PieceTurn[] = chance(0.6) ? [['comercio', randomSign()]] : [];
    return [
      ...opening,
      ['reta', 1],
      ['viaduto', 1],
      ['corredor', 1],
      [chance(0.5) ? 'comercio' : 'reta', randomSign()],
    ];
  },
};

/** Five chunks that lead up to a bridge: its pier takes the shoulder of one side while the other side widens. */
function towardPier(pierSide: Side): SidePair[] {
  // For a pier on the right the rows run [1.4, 3.4] twice, [3.4, 3.4] twice, then [3.4, 0.6]: the
  // left has been wide for two chunks before the right closes.
  const pier = [wide, wide, wide, wide, narrow];
  const other = [std, std, wide, wide, wide];
  return pier.map((width, i) => (pierSide > 0 ? [other[i], width] : [width, other[i]]));
}

const marginal: BiomeDef = {
  id: 'marginal',
  name: 'Marginal',
  pieces: {
    larga: {
      label: 'Pista larga',
      chunks: [8, 11],
      plan: steady(std, wide),
      traffic: 1.15,
      trucks: 1.8,
      role: roleAt(2, 'gantry'),
    },
    estreita: { label: 'Estreitamento', chunks: [4, 5], plan: steady(narrow, narrow), traffic: 1 },
    pontes: {
      label: 'Pontes',
      chunks: [10, 10],
      // The count is ignored: two halves of five rows fill exactly the 10 chunks that the range
      // allows, so the range and `towardPier` must change together.
      plan: (_, sign) => [...towardPier(sign), ...towardPier(opposite(sign))],
      traffic: 1.1,
      trucks: 1.4,
      role(k, _, sign) {
        // Chunks 4 and 9 are the last of each half, where the plan narrows to the pier. With sign
        // 1, chunk 4 answers 'bridgeR' and chunk 9 'bridgeL', matching the narrow side in both.
        if (k !== 4 && k !== 9) return undefined;
        return (k === 4 ? sign : -sign) > 0 ? 'bridgeR' : 'bridgeL';
      },
    },
    alca: {
      label: 'Alça',
      chunks: [7, 9],
      plan: steady(wide, std),
      curve: [1 / 420, 1 / 320],
      traffic: 1.05,
      trucks: 1.4,
      role: roleAt(3, 'gantry'),
    },
  },
  sequence() {
    const turns: PieceTurn[] = [
      ['larga', 1],
      ['estreita', 1],
      ['pontes', randomSign()],
    ];
    turns.push([chance(0.5) ? 'alca' : 'larga', randomSign()]);
    if (chance(0.5)) turns.push(['estreita', 1]);
    return turns;
  },
};

const orla: BiomeDef = {
  id: 'orla',
  name: 'Orla',
  pieces: {
    curva: {
      label: 'Curva da orla',
      chunks: [8, 11],
      plan: steady(narrow, std),
      curve: [1 / 480, 1 / 340],
      traffic: 0.9,
    },
    mirante: {
      label: 'Mirante',
      chunks: [7, 9],
      plan: (n) => [...rows(n - 1, narrow, wide), [narrow, std]],
      traffic: 0.95,
    },
    calcadao: {
      label: 'Calçadão',
      chunks: [8, 10],
      // Starts with the same row that 'mirante' ends with, and the sequence puts the two side by
      // side. The right shoulder thus falls from 3.4 to 0.6 in two steps, 2.0 and then 0.8.
      plan: (n) => [[narrow, std], ...rows(n - 1, wide, narrow)],
      curve: [1 / 460, 1 / 360],
      traffic: 0.9,
    },
  },
  sequence() {
    const side = randomSign();
    return [
      ['curva', side],
      ['mirante', 1],
      ['calcadao', opposite(side)],
      [chance(0.5) ? 'curva' : 'mirante', side],
    ];
  },
};

const monumental: BiomeDef = {
  id: 'monumental',
  name: 'Eixo Monumental',
  pieces: {
    eixo: { label: 'Eixo', chunks: [11, 14], plan: steady(wide, wide), traffic: 0.85 },
    tesourinha: {
      label: 'Tesourinha',
      chunks: [6, 7],
      plan: steady(std, std),
      curve: [1 / 300, 1 / 260],
      traffic: 0.9,
    },
    esplanada: { label: 'Esplanada', chunks: [8, 10], plan: mirrored(std, wide), traffic: 0.9 },
    estreita: {
      label: 'Pórtico',
      chunks: [4, 5],
      plan: steady(narrow, narrow),
      traffic: 0.95,
      role: roleAt(1, 'portico'),
    },
  },
  sequence() {
    // The draws do not follow the road here: the side of 'esplanada' comes first, then whether the
    // two swap, and only then the side of 'tesourinha', which lies before both.
    const middle: PieceTurn[] = [
      ['esplanada', randomSign()],
      ['estreita', 1],
    ];
    if (chance(0.5)) middle.reverse();
    return [['eixo', 1], ['tesourinha', randomSign()], ...middle, ['eixo', 1]];
  },
};

/** Draws a side, and answers a bend to that side and a bend to the other. */
function drawBends(): [out: PieceTurn, back: PieceTurn] {
  const side = randomSign();
  return [
    ['curva', side],
    ['curva', opposite(side)],
  ];
}

/**
 * With sign 1 the wide shoulder is on the left, the outside of a bend to the right; `mirrored`
 * keeps it outside when the bend turns the other way.
 */
const MOUNTAIN_BEND = {
  label: 'Curvas',
  chunks: [5, 6],
  plan: mirrored(wide, narrow),
  curve: [1 / 320, 1 / 260],
  hill: 0.00011,
} as const;

const STRAIGHT: PieceTurn = ['reta', 1];

const serra: BiomeDef = {
  id: 'serra',
  name: 'Serra',
  pieces: {
    curva: { ...MOUNTAIN_BEND, traffic: 0.85, trucks: 1.3 },
    reta: { label: 'Reta curta', chunks: [4, 5], plan: steady(std, std), traffic: 0.7 },
    tunel: { label: 'Túnel', chunks: [4, 5], plan: steady(curb, curb), traffic: 0.8, tunnel: true },
  },
  sequence(tougeOn) {
    const [out, back] = drawBends();
    const tunnel: PieceTurn = ['tunel', 1];
    // Both forms turn as often to one side as to the other, two bends each in the short one and
    // five each in the long one, and both make the same single draw.
    if (!tougeOn) return [out, back, STRAIGHT, tunnel, back, out];
    return [out, back, STRAIGHT, out, back, out, tunnel, back, out, STRAIGHT, back, out, back];
  },
};

const neve: BiomeDef = {
  id: 'neve',
  name: 'Passo Gelado',
  pieces: {
    curva: { ...MOUNTAIN_BEND, traffic: 0.7, trucks: 1.2 },
    corredor: {
      label: 'Corredor de neve',
      chunks: [5, 6],
      plan: steady(curb, curb),
      curve: [1 / 900, 1 / 650],
      traffic: 0.65,
    },
    reta: { label: 'Reta', chunks: [4, 5], plan: steady(std, std), traffic: 0.6 },
  },
  sequence() {
    const [out, back] = drawBends();
    return [out, back, ['corredor', randomSign()], STRAIGHT, back, out];
  },
};

/**
 * Not mirrored: the right keeps the wider shoulder in bends to either side. Passing from this to a
 * walled piece loses 0.4, less than the 0.75 of a squeeze.
 */
const HILLSIDE = steady(curb, std);
const WALLED = steady(curb, curb);

const descida: BiomeDef = {
  id: 'descida',
  name: 'Descida da Serra',
  pieces: {
    topo: {
      label: 'Alto da Serra',
      chunks: [4, 5],
      plan: HILLSIDE,
      curve: [0, 1 / 1400],
      traffic: 0.85,
      trucks: 1.6,
      role: roleAt(0, 'b3-aviso'),
    },
    curva: {
      label: 'Curvas',
      chunks: [5, 6],
      plan: HILLSIDE,
      curve: [1 / 235, 1 / 190],
      traffic: 0.8,
      trucks: 1.6,
      grade: -0.09,
      role: roleAt(0, 'b3-curva'),
    },
    viaduto: {
      label: 'Viaduto',
      chunks: [5, 7],
      plan: WALLED,
      curve: [1 / 900, 1 / 520],
      traffic: 0.85,
      trucks: 1.5,
      grade: -0.075,
    },
    reta: { label: 'Reta da serra', chunks: [5, 6], plan: HILLSIDE, traffic: 0.9, trucks: 1.7, grade: -0.085 },
    base: { label: 'Pé da Serra', chunks: [3, 4], plan: HILLSIDE, traffic: 0.9, role: roleAt(1, 'b3-fim') },
  },
  sequence() {
    const [out, back] = drawBends();
    // The side is fixed, so both viaducts turn the same way whichever side the bends drew.
    const viaduct: PieceTurn = ['viaduto', 1];
    return [['topo', 1], out, viaduct, back, STRAIGHT, out, back, viaduct, out, ['base', 1]];
  },
};

const CUTTING = { chunks: [5, 6], plan: WALLED, traffic: 0.9, trucks: 1.3 } as const;
const BORE = {
  label: 'Túnel',
  chunks: [8, 10],
  plan: WALLED,
  curve: [0, 1 / 1500],
  traffic: 0.85,
  trucks: 1.3,
  tunnel: true,
} as const;
/** A refuge niche comes every this many chunks. */
const NICHE_EVERY = 3;

const tunel: BiomeDef = {
  id: 'tunel',
  name: 'Túnel Profundo',
  tunnelNames: ['Túnel do Morro Alto', 'Túnel da Mantiqueira', 'Túnel Pedra Grande', 'Túnel do Paredão'],
  pieces: {
    trincheira: { ...CUTTING, label: 'Trincheira', grade: -0.05, role: roleAt(0, 'b3-aviso') },
    tunelDesce: {
      ...BORE,
      grade: -0.02,
      role(k) {
        if (k === 0) return 'b3-boca';
        return k % NICHE_EVERY === 2 ? 'b3-nicho' : undefined;
      },
    },
    tunelSobe: {
      ...BORE,
      grade: 0.025,
      role(k, body) {
        // The exit is tested first because the last chunk can also match the niche rule: a body of
        // 8 has its exit at chunk 7, and niches at 1 and 4 only.
        if (k === body - 1) return 'b3-saida';
        return k % NICHE_EVERY === 1 ? 'b3-nicho' : undefined;
      },
    },
    saida: { ...CUTTING, label: 'Saída do túnel', close: true },
  },
  // 'saida' has to come last, since its `close` takes the altitude back to 0 whatever lengths were
  // drawn. With 5, 8 and 8 chunks the grades leave the road 0.25 + 0.16 - 0.20 = 0.21 chunk
  // lengths below its start.
  sequence: () => [
    ['trincheira', 1],
    ['tunelDesce', randomSign()],
    ['tunelSobe', randomSign()],
    ['saida', 1],
  ],
};

const RAMP = { chunks: [8, 9], plan: WALLED, curve: [1 / 1600, 1 / 900], traffic: 0.95, trucks: 1.5 } as const;
/** In chunks: a tower stands this far from each end of the span, and its cables reach this far. */
const TOWER = { inset: 3, reach: 4 } as const;

function spanRole(k: number, body: number): string {
  const fromFirst = k - TOWER.inset;
  const fromSecond = k - (body - 1 - TOWER.inset);
  // The nearer tower decides, the first one on a tie. A body of 14 has towers at 3 and 10: chunk 6
  // gives 'b3-e3' and chunk 7 gives 'b3-e-3', the minus meaning before the tower. In bodies of 14
  // to 16 no chunk is more than 4 from a tower, so 'b3-agua' needs a longer span.
  const fromTower = Math.abs(fromFirst) <= Math.abs(fromSecond) ? fromFirst : fromSecond;
  return Math.abs(fromTower) <= TOWER.reach ? `b3-e${fromTower}` : 'b3-agua';
}

function aroundQuay(k: number, quay: number, roles: readonly [before: string, at: string, after: string]): string {
  // The sign of the distance, -1, 0 or 1, becomes index 0, 1 or 2.
  return roles[Math.sign(k - quay) + 1];
}

const ponte: BiomeDef = {
  id: 'ponte',
  name: 'Ponte Estaiada',
  pieces: {
    acesso: {
      ...RAMP,
      label: 'Acesso à ponte',
      grade: 0.06,
      role: (k, body) => aroundQuay(k, Math.floor(body / 2), ['b3-terra', 'b3-cais', 'b3-agua']),
    },
    vao: { label: 'Vão estaiado', chunks: [14, 16], plan: WALLED, traffic: 0.95, trucks: 1.3, role: spanRole },
    desce: {
      ...RAMP,
      label: 'Descida da ponte',
      close: true,
      // Rounded up, unlike in 'acesso': a body of 9 has its quay at chunk 5 here and at chunk 4
      // there.
      role: (k, body) => aroundQuay(k, Math.ceil(body / 2), ['b3-agua', 'b3-cais2', 'b3-terra']),
    },
  },
  sequence() {
    const side = randomSign();
    return [
      ['acesso', side],
      ['vao', 1],
      ['desce', opposite(side)],
    ];
  },
};

export const BIOMES: Readonly<Record<BiomeId, BiomeDef>> = {
  velmir,
  marginal,
  orla,
  monumental,
  serra,
  neve,
  descida,
  tunel,
  ponte,
};

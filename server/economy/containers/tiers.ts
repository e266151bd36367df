// What the containers of each tier are: how long they take to open, what hurrying one costs, and what they hold.
import type { ContainersInfo, ContainerTier, ContainerTierInfo } from '@/economy/containers/containerRecords';
import { DROP_RULES } from './dropRules';

/** One outcome of a draw: gold, or a piece of the tier. */
interface DrawnPrize {
  label: string;
  pct: number;
  gold?: number;
}

interface TierRules {
  name: string;
  rarity: string;
  minutes: number;
  /** Gold for each started minute of a speed-up. */
  rate: number;
  /** When it drops, and what it then holds: the same for everybody. */
  when: string;
  gold: number;
  holds: readonly string[];
  /** Its share of the drops where they are drawn, and the odds of what is drawn at the opening. */
  pct: number;
  prizes: readonly DrawnPrize[];
  /** What its pieces cost in the shop, in gems. */
  pieceGems: { from: number; to: number };
}

export const TIERS: Readonly<Record<ContainerTier, TierRules>> = {
  mochila: {
    name: 'Mochila',
    rarity: 'comum',
    minutes: 15,
    rate: 2,
    when: 'na 1ª e na 3ª corrida válida do dia',
    gold: 40,
    holds: ['40 de ouro', '1 de 3 rodas, rastros ou enfeites, ou mais ouro'],
    pct: 62,
    prizes: [
      { label: '60 de ouro', pct: 50, gold: 60 },
      { label: '120 de ouro', pct: 30, gold: 120 },
      { label: '1 roda, rastro ou enfeite', pct: 20 },
    ],
    pieceGems: { from: 30, to: 45 },
  },
  caixote: {
    name: 'Caixote',
    rarity: 'raro',
    minutes: 60,
    rate: 2,
    when: 'na 6ª corrida válida do dia',
    gold: 90,
    holds: ['90 de ouro', '1 de 3 rodas, pinturas, neons, placas, enfeites ou buzinas, ou mais ouro'],
    pct: 25,
    prizes: [
      { label: '150 de ouro', pct: 45, gold: 150 },
      { label: '300 de ouro', pct: 25, gold: 300 },
      { label: '1 roda, pintura, neon, placa, enfeite ou buzina', pct: 30 },
    ],
    pieceGems: { from: 60, to: 80 },
  },
  container: {
    name: 'Container',
    rarity: 'épico',
    minutes: 240,
    rate: 3,
    when: 'na 10ª corrida válida do dia, menos aos domingos',
    gold: 200,
    holds: ['200 de ouro', '1 de 3 pinturas ou lasers, ou mais ouro'],
    pct: 10,
    prizes: [
      { label: '400 de ouro', pct: 40, gold: 400 },
      { label: '700 de ouro', pct: 20, gold: 700 },
      { label: '1 pintura ou laser', pct: 40 },
    ],
    pieceGems: { from: 90, to: 130 },
  },
  cheio: {
    name: 'Container cheio',
    rarity: 'lendário',
    minutes: 720,
    rate: 4,
    when: 'na 10ª corrida válida de cada domingo',
    gold: 500,
    holds: ['500 de ouro', '1 de 3 pinturas RGB, rastros ou lasers, ou mais ouro'],
    pct: 3,
    prizes: [
      { label: '1.000 de ouro', pct: 30, gold: 1000 },
      { label: '1.500 de ouro', pct: 15, gold: 1500 },
      { label: '1 pintura RGB, rastro ou laser', pct: 55 },
    ],
    pieceGems: { from: 140, to: 180 },
  },
};

export const TIER_IDS = Object.keys(TIERS) as ContainerTier[];

const RULE_TEXTS = {
  free: 'Todo container abre de graça: é só esperar o tempo. Diamante nunca abre container.',
  dupeFixed: 'Peça repetida também vai para o porta-malas e serve para outro carro.',
  dupe: 'Item que você já tem vira ouro: metade do preço da loja.',
} as const;

/** The rules sheet: a schedule with known contents, or the odds of every draw. */
export function containersInfo(fixed: boolean, slots: number): ContainersInfo {
  const { minDistance, chance, pity, dayMax } = DROP_RULES;
  return {
    drop: { slots, fixed, minDistance, ...(!fixed && { chance, pity, dayMax }) },
    rarities: TIER_IDS.map((id) => tierInfo(id, fixed)),
    free: RULE_TEXTS.free,
    dupe: fixed ? RULE_TEXTS.dupeFixed : RULE_TEXTS.dupe,
  };
}

function tierInfo(id: ContainerTier, fixed: boolean): ContainerTierInfo {
  const { name, minutes, rate, when, holds, pct, prizes } = TIERS[id];
  const opening = { id, name, minutes, hours: minutes / 60, rate };
  if (fixed) return { ...opening, when, contents: holds.map((label) => ({ label })) };
  return { ...opening, pct, contents: prizes.map(({ label, pct }) => ({ label, pct })) };
}

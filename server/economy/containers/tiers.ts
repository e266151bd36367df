// What the containers of each tier are: how long they take to open, what hurrying one costs, and what they hold.
import { numbered } from '@/base/numberedText';
import type { ContainersInfo, ContainerTier, ContainerTierInfo } from '@/economy/containers/containerRecords';
import { DROP_RULES } from './dropRules';

/** Where the contents are known, the player takes one of so many pieces. */
export const OPTIONS = 3;

/** One outcome of a draw: gold, or a piece of the tier. */
type DrawnPrize = { pct: number } & ({ gold: number; label?: undefined } | { gold?: undefined; label: string });

interface TierRules {
  name: string;
  rarity: string;
  minutes: number;
  /** Gold for each started minute of a speed-up. */
  rate: number;
  /** When it drops, and what it then holds beside the gold: the same for everybody. */
  when: string;
  gold: number;
  holds: string;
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
    holds: '{n} de {n2} rodas, rastros ou enfeites, ou mais ouro',
    pct: 62,
    prizes: [
      { gold: 60, pct: 50 },
      { gold: 120, pct: 30 },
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
    holds: '{n} de {n2} rodas, pinturas, neons, placas, enfeites ou buzinas, ou mais ouro',
    pct: 25,
    prizes: [
      { gold: 150, pct: 45 },
      { gold: 300, pct: 25 },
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
    holds: '{n} de {n2} pinturas ou lasers, ou mais ouro',
    pct: 10,
    prizes: [
      { gold: 400, pct: 40 },
      { gold: 700, pct: 20 },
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
    holds: '{n} de {n2} pinturas RGB, rastros ou lasers, ou mais ouro',
    pct: 3,
    prizes: [
      { gold: 1000, pct: 30 },
      { gold: 1500, pct: 15 },
      { label: '1 pintura RGB, rastro ou laser', pct: 55 },
    ],
    pieceGems: { from: 140, to: 180 },
  },
};

const goldText = (gold: number) => numbered('{n} de ouro', gold);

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
  const { name, minutes, rate, when, gold, holds, pct, prizes } = TIERS[id];
  const opening = { id, name, minutes, hours: minutes / 60, rate };
  if (fixed) {
    return { ...opening, when, contents: [{ label: goldText(gold) }, { label: numbered(holds, 1, OPTIONS) }] };
  }
  const contents = prizes.map(({ label, gold, pct }) => ({ label: label ?? goldText(gold), pct }));
  return { ...opening, pct, contents };
}

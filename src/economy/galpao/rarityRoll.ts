/** The roll through the rarities before a cube opens: a few quick rounds, and a slowing climb to what it holds. */
import { sleep } from '@/base/frames';
import { rarityColor, rarityLabel } from '../reveal/rarities';
import { tickSound } from '../reveal/revealSounds';
import type { RevealAudio } from '../reveal/revealVoices';
import { type OfferRarity, ROLL_ORDER } from './galpaoState';

interface RollStep {
  r: OfferRarity;
  ms: number;
}

export interface Roll {
  /** When many cubes open, each takes less time. */
  fast: boolean;
  audio: RevealAudio | null;
  /** The colour of each step. */
  onColour(colour: string): void;
  /** Ends it at once. */
  signal: AbortSignal;
}

/** In ms: each round's step, and the climb's steps, of which a low rarity takes only the last. */
const PACES = {
  slow: { rounds: [48, 58], climb: [110, 160, 220, 300, 390] },
  fast: { rounds: [48], climb: [80, 110, 150, 200, 260] },
} as const;

export function rollSteps(target: OfferRarity, fast = false): RollStep[] {
  const { rounds, climb } = PACES[fast ? 'fast' : 'slow'];
  const level = Math.max(0, ROLL_ORDER.indexOf(target));
  const late = climb.slice(-level - 1);
  return [
    ...rounds.flatMap((ms) => ROLL_ORDER.map((r) => ({ r, ms }))),
    ...late.map((ms, step) => ({ r: ROLL_ORDER[step], ms })),
  ];
}

/** A press on the card cuts it short, too. It always ends on the target. */
export async function rollRarity(card: HTMLElement, target: OfferRarity, { fast, audio, onColour, signal }: Roll) {
  const steps = rollSteps(target, fast);
  const cut = new AbortController();
  const isCut = new Promise<void>((resolve) => {
    const end = () => {
      resolve();
      cut.abort();
    };
    card.addEventListener('pointerdown', end, { signal: cut.signal });
    signal.addEventListener('abort', end, { signal: cut.signal });
  });
  const label = card.querySelector('.gp-roll');
  const show = (rarity: string) => {
    card.style.setProperty('--rv', rarityColor(rarity));
    if (label) label.textContent = rarityLabel(rarity);
    onColour(rarityColor(rarity));
  };

  card.style.setProperty('--roll', `${steps.reduce((sum, { ms }) => sum + ms, 0)}ms`);
  card.classList.add('is-rolling');
  for (const [index, { r, ms }] of steps.entries()) {
    if (cut.signal.aborted || signal.aborted) break;
    show(r);
    tickSound(audio, index, steps.length);
    await Promise.race([sleep(ms), isCut]);
  }
  cut.abort();
  show(target);
  card.classList.add('is-stopped');
}

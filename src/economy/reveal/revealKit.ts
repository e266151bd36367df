/** The reveal that every prize shares: a card charges, bursts in its rarity's colour, and settles. */
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { sleep } from '@/base/frames';
import { a11yState } from '@/shell/a11y/a11yState';
import { vibrate } from '@/shell/device';
import { RARITIES, rarityColor, rarityLevel } from './rarities';
import { chargeSound } from './revealSounds';
import type { RevealAudio } from './revealVoices';
import './revealKit.lazy.css';

export interface Reveal {
  rarity: string;
  audio: RevealAudio | null;
  skipCharge?: boolean;
  /** The moment to swap the card's face. The card's `rv-fx` child must stay. */
  onHit?: () => void;
}

/**
 * Every class that an earlier reveal may have left and that must go before the next. The level
 * classes are derived from RARITIES, so they follow that list.
 */
const PHASES = ['rv-done', 'rv-hit', 'rv-charge', ...RARITIES.map((_, level) => `rv-l${level}`)];
const SETTLE_MS = { base: 520, perLevel: 60, calm: 180 } as const;
const SPARKS = { fromLevel: 3, most: 14, lifeMs: 900 } as const;
/**
 * By level, so it needs as many entries as there are rarities. The lists alternate buzz and pause
 * in milliseconds.
 */
const BUZZ_MS = [8, 8, 18, 18, [20, 30, 50], [20, 30, 50], [20, 30, 50]] as const;

/** Resolves once the card has settled. The same card may be revealed again. */
export async function revealCard(card: HTMLElement, { rarity, audio, skipCharge, onHit }: Reveal): Promise<void> {
  const level = rarityLevel(rarity);
  const { reduceMotion: calm, photo } = a11yState;
  const layer =
    [...card.children].find((child) => child.matches('.rv-fx')) ??
    mountMarkup(html`<span class="rv-fx" aria-hidden="true"></span>`, card);
  card.style.setProperty('--rv', rarityColor(rarity));
  card.classList.remove(...PHASES);
  card.classList.add('rv-on', `rv-l${level}`);
  card.classList.toggle('rv-calm', calm);
  card.classList.toggle('rv-photo', photo);

  // The sound of the hit is scheduled here too, together with the charge. Reduced motion leaves
  // out the charge, and the answer is the same with or without audio.
  const chargeS = chargeSound(audio, level, { skipCharge: calm || skipCharge });
  if (chargeS > 0) await charge(card, chargeS);

  // The face is swapped before the class starts the burst, so the burst already shows the new one.
  onHit?.();
  card.classList.add('rv-hit');
  if (!calm && level >= SPARKS.fromLevel) sparkBurst(layer, level);
  vibrate(BUZZ_MS[level]);

  await sleep(calm ? SETTLE_MS.calm : SETTLE_MS.base + SETTLE_MS.perLevel * level);
  card.classList.replace('rv-hit', 'rv-done');
}

export function revealQuick(card: HTMLElement, rarity: string, audio: RevealAudio | null): Promise<void> {
  return revealCard(card, { rarity, audio, skipCharge: true });
}

/** A press on the card cuts the wait short. */
async function charge(card: HTMLElement, seconds: number): Promise<void> {
  // Aborting it takes the listener off, whether the press or the timer came first.
  const charging = new AbortController();
  card.style.setProperty('--rv-charge', `${seconds}s`);
  card.classList.add('rv-charge');
  const pressed = new Promise<void>((resolve) => {
    const cutShort = (event: Event) => {
      // The press is spent on the cut and must not also set off a handler further out.
      event.stopPropagation();
      resolve();
    };
    card.addEventListener('pointerdown', cutShort, { signal: charging.signal });
  });
  await Promise.race([pressed, sleep(seconds * 1000)]);
  charging.abort();
  card.classList.remove('rv-charge');
  card.style.removeProperty('--rv-charge');
}

/** The remainders scatter angle, reach and size, the same way every time. */
function sparkBurst(layer: Element, level: number): void {
  // Level 3 gives 10 sparks, level 4 gives 12 and level 5 gives 14; level 6 would give 16 and is
  // held at 14.
  const count = Math.min(SPARKS.most, 4 + 2 * level);
  const sparks = Array.from({ length: count }, (_, spark) => {
    // At level 3, spark 1 stands at 36 + 3 = 39 degrees, flies 46 + 27 + 12 = 85 px and has the
    // size 0.5 + 0.1 = 0.6.
    const angle = (360 / count) * spark + ((37 * spark) % 17);
    const reach = 46 + ((53 * spark) % 5) * 9 + 4 * level;
    return html`<i style="--a:${angle}deg;--d:${reach}px;--s:${0.5 + ((29 * spark) % 7) / 10}"></i>`;
  });
  const ring = mountMarkup(html`<span class="rv-sparks">${sparks}</span>`, layer);
  // The sparks outlive the settling, which takes at most 880 ms, so the ring is removed by its own
  // timer and not by revealCard.
  setTimeout(() => ring.remove(), SPARKS.lifeMs);
}

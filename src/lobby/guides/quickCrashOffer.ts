/** The summary's way into the play guide: offered once to a newcomer who keeps crashing early, and after a training. */
import { elById, setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { readText, writeText } from '@/base/storage';
import type { Tips } from '@/coach/tips/Tips';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'dica.go.crashes': 'Batendo cedo?',
  'dica.go.crashesSub': 'Veja as dicas para ir mais longe',
  'dica.go.training': 'Quer ir mais longe?',
  'dica.go.trainingSub': 'Veja as dicas para jogar melhor',
});

const COUNT_KEY = 'corvena.quickCrashes';
/**
 * `underM` is exclusive and `untilRaces` inclusive: 999 m in race 20 counts, 1000 m or race 21
 * does not.
 */
const QUICK = { underM: 1000, untilRaces: 20, offerAt: 3, mostCounted: 99 } as const;

interface EndedRun {
  crashed: boolean;
  distance: number;
  /** Finished on this device. */
  races: number;
}

export function noteQuickCrash(tips: Tips, { crashed, distance, races }: EndedRun): void {
  // Hidden before any check, so that an offer from an earlier run does not stay on this summary.
  setShown(elById('go-tips'), false);
  if (!crashed || distance >= QUICK.underM || races > QUICK.untilRaces) return;
  // A missing or unreadable number counts as 0, which makes this crash the first.
  const count = (Number(readText(COUNT_KEY)) || 0) + 1;
  const counted = writeText(COUNT_KEY, String(Math.min(QUICK.mostCounted, count)));
  // The claim comes last, so the tip is not used up before the third crash or when the count could
  // not be stored.
  if (counted && count >= QUICK.offerAt && tips.claim('g-play')) offerPlayGuide('crashes');
}

/**
 * The reason is part of the text keys: a new one needs both `dica.go.<why>` and its `Sub`.
 */
export function offerPlayGuide(why: 'crashes' | 'training'): void {
  const words = html`<strong>${tr(`dica.go.${why}`)}</strong> <small>${tr(`dica.go.${why}Sub`)}</small>`;
  setHtml(elById('go-tips-text'), words);
  setShown(elById('go-tips'), true);
}

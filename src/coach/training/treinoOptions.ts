/** The four choices of a training, as the device keeps them and as chips. */
import { html, type Markup } from '@/base/dom/html';
import { booleanOr, oneOf } from '@/base/fields';
import { readRecord, writeJson } from '@/base/storage';
import { registerTexts, tr } from '@/shell/text/texts';

// Reads a training's options from the device, writes them back, and turns them into chips that sum
// them up. Reading checks each field by itself, so callers get a complete set of options whatever
// the storage holds. The texts registered first are the ones from which the chips choose.
registerTexts({
  'treino.police': 'Com polícia',
  'treino.noPolice': 'Sem polícia',
  'treino.light': 'Trânsito leve',
  'treino.normal': 'Trânsito normal',
  'treino.slow': 'Câmera lenta {n}%',
  'treino.noSlow': 'Sem câmera lenta',
  'treino.obstacles': 'Com obstáculos',
  'treino.noObstacles': 'Sem obstáculos',
});

const STORAGE_KEY = 'corvena.treino';

/**
 * The field names are also those of the stored record and of the dialog's rows, so renaming one
 * drops the choice that a device has kept.
 */
export interface TreinoOpts {
  police: boolean;
  traffic: 'light' | 'normal';
  /** The factor by which time passes. */
  slow: 1 | 0.75 | 0.5;
  /** Roadblocks. */
  obstacles: boolean;
}

/**
 * A missing or unknown value falls back alone: a stored slow of 0.6 becomes 0.75, while a valid
 * police beside it stays.
 */
export function loadTreinoOpts(): TreinoOpts {
  const stored = readRecord(STORAGE_KEY);
  return {
    police: booleanOr(stored.police, false),
    traffic: oneOf(stored.traffic, ['light', 'normal'], 'light'),
    slow: oneOf(stored.slow, [1, 0.75, 0.5], 0.75),
    obstacles: booleanOr(stored.obstacles, true),
  };
}

export function saveTreinoOpts(opts: TreinoOpts): void {
  writeJson(STORAGE_KEY, opts);
}

export function slowPercent({ slow }: TreinoOpts): number {
  return Math.round(slow * 100);
}

/**
 * A chip is dimmed when its option is off, such as slow at 1. Traffic is not dimmed, since both of
 * its values say something.
 */
export function treinoChipsHtml(opts: TreinoOpts): Markup {
  const chip = (on: boolean, text: string) => html`<li class="${on ? 'tr-chip' : 'tr-chip is-dim'}">${text}</li>`;
  const { police, traffic, slow, obstacles } = opts;
  return html`${[
    chip(police, tr(police ? 'treino.police' : 'treino.noPolice')),
    chip(true, tr(traffic === 'light' ? 'treino.light' : 'treino.normal')),
    chip(slow < 1, slow < 1 ? tr('treino.slow', { n: slowPercent(opts) }) : tr('treino.noSlow')),
    chip(obstacles, tr(obstacles ? 'treino.obstacles' : 'treino.noObstacles')),
  ]}`;
}

// The garage's tabs "Desempenho" and "Som".
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

/**
 * Builds walks that open the garage, choose one of its two tuning tabs and then press controls
 * there, in the order given.
 */
const inTab =
  (tab: string, ...presses: string[]) =>
  ({ press }: Player) =>
    press('#btn-garage', `[data-tab="${tab}"]`, ...presses);

export default {
  parts: inTab('perf', '#pf-motor'),
  induction: inTab('perf', '#pf-ind', '#pf-turbo'),
  tyres: inTab('perf', '#pf-drift'),
  ecu: inTab('som', '#som-0-b'),
  turbo: inTab('som', '#som-to-2'),
} satisfies Walks;

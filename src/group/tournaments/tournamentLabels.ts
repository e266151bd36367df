/** How the tournaments word a time, a mode, a set of rules and the way to the podium. */
import { DAY_MS } from '@/base/durations';
import { DAY_MONTH, fmtDate, fmtNumber, fmtTimeOfDay } from '@/shell/text/formats';
import { tr, trKnown } from '@/shell/text/texts';
import type { Tournament, TournamentConfig } from './tournamentRecords';
import './tournamentTexts';

const METRES_A_KM = 1000;
const USUAL_GOAL_M = 3000;

/** "Hoje, 20:30", in the time zone of the device. */
export function tnDateText(at: number, now = Date.now()): string {
  const hm = fmtTimeOfDay(at);
  const isOn = (day: number): boolean => new Date(at).toDateString() === new Date(day).toDateString();
  if (isOn(now)) return tr('torneio.today', { hm });
  if (isOn(now + DAY_MS)) return tr('torneio.tomorrow', { hm });
  return `${fmtDate(at, { weekday: 'short', ...DAY_MONTH })}, ${hm}`;
}

export function tnModeLabel({ mode, goal }: Pick<TournamentConfig, 'mode' | 'goal'>): string {
  if (mode !== 'finish') return tr('torneio.mode.survival');
  return tr('torneio.mode.finish', { km: fmtNumber((goal || USUAL_GOAL_M) / METRES_A_KM) });
}

/** "16 → 8 → 4 → pódio" */
export function tnCutsText(field: number, cuts: readonly number[]): string {
  return tr('torneio.cuts', { list: [field, ...cuts].join(' → ') });
}

/** The rules in a few words each. */
export function ruleChips({ cfg, pw, pub }: { cfg: TournamentConfig } & Partial<Pick<Tournament, 'pw' | 'pub'>>) {
  return [
    tnModeLabel(cfg),
    tr(`torneio.traffic.${cfg.traffic}`),
    tr(`torneio.police.${cfg.police}`),
    trKnown(`torneio.sky.${cfg.sky}`, ''),
    pw && tr('torneio.pw'),
    pub === false && tr('torneio.private'),
  ].filter((chip) => chip);
}

/** How a driver does, or how a run ended. A newer relay may have words of its own. */
export const whyText = (code: string): string => trKnown(`torneio.why.${code}`, code);

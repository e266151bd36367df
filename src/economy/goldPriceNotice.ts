/** Tells the player, until the day comes, that the shop will soon take gems only. */
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@/base/durations';
import { serverNow } from '@/base/serverClock';
import { readText, writeText } from '@/base/storage';
import { registerTexts, type TextKey } from '@/shell/text/texts';
import { goldPricesEnd } from './goldPrices';

registerTexts({
  'loja.ouro.min': 'Em {n} min a loja fica só com {gem}. Use seu ouro até lá!',
  'loja.ouro.h': 'Em {n} h a loja fica só com {gem}. Use seu ouro até lá!',
  'loja.ouro.hoje': 'Hoje às {hora} a loja fica só com {gem}. Use seu ouro até lá!',
  'loja.ouro.amanha': 'Amanhã às {hora} a loja fica só com {gem}. Use seu ouro até lá!',
  'loja.ouro.dias': 'Em {n} dias a loja fica só com {gem}. Use seu ouro até lá!',
  'loja.ouro.fechar': 'Fechar aviso',
});

export interface GoldPriceNotice {
  key: TextKey;
  /** Minutes, hours or days. */
  n?: number;
  /** When the gold prices end. */
  at: number;
}

const DISMISSED_KEY = 'corvena.avisoOuro';
/** From here on the notice counts hours and minutes, and has to keep up. */
export const GOLD_NOTICE_COUNTS_MS = 6 * HOUR_MS;

const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0);

/** Null when no end is announced, or it has passed. */
export function goldPriceNotice(): GoldPriceNotice | null {
  const now = serverNow();
  const at = goldPricesEnd();
  const left = at - now;
  if (at === 0 || left <= 0) return null;
  if (left < HOUR_MS) return { key: 'loja.ouro.min', n: Math.max(1, Math.ceil(left / MINUTE_MS)), at };
  if (left < GOLD_NOTICE_COUNTS_MS) return { key: 'loja.ouro.h', n: Math.max(1, Math.round(left / HOUR_MS)), at };
  // Rounded: a day on which the clocks change has another length.
  const days = Math.round((startOfDay(at) - startOfDay(now)) / DAY_MS);
  if (days > 1) return { key: 'loja.ouro.dias', n: days, at };
  return { key: days === 1 ? 'loja.ouro.amanha' : 'loja.ouro.hoje', at };
}

/** The player has closed the notice of this very date. */
export function goldNoticeDismissed(): boolean {
  const at = goldPricesEnd();
  return at !== 0 && readText(DISMISSED_KEY) === String(at);
}

export function dismissGoldNotice(): void {
  writeText(DISMISSED_KEY, String(goldPricesEnd()));
}

/** What the server says right now: the best runs, how many are playing, and what the free draws are called. */
import { elById } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { asRecord, numberIn, type RawRecord, textOr } from '@/base/fields';
import type { LaunchAnswer } from '@/base/launchTable';
import { httpBase } from '@/shell/buildSettings';
import { isEnglish, TEXTS } from './landingTexts';

const EVERY_MS = { rank: 60_000, online: 30_000 } as const;
const ROWS = 5;
const LONGEST_NAME = 40;
/**
 * Sets the separator of thousands: 1234 drivers read 1,234 in English and 1.234 in Portuguese.
 */
const LOCALE = isEnglish ? 'en-US' : 'pt-BR';

/**
 * Null stands for every failure alike: no connection, a status that is not ok, or a body that is
 * no JSON. Callers therefore need no catch of their own.
 */
async function ask(path: string): Promise<RawRecord | null> {
  try {
    const answer = await fetch(`${httpBase()}${path}`);
    return answer.ok ? asRecord(await answer.json()) : null;
  } catch {
    return null;
  }
}

/**
 * 12345 gives 12.35 km, or 12,35 km in Portuguese. Below 1000 nothing is rounded, so 999 stays 999
 * m.
 */
export function distanceText(metres: number): string {
  if (metres < 1000) return `${metres} m`;
  const km = (metres / 1000).toFixed(2);
  return `${isEnglish ? km : km.replace('.', ',')} km`;
}

/** Answers false when there is nothing to show: the board then stays away for the rest of the visit. */
export async function rank(): Promise<boolean> {
  const list = (await ask('/api/leaderboard/solo'))?.list;
  const rows = Array.isArray(list) ? list.slice(0, ROWS).map(asRecord) : [];
  const section = elById('ranking-sec');
  section.hidden = rows.length === 0;
  const items = rows.map(
    ({ name, value }, place) =>
      html`<li>
        <i>${place + 1}</i><b>${textOr(name, LONGEST_NAME, '')}</b><span>${distanceText(numberIn(value, 0, Infinity, 0))}</span>
      </li>`,
  );
  setHtml(elById('rank'), html`${items}`);
  return rows.length > 0;
}

export async function online(): Promise<void> {
  const answer = await ask('/api/online');
  // After a failed request both lines keep what they said before, and the next round tries again.
  if (!answer) return;
  const count = numberIn(answer.players, 0, Infinity, 0) || numberIn(answer.online, 0, Infinity, 0);
  setText(elById('online'), count > 0 ? `${count} ${TEXTS.racingNow}` : TEXTS.multiplayer);
  // At 0 the sentence in #online-n is left as it stands; only #online changes.
  if (count === 0) return;
  const [one, many] = TEXTS.driverOnline;
  setText(elById('online-n'), `${count.toLocaleString(LOCALE)} ${count === 1 ? one : many}`);
}

async function nameDraws(): Promise<void> {
  const launch: LaunchAnswer = asRecord((await ask('/api/launch'))?.launch);
  if (launch.merito !== true) return;
  // Reaches the words on the page at the moment the answer arrives, those the build wrote as well
  // as those from drawWord.
  for (const word of document.querySelectorAll('[data-tk]')) setText(word, TEXTS.tokens);
}

export function startLiveCounters(): void {
  const refreshRank = async () => {
    // The next round is set only once this one has brought rows, so a single failed or empty
    // answer ends the refreshing. The count of players goes on at its fixed pace whatever the
    // answer.
    if (await rank()) setTimeout(refreshRank, EVERY_MS.rank);
  };
  void refreshRank();
  void online();
  setInterval(online, EVERY_MS.online);
  void nameDraws();
}

/** Decides, once in the life of a page, whether something has arrived that is worth the lobby's one popup. */
import { call } from '@/account/client/serverCall';
import { textOr } from '@/base/fields';
import { sleep } from '@/base/frames';
import { readRecord, writeJson } from '@/base/storage';
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { luckHidden, mercadoOn } from '@/economy/luckGate';
import { queueIdleTask } from '@/shell/idleTasks';
import { onLaunchFlags, switchOn } from '@/shell/launch/launchSwitches';
import { noticeHold, queueNotice, releaseNoticeHold, setNoticeQueueOn } from '../noticeQueue';
import type { ChegouRecord } from './arrivalBoxes';
import { latestRelease, seenVersion } from './releaseNotes';

/** What the device remembers: the release and the warehouse's week last announced, and the shop's goods of then. */
interface ArrivalRecord {
  v: string;
  w: string;
  ids?: string[];
}

interface Arrival {
  /** Whose session it was asked for in; null for a guest. */
  token: string | null;
  boxes: ChegouRecord;
  /** The record as it will be once the boxes have been shown. */
  next: ArrivalRecord;
  /** How much it matters; 0 when nothing is new. */
  prio: number;
}

const RECORD_KEY = 'corvena.chegou';
const NOTICE = { id: 'chegou', checkAfterMs: 600, holdMs: 12_000 } as const;
const PRIORITY = { release: 70, week: 40 } as const;
const WAIT = { forSignIn: { polls: 16, everyMs: 500 }, forMenu: { polls: 900, everyMs: 1000 } } as const;
/** Of the new goods, and of the deals. */
const MOST_SHOWN = 4;
const USUAL_WEEK = { off: 50, slots: 6 } as const;
const LONGEST = { version: 40, week: 20 } as const;
/** Packs of money are no novelty. */
const NEVER_FRESH = ['coins', 'bundle'];

export function installArrival(game: Game): { openChegou(): Promise<void> } {
  let checked = false;
  const check = (): void => {
    setNoticeQueueOn(switchOn('chegou'));
    if (checked || !mayAnnounce(game)) return;
    checked = true;
    void arrivalCheck(game);
  };
  setNoticeQueueOn(switchOn('chegou'));
  queueIdleTask(NOTICE.checkAfterMs, check, 'no', true);
  onLaunchFlags(check);
  return {
    async openChegou() {
      if (!luckHidden()) await openArrival(game, await gatherArrival(game));
    },
  };
}

function mayAnnounce(game: Game): boolean {
  return switchOn('chegou') && !luckHidden() && game.onb.popupsAllowed;
}

async function arrivalCheck(game: Game): Promise<void> {
  const { id, holdMs } = NOTICE;
  noticeHold(id, holdMs);
  const arrival = await gatherArrival(game);
  if (arrival.prio > 0) {
    const canShow = () => mayAnnounce(game) && isMenuFree(game);
    queueNotice({ id, prio: arrival.prio, canShow, show: () => void openInMenu(game, arrival) });
    return;
  }
  releaseNoticeHold(id);
  // Goods count as new from now on.
  const { v, w } = storedRecord();
  if (arrival.next.ids) writeJson(RECORD_KEY, { ...arrival.next, v, w });
}

function storedRecord(): ArrivalRecord {
  const { v, w, ids } = readRecord(RECORD_KEY);
  const known = Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : undefined;
  return { v: textOr(v, LONGEST.version, ''), w: textOr(w, LONGEST.week, ''), ids: known };
}

/** Never fails: what cannot be reached has no box. */
async function gatherArrival({ account }: Game): Promise<Arrival> {
  const record = storedRecord();
  await until(() => !account.token || account.user !== null, WAIT.forSignIn);
  const [release, reply, market] = await Promise.all([
    latestRelease(),
    call(account, 'GET /api/shop'),
    mercadoOn() && account.user ? call(account, 'POST /api/mercado', { act: 'state' }) : null,
  ]);
  const catalogue = reply.ok && Array.isArray(reply.catalog) ? reply.catalog : [];
  const { deals = [], dealItems = [] } = reply.ok ? reply : {};
  // At the very first look everything would be new.
  const fresh = catalogue.filter(({ id, kind }) => record.ids?.includes(id) === false && !NEVER_FRESH.includes(kind));
  const nameOf = (item: string) => [...catalogue, ...dealItems].find(({ id }) => id === item)?.name ?? item;

  const week = market?.ok ? market : null;
  const announced = week?.open ? week.week : record.w;
  const { open = false, left = 0, opensIn = 0, info } = week ?? {};
  const { off = USUAL_WEEK.off, slots = USUAL_WEEK.slots } = info ?? {};
  const times = { open, left, opensIn, stamp: Date.now() };
  const newRelease = release !== null && release.versao !== record.v && release.versao !== seenVersion();
  return {
    token: account.token,
    boxes: {
      release,
      shop: {
        deals: deals.slice(0, MOST_SHOWN).map((deal) => ({ ...deal, name: nameOf(deal.id) })),
        fresh: fresh.slice(0, MOST_SHOWN),
      },
      galpao: mercadoOn() ? { ...times, off, slots, logged: account.user !== null } : null,
    },
    next: {
      v: release?.versao ?? record.v,
      w: announced,
      ids: catalogue.length > 0 ? catalogue.map(({ id }) => id) : record.ids,
    },
    prio: newRelease ? PRIORITY.release : announced === record.w ? 0 : PRIORITY.week,
  };
}

const loadDialog = () => import('./ChegouUi').catch(() => null);

/** The player may have driven off or signed in since it was found, or while the dialog was on its way. */
async function openInMenu(game: Game, arrival: Arrival): Promise<void> {
  if (!(await loadDialog()) || !(await until(() => isMenuFree(game), WAIT.forMenu))) return;
  if (arrival.token === game.account.token) await openArrival(game, arrival);
  else await openInMenu(game, await gatherArrival(game));
}

/** What is not shown is not remembered either, and is offered again at the next start. */
async function openArrival(game: Game, { boxes, next }: Arrival): Promise<void> {
  const loaded = await loadDialog();
  if (!loaded) return;
  writeJson(RECORD_KEY, next);
  new loaded.ChegouUi(game).open(boxes);
}

/** Answers whether it came true in time. */
async function until(test: () => boolean, { polls, everyMs }: { polls: number; everyMs: number }): Promise<boolean> {
  for (let poll = 0; poll < polls && !test(); poll++) await sleep(everyMs);
  return test();
}

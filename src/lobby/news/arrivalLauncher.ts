/** Decides, once in the life of a page, whether something has arrived that is worth the lobby's one popup. */
import type { AccountClient } from '@/account/AccountClient';
import { call } from '@/account/client/serverCall';
import { textOr } from '@/base/fields';
import { sleep } from '@/base/frames';
import { readRecord, writeJson } from '@/base/storage';
import { luckHidden } from '@/economy/luckGate';
import { queueIdleTask } from '@/shell/idleTasks';
import { chegouOn } from '@/shell/launch/featureSwitches';
import { onLaunchFlags } from '@/shell/launch/launchSwitches';
import { noticeHold, queueNotice, releaseNoticeHold, setNoticeQueueOn } from '../noticeQueue';
import type { ChegouHost, ChegouRecord } from './arrivalBoxes';
import { latestRelease, seenVersion } from './releaseNotes';

export interface ArrivalHost extends ChegouHost {
  account: Pick<AccountClient, 'token' | 'user'>;
  /** The lobby shows, and nothing lies over it. */
  menuFree(): boolean;
  popupsAllowed(): boolean;
}

/** What the device remembers: the release last announced, and the goods that the shop had then. */
interface ArrivalRecord {
  v: string;
  ids?: string[];
}

interface Arrival {
  boxes: ChegouRecord;
  /** The record as it will be once the boxes have been shown. */
  next: ArrivalRecord;
  isNew: boolean;
}

const RECORD_KEY = 'corvena.chegou';
const NOTICE = { id: 'chegou', prio: 70, checkAfterMs: 600, holdMs: 12_000 } as const;
const WAIT = { forSignIn: { polls: 16, everyMs: 500 }, forMenu: { polls: 900, everyMs: 1000 } } as const;
const MOST_FRESH_ITEMS = 4;
const LONGEST_VERSION = 40;
/** Packs of money are no novelty. */
const NEVER_FRESH = ['coins', 'bundle'];

export function installArrival(host: ArrivalHost): { openChegou(): Promise<void> } {
  let checked = false;
  const check = (): void => {
    setNoticeQueueOn(chegouOn());
    if (checked || !mayAnnounce(host)) return;
    checked = true;
    void arrivalCheck(host);
  };
  setNoticeQueueOn(chegouOn());
  queueIdleTask(NOTICE.checkAfterMs, check, 'no', true);
  onLaunchFlags(check);
  return {
    async openChegou() {
      if (!luckHidden()) await openArrival(host, await gatherArrival(host), false);
    },
  };
}

function mayAnnounce(host: ArrivalHost): boolean {
  return chegouOn() && !luckHidden() && host.popupsAllowed();
}

async function arrivalCheck(host: ArrivalHost): Promise<void> {
  const { id, prio, holdMs } = NOTICE;
  noticeHold(id, holdMs);
  const arrival = await gatherArrival(host);
  if (arrival.isNew) {
    const canShow = () => mayAnnounce(host) && host.menuFree();
    queueNotice({ id, prio, canShow, show: () => void openArrival(host, arrival, true) });
    return;
  }
  releaseNoticeHold(id);
  // Goods count as new from now on.
  if (arrival.next.ids) writeJson(RECORD_KEY, { ...arrival.next, v: storedRecord().v });
}

function storedRecord(): ArrivalRecord {
  const { v, ids } = readRecord(RECORD_KEY);
  const known = Array.isArray(ids) ? ids.filter((id) => typeof id === 'string') : undefined;
  return { v: textOr(v, LONGEST_VERSION, ''), ids: known };
}

/** Never fails: what cannot be reached has no box. */
async function gatherArrival({ account }: ArrivalHost): Promise<Arrival> {
  const record = storedRecord();
  await until(() => !account.token || account.user !== null, WAIT.forSignIn);
  const [release, reply] = await Promise.all([latestRelease(), call(account, 'GET /api/shop')]);
  const catalogue = reply.ok && Array.isArray(reply.catalog) ? reply.catalog : [];
  // At the very first look everything would be new.
  const fresh = catalogue.filter(({ id, kind }) => record.ids?.includes(id) === false && !NEVER_FRESH.includes(kind));
  return {
    boxes: { release, shop: { deals: [], fresh: fresh.slice(0, MOST_FRESH_ITEMS) } },
    next: { v: release?.versao ?? record.v, ids: catalogue.length > 0 ? catalogue.map(({ id }) => id) : record.ids },
    isNew: release !== null && release.versao !== record.v && release.versao !== seenVersion(),
  };
}

/** What is not shown is not remembered either, and is offered again at the next start. */
async function openArrival(host: ArrivalHost, { boxes, next }: Arrival, waitForMenu: boolean): Promise<void> {
  const loaded = await import('./ChegouUi').catch(() => null);
  if (!loaded || (waitForMenu && !(await until(() => host.menuFree(), WAIT.forMenu)))) return;
  writeJson(RECORD_KEY, next);
  new loaded.ChegouUi(host).open(boxes);
}

/** Answers whether it came true in time. */
async function until(test: () => boolean, { polls, everyMs }: { polls: number; everyMs: number }): Promise<boolean> {
  for (let poll = 0; poll < polls && !test(); poll++) await sleep(everyMs);
  return test();
}

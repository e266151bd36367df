// What a solo run asks of the haunted road, and what it claims for having come through. Where the stretches and zones
// are is known here, so a claim only says which one it is for.
import * as v from 'valibot';
import { ENGINE_KIT_ITEM } from '@/cars/upgrades/engineKitCode';
import type { GlitchZone } from '@/live/legend/legendRecords';
import { LENDA_TUNING } from '@/live/legend/legendSchedule';
import type { BackEnd } from '../../BackEnd';
import { isWholeDuel } from '../../group/ghostDuel/GhostDuels';
import { wholeNumber } from '../../http/fields';
import { onceOnly } from '../../http/onceOnly';
import { route } from '../../http/route';
import { farthestIn, MOST_POWER } from '../../runs/fastestCar';
import { noteDriven, presentTicket, refuseRun, SLACK_MS, ticketField } from '../../runs/runChecks';
import { asAccount, type Ticket } from '../../runs/tickets';
import { switchOn } from '../../status/switches';
import { SECOND_MS } from '../../time/calendar';
import { giveItem } from '../../wallet/items';
import { askForBlock, takeZoneGems, zoneOf } from './glitchBlocks';
import { gemsPassed, giveGlitchTag, payGlitchGems } from './glitchPrizes';
import { findStretch } from './terrorStretches';

const { first, every, peekLead, gems: GEMS, gemStep } = LENDA_TUNING.glitch;
const LONGEST = { metres: 1e7, seconds: 1e6 } as const;
const SURVIVED = ['tag:t333', ENGINE_KIT_ITEM] as const;

const upTo = (most: number) => v.pipe(v.number(), v.minValue(0), v.maxValue(most));
/** Of every request: the run's ticket, and its distance and race time. */
const RUN = { ticket: ticketField, d: upTo(LONGEST.metres), t: upTo(LONGEST.seconds) };
const block = wholeNumber(first / every, LONGEST.metres / every);

const request = v.variant('act', [
  v.object({ act: v.literal('peek'), k: block, ...RUN }),
  v.object({ act: v.literal('gems'), k: block, gems: wholeNumber(1, GEMS), ...RUN }),
  v.object({ act: v.literal('terror'), start: wholeNumber(0, LONGEST.metres), ...RUN }),
  v.object({
    act: v.literal('ghost'),
    k: block,
    result: v.picklist(['win', 'lose']),
    dist: upTo(LONGEST.metres),
    secs: upTo(LONGEST.seconds),
    ...RUN,
  }),
]);

type Request = v.InferOutput<typeof request>;
type Claim = Exclude<Request, { act: 'peek' }>;

interface LendaReply {
  /** Of the block that was asked for. */
  zone?: GlitchZone | null;
  /** What was paid; and whether that is less than was picked up, because there are only so many a day and a week. */
  gems?: number;
  capped?: boolean;
  /** The claim brought something that the player did not have. */
  granted?: boolean;
}

export const lendaRoutes = {
  'POST /api/lenda': route({
    access: 'signedOutToo',
    body: request,
    answersUser: true,
    handle(call): LendaReply {
      const { backEnd, account, body, now } = call;
      const holder = asAccount(account.id);
      const ticket = presentTicket(call, holder, body.ticket);
      const at = checkPlace(ticket, body, now);
      if (!switchOn(backEnd, body.act === 'terror' ? 'bioTerror' : 'bioGlitch')) throw refuseRun('none');
      // Or one account would look for haunted roads on a dozen tickets at once.
      noteDriven(backEnd, holder, ticket, at);
      if (body.act === 'peek') return { zone: peek(backEnd, account.id, ticket, body) };
      // A run makes many claims, so the ticket alone does not tell a repeat.
      const key = `${ticket.id}|${body.act}|${body.act === 'terror' ? body.start : body.k}`;
      const repeatable = { accountId: account.id, route: 'POST /api/lenda', key, body: null };
      return onceOnly(backEnd, repeatable, () => settle(backEnd, account.id, ticket, body));
    },
  }),
};

/** Answers when the run was there. Any car will do: the player may have changed theirs since. */
function checkPlace({ issuedAt }: Ticket, { d, t }: Request, now: number): number {
  const at = issuedAt + Math.round(t * SECOND_MS);
  if (at > now + SLACK_MS) throw refuseRun('time');
  if (d > farthestIn(MOST_POWER, t)) throw refuseRun('speed');
  return at;
}

function peek(backEnd: BackEnd, accountId: number, ticket: Ticket, { k, d }: Extract<Request, { act: 'peek' }>) {
  if (d < k * every - peekLead) throw refuseRun('numbers');
  return askForBlock(backEnd, { accountId, ticket: ticket.id }, k);
}

function settle(backEnd: BackEnd, accountId: number, ticket: Ticket, claim: Claim): LendaReply {
  if (claim.act === 'terror') return { granted: hasSurvived(backEnd, accountId, ticket, claim) };
  const asker = { accountId, ticket: ticket.id };
  const zone = zoneOf(backEnd, asker, claim.k);
  if (!zone) throw refuseRun('numbers');
  if (claim.act === 'ghost') return { granted: hasBeatenGhost(backEnd, accountId, zone, claim) };
  if (!takeZoneGems(backEnd, asker, claim.k)) return { gems: 0, capped: false };
  // A run may end inside the zone.
  const gems = Math.min(claim.gems, gemsPassed(zone.start, claim.d + gemStep));
  const paid = payGlitchGems(backEnd, accountId, gems, `glitch:${ticket.id}-${zone.k}`);
  return { gems: paid, capped: paid < gems };
}

function hasSurvived(
  backEnd: BackEnd,
  accountId: number,
  ticket: Ticket,
  { start, d }: Extract<Claim, { act: 'terror' }>,
): boolean {
  const stretch = findStretch(ticket, start);
  if (!stretch || d < stretch.end) throw refuseRun('numbers');
  const news = SURVIVED.map((item) => giveItem(backEnd, accountId, item, `terror:${ticket.id}-${start}`));
  return news.includes(true);
}

function hasBeatenGhost(
  backEnd: BackEnd,
  accountId: number,
  zone: GlitchZone,
  { result, dist, secs, d }: Extract<Claim, { act: 'ghost' }>,
): boolean {
  if (!zone.ghost || d - dist < zone.start) throw refuseRun('numbers');
  if (result === 'lose') return false;
  if (!isWholeDuel(dist, secs)) throw refuseRun('speed');
  return giveGlitchTag(backEnd, accountId, 'glitch:duel');
}

// The containers room: its state, and what a player does with a container.
import * as v from 'valibot';
import type { ContainerAdConfig, ContainerOpenResult } from '@/economy/containers/containerRecords';
import type { BackEnd } from '../../BackEnd';
import { text, wholeNumber } from '../../http/fields';
import { type RouteRequest, route } from '../../http/route';
import { switchOn } from '../../status/switches';
import { hasNoAds, isIphoneApp, isPhoneApp, skipVideo, useVideo, videoAllowance, videosOn } from '../ads/videos';
import {
  type Container,
  containerRecords,
  findContainer,
  finishContainer,
  hurryContainer,
  isFixed,
  isReady,
  openContainer,
  startContainer,
} from './containers';
import { baysOf, nextDrop } from './drops';
import { containersInfo } from './tiers';

const PLACEMENT = 'container_open';
const MOST_GOLD = 1_000_000;

const ACT = v.object({
  act: v.picklist(['start', 'speed', 'open', 'adopen', 'speedad']),
  id: text(20),
  /** The price that was shown for a speed-up. */
  expect: v.optional(wholeNumber(0, MOST_GOLD)),
  /** What the player takes: one of the known items, or gold. */
  pick: v.optional(text(64), 'gold'),
  /** Of a watched video. */
  nonce: v.optional(text(64), ''),
  skip: v.optional(v.boolean(), false),
});

/** The video takes the place of the speed-up for gold, so it is offered only to players who get its button. */
function videoOffer(backEnd: BackEnd, accountId: number, userAgent: string): ContainerAdConfig | undefined {
  if (isIphoneApp(userAgent)) return undefined;
  const skip = hasNoAds(backEnd, accountId);
  if (!skip && !(isPhoneApp(userAgent) && videosOn(backEnd))) return undefined;
  return { ios: false, skip, ...videoAllowance(backEnd, accountId, PLACEMENT) };
}

type ActRequest = RouteRequest<v.InferOutput<typeof ACT>>;

interface Done {
  /** The gold of a speed-up. */
  paid?: number;
  result?: ContainerOpenResult;
  adLeft?: number;
}

function perform(request: ActRequest, container: Container): Done {
  const { backEnd, account, body } = request;
  switch (body.act) {
    case 'start':
      startContainer(backEnd, account.id, container);
      return {};
    case 'speed':
      return { paid: hurryContainer(backEnd, account.id, container, body.expect) };
    case 'open':
      return { result: openContainer(backEnd, account.id, container, body.pick) };
    default:
      return finishByVideo(request, container);
  }
}

function finishByVideo({ backEnd, account, userAgent, body }: ActRequest, container: Container): Done {
  const why = `container:${container.id}` as const;
  if (!isReady(backEnd, container)) {
    if (body.skip) skipVideo(backEnd, { accountId: account.id, userAgent }, PLACEMENT, why);
    else useVideo(backEnd, account.id, PLACEMENT, body.nonce, why);
    finishContainer(backEnd, container);
  }
  return { adLeft: videoAllowance(backEnd, account.id, PLACEMENT).left };
}

export const containerRoutes = {
  'GET /api/containers': route({
    answersUser: true,
    handle({ backEnd, account, userAgent }) {
      const fixed = isFixed(backEnd);
      return {
        on: switchOn(backEnd, 'containers'),
        containers: containerRecords(backEnd, account.id),
        info: containersInfo(fixed, baysOf(backEnd, account.id)),
        next: fixed ? nextDrop(backEnd, account.id) : {},
        /** The older offer of a video, for a server without `cxAd`. */
        speedUpAd: false,
        cxAd: videoOffer(backEnd, account.id, userAgent),
      };
    },
  }),

  'POST /api/containers': route({
    body: ACT,
    answersUser: true,
    handle(request) {
      const { backEnd, account, body } = request;
      const done = perform(request, findContainer(backEnd, account.id, body.id));
      return { ...done, containers: containerRecords(backEnd, account.id) };
    },
  }),
};

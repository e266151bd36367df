// Rewarded videos as the game asks for them. The stand-in of the ad network confirms them at its own address.
import * as v from 'valibot';
import { text } from '../../http/fields';
import { defineReasons, refuse, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { earn } from '../../wallet/ledger';
import { confirmVideo, PLACEMENTS, skipVideo, startVideo, videoStatus, videosOn } from './videos';

const STAND_IN_UNITS = { android: { giro: 'stand-in/giro', container_open: 'stand-in/container' } } as const;
/** Nothing is known of a player's age, so every advert has to suit a child. */
const SUITABLE = { consent: true, underAge: true, child: true, rating: 'G', npa: true } as const;
const SKIPPED = 'video:skipped';

const reason = defineReasons({ 'ads.noReward': 'A recompensa só vem depois que o vídeo é confirmado.' });

const nonce = text(64);

export const adRoutes = {
  'GET /api/ads': route({
    access: 'anyone',
    handle: ({ backEnd }) => ({
      ads: videosOn(backEnd) ? { admob: true, units: STAND_IN_UNITS, ...SUITABLE } : { admob: false },
    }),
  }),

  'POST /api/ads/start': route({
    body: v.object({ placement: v.picklist(PLACEMENTS) }),
    handle: ({ backEnd, account, body }) => ({ nonce: startVideo(backEnd, account.id, body.placement) }),
  }),

  'POST /api/ads/status': route({
    body: v.object({ nonce }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      const { refusal, ...status } = videoStatus(backEnd, account.id, body.nonce);
      return { ...status, ...(refusal && worded({ error: refusal })) };
    },
  }),

  // A container is opened by its own route, which skips the video too.
  'POST /api/ads/skip': route({
    body: v.object({ placement: v.literal('giro') }),
    answersUser: true,
    handle({ backEnd, account, userAgent }) {
      skipVideo(backEnd, { accountId: account.id, userAgent }, 'giro', SKIPPED);
      earn(backEnd, account.id, 'tickets', 1, SKIPPED);
      return {};
    },
  }),

  /** Always refused: it would have to take the game's word. */
  'POST /api/ads/reward': route({
    handle(): { granted: boolean } {
      throw refuse(reason('ads.noReward'), { status: 403 });
    },
  }),

  'POST /api/stand-ins/video': route({
    access: 'anyone',
    body: v.object({ nonce }),
    handle({ backEnd, body }) {
      confirmVideo(backEnd, body.nonce);
      return {};
    },
  }),
};

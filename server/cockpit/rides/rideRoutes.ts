// Whom the player lets into their car.
import * as v from 'valibot';
import { RIDE_MODES, updateAccount } from '../../account/accounts';
import { route } from '../../http/route';

export const rideRoutes = {
  /** Whoever rides along and no longer may is let out. */
  'POST /api/ride': route({
    body: v.object({ mode: v.picklist(RIDE_MODES) }),
    answersUser: true,
    handle({ backEnd, account, body }) {
      updateAccount(backEnd, account.id, { rideMode: body.mode });
      backEnd.store.afterCommit(() => backEnd.relay.reviewViewers(account.id));
      return {};
    },
  }),
};

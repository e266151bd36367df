// An account's own car: the one that it begins with, and the one that it shows.
import * as v from 'valibot';
import { isRecord } from '@/base/fields';
import { perfAsStarter, starterInduction } from '@/cars/owned/starters';
import { updateAccount } from '../account/accounts';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { DAY_MS } from '../time/calendar';
import { basicItemsField, keepFirstParts } from './basicParts';
import { carPerfOf, setCarPerf } from './carPerf';
import { setProfileCar } from './profileCars';

/**
 * The limit itself is already too late: an account exactly 7 days old is refused.
 */
const NEW_FOR_MS = 7 * DAY_MS;
/**
 * Shared by the car sent and by `was`. Only the outer shape is checked here, not what a look
 * contains.
 */
const CAR = { look: v.custom<object>(isRecord), own: v.optional(v.custom<object>(isRecord)) };

const reason = defineReasons({
  'starter.model': 'Esse não é um carro inicial.',
  'starter.notNew': 'O carro inicial é só para contas novas.',
});

export const carRoutes = {
  'POST /api/starter': route({
    /** The basic parts that the car wears stay with it. */
    body: v.object({ model: text(24), parts: v.optional(basicItemsField, []) }),
    answersUser: true,
    handle({ backEnd, account, body: { model, parts }, now }) {
      const induction = starterInduction(model);
      if (!induction) throw refuse(reason('starter.model'));
      // Comes before the age check, so a repeated claim succeeds at any age and changes nothing,
      // even if it names another model.
      if (account.starter) return {};
      if (now - account.createdAt >= NEW_FOR_MS) throw refuse(reason('starter.notNew'), { status: 403, notNew: true });
      // Must come before `starter` is stored, because it throws on a bad list. The other way
      // round, the claim would be spent, and a second try would return above without giving the
      // parts.
      keepFirstParts(backEnd, account, parts);
      updateAccount(backEnd, account.id, { starter: model });
      // Builds on the tuning already stored for this model; `carPerfOf` gives a normalized one
      // even when there is no row.
      setCarPerf(backEnd, account.id, model, perfAsStarter(induction, carPerfOf(backEnd, account.id, model)));
      return {};
    },
  }),

  'POST /api/profile/car': route({
    body: v.object({ ...CAR, was: v.optional(v.object(CAR)) }),
    handle: ({ backEnd, account, body }) => setProfileCar(backEnd, account, body, body.was),
  }),
};

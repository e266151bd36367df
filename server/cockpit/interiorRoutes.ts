// The inside of each of an account's cars. What is not theirs to use is left out, and the rest of the record is kept.
import * as v from 'valibot';
import { isRecord } from '@/base/fields';
import { layChanges } from '@/base/layChanges';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { rightsOnCar } from '@/cars/owned/lookRights';
import type { InteriorPick } from '@/cockpit/interior/interiorChoice';
import { type InteriorOwner, readInterior, usableInterior } from '@/cockpit/interior/interiorItems';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { lookRightsOf } from '../garage/lookRights';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { CATALOGUE } from '../shop/catalogue';
import { switchOn } from '../status/switches';

const reason = defineReasons({ 'interior.noCar': 'Esse carro não existe.' });

const packsOf = (item: string) => CATALOGUE.filter(({ includes }) => includes?.includes(item)).map(({ id }) => id);

function ownerOn(backEnd: BackEnd, account: Account, model: string): InteriorOwner {
  const { owned, vip } = rightsOnCar(lookRightsOf(backEnd, account), model);
  return { owned: new Set(owned), vip, packsOf };
}

/** Of one car. What was lent, or came with a membership that has ended, rests until it is theirs again. */
function usableOn(backEnd: BackEnd, account: Account, model: string, choice: InteriorPick): InteriorPick {
  return usableInterior(choice, CAR_SPECS[model], ownerOn(backEnd, account, model));
}

function storedInteriors({ store }: BackEnd, account: Account): Map<string, InteriorPick> {
  const rows = store.all<{ model: string; choice: InteriorPick }>`
    SELECT * FROM car_interiors WHERE account_id = ${account.id}`;
  return new Map(rows.map(({ model, choice }) => [model, choice]));
}

function interiorsOf(backEnd: BackEnd, account: Account): Record<string, InteriorPick> {
  const stored = [...storedInteriors(backEnd, account)];
  return Object.fromEntries(stored.map(([model, choice]) => [model, usableOn(backEnd, account, model, choice)]));
}

/**
 * The player is shown, and sends, only what is theirs now. The rest of the record rests on.
 * @param was as the sender knew it before; without it, the record is taken whole
 */
function setInterior(backEnd: BackEnd, account: Account, model: string, sent: object, was?: object): void {
  const before = storedInteriors(backEnd, account).get(model) ?? {};
  const shown = usableOn(backEnd, account, model, before);
  const resting = Object.fromEntries(Object.entries(before).filter(([key]) => !Object.hasOwn(shown, key)));
  const wanted = was ? layChanges(shown, readInterior(was), readInterior(sent)) : readInterior(sent);
  const choice = { ...resting, ...usableOn(backEnd, account, model, wanted) };
  backEnd.store.run`INSERT OR REPLACE INTO car_interiors VALUES (${account.id}, ${model}, ${choice})`;
}

export const interiorRoutes = {
  /** Reads all; with a model, first keeps what it should be from now on, or takes it back to the factory. */
  'POST /api/interior': route({
    body: v.object({
      model: v.optional(text(24)),
      interior: v.optional(v.custom<object>(isRecord)),
      was: v.optional(v.custom<object>(isRecord)),
      reset: v.optional(v.boolean()),
    }),
    handle({ backEnd, account, body: { model, interior, was, reset } }) {
      const enabled = switchOn(backEnd, 'cockpit');
      if (enabled && model !== undefined) {
        if (!Object.hasOwn(CAR_SPECS, model)) throw refuse(reason('interior.noCar'), { status: 404 });
        if (interior) setInterior(backEnd, account, model, interior, was);
        else if (reset) {
          backEnd.store.run`DELETE FROM car_interiors WHERE account_id = ${account.id} AND model = ${model}`;
        }
      }
      return { enabled, interior: interiorsOf(backEnd, account) };
    },
  }),
};

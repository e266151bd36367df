// The stripes of each of an account's cars, and the check of what a player writes on a sticker or a banner.
import * as v from 'valibot';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import type { StripeFields } from '@/cars/look/carLook';
import { cleanLabelText } from '@/cars/look/plateText';
import { ownsAnyStripe, sanitizeStripes, stripesLocked } from '@/cars/look/stripes';
import { letteringBlocked } from '@/garage/look/lettering';
import type { BackEnd } from '../BackEnd';
import { text } from '../http/fields';
import { defineReasons, refuse } from '../http/reasons';
import { route } from '../http/route';
import { entriesOnSale } from '../shop/catalogue';
import { switchOn } from '../status/switches';
import { lookRightsOf } from './lookRights';

const reason = defineReasons({
  'livery.noCar': 'Esse carro não existe.',
  'livery.notOwned': 'Esse modelo de faixa ainda não é seu.',
  'livery.badLayer': 'Essa faixa não é válida.',
  'livery.noText': 'Escreva letras ou números.',
  'livery.blocked': 'Esse texto não pode ir no carro. Tente outro.',
});

const layerField = v.optional(text(32));
const letteringField = text(256);

function stripesByModel({ store }: BackEnd, accountId: number): Record<string, StripeFields> {
  const rows = store.all<{ model: string; stripes: StripeFields }>`
    SELECT * FROM car_stripes WHERE account_id = ${accountId}`;
  return Object.fromEntries(rows.map(({ model, stripes }) => [model, stripes]));
}

function setCarStripes({ store }: BackEnd, accountId: number, model: string, stripes: StripeFields): void {
  if (stripes.fa1) store.run`INSERT OR REPLACE INTO car_stripes VALUES (${accountId}, ${model}, ${stripes})`;
  else store.run`DELETE FROM car_stripes WHERE account_id = ${accountId} AND model = ${model}`;
}

function acceptedText(sent: string): string {
  const cleaned = cleanLabelText(sent);
  if (!cleaned) throw refuse(reason('livery.noText'));
  if (letteringBlocked(cleaned)) throw refuse(reason('livery.blocked'));
  return cleaned;
}

const textCheck = route({
  body: v.object({ text: letteringField }),
  handle: ({ body }) => ({ text: acceptedText(body.text) }),
});

export const liveryRoutes = {
  'POST /api/faixas': route({
    access: 'anyone',
    handle({ backEnd, account }) {
      const onSale = entriesOnSale(backEnd).filter(({ kind }) => kind === 'faixa');
      return {
        on: switchOn(backEnd, 'perso2'),
        own: account !== null && ownsAnyStripe(lookRightsOf(backEnd, account).owned),
        items: onSale.map(({ id, gems }) => ({ id, gems })),
        cars: account ? stripesByModel(backEnd, account.id) : undefined,
      };
    },
  }),

  'POST /api/faixas/save': route({
    body: v.object({
      car: text(24),
      fa1: layerField,
      fa2: layerField,
      fa3: layerField,
      fat: v.optional(letteringField),
    }),
    handle({ backEnd, account, body: { car, fa1, fa2, fa3, fat } }) {
      if (!Object.hasOwn(CAR_SPECS, car)) throw refuse(reason('livery.noCar'), { status: 404 });
      // Left out in silence, a broken layer would wipe the car's stripes and be answered as a success.
      if ([fa1, fa2, fa3].some((code) => code && !sanitizeStripes({ fa1: code }).fa1))
        throw refuse(reason('livery.badLayer'));
      const stripes = sanitizeStripes({ fa1, fa2, fa3, fat: fat && acceptedText(fat) });
      if (stripesLocked(stripes, lookRightsOf(backEnd, account).owned))
        throw refuse(reason('livery.notOwned'), { status: 403 });
      setCarStripes(backEnd, account.id, car, stripes);
      return {};
    },
  }),

  'POST /api/faixas/text': textCheck,
  'POST /api/decal/text': textCheck,
};

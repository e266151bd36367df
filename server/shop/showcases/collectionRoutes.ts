// Buying at once what a collection still lacks.
import * as v from 'valibot';
import type { PersoState } from '@/shop/catalogue/shopEntry';
import { nonceField, text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { spend } from '../../wallet/ledger';
import { grant } from '../../wallet/rewards';
import { isInPack, persoState } from './collections';

const reason = defineReasons({
  'collection.noPack': 'Não há pacote para esta coleção agora.',
  'collection.changed': 'O preço do pacote mudou. Confira e toque de novo.',
});

export const collectionRoutes = {
  'POST /api/perso/pacote': route({
    body: v.object({
      col: text(32),
      /** The price that the player saw. */
      gems: v.number(),
      currency: v.optional(v.literal('gems'), 'gems'),
      nonce: nonceField,
    }),
    once: (body) => body.nonce,
    answersUser: true,
    handle({ backEnd, account, body }): { bonus: string[]; perso: PersoState | null } {
      const perso = persoState(backEnd, account.id);
      const collection = perso?.colecoes.find(({ id }) => id === body.col);
      if (!collection?.pack) throw refuse(reason('collection.noPack'), { status: 409, perso });
      if (collection.pack.gems !== body.gems) throw refuse(reason('collection.changed'), { status: 409, perso });

      spend(backEnd, account.id, 'gems', collection.pack.gems, `collection:${body.col}`);
      const items = collection.items.filter(isInPack).map(({ id }) => id);
      const completed = grant(backEnd, account.id, { items }, `collection:${body.col}`);
      return { bonus: completed.map(({ id }) => id), perso: persoState(backEnd, account.id) };
    },
  }),
};

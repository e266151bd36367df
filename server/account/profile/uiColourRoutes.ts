// The colour of the player's interface.
import * as v from 'valibot';
import { uiColourOwned } from '@/account/uiColours/uiColourTable';
import { text } from '../../http/fields';
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { ownedItems } from '../../wallet/items';
import { updateAccount } from '../accounts';

const reason = defineReasons({ 'uicor.notYours': 'Você não tem essa cor.' });

export const uiColourRoutes = {
  'POST /api/uicor': route({
    body: v.object({ cor: text(16) }),
    answersUser: true,
    handle({ backEnd, account, body: { cor } }) {
      if (!uiColourOwned(cor, ownedItems(backEnd, account.id))) throw refuse(reason('uicor.notYours'), { status: 403 });
      updateAccount(backEnd, account.id, { uiCor: cor });
      return {};
    },
  }),
};

// The club's sheet, and the gift of the day.
import { defineReasons, refuse } from '../../http/reasons';
import { route } from '../../http/route';
import { clubView, isMember, takeDailyGift } from './clubs';

const reason = defineReasons({ 'club.notMember': 'O seu Clube não está ativo.' });

export const clubRoutes = {
  'GET /api/clube': route({
    access: 'anyone',
    answersUser: true,
    handle: ({ backEnd, account }) => clubView(backEnd, account?.id),
  }),

  'POST /api/clube/resgatar': route({
    answersUser: true,
    handle({ backEnd, account }) {
      if (!isMember(backEnd, account.id)) throw refuse(reason('club.notMember'), { status: 403 });
      return takeDailyGift(backEnd, account.id);
    },
  }),
};

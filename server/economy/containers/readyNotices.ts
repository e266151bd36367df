// Tells the player's browsers that a container can be opened. The phone apps plan their own notices.
import { defineReasons } from '../../http/reasons';
import { sendPush } from '../../push/sendPush';
import type { Closing } from '../../time/closings';

const reason = defineReasons({
  'cx.readyTitle': 'Container pronto!',
  'cx.readyText': 'Abra o jogo e veja o que veio.',
});

export const readyContainers: Closing = {
  what: 'container-ready',
  due: ({ store }, now) =>
    store.column<number>`SELECT id FROM containers WHERE NOT told AND opens_at <= ${now} ORDER BY opens_at`.map(String),
  close(backEnd, id) {
    // It may have been opened since it was listed.
    const [accountId] = backEnd.store.column<number>`
      UPDATE containers SET told = 1 WHERE id = ${id} AND NOT told RETURNING account_id`;
    if (!accountId) return;
    sendPush(backEnd, accountId, {
      topic: 'cx',
      title: reason('cx.readyTitle'),
      text: reason('cx.readyText'),
      opens: 'cx',
    });
  },
};

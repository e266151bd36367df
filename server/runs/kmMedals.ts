// The medals for an account's distance in all its runs. Each brings one letter with its prize.
import { MEDAL_GOLD, medalsFor, medalTag } from '@/social/profile/kmMedals';
import type { BackEnd } from '../BackEnd';
import { sendLetter } from '../economy/letters';
import { defineReasons } from '../http/reasons';
import { runTotals } from './runLog';

const reason = defineReasons({
  'medal.title': 'Medalha de {km} km!',
  'medal.text': 'Você já rodou {km} km no Corvena. A medalha está no seu perfil, e o prêmio está nesta carta.',
});

/** Answers the highest that is new, in km; 0 for none. */
export function awardKmMedals(backEnd: BackEnd, accountId: number): number {
  const earned = medalsFor(runTotals(backEnd, accountId).odo);
  const fresh = earned.filter((km) =>
    sendLetter(backEnd, accountId, {
      source: `medal:${km}`,
      title: reason('medal.title', { km }),
      text: reason('medal.text', { km }),
      reward: { gold: MEDAL_GOLD[km], tag: medalTag(km) },
    }),
  );
  return fresh.at(-1) ?? 0;
}

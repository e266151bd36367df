// Where players come from, and how far they get.
import { ONCE_STEPS, OTHER_STEPS } from '@/site/funnelTable';
import { salesByCampaign } from '../../../shop/payments/purchases';
import { funnelOrigins, funnelSteps, type StepFigures } from '../../../site/funnel/funnelDevices';
import { DAY_MS } from '../../../time/calendar';
import { type AdminCommand, countArgument } from '../../adminCommand';

const DEFAULT_DAYS = '30';
const STEP_ORDER: readonly string[] = [...OTHER_STEPS, ...ONCE_STEPS];

const place = ({ step }: StepFigures) => STEP_ORDER.indexOf(step);
const originName = (source: string, campaign: string) => [source, campaign].filter(Boolean).join(' · ');

function stepText({ step, car, devices, took }: StepFigures): string {
  return `${[step, car].filter(Boolean).join(' ')} ${devices}${took === null ? '' : ` (${(took / 1000).toFixed(1)} s)`}`;
}

export const funnel: AdminCommand = {
  usage: '[<days>]',
  about: 'By origin: how many devices came in the last 30 days, and how many took each step towards an account.',
  run(backEnd, [days = DEFAULT_DAYS]) {
    const since = backEnd.clock.now() - countArgument(days) * DAY_MS;
    const origins = funnelOrigins(backEnd, since).flatMap((origin) => {
      const { src, cmp, devices, returned, accounts } = origin;
      const steps = funnelSteps(backEnd, origin, since).sort((a, b) => place(a) - place(b));
      return [
        `${originName(src, cmp)}: devices ${devices}, seen again ${returned}, accounts ${accounts}`,
        `  ${steps.map(stepText).join(', ')}`,
      ];
    });
    const sales = salesByCampaign(backEnd, since).map(
      ({ source, campaign, cents }) => `${originName(source, campaign)}: paid R$ ${(cents / 100).toFixed(2)}`,
    );
    return origins.length + sales.length > 0 ? [...origins, ...sales] : ['Nobody has come yet.'];
  },
};

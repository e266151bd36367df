/** The card orders whose outcome the player has not seen: one that is paid later is celebrated when the shop opens. */
import { DAY_MS } from '@/base/durations';
import { OpenPayments } from '../openPayments';

const KEPT_MS = 2 * DAY_MS;
const PREFIX = 'ORDE_';

/** A number, or a text that begins with "ORDE_": the two providers number their orders in different ways. */
export type CardOrderId = string | number;

const isOrder = (value: unknown): value is CardOrderId =>
  typeof value === 'string' ? value.startsWith(PREFIX) : typeof value === 'number' && value > 0;

export const cardOrders = new OpenPayments<{ order: CardOrderId }>(
  'corvena.card',
  KEPT_MS,
  ({ order }) => (isOrder(order) ? { order } : null),
  ({ order }) => order,
);

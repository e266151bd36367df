// The requests of the shop and their answers. Their work moves in here next.
import * as v from 'valibot';
import type {
  AppleConfigReply,
  CardInfoReply,
  CardOrderReply,
  ClubeGift,
  ClubeView,
  CreatorQuote,
  OfertaDiaState,
  PixCharge,
  PixReminderRecord,
  PlayConfigReply,
  StoreVerdict,
} from '@/shop/catalogue/paymentRecords';
import type { CommunityGoal, PersoState, VitrineState } from '@/shop/catalogue/shopEntry';
import { deviceField, nonceField, text } from '../http/fields';
import { commonReason, refuse } from '../http/reasons';
import { route } from '../http/route';

/**
 * Makes a new refusal for each request, with the reason used for a route that does not exist. The
 * handlers throw it, which also lets them declare a reply type without building a reply.
 */
const soon = () => refuse(commonReason('http.noRoute'), { status: 404 });
/**
 * A request that names no currency pays in gems, and anything other than the two words fails
 * validation before the handler runs.
 */
const gemsOrGold = v.optional(v.picklist(['gold', 'gems']), 'gems');
/**
 * Keeps the same field as gemsOrGold but accepts one word only, so a request for gold is turned
 * down instead of being charged in gems.
 */
const onlyGems = v.optional(v.literal('gems'), 'gems');
/**
 * An order may be named by a number or by a text of up to 64 characters. A handler has to cope
 * with both, as the value is not converted.
 */
const orderField = v.union([text(64), v.number()]);

/**
 * The bodies, access rules and reply types are already binding here, and only the handlers' work
 * is absent. When a handler gets its work, its declared return type makes the compiler check the
 * reply against what the pages expect.
 */
export const pendingRoutes = {
  'GET /api/goal': route({
    access: 'anyone',
    handle: (): CommunityGoal => {
      throw soon();
    },
  }),
  'GET /api/vitrine': route({
    access: 'anyone',
    handle: (): { vitrine: VitrineState } => {
      throw soon();
    },
  }),
  'POST /api/vitrine': route({
    body: v.object({ id: text(32), pick: v.optional(v.boolean(), false), currency: gemsOrGold, nonce: nonceField }),
    // The client's nonce identifies the purchase. A repeated request must carry the same nonce, or
    // it counts as a new one and could be charged again.
    once: (body) => body.nonce,
    answersUser: true,
    handle: (): { vitrine: VitrineState } => {
      throw soon();
    },
  }),
  'POST /api/perso/pacote': route({
    body: v.object({ col: text(32), gems: v.number(), currency: onlyGems, nonce: nonceField }),
    // Gems are spent here too, so the nonce has the same task as in the purchase from the vitrine.
    once: (body) => body.nonce,
    answersUser: true,
    handle: (): { bonus: string[]; perso: PersoState } => {
      throw soon();
    },
  }),
  'GET /api/oferta': route({
    handle: (): OfertaDiaState => {
      throw soon();
    },
  }),
  'POST /api/oferta/inicio': route({
    body: v.object({ at: v.number() }),
    handle: (): { offerStart: number } => {
      throw soon();
    },
  }),
  'POST /api/oferta/reservar': route({
    body: v.object({ id: text(64) }),
    handle: (): object => {
      throw soon();
    },
  }),
  'POST /api/oferta/abriu': route({
    body: v.object({ id: text(64) }),
    handle: (): object => {
      throw soon();
    },
  }),
  'POST /api/oferta/escolher': route({
    body: v.object({ pack: text(32) }),
    answersUser: true,
    handle: (): { packPicks: number } => {
      throw soon();
    },
  }),
  'POST /api/shop/pix': route({
    body: v.object({
      item: text(64),
      cpf: v.optional(text(32), ''),
      fullName: v.optional(text(120), ''),
      code: v.optional(text(32), ''),
      dev: deviceField,
    }),
    // Missing texts arrive as empty strings, not as undefined, so a handler has to test for ''.
    // Card payments differ: there the name and the cpf must be present.
    handle: (): PixCharge => {
      throw soon();
    },
  }),
  'POST /api/shop/check': route({
    body: v.object({ paymentId: text(64) }),
    answersUser: true,
    handle: (): { paid: boolean } => {
      throw soon();
    },
  }),
  'POST /api/shop/pixlembrete': route({
    body: v.variant('act', [v.object({ act: v.literal('check') }), v.object({ act: v.literal('code'), tx: text(64) })]),
    // The field act decides which shape is valid: 'check' needs nothing more, while 'code' without
    // tx is refused. Both reply fields are optional, so a reply may hold either, both or neither.
    handle: (): { pix?: PixReminderRecord; msg?: string } => {
      throw soon();
    },
  }),
  'GET /api/card': route({
    handle: (): CardInfoReply => {
      throw soon();
    },
  }),
  'POST /api/card/pay': route({
    body: v.object({
      item: text(64),
      card: text(4000),
      ip: v.optional(text(64), ''),
      name: text(120),
      cpf: text(32),
      email: text(120),
      phone: v.optional(text(32), ''),
      holder: text(60),
      nonce: text(64),
      code: v.optional(text(32), ''),
      dev: deviceField,
    }),
    answersUser: true,
    handle: (): CardOrderReply => {
      throw soon();
    },
  }),
  'POST /api/card/check': route({
    body: v.object({ order: orderField }),
    answersUser: true,
    // Answers in the same shape as the payment itself, so a page can treat the first reply and
    // each later check alike.
    handle: (): CardOrderReply => {
      throw soon();
    },
  }),
  'GET /api/iap/apple': route({
    access: 'anyone',
    handle: (): AppleConfigReply => {
      throw soon();
    },
  }),
  'POST /api/iap/apple': route({
    access: 'anyone',
    body: v.object({ jws: text(8000), att: v.optional(text(32), '') }),
    answersUser: true,
    handle: (): StoreVerdict => {
      throw soon();
    },
  }),
  'GET /api/iap/play': route({
    access: 'anyone',
    handle: (): PlayConfigReply => {
      throw soon();
    },
  }),
  'POST /api/iap/play': route({
    access: 'anyone',
    body: v.object({ purchaseToken: text(2000), productId: text(64) }),
    answersUser: true,
    // The test field exists for this route only. The subscription below answers with the plain
    // verdict.
    handle: (): StoreVerdict & { test: boolean } => {
      throw soon();
    },
  }),
  'GET /api/iap/play/sub': route({
    access: 'anyone',
    handle: (): { on: boolean; product: string } => {
      throw soon();
    },
  }),
  'POST /api/iap/play/sub': route({
    access: 'anyone',
    body: v.object({ purchaseToken: text(2000), productId: text(64) }),
    answersUser: true,
    handle: (): StoreVerdict => {
      throw soon();
    },
  }),
  'GET /api/clube': route({
    access: 'anyone',
    answersUser: true,
    handle: (): ClubeView => {
      throw soon();
    },
  }),
  'POST /api/clube/resgatar': route({
    answersUser: true,
    handle: (): ClubeGift => {
      throw soon();
    },
  }),
  'POST /api/creator/quote': route({
    body: v.object({ item: text(64), code: v.optional(text(32), '') }),
    // Without a code the handler sees an empty string, so a quote can be asked for before any code
    // has been typed.
    handle: (): CreatorQuote => {
      throw soon();
    },
  }),
};

// What a player is told of the staff's decisions. No letter says who took them.
import type { BackEnd } from '../../BackEnd';
import { sendLetter } from '../../economy/letters';
import { defineReasons, type Reason } from '../../http/reasons';
import { DAY_MS, dateText } from '../../time/calendar';
import type { Barred } from './silences';

/** How long a player can ask for another look at a decision, and answer an invitation. */
export const REVIEW_MS = 14 * DAY_MS;
/**
 * Sets both the expiry of the button and the number of days in the invitation's text, so the two
 * cannot drift apart.
 */
export const INVITATION_MS = 7 * DAY_MS;
const SOURCE_DIGITS = 12;

/**
 * The second argument fills `{days}` for the invitation, here 7 days, so its caller passes no
 * value. `{when@brt}` and `{name}` come from the functions below. Some keys are built from a kind
 * or an event, so renaming one means changing those callers too.
 */
const reason = defineReasons(
  {
    'mod.chat': 'Você foi silenciado no chat',
    'mod.radio': 'Você foi silenciado no rádio',
    'mod.voz': 'Você foi silenciado na voz',
    'mod.online': 'Sua conta foi suspensa do online',
    'mod.until': 'Vale até {when@brt}. Se você acha que foi engano, peça uma revisão: a equipe lê de novo.',
    'mod.forGood': 'Não tem prazo para acabar. Se você acha que foi engano, peça uma revisão: a equipe lê de novo.',
    'mod.warned': 'Você recebeu uma advertência no chat',
    'mod.warnedText':
      'Você fica sem escrever no chat até {when@brt}, e a próxima advertência dura mais. Se você acha que foi engano, peça uma revisão: a equipe lê de novo.',
    'mod.free': 'Seu silêncio acabou',
    'mod.freeText': 'A equipe retirou o silêncio antes do prazo. Boa conversa e boa pista!',
    'mod.named': 'Seu apelido foi removido',
    'mod.namedText':
      'O apelido {name} não segue as regras do jogo. Escolha outro na sua conta, de graça. Recordes, carros, amigos, clã e compras continuam com você. Até lá, {name} ainda serve para entrar na conta.',
    'mod.renamed': 'Seu apelido voltou',
    'mod.renamedText': 'A equipe olhou de novo, e você é {name} outra vez.',
    'mod.reviewYes': 'Revisão aceita',
    'mod.reviewYesText': 'A equipe leu o seu pedido e voltou atrás. Desculpe o engano!',
    'mod.reviewNo': 'Revisão negada',
    'mod.reviewNoText': 'A equipe leu o seu pedido e manteve a decisão.',
    'mod.invite': 'Convite para o Suporte',
    'mod.inviteText': 'A equipe quer você como voluntário do Suporte. Leia os termos e responda em até {days} dias.',
    'mod.newTerms': 'Os termos do Suporte mudaram',
    'mod.newTermsText': 'Leia e aceite de novo para continuar como Suporte.',
  },
  { days: INVITATION_MS / DAY_MS },
);

/**
 * `forMs` is a length of time and not a date, so one constant offer can serve many letters.
 */
type Offer = { action: 'revisao' | 'suporte'; forMs: number };

/**
 * The expiry counts from the moment of writing. Without an offer `button` is undefined, and
 * spreading that adds nothing, so the letter has neither action nor expiry. The random part of the
 * source keeps two letters about the same kind of measure apart.
 */
function write(backEnd: BackEnd, accountId: number, title: Reason, text: Reason, offer?: Offer): void {
  const button = offer && { action: offer.action, exp: backEnd.clock.now() + offer.forMs };
  sendLetter(backEnd, accountId, { source: `staff:${backEnd.random.hex(SOURCE_DIGITS)}`, title, text, ...button });
}

const REVIEW: Offer = { action: 'revisao', forMs: REVIEW_MS };

/**
 * The kind picks the title, so each value of `Barred` needs its own `mod.` text: chat, radio, voz
 * and online. A null end picks the text without a date.
 */
export function writeOfSilence(backEnd: BackEnd, accountId: number, kind: Barred, until: number | null): void {
  const text = until === null ? reason('mod.forGood') : reason('mod.until', { when: dateText(until) });
  write(backEnd, accountId, reason(`mod.${kind}`), text, REVIEW);
}

/** @param until null for whoever was silenced for good before */
export function writeOfWarning(backEnd: BackEnd, accountId: number, until: number | null): void {
  // The date is the end of the silence that runs after the warning, which can be later than the
  // warning's own. With 3 minutes from the warning and an hour still running, the letter gives the
  // hour.
  const text = until === null ? reason('mod.forGood') : reason('mod.warnedText', { when: dateText(until) });
  write(backEnd, accountId, reason('mod.warned'), text, REVIEW);
}

export function writeOfFreedom(backEnd: BackEnd, accountId: number): void {
  write(backEnd, accountId, reason('mod.free'), reason('mod.freeText'));
}

/**
 * Takes the name that was removed, not the neutral one that replaced it, because the text tells
 * the player that the old name still signs in.
 */
export function writeOfRemovedName(backEnd: BackEnd, accountId: number, name: string): void {
  write(backEnd, accountId, reason('mod.named'), reason('mod.namedText', { name }));
}

export function writeOfReturnedName(backEnd: BackEnd, accountId: number, name: string): void {
  write(backEnd, accountId, reason('mod.renamed'), reason('mod.renamedText', { name }));
}

/**
 * Neither answer carries an offer, so the letter itself does not open another request.
 */
export function writeOfReview(backEnd: BackEnd, accountId: number, isAccepted: boolean): void {
  if (isAccepted) write(backEnd, accountId, reason('mod.reviewYes'), reason('mod.reviewYesText'));
  else write(backEnd, accountId, reason('mod.reviewNo'), reason('mod.reviewNoText'));
}

/**
 * Both letters lead to the same action and their buttons expire after 7 days, but only the
 * invitation states that time in its text.
 */
export function writeOfSupport(backEnd: BackEnd, accountId: number, what: 'invite' | 'newTerms'): void {
  write(backEnd, accountId, reason(`mod.${what}`), reason(`mod.${what}Text`), {
    action: 'suporte',
    forMs: INVITATION_MS,
  });
}

/** The lines of the friends dialog: who is doing what, and the ways to them that are open just now. */
import type { FriendAct, FriendEntry } from '@/account/api/company/social';
import { flagImg } from '@/account/names/countryFlags';
import { leadsToProfile } from '@/account/profile/profileLinks';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { WATCH_DELAY } from '@/group/ranked/duel/duelPromises';
import { squadModeName } from '@/group/squad/squadModes';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr } from '@/shell/text/texts';

// Turns friend entries into the rows of the dialog, as plain functions that keep nothing between
// calls. friendHtml puts together a status text, the ways to the friend and the buttons that are
// there regardless, and rowHtml lays them out. A way that does not apply gives null and vanishes,
// while one that the friend has closed, or a full car, stays as a disabled button that tells why.
// Each button carries its press and the friend's name, which is all the dialog needs to act on it.
registerTexts({
  'soc.fr.st.free': 'na Pista livre',
  'soc.fr.st.race': 'correndo online',
  'soc.fr.st.queue': 'na fila do online',
  'soc.fr.st.menu': 'com o jogo aberto',
  'soc.fr.st.off': 'offline',
  'soc.fr.racingMode': 'correndo · {modo}',
  'soc.fr.privMode': 'sala privada · {modo}',
  'soc.fr.privFree': 'na Pista livre · sala privada',
  'soc.fr.fullExtra': ' · cheia (você entra numa vaga extra)',
  'soc.fr.full': ' · lotada',
  'soc.fr.joinPw': 'Entrar (senha)',
  'soc.fr.joinRoom': 'Entrar na sala',
  'soc.fr.watch': 'Assistir',
  'soc.fr.watchTitle': 'Assistir a corrida',
  'soc.fr.watchOff': 'Ele não deixa ninguém assistir',
  'soc.fr.watchWhyAria': 'Assistir: {why}',
  'soc.fr.car': 'Carro',
  'soc.fr.carTitle': 'Entrar no carro ({used} de {seats} lugares ocupados)',
  'soc.fr.carAria': 'Entrar no carro, {used} de {seats} lugares ocupados',
  'soc.fr.carOff': 'Ele não deixa ninguém entrar no carro',
  'soc.fr.carGroup': 'Ele só deixa entrar quem está no grupo dele',
  'soc.fr.carFull': 'O carro está cheio',
  'soc.fr.carWhyAria': 'Entrar no carro: {why}',
  'soc.fr.party': 'Grupo',
  'soc.fr.partyAria': 'Chamar {nome} para o grupo',
  'soc.fr.gift': 'Dar um presente',
  'soc.fr.giftAria': 'Dar um presente para {nome}',
  'soc.fr.remove': 'Remover',
  'soc.fr.confirm': 'Confirmar',
  'soc.fr.empty': 'Nenhum amigo ainda. Digite o apelido de alguém acima para mandar um pedido.',
  'soc.fr.requests': 'Pedidos de amizade',
  'soc.fr.wantsFriend': 'quer ser seu amigo',
  'soc.fr.accept': 'Aceitar',
  'soc.fr.decline': 'Recusar',
  'soc.fr.waiting': 'Esperando resposta',
  'soc.fr.cancel': 'Cancelar',
});
// WATCH_DELAY fills {seconds} at registration, so watchHtml passes no values for this text.
registerTexts({ 'soc.fr.watchTitleRk': 'Assistir a corrida ({seconds} s de atraso na Ranqueada)' }, WATCH_DELAY);

/** What a button does, as its `data-fr` says. */
export type FriendPress = 'car' | 'join' | 'watch' | 'party' | 'gift' | Exclude<FriendAct, 'add'>;

/**
 * title defaults to empty and label to the button's text with the name, which tells equal buttons
 * in different rows apart for a screen reader.
 */
interface ButtonLook {
  style: string;
  title?: string;
  label?: string;
  disabled?: boolean;
}

interface ListState {
  /** The friend whose removal waits for a second press. */
  parting: string;
  /** The player is in no run, and may go to where a friend is. */
  isFree: boolean;
}

/**
 * An empty list is a real answer here. A list that has not arrived yet is the caller's case.
 */
export function friendRowsHtml(friends: readonly FriendEntry[], state: ListState): Markup {
  if (friends.length === 0) return noteHtml(tr('soc.fr.empty'));
  return html`${friends.map((friend) => friendHtml(friend, state))}`;
}

/** A line in the place of the list. */
export function noteHtml(text: string): Markup {
  return html`<li class="fr-empty is-none">${text}</li>`;
}

/**
 * The heading is drawn even without names; the dialog hides the whole section then.
 */
export function requestsHtml(names: readonly string[]): Markup {
  return html`<h3 class="kicker">${tr('soc.fr.requests')}</h3>${names.map((name) =>
    rowHtml(name, tr('soc.fr.wantsFriend'), [
      buttonHtml('accept', name, tr('soc.fr.accept'), { style: 'btn fr-go' }),
      buttonHtml('decline', name, tr('soc.fr.decline'), { style: 'cv-sec' }),
    ]),
  )}`;
}

export function waitingHtml(names: readonly string[]): Markup {
  return html`<h3 class="kicker">${tr('soc.fr.waiting')}</h3>${names.map((name) =>
    rowHtml(name, null, buttonHtml('cancel', name, tr('soc.fr.cancel'), { style: 'cv-sec' })),
  )}`;
}

function friendHtml(friend: FriendEntry, { parting, isFree }: ListState): Markup {
  const { name, cc, st } = friend;
  // Both looks share the press "remove" and therefore the id, so the focus stays on the button
  // between the first press and the confirming one.
  const remove =
    name === parting
      ? buttonHtml('remove', name, tr('soc.fr.confirm'), { style: 'btn danger' })
      : buttonHtml('remove', name, tr('soc.fr.remove'), { style: 'cv-sec' });
  // During a run isFree is false and the car, join, watch and party buttons go together. The gift
  // and the removal stay.
  return html`<li class="${st === 'off' ? 'fr-off' : 'on'}">
    ${rowHtml(name, statusText(friend), [isFree && [carHtml(friend), joinHtml(friend), watchHtml(friend), partyHtml(friend)], giftHtml(name), remove], flagImg(cc))}
  </li>`;
}

/**
 * A null below leaves out the small line, and requests have no flag because only names are known
 * for them.
 */
function rowHtml(name: string, below: string | null, buttons: HtmlValue, flag?: Markup): Markup {
  return html`<div class="row">
    <span><b ${leadsToProfile(name)}>${flag}${name}</b>${below && html`<small>${below}</small>`}</span>
    <div class="fr-acts">${buttons}</div>
  </div>`;
}

/** Their ids keep the focus where it is when the list is drawn anew. */
function buttonHtml(press: FriendPress, name: string, text: string, look: ButtonLook, inside?: Markup): Markup {
  // For "accept" and "Beto" the id is fr-accept-Beto and the spoken label "Aceitar: Beto". inside
  // changes only what is seen; the label still comes from text.
  const { style, title = '', label = `${text}: ${name}`, disabled = false } = look;
  return html`<button type="button" class="${style}" id="fr-${press}-${name}" data-fr="${press}" data-name="${name}"
    title="${title}" aria-label="${label}" ${disabled && 'disabled'}>${inside ?? text}</button>`;
}

function partyHtml({ name, st }: FriendEntry): Markup | null {
  if (st === 'off') return null;
  return buttonHtml('party', name, tr('soc.fr.party'), { style: 'btn', label: tr('soc.fr.partyAria', { nome: name }) });
}

/**
 * Offered to offline friends too. The icon has no words, so the aria-label has to name the action.
 */
function giftHtml(name: string): Markup {
  return html`<button type="button" class="ico-btn" id="fr-gift-${name}" data-fr="gift" data-name="${name}" title="${tr('soc.fr.gift')}"
    aria-label="${tr('soc.fr.giftAria', { nome: name })}">${icon('gift')}</button>`;
}

function statusText(friend: FriendEntry): string {
  const { full, xfull } = friend;
  const place = placeText(friend);
  if (!full) return place;
  // The same test as hasPlace in joinHtml, and the two must agree. With "xv" on, a full room whose
  // xfull is not set reads "cheia (você entra numa vaga extra)" and keeps its join button; with
  // xfull set it reads "lotada" and the button goes.
  return place + tr(switchOn('xv') && !xfull ? 'soc.fr.fullExtra' : 'soc.fr.full');
}

function placeText({ st, mode, priv, race }: FriendEntry): string {
  // A race without a known mode falls through to the plain "correndo online".
  if (st === 'race' && mode) return tr('soc.fr.racingMode', { modo: modeLabel(mode) });
  // The key is built from st, so a new state needs a text under soc.fr.st as well.
  if (st !== 'free' || !priv) return tr(`soc.fr.st.${st}`);
  // A private room names its mode when it has one, and otherwise reads as an open road.
  return race ? tr('soc.fr.privMode', { modo: modeLabel(race) }) : tr('soc.fr.privFree');
}

const modeLabel = (mode: NonNullable<FriendEntry['mode']>) => squadModeName(mode, switchOn('classico'));

/** A seat in their car, on an open road. */
function carHtml({ st, name, room, priv, car }: FriendEntry): Markup | null {
  // Private rooms are left out here and reached through joinHtml alone.
  if (!switchOn('passageiros') || st !== 'free' || !room || priv || !car) return null;
  const [used, seats, mode] = car;
  const text = tr('soc.fr.car');
  // The friend's own choice is told before the lack of seats: [4, 4, 'off'] says that nobody is
  // let in, not that the car is full. [2, 4, 'group'] names the group. With any other mode, [1, 4]
  // ends in false, which leaves the button enabled with "1 de 4".
  const fault =
    mode === 'off' ? 'soc.fr.carOff' : mode === 'group' ? 'soc.fr.carGroup' : used >= seats && 'soc.fr.carFull';
  const why = fault && tr(fault);
  // The reason goes into both the title and the label, so it is also told without a pointer.
  const look = why
    ? { title: why, label: tr('soc.fr.carWhyAria', { why }), disabled: true }
    : { title: tr('soc.fr.carTitle', { used, seats }), label: tr('soc.fr.carAria', { used, seats }) };
  const inside = html`${icon('car')}${text} <small>${used}/${seats}</small>`;
  return buttonHtml('car', name, text, { style: 'btn', ...look }, inside);
}

function joinHtml({ st, name, room, full, xfull, priv, open }: FriendEntry): Markup | null {
  // A missing full counts as room to spare.
  const hasPlace = !full || (switchOn('xv') && !xfull);
  if (st !== 'free' || !room || !hasPlace) return null;
  // open spares the player the password, so only a private room without it is labelled "(senha)".
  return buttonHtml('join', name, tr(priv && !open ? 'soc.fr.joinPw' : 'soc.fr.joinRoom'), { style: 'btn' });
}

function watchHtml({ st, name, lb, room, nw, rk }: FriendEntry): Markup | null {
  if (!switchOn('assistir') || st !== 'race' || !lb || !room) return null;
  const why = tr('soc.fr.watchOff');
  // When nw is set the button stays visible but disabled. rk picks the title that warns of the
  // delay.
  const look = nw
    ? { title: why, label: tr('soc.fr.watchWhyAria', { why }), disabled: true }
    : { title: tr(rk ? 'soc.fr.watchTitleRk' : 'soc.fr.watchTitle') };
  return buttonHtml('watch', name, tr('soc.fr.watch'), { style: 'btn', ...look });
}

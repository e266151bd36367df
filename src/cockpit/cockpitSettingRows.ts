/** The camera's settings about the inside of the car: the view, its button, the player's doll, and who may ride along. */
import { setRideMode } from '@/account/api/profileSettings';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { bindingsOf } from '@/player/input/keyBindings';
import { keyName } from '@/player/input/keyNames';
import { action, type ChoiceRow, type Row } from '@/settings/rows/rowKinds';
import { isTouchOnly } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';

// Four settings rows are built here. They keep no state of their own: each callback is handed the
// game and reads or changes it there. The view and button rows work through ckGate and stay hidden
// while that is null. The ride row asks the server through the account, and the doll row opens the
// avatar screen; those two depend on the launch switch 'passageiros' instead of the gate. Labels
// and options are keys of the texts registered first, so a new row needs its texts here too.
registerTexts({
  'race.ck.label': 'Câmera interna',
  'race.ck.desc': 'Dentro do carro, com volante, painel e retrovisores.',
  'race.ck.on': 'Ligada',
  'race.ck.off': 'Desligada',
  'race.ck.key': 'Atalho no PC: tecla {key}.',
  'race.ck.btnLabel': 'Botão da câmera interna na corrida',
  'race.ck.btnDesc':
    'Mostra na tela da corrida o botão para entrar e sair do carro. Começa escondido: a câmera interna demora um pouco para carregar na primeira vez.',
  'race.ck.show': 'Mostrar',
  'race.ck.hide': 'Esconder',
  'race.ck.avatar': 'Meu boneco',
  'race.ck.avatarDesc':
    'O piloto que aparece na sua câmera interna e para os amigos no carro. Fica salvo na sua conta.',
  'race.ck.avatarBtn': 'Montar meu boneco',
  'race.ck.ride': 'Carona no seu carro',
  'race.ck.rideDesc': 'Quem pode entrar no seu carro como passageiro na Pista livre. Desconhecidos nunca entram.',
  'race.ck.rideFriends': 'Amigos',
  'race.ck.rideGroup': 'Só o grupo',
  'race.ck.rideOff': 'Ninguém',
});

/**
 * Derived from the second parameter of setRideMode, so the modes are not listed a second time
 * here.
 */
type RideMode = Parameters<typeof setRideMode>[1];

const hasCockpit = ({ ckGate }: Game): boolean => ckGate !== null;

function viewDescription(): string {
  // Only the first bound key is named. With no key bound, the sentence about the shortcut is left
  // out instead of showing an empty name.
  const [key] = bindingsOf('cockpit');
  return key ? `${tr('race.ck.desc')} ${tr('race.ck.key', { key: keyName(key) })}` : tr('race.ck.desc');
}

/** Whoever switches the view on also wants the way out of it at hand. */
function setView({ ckGate }: Game, on: boolean): void {
  // Runs only when switching on, and only if the button is still hidden. Switching the view off
  // leaves the button as it is.
  if (on && ckGate && !ckGate.btnOn) ckGate.setButton(true);
  ckGate?.setEnabled(on);
}

async function changeRideMode({ account, hud }: Game, mode: RideMode): Promise<void> {
  // A truthy result is the error to show; anything falsy counts as success and stays silent.
  const error = await setRideMode(account, mode);
  if (error) showToast(hud, error);
}

const VIEW_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'cockpit-setting',
  store: 'own',
  key: 'cockpit',
  label: 'race.ck.label',
  desc: viewDescription,
  options: [
    ['1', 'race.ck.on'],
    ['0', 'race.ck.off'],
  ],
  shown: hasCockpit,
  get: ({ ckGate }) => (ckGate?.on ? '1' : '0'),
  set: (game, value) => setView(game, value === '1'),
};

const BUTTON_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'cockpit-btn-setting',
  store: 'own',
  key: 'cockpit-btn',
  label: 'race.ck.btnLabel',
  desc: 'race.ck.btnDesc',
  options: [
    ['1', 'race.ck.show'],
    ['0', 'race.ck.hide'],
  ],
  shown: (game) => hasCockpit(game) && isTouchOnly(),
  get: ({ ckGate }) => (ckGate?.btnOn ? '1' : '0'),
  set: ({ ckGate }, value) => ckGate?.setButton(value === '1'),
};

const DOLL_ROW = action(
  {
    id: 'passenger-avatar-setting',
    label: 'race.ck.avatar',
    desc: 'race.ck.avatarDesc',
    shown: () => switchOn('passageiros'),
  },
  { label: 'race.ck.avatarBtn', press: ({ screens }) => void screens.avatar.ui.open() },
);

/** The account keeps it, so the row follows the server's answer. */
const RIDE_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'passenger-ride-setting',
  store: 'own',
  key: 'ride',
  label: 'race.ck.ride',
  desc: 'race.ck.rideDesc',
  options: [
    ['friends', 'race.ck.rideFriends'],
    ['group', 'race.ck.rideGroup'],
    ['off', 'race.ck.rideOff'],
  ],
  shown: () => switchOn('passageiros'),
  disabled: ({ account }) => !account.loggedIn,
  // Without a user, or without a mode on the user, the row shows 'friends'.
  get: ({ account }) => account.user?.rideMode ?? 'friends',
  // The cast relies on the option values above being modes that setRideMode takes.
  set: (game, mode) => void changeRideMode(game, mode as RideMode),
};

export const COCKPIT_ROWS: readonly Row[] = [VIEW_ROW, DOLL_ROW, RIDE_ROW, BUTTON_ROW];

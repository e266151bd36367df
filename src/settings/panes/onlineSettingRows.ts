/** The rows about playing with others whose values are not part of the settings record. */
import { setWatchMode } from '@/account/api/profileSettings';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { iaFlags, iaPreferHumans, setIaPreferHumans } from '@/online/aiOpponents';
import { bindingsOf } from '@/player/input/keyBindings';
import { keyName } from '@/player/input/keyNames';
import { styleMetricsOn } from '@/player/recorders/styleMetrics';
import { setStyleRecording, styleRecordingOn } from '@/player/recorders/styleSetting';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, tr } from '@/shell/text/texts';
import { type ChoiceRow, ON_OFF, toButtonValue } from '../rows/rowKinds';

// These rows read and write through the AI, account and style modules instead of the settings
// record, which is why they spell out `get` and `set` rather than use `choice`. `get` is asked
// again at every paint, so a row shows what its module holds at that moment. The row for friends
// sends its change through the account, and a failure comes back as a toast.
registerTexts({
  'cfg.ia.label': 'Adversários de IA',
  'cfg.ia.desc': 'Se faltar gente na fila, pilotos de IA completam a corrida.',
  'cfg.ia.ia': 'Permitir',
  'cfg.ia.humanos': 'Só humanos',
  'ctl.radioDesc':
    'Todos da sala ouvem: nunca passe telefone, endereço, escola ou senha. Segure o botão do rádio para falar ({key}). Precisa de conta.',
  'ctl.radioDescKey': 'tecla {key} no PC',
  'ctl.radioDescNone': 'sem tecla no PC',
  'cfg.watch.label': 'Permitir que amigos assistam',
  'cfg.style.label': 'Gravar meu estilo de pilotagem',
  'cfg.style.desc':
    'Algumas corridas suas viram números de como você pilota, para os adversários de IA dirigirem mais como gente.',
});

/** Who hears the player, and with which key: it can be changed. */
export function radioWarning(): string {
  // Only the first binding is named. With none, `code` is undefined and the text says that there
  // is no key.
  const [code] = bindingsOf('radio');
  return tr('ctl.radioDesc', { key: code ? tr('ctl.radioDescKey', { key: keyName(code) }) : tr('ctl.radioDescNone') });
}

export const AI_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'ia-setting',
  store: 'own',
  key: 'ia',
  label: 'cfg.ia.label',
  desc: 'cfg.ia.desc',
  options: [
    ['ia', 'cfg.ia.ia'],
    ['humanos', 'cfg.ia.humanos'],
  ],
  shown: () => iaFlags().fila,
  // The module keeps a boolean, "prefers humans", and the two button values are translated to and
  // from it here.
  get: () => (iaPreferHumans() ? 'humanos' : 'ia'),
  set: (_, value) => setIaPreferHumans(value === 'humanos'),
};

/** The account keeps it, so the row follows the server's answer. */
export const WATCH_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'watch-setting',
  store: 'own',
  key: 'watch',
  label: 'cfg.watch.label',
  options: ON_OFF,
  shown: ({ account }) => account.loggedIn && switchOn('assistir'),
  // Only an explicit `off` reads as off: a missing user or a `watchMode` not yet set shows as on.
  get: ({ account }) => toButtonValue(account.user?.watchMode !== 'off'),
  // `set` returns nothing, so the request runs on its own and the paint after the press does not
  // wait for it.
  set: (game, value) => void letFriendsWatch(game, value === 'on'),
};

async function letFriendsWatch({ account, hud }: Game, on: boolean): Promise<void> {
  const error = await setWatchMode(account, on ? 'friends' : 'off');
  // `setWatchMode` resolves to the message to show, or to something falsy when there is nothing to
  // report.
  if (error) showToast(hud, error);
}

export const STYLE_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'estilo-setting',
  store: 'own',
  key: 'estilo',
  label: 'cfg.style.label',
  desc: 'cfg.style.desc',
  options: ON_OFF,
  // A logged-in account is needed in every case; after that, either of the two features that use
  // the recording is enough.
  shown: ({ account }) => account.loggedIn && (switchOn('botsHumanos') || styleMetricsOn()),
  get: () => toButtonValue(styleRecordingOn()),
  set: (_, value) => setStyleRecording(value === 'on'),
};

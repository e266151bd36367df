/** The words over a duel when a side has crashed: the other has a few seconds to drive past that place. */
import { html, type Markup } from '@/base/dom/html';
import { fmtInt } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'rk.m.otherTeam': 'O outro time bateu',
  'rk.m.rival': 'O rival bateu',
  'rk.m.pass': 'Passe {d} m',
  'rk.m.teamAt': 'Seu time bateu aos {d} m',
  'rk.m.youAt': 'Você bateu aos {d} m',
  'rk.m.hold': 'Segure!',
  'rk.m.toast': '<strong>Marca: {d} m</strong> · o rival tem {s} s para passar',
});

export function markHtml(metres: number, isOurs: boolean, inTeams: boolean, secondsLeft: number): Markup {
  const d = fmtInt(Math.round(metres));
  const [heading, order] = isOurs
    ? [tr(inTeams ? 'rk.m.teamAt' : 'rk.m.youAt', { d }), tr('rk.m.hold')]
    : [tr(inTeams ? 'rk.m.otherTeam' : 'rk.m.rival'), tr('rk.m.pass', { d })];
  return html`<small>${heading}</small><b>${order}</b><span>${secondsLeft} s</span>`;
}

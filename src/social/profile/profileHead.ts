/** The head of a player's profile: who this is, with all that stands around the name. */
import { html, type Markup } from '@/base/dom/html';
import { fmtInt, fmtNumber } from '@/shell/text/formats';
import type { NameLine } from '../tags/nameLine';
import { playerNameHtml } from '../tags/playerName';
import './profileHead.lazy.css';

const WHOLE_KM_FROM_M = 10_000;

interface HeadOptions {
  kicker: string;
  /** The id of the name's heading. */
  nameId: string;
}

export function profileHeadHtml(player: NameLine & { name: string }, { kicker, nameId }: HeadOptions): Markup {
  return html`<p class="kicker">${kicker}</p>
    <h3 class="pf-name" id="${nameId}">${playerNameHtml(player.name, player)}</h3>
    ${player.title && html`<p class="pf-title" translate="no">${player.title}</p>`}`;
}

/** Kilometres without their unit, cut and never rounded up: "9,9", "123.456". */
export function kmText(metres: number): string {
  const tenths = Math.floor(Math.max(0, metres) / 100);
  return metres < WHOLE_KM_FROM_M ? fmtNumber(tenths / 10) : fmtInt(Math.floor(tenths / 10));
}

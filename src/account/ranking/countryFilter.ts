/** The "world / my country" tabs above a ranking. They only hide rows: a place is always the place in the world. */
import { onClickIn, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { once } from '@/base/loading/once';
import { readText, writeText } from '@/base/storage';
import { registerTexts, tr } from '@/shell/text/texts';
import { countryOf, validCountry } from '../names/countryCodes';
import { flagImg, flagsOn } from '../names/countryFlags';
import { BOARD_ROWS } from './boards';

registerTexts({ 'pais.rankWorld': 'Mundo', 'pais.rankMine': 'Meu país' });
registerTexts({ 'pais.rankNone': 'Ninguém do seu país no top {top} ainda. Seja o primeiro!' }, { top: BOARD_ROWS });

const CHOICE_KEY = 'corvena.rankCc';

const filter = once(() => ({
  mine: readText(CHOICE_KEY) === '1',
  reload: null as (() => void) | null,
  strip: null as HTMLElement | null,
  /** Painting the same tabs again would take the focus off them. */
  painted: '',
}));

function onTab({ dataset }: HTMLElement): void {
  const mine = dataset.cc === 'mine';
  if (mine === filter().mine) return;
  filter().mine = mine;
  writeText(CHOICE_KEY, mine ? '1' : '0');
  filter().reload?.();
}

function makeStrip(): HTMLElement {
  const strip = Object.assign(document.createElement('div'), { id: 'rank-cc', className: 'seg rank-cc' });
  strip.setAttribute('role', 'tablist');
  onClickIn(strip, '[data-cc]', onTab);
  document.getElementById('rank-list')?.before(strip);
  return strip;
}

function tabHtml(id: string, chosen: boolean, label: Markup): Markup {
  return html`<button type="button" role="tab" data-cc="${id}" aria-selected="${String(chosen)}" class="${chosen && 'active'}">${label}</button>`;
}

/** `reload` paints the board again after the player has changed the tab. */
export function paintRankCountryTabs(ownCountry: unknown, reload: () => void): void {
  const state = filter();
  state.reload = reload;
  const offered = flagsOn() && validCountry(ownCountry) !== '';
  if (offered) state.strip ??= makeStrip();
  if (!state.strip) return;
  setShown(state.strip, offered);

  const [world, mine] = [tr('pais.rankWorld'), tr('pais.rankMine')];
  const tabs = html`${tabHtml('world', !state.mine, html`${world}`)}${tabHtml('mine', state.mine, html`${flagImg(ownCountry)}${mine}`)}`;
  if (state.painted === tabs.toString()) return;
  state.painted = tabs.toString();
  state.strip.setAttribute('aria-label', `${world} / ${mine}`);
  setHtml(state.strip, tabs);
}

/** The country whose rows are shown, or the empty text for all. */
export function rankFilterCountry(ownCountry: unknown): string {
  return flagsOn() && filter().mine ? validCountry(ownCountry) : '';
}

export function rankRowHidden(country: string, row: unknown): boolean {
  return country !== '' && countryOf(row) !== country;
}

export function rankNoneRow(): Markup {
  return html`<li class="nothing">${tr('pais.rankNone')}</li>`;
}

/**
 * The page's half of a prize reveal, which the 3D stage and the still one share: the dark overlay, the card that lists
 * what was won, and the line in which reveals wait for each other.
 */
import { cssColor } from '@/base/cssColor';
import { openDialog } from '@/base/dom/dialogs';
import { within } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { speak } from '@/shell/page/spokenMessages';
import { registerTexts, tr } from '@/shell/text/texts';
import { hideStageHold } from '../holdLayer';
import type { StageItem, StageSpec } from '../rewardStage';
import './rewardStage.lazy.css';

registerTexts({
  'st3.skip': 'Pular',
  'st3.continue': 'Continuar',
});

/** From this ratio of width to height the card stands beside the prize, and below it otherwise. */
const BESIDE_FROM = 1.15;

export type CardSide = 'right' | 'bottom';

export const cardSide = (): CardSide => (innerWidth > BESIDE_FROM * innerHeight ? 'right' : 'bottom');

/** A phone may be turned while a prize is shown. */
export function followSide(root: HTMLElement): void {
  const place = (): void => {
    if (!root.isConnected) removeEventListener('resize', place);
    const isBeside = cardSide() === 'right';
    root.classList.toggle('side-right', isBeside);
    root.classList.toggle('side-bottom', !isBeside);
  };
  addEventListener('resize', place);
  place();
}

interface OverlayHandlers {
  /** A click, and whether it was on the closing button. */
  press(onButton: boolean): void;
  /** Escape, Enter, or the device's back button. */
  key(): void;
  /** The overlay has gone: by `closeDialog`, or because a race begins. */
  gone(): void;
}

interface OverlayOptions {
  classes: string;
  /** Custom properties of its own. */
  style?: string;
  holdMs: number;
}

/** What the card says. */
interface CardContent {
  title: string;
  tag?: string;
  lines: HtmlValue;
  /** Each line of it is a paragraph. */
  note?: string;
  button?: string;
}

export const itemHtml = ({ icon, big, small, kind = 'item' }: StageItem): Markup =>
  html`<li class="st3-item ${kind}"><span class="st3-ic">${icon}</span><span><b>${big}</b>${small && html`<small>${small}</small>`}</span></li>`;

export function cardHtml({ title, tag, lines, note, button = tr('st3.continue') }: CardContent): Markup {
  return html`<div class="st3-card">
    <div class="st3-head"><h2>${title}</h2>${tag && html`<span class="st3-tag">${tag}</span>`}</div>
    <ul class="st3-items">${lines}</ul>
    ${note && html`<p class="st3-note">${note}</p>`}
    <button type="button" class="primary st3-go">${button}</button>
  </div>`;
}

export const skipHtml = (): Markup => html`<button type="button" class="ghost st3-skip">${tr('st3.skip')}</button>`;

/** The first line of the card, large, while the prize is still being opened. */
const previewHtml = ({ items: [first] }: StageSpec): HtmlValue =>
  first && html`<p class="st3-pre" aria-hidden="true">${first.big}</p>`;

/** Opens as a dialog, which leaves the page when it is closed. */
export function openOverlay(
  spec: StageSpec,
  stage: HtmlValue,
  on: OverlayHandlers,
  options: OverlayOptions,
): HTMLElement {
  const { color, title, calm, intro } = spec;
  const { classes, style = '', holdMs } = options;
  const state = `${calm ? 'calm' : ''} ${intro ? 'intro' : ''}`;
  const root = mountMarkup(html`<div class="st3-stage ${classes} ${state}" role="dialog" aria-modal="true"
    aria-label="${title}" style="--st3:${cssColor(color)};${style}">${!intro && previewHtml(spec)}${stage}${cardHtml({ ...spec, lines: spec.items.map(itemHtml) })}</div>`);
  followSide(root);
  const signal = openDialog(root, { focus: root.querySelector<HTMLElement>('.st3-skip'), onEscape: on.key });
  const onKey = (event: KeyboardEvent): void => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    event.stopImmediatePropagation();
    if (!event.repeat) on.key();
  };
  addEventListener('keydown', onKey, { signal, capture: true });
  signal.addEventListener('abort', () => {
    root.remove();
    on.gone();
  });
  root.addEventListener('click', ({ target }) => on.press((target as Element).closest('.st3-go') !== null), { signal });
  requestAnimationFrame(() => root.classList.add('go'));
  setTimeout(hideStageHold, holdMs);
  return root;
}

export function showCard(root: HTMLElement): void {
  root.classList.add('shown');
  speak(within(root, '.st3-items'));
  root.querySelector<HTMLElement>('.st3-go')?.focus({ preventScroll: true });
}

let last: Promise<void> = Promise.resolve();

/** One reveal at a time: the next starts when the one before it has been closed. */
export function inTurn(play: () => Promise<void>): Promise<void> {
  last = last.then(play, play);
  return last;
}

/** The tag under a car of the squad: the driver's name plate, as it hangs over the car in a race, and how things stand. */
import type { NameLine } from '@/account/tags/nameLine';
import { plateOptions } from '@/account/tags/plateOptions';
import { CROWN_ICON } from '@/account/tags/playerName';
import { html, type Markup } from '@/base/dom/html';
import { drawNamePlate } from '@/cars/effects/namePlate';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import '../../party/partyTexts';
import './squadTexts';

/** Who has a seat, as its tag shows them. */
export interface TaggedDriver extends NameLine {
  /** In the party; 0 without one. */
  id: number;
  name: string;
  isMe: boolean;
  guest?: boolean;
  lead?: boolean;
  ready?: boolean;
  busy?: boolean;
  off?: boolean;
}

const LONGEST_SHORT = 6;
/** The plate is drawn larger than it is shown, and with room around it. */
const PLATE = { width: 420, height: 72, titled: 120, shown: 0.54, around: 10 } as const;
const CROP = { y: 4, height: 64 } as const;

const scratch = { image: document.createElement('canvas'), needsUpdate: false };

export function shortName(name: string): string {
  const letters = [...name];
  return letters.length > LONGEST_SHORT
    ? `${letters
        .slice(0, LONGEST_SHORT - 1)
        .join('')
        .trimEnd()}.`
    : name;
}

export const plusHtml = (): Markup =>
  html`<button type="button" class="sq-plus" data-sq="plus" aria-label="${tr('soc.squad.plusAria')}"><i>${icon('plus')}</i><b>${tr('soc.party.invite')}</b></button>`;

/** @param isManaged a press on the name asks what to do with its driver, in place of showing their profile */
export function tagHtml(driver: TaggedDriver, voice: Markup | false, isManaged: boolean): Markup {
  const { isMe, lead, off, ready } = driver;
  const status = statusText(driver);
  return html`${lead && html`<i class="sq-crown" role="img" aria-label="${tr('soc.squad.leader')}">${CROWN_ICON}</i>`}
    <div class="sq-tag ${isMe && 'me'} ${off && 'off'}">
      ${nameHtml(driver, isManaged)}${voice}
    </div>
    ${status && html`<small class="sq-status ${ready && !off && 'ready'}">${status}</small>`}`;
}

function nameHtml({ id, name, guest }: TaggedDriver, isManaged: boolean): Markup {
  const plate = html`<canvas class="sq-plate" aria-hidden="true"></canvas><b class="sq-short" aria-hidden="true">${shortName(name)}</b>`;
  if (isManaged) {
    const label = tr('soc.cb.memberAria', { nome: name });
    return html`<button type="button" class="sq-name" data-sq="member" data-id="${id}" aria-label="${label}">${plate}</button>`;
  }
  if (guest) return html`<span class="sq-name" aria-label="${name}" role="img">${plate}</span>`;
  return html`<button type="button" class="sq-name" data-profile="${name}" aria-label="${name}">${plate}</button>`;
}

function statusText({ off, ready, busy, lead }: TaggedDriver): string {
  if (off) return tr('soc.squad.stReconn');
  if (ready && !lead) return tr('soc.party.stReady');
  return busy ? tr('soc.party.stRacing') : '';
}

/** Draws the plate, and notes at which size it is to be shown. */
export function makeSquadPlate(plate: HTMLCanvasElement, name: string, line: NameLine): void {
  const { image } = scratch;
  const options = plateOptions(line);
  const titled = Boolean(options.vip && options.title);
  image.width = PLATE.width;
  image.height = titled ? PLATE.titled : PLATE.height;
  const drawn = drawNamePlate(scratch, name, options);
  const width = Math.min(PLATE.width, Math.ceil(drawn) + PLATE.around);
  const height = titled ? PLATE.titled : CROP.height;
  plate.width = width;
  plate.height = height;
  const fromX = (PLATE.width - width) / 2;
  const fromY = titled ? 0 : CROP.y;
  plate.getContext('2d')?.drawImage(image, fromX, fromY, width, height, 0, 0, width, height);
  plate.dataset.w = String(PLATE.shown * width);
  plate.dataset.h = String(PLATE.shown * height);
}

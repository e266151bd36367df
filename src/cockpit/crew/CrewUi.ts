/** What a shared car adds to the race: for its driver who rides along, with a way to show them out; and who talks. */
import { elById, onClickIn, pageRoot, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import type { Game } from '@/core/Game';
import { sendRideKick } from '@/online/relay/clientMessages';
import { registerTexts, tr } from '@/shell/text/texts';
import type { Speaker } from './carVoices';
import type { CrewRider, RideCrew } from './rideCrew';
import './crew.lazy.css';

registerTexts({
  'race.ride.inCar': '{n} no carro',
  'race.ride.kick': 'Tirar do carro',
  'race.ride.kickAria': 'Tirar {name} do carro',
  'race.ride.me': 'Você',
});

export class CrewUi {
  private readonly chip = mountMarkup(html`<div id="crew-chip" class="hidden"></div>`, pageRoot());
  private readonly strip = mountMarkup(
    html`<div id="car-voice" class="hidden" aria-hidden="true"></div>`,
    elById('hud-stack'),
  );
  private riders: readonly CrewRider[] = [];
  private isOpen = false;

  constructor(private readonly game: Game) {
    onClickIn(this.chip, 'button', ({ value }) => this.press(Number(value)));
    // A finger on it must not steer.
    this.chip.addEventListener('pointerdown', (event) => event.stopPropagation());
  }

  get showsVoices(): boolean {
    return !this.strip.classList.contains('hidden');
  }

  /** Null while the player drives alone, or not at all. */
  paintChip(crew: RideCrew | null): void {
    this.riders = crew?.riders ?? [];
    this.draw();
  }

  /** The player first. None takes the strip away. */
  paintVoices(speakers: readonly Speaker[]): void {
    setShown(this.strip, speakers.length > 0);
    redraw(this.strip, html`${speakers.map(speakerHtml)}`);
  }

  /** Throws a rider out; the button without an id unfolds the list. */
  private press(id: number): void {
    if (id) {
      sendRideKick(this.game.mp, id);
      this.riders = this.riders.filter((rider) => rider.id !== id);
    } else this.isOpen = !this.isOpen;
    this.draw();
  }

  private draw(): void {
    const { riders, isOpen } = this;
    setShown(this.chip, riders.length > 0);
    redraw(
      this.chip,
      html`${isOpen && html`<ul>${riders.map(riderHtml)}</ul>`}
        <button type="button" class="btn" id="crew-open" aria-expanded="${String(isOpen)}">${tr('race.ride.inCar', { n: riders.length })}</button>`,
    );
  }
}

function riderHtml({ id, name }: CrewRider): Markup {
  return html`<li class="row"><b translate="no">${name}</b>
    <button type="button" class="cv-sec" id="crew-kick-${id}" value="${id}" aria-label="${tr('race.ride.kickAria', { name })}">${tr('race.ride.kick')}</button></li>`;
}

function speakerHtml({ name, talks, off }: Speaker): Markup {
  const icon = off ? '🔇' : talks && name ? '🔊' : '🎙\uFE0F';
  return html`<span class="${talks && 'talks'}" translate="no">${icon} ${name || tr('race.ride.me')}</span>`;
}

/**
 * The small part of the view from inside the car that is always there: the player's two choices about it, and the one
 * way to its large rest, the director. Until that is loaded, the gate knows which horn each car carries.
 */
import type { AccountClient } from '@/account/AccountClient';
import type { AccountUser } from '@/account/accountUser';
import { request } from '@/account/client/session';
import type { Markup } from '@/base/dom/html';
import { asRecord } from '@/base/fields';
import { ownedForCar } from '@/cars/owned/pageLooks';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { HORNS, type HornId, hornOrStd } from '@/sound/cues/horns';
import { cockpitButtonShown, cockpitChosen, storeButtonShown, storeCockpitChosen } from './cockpitUse';
import type { CockpitDirector } from './director/CockpitDirector';
import type { InteriorPanel } from './interior/InteriorPanel';

registerTexts({
  'race.ck.loading': '<strong>Câmera interna</strong> carregando…',
  'race.ck.fail': '<strong>Câmera interna</strong> não carregou. Confira a internet e tente de novo.',
  'race.ck.toastOn': '<strong>Câmera interna</strong> ligada',
  'race.ck.toastOff': '<strong>Câmera interna</strong> desligada',
});

const HORN_ITEMS = 'int:horn:';

export interface CockpitGateHost {
  readonly account: AccountClient;
  /** Downloads and makes the director, once. */
  make(): Promise<CockpitDirector>;
  toast(message: Markup): void;
}

export class CockpitGate {
  /** The view is chosen. */
  on = cockpitChosen();
  /** Its button in the race is wanted. */
  btnOn = cockpitButtonShown();
  director: CockpitDirector | null = null;
  /** After every change of the two choices. */
  onChange: () => void = () => {};
  private loading: Promise<CockpitDirector> | null = null;

  /** The horn of each model, and the player whose they are; empty for nobody. */
  private horns = new Map<string, HornId>();
  private hornsFor = '';

  constructor(private readonly host: CockpitGateHost) {}

  /** A load that failed is tried again at the next call. */
  load(): Promise<CockpitDirector> {
    this.loading ??= this.host.make().then(
      (director) => this.adopt(director),
      (error) => {
        this.loading = null;
        throw error;
      },
    );
    return this.loading;
  }

  /** The garage's panel for the inside of the car. */
  async panelIn(pane: HTMLElement): Promise<InteriorPanel> {
    const [director, { InteriorPanel }] = await Promise.all([this.load(), import('./interior/InteriorPanel')]);
    return new InteriorPanel(pane, director);
  }

  setEnabled(on: boolean): void {
    if (this.director) this.director.setEnabled(on);
    else {
      storeCockpitChosen(on);
      this.take(on);
      if (on) void this.enter();
    }
  }

  /** By its key or its button, which tell what they have done. While the director loads, that is told instead. */
  toggle(): void {
    const on = !this.on;
    this.setEnabled(on);
    if (!on || this.director) this.host.toast(trHtml(on ? 'race.ck.toastOn' : 'race.ck.toastOff'));
  }

  setButton(shown: boolean): void {
    this.btnOn = shown;
    storeButtonShown(shown);
    this.onChange();
  }

  hornFor(model: string): HornId {
    if (this.director) return this.director.hornFor(model);
    const horn = switchOn('enfeites') ? hornOrStd(this.horns.get(model)) : 'std';
    const item = HORNS.find(({ id }) => id === horn)?.item;
    return !item || ownedForCar(this.host.account.owned, model).includes(item) ? horn : 'std';
  }

  /** After every new user record. Whoever owns no horn costs no request. */
  onUser(): void {
    if (this.director) return;
    const { user, playerKey } = this.host.account;
    const owner = user && hasHorn(user) ? playerKey : '';
    if (owner === this.hornsFor) return;
    this.hornsFor = owner;
    this.horns.clear();
    void this.readHorns();
  }

  /** The player may have furnished a car on another device since this page last asked. */
  renew(): void {
    if (this.director) this.director.choices.lastUser = '';
    else void this.readHorns();
  }

  /** Until the answer comes, the cars keep the horns that they have. */
  private async readHorns(): Promise<void> {
    const owner = this.hornsFor;
    if (!owner || !switchOn('enfeites')) return;
    const reply = await request(this.host.account, 'POST /api/interior', {});
    if (this.hornsFor !== owner || !reply.ok || !reply.enabled) return;
    this.horns.clear();
    for (const [model, { horn }] of Object.entries(asRecord(reply.interior) as typeof reply.interior)) {
      if (horn) this.horns.set(model, hornOrStd(horn));
    }
  }

  private adopt(director: CockpitDirector): CockpitDirector {
    this.director = director;
    director.onEnabledChange = (on) => this.take(on);
    this.take(director.on);
    return director;
  }

  private async enter(): Promise<void> {
    const { host } = this;
    host.toast(trHtml('race.ck.loading'));
    const director = await this.load().catch(() => null);
    if (!director) host.toast(trHtml('race.ck.fail'));
    else if (this.on) director.setEnabled(true);
  }

  private take(on: boolean): void {
    this.on = on;
    this.onChange();
  }
}

function hasHorn({ owned, tk }: AccountUser): boolean {
  return [owned, ...Object.values(tk ?? {})].some((items) => items.some((item) => item.startsWith(HORN_ITEMS)));
}

/**
 * The title over the road. A player whom the device knows only has to tap; anybody else is first asked for an account
 * or a nickname, in the steps of `titleSteps`.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { BootApi } from '@/flow/start/bootApi';
import { GAME_VERSION } from '@/shell/buildSettings';
import { onLangChange, tr, trHtml } from '@/shell/text/texts';
import { externalMusic } from '@/sound/music/MusicMixer';
import type { TitleAmbience } from './TitleAmbience';
import markup from './title.lazy.html?raw';
import { clearStep, isKnownGuest, showAccount, type TitleStep } from './titleSteps';
import './titleTexts';

/** The tap that closed a step must not also start the game. */
const READY_AFTER_MS = 250;
const AMBIENCE_FADE_S = 0.7;
const OWN_BUSINESS = '.ab-step, #ab-sign-in, #ab-bug';
const TAKES_KEYS = 'input, textarea, select, button, a';

export class TitleUi {
  readonly root = mountMarkup(markup);
  step: TitleStep | null = null;
  /** The player goes on under a nickname of their own, without an account. */
  guest = false;
  /** A tap, Enter or Space would start the game. */
  ready = false;
  finished = false;
  private complete: (outcome: { guest: boolean }) => void = () => undefined;
  readonly result = new Promise<{ guest: boolean }>((resolve) => {
    this.complete = resolve;
  });
  private readonly life = new AbortController();

  constructor(
    readonly api: BootApi,
    private readonly amb: TitleAmbience,
  ) {
    setText(elById('ab-version'), `v${GAME_VERSION}`);
    onClick('ab-sign-in', () => showAccount(this));
    onClick('ab-bug', () => api.reportBug());
    this.listenForStart();
    this.followAccount();
    onLangChange(() => this.finished || this.paintDock());

    this.guest = !api.account.hasSession && isKnownGuest(api);
    if (api.account.hasSession || this.guest) this.showStart();
    else showAccount(this);
  }

  showStart(): void {
    clearStep(this);
    this.paintDock();
    setShown(elById('ab-start'), true);
    elById('ab-start').focus({ preventScroll: true });
    setTimeout(() => {
      this.ready = !this.step && !this.finished;
    }, READY_AFTER_MS);
  }

  showStill(picture: string | null): void {
    if (picture) this.root.prepend(mountMarkup(html`<img class="ab-still" src="${picture}" alt="">`, this.root));
  }

  finish(): void {
    if (this.finished) return;
    this.finished = true;
    this.ready = false;
    this.life.abort();
    this.api.pauseScene(false);
    clearStep(this);
    this.amb.stop(AMBIENCE_FADE_S);
    externalMusic.on = false;
    this.root.classList.add('ab-started');
    this.complete({ guest: !this.api.account.hasSession });
  }

  private paintDock(): void {
    const { user } = this.api.account;
    setShown(elById('ab-hello'), user !== null);
    setShown(elById('ab-who'), this.guest && !user);
    if (user) setText(elById('ab-hello'), tr('boot.welcome', { nome: user.name }));
    else setHtml(elById('ab-guest-name'), trHtml('boot.playingAs', { nome: this.api.guestName() }));
  }

  private listenForStart(): void {
    const { signal } = this.life;
    const isInside = (target: EventTarget | null, selector: string) =>
      target instanceof Element && target.closest(selector) !== null;
    const onTap = ({ target }: Event): void => {
      if (this.ready && !isInside(target, OWN_BUSINESS)) this.finish();
    };
    const onKey = (event: KeyboardEvent): void => {
      // Under a dialog the title is inert, wherever the focus may be.
      if (!this.ready || this.root.closest('[inert]') || isInside(event.target, TAKES_KEYS)) return;
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      event.stopPropagation();
      this.finish();
    };
    this.root.addEventListener('click', onTap, { signal });
    addEventListener('keydown', onKey, { signal, capture: true });
  }

  /** The borrowed form signs in by itself, and a stored session may come back late. Both are heard here. */
  private followAccount(): void {
    const { account } = this.api;
    const prevChange = account.onChange;
    account.onChange = (user) => {
      prevChange(user);
      if (user && this.step?.kind === 'account') this.showStart();
      else this.paintDock();
    };
    this.life.signal.addEventListener('abort', () => {
      account.onChange = prevChange;
    });
  }
}

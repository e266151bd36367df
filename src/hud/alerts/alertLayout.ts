/**
 * Keeps the alerts of a race off each other, the instruments, the controls and the middle of the road. It watches the
 * page, so whoever raises an alert has nothing to call. Measuring is dear: a pass runs when something comes, goes or
 * outgrows its place, and otherwise once in 2.8 s.
 */
import { elById } from '@/base/dom/elements';
import { raceHudLive } from '@/shell/menu/motionGates';
import { type SafeInsets, safeAreaInsets } from '@/shell/safeArea';
import { hasOutgrown, isRaised } from './alertBoxes';
import { installAlertFilters } from './alertFilters';
import { type Alert, isPoliceAlert, placeAlerts, placeCoach, raisedAlerts } from './alertPass';
import { ALERT_KINDS, HUD_PART_SELECTORS } from './alertTable';

declare global {
  interface Window {
    /** Runs a pass at once, for the console. */
    __avisos?: () => void;
  }
}

const RECHECK = { everyMs: 700, mostSkips: 3 } as const;
const ELEMENTS_KEPT_MS = 2000;
/** On the HUD while an alert waits: the boards make room. */
const SQUEEZE = 'av-squeeze';
const CLASSES = { attributeFilter: ['class'] } satisfies MutationObserverInit;
const TREE = { ...CLASSES, childList: true, subtree: true } satisfies MutationObserverInit;

interface HudElements {
  alerts: Alert[];
  parts: HTMLElement[];
  coach: HTMLElement | null;
  takenAt: number;
}

let installed: AlertLayout | null = null;

export function installAvisos(): void {
  if (installed?.hud.isConnected) return;
  installAlertFilters();
  const layout = new AlertLayout();
  installed = layout;
  window.__avisos = () => layout.layoutAvisos();
}

/** An immediate pass runs before the page is next painted; any other waits for the next frame. */
export function scheduleAlertLayout(immediate = false): void {
  installed?.schedule(immediate);
}

function collectHudParts(hud: HTMLElement, controls: HTMLElement): HTMLElement[] {
  return [
    ...hud.querySelectorAll<HTMLElement>(HUD_PART_SELECTORS.hud.join()),
    ...HUD_PART_SELECTORS.ids.flatMap((id) => document.getElementById(id) ?? []),
    ...controls.querySelectorAll<HTMLElement>(HUD_PART_SELECTORS.controls.join()),
  ];
}

function collectAlerts(hud: HTMLElement): Alert[] {
  return ALERT_KINDS.flatMap((kind) =>
    [...hud.querySelectorAll<HTMLElement>(kind.selector)].map((element) => ({ element, kind })),
  );
}

function movesElements({ addedNodes, removedNodes }: MutationRecord): boolean {
  return [...addedNodes, ...removedNodes].some((node) => node.nodeType === Node.ELEMENT_NODE);
}

class AlertLayout {
  readonly hud = elById('hud');
  private readonly controls = elById('controls');
  private readonly changes = new MutationObserver((records) => this.onChanges(records));
  /** A pass from within its callback could change a size again, which browsers report as an error. */
  private readonly sizes = new ResizeObserver((changes) => {
    if (changes.some(({ target }) => hasOutgrown(target))) this.schedule(false);
  });
  /** Every element that is watched has a number, so that one toast in the place of another is a change. */
  private readonly serials = new WeakMap<Element, number>();
  private lastSerial = 0;
  private elements: HudElements | null = null;
  private insets: SafeInsets | null = null;
  private signature = '';
  private pending: 'no' | 'frame' | 'now' = 'no';
  private recheckTimer = 0;
  private skips = 0;

  constructor() {
    this.changes.observe(this.hud, TREE);
    this.changes.observe(this.controls, TREE);
    this.changes.observe(document.documentElement, CLASSES);
    for (const type of ['resize', 'orientationchange']) {
      addEventListener(type, () => {
        this.elements = this.insets = null;
        this.schedule(true);
      });
    }
  }

  schedule(immediate: boolean): void {
    if (this.pending === 'now' || (this.pending === 'frame' && !immediate)) return;
    this.pending = immediate ? 'now' : 'frame';
    if (immediate) queueMicrotask(this.runPending);
    else requestAnimationFrame(this.runPending);
  }

  private readonly runPending = (): void => {
    if (this.pending === 'no') return;
    this.pending = 'no';
    try {
      this.layoutAvisos();
    } catch (error) {
      console.warn('[avisos]', error);
    }
  };

  layoutAvisos(): void {
    const { hud } = this;
    const { alerts, parts, coach } = this.hudElements();
    const active = raceHudLive();
    if (coach) placeCoach(hud, coach, active);
    const raised = raisedAlerts(alerts);
    const busy = active && raised.length > 0;
    this.keepRechecking(busy);
    if (busy) this.place(raised, parts);
    else hud.classList.toggle(SQUEEZE, false);
    this.signature = this.avisoSignature();
    // The pass must not set itself off.
    if (this.changes.takeRecords().some(movesElements)) this.elements = null;
  }

  private place(raised: readonly Alert[], parts: readonly HTMLElement[]): void {
    this.insets ??= safeAreaInsets();
    const someWait = placeAlerts(this.hud, raised, parts, this.insets);
    if (!someWait || this.hud.classList.contains(SQUEEZE)) return;
    this.hud.classList.add(SQUEEZE);
    this.schedule(false);
  }

  private onChanges(records: MutationRecord[]): void {
    if (records.some(movesElements)) this.elements = null;
    else if (records.every(({ type }) => type === 'childList')) return;
    if (this.avisoSignature() !== this.signature) this.schedule(true);
  }

  /** What moves without a change of class or size is caught by a slow timer, while there is an alert to place. */
  private keepRechecking(on: boolean): void {
    this.skips = 0;
    if (on === (this.recheckTimer !== 0)) return;
    window.clearInterval(this.recheckTimer);
    this.recheckTimer = on ? window.setInterval(() => this.recheck(), RECHECK.everyMs) : 0;
  }

  private recheck(): void {
    if (++this.skips > RECHECK.mostSkips || this.avisoSignature() !== this.signature) this.schedule(true);
  }

  /** Says what is on screen without measuring anything. */
  private avisoSignature(): string {
    const { alerts, parts } = this.hudElements();
    let signature = `${this.hud.className}|${document.documentElement.className.length}`;
    for (const alert of alerts) {
      if (isRaised(alert.element)) signature += `|${this.serials.get(alert.element)}${isPoliceAlert(alert) ? 'p' : ''}`;
    }
    for (const part of parts) if (isRaised(part)) signature += `|${this.serials.get(part)}`;
    return signature;
  }

  private hudElements(): HudElements {
    const now = performance.now();
    const kept = this.elements;
    const fresh = kept && now - kept.takenAt < ELEMENTS_KEPT_MS;
    if (fresh && kept.alerts.every(({ element }) => element.isConnected)) return kept;

    const alerts = collectAlerts(this.hud);
    const parts = collectHudParts(this.hud, this.controls);
    const coach = parts.find(({ id }) => id === 'coach') ?? null;
    if (coach && !this.serials.has(coach)) this.changes.observe(coach, CLASSES);
    for (const element of [...alerts.map((alert) => alert.element), ...parts]) this.watchSize(element);
    this.elements = { alerts, parts, coach, takenAt: now };
    return this.elements;
  }

  private watchSize(element: HTMLElement): void {
    if (this.serials.has(element)) return;
    this.serials.set(element, ++this.lastSerial);
    this.sizes.observe(element);
  }
}
